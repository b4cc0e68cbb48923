#version 330

// Half as large as what it reads: keeps what is brighter than the threshold, or blurs.
in vec2 at;

uniform sampler2D from;
uniform vec2 step;
uniform float threshold;

out vec4 result;

void main()
{
    vec3 c = (texture(from, at + step * vec2(-1, -1)).rgb + texture(from, at + step * vec2(1, -1)).rgb
        + texture(from, at + step * vec2(-1, 1)).rgb + texture(from, at + step * vec2(1, 1)).rgb) * 0.25;
    float brightest = max(c.r, max(c.g, c.b));
    result = vec4(c * max(0, brightest - threshold) / max(brightest * (1 - threshold), 0.001), 1);
}
