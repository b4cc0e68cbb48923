#version 330

// The picture swims like seen through moving water, and its colours come apart towards the edges.
in vec2 at;

uniform sampler2D world;
uniform float distortion, fringes, moment;

out vec4 result;

void main()
{
    vec2 fromMiddle = at - 0.5;
    vec2 waves = sin(at.yx * vec2(9, 13) + moment * vec2(1.7, 2.3)) * 0.012;
    vec2 place = 0.5 + fromMiddle * (1 - distortion * (0.10 - 0.2 * dot(fromMiddle, fromMiddle))) + waves * distortion;
    vec2 apart = fromMiddle * fringes * 0.03;
    result = vec4(texture(world, place + apart).r, texture(world, place).g, texture(world, place - apart).b, 1);
}
