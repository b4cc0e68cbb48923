#version 330

// As sprite, with snow and char on the fur, and only part of the light of flashes.
in vec2 pictureAt, lightAt;
in vec4 tint, kind;

uniform sampler2D picture, light;

out vec4 result;

const float mostLight = 1.25;

// Pale fur would turn white in more light than this.
const float mostOnBodies = 1.06;
const float inTheDark = 0.45;
// With less light than this they go dark like everything else.
const float blackness = 0.06;
const float mostBurn = 1.15;

float noise(vec2 p)
{
    vec2 cell = floor(p), f = p - cell;
    f *= f * (3 - 2 * f);
    vec4 corners = fract(sin(vec4(0, 1, 57, 58) + dot(cell, vec2(1, 57))) * 43758.5453);
    return mix(mix(corners.x, corners.y, f.x), mix(corners.z, corners.w, f.x), f.y);
}

void main()
{
    vec4 c = texture(picture, pictureAt) * tint;
    float snow = kind.y, burn = kind.w * mostBurn;
    if (snow + burn > 0)
    {
        // Patches that grow together, in the measure of the picture's own pixels.
        vec2 at = pictureAt * vec2(textureSize(picture, 0));
        float patches = noise(at * 0.06) * 0.7 + noise(at * 0.17) * 0.3;
        c.rgb = mix(c.rgb, vec3(0.92, 0.95, 0.98) * c.a, smoothstep(patches - 0.12, patches + 0.12, snow * 1.1));
        float char = smoothstep(patches - 0.25, patches + 0.25, burn);
        c.rgb = mix(c.rgb, (vec3(0.07, 0.06, 0.06) + 0.12 * c.rgb) * c.a, char);
    }
    vec4 l = texture(light, lightAt);
    vec3 onBody = l.rgb * mostLight * (1 - l.a);
    float strongest = max(onBody.r, max(onBody.g, onBody.b));
    // Figures stand out from dark rooms, and are as black as these without any light.
    onBody *= smoothstep(0, blackness, strongest) * min(mostOnBodies, pow(strongest, inTheDark)) / max(strongest, 0.001);
    result = vec4(c.rgb * onBody, c.a);
}
