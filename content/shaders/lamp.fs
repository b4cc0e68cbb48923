#version 330

// Light of one lamp. Places are world units from it, with its axis upwards.
in vec2 at;
flat in vec4 light;  // colour times intensity, and how much of it is kept from bodies
flat in vec4 shape;  // sine and cosine of half the cone, softness of its edge at the tip and for each unit from there
flat in vec2 size;   // inner radius, radius

out vec4 result;

// The tip of a cone lies so far behind the lamp.
const float tip = 0.3;

void main()
{
    float far = length(at);
    float left = clamp((size.y - far) / (size.y - size.x), 0, 1);
    float power = left * sqrt(left);
    // A lamp that shines to all sides has no cone.
    if (shape.z > 0)
    {
        vec2 fromTip = vec2(abs(at.x), at.y + tip);
        float outside = fromTip.x * shape.y - fromTip.y * shape.x;
        power *= 1 - smoothstep(-1.0, 1.0, outside / (shape.z + shape.w * far));
    }
    result = vec4(light.rgb, light.a * max(light.r, max(light.g, light.b))) * power;
}
