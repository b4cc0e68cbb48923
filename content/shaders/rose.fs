#version 330

// As sprite, but everything in tones from plum over rose to cream.
in vec2 pictureAt, lightAt;
in vec4 tint;

uniform sampler2D picture, light;

out vec4 result;

const float mostLight = 1.25;
const vec3 dark = vec3(0.13, 0.03, 0.12), middle = vec3(0.86, 0.28, 0.45), bright = vec3(1, 0.94, 0.84);

void main()
{
    vec4 c = texture(picture, pictureAt) * tint;
    float tone = dot(c.rgb, vec3(0.3, 0.59, 0.11)) / max(c.a, 0.001);
    vec3 rosy = mix(mix(dark, middle, smoothstep(0, 0.5, tone)), bright, smoothstep(0.5, 1, tone));
    result = vec4(rosy * c.a * texture(light, lightAt).rgb * mostLight, c.a);
}
