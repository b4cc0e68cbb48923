#version 330

// The light on things below, the light on walls above.
in vec2 at;

uniform sampler2D lamps, shadows;
uniform vec3 everywhere;

out vec4 result;

const float mostLight = 1.25;
const float deepestShadow = 0.5;

void main()
{
    vec2 here = vec2(at.x, fract(at.y * 2));
    vec4 l = texture(lamps, here);
    vec3 sum = l.rgb + everywhere;
    float brightest = max(sum.r, max(sum.g, sum.b));
    // However many lamps meet, a thing gets no more than this, and the light keeps its colour.
    vec3 limited = sum / max(mostLight, brightest);
    float shadow = at.y < 0.5 ? 0 : texture(shadows, here).a;
    result = vec4(limited * (1 - deepestShadow * shadow), l.a / max(brightest, 0.001));
}
