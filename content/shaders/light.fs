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
    // However many lamps meet, a thing gets no more than this. They keep their colour and take nothing from daylight.
    vec3 room = (mostLight - min(everywhere, mostLight)) / max(l.rgb, 0.001);
    l *= min(1, min(room.r, min(room.g, room.b)));
    vec3 sum = everywhere + l.rgb;
    float shadow = at.y < 0.5 ? 0 : texture(shadows, here).a;
    float brightest = max(sum.r, max(sum.g, sum.b));
    result = vec4(sum / mostLight * (1 - deepestShadow * shadow), l.a / max(brightest, 0.001));
}
