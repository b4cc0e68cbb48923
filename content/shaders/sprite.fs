#version 330

in vec2 pictureAt, lightAt;
in vec4 tint, kind;

uniform sampler2D picture, light;

out vec4 result;

const float mostLight = 1.25;

void main()
{
    vec4 c = texture(picture, pictureAt) * tint;
    c.rgb *= mix(vec3(1), texture(light, lightAt).rgb * mostLight, kind.x);
    result = vec4(c.rgb, c.a * kind.y);
}
