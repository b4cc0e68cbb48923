#version 330

// The finished picture of the world: blur, glow, colours, dark corners, grain.
in vec2 at;

uniform sampler2D world, glow, blurred;
uniform vec3 red, green, blue, lift;
uniform float glowPower, blur, shoulder, vignette, grain, moment, aspect;

out vec4 result;

void main()
{
    vec3 c = texture(world, at).rgb;
    if (blur > 0) c = mix(c, texture(blurred, at).rgb, blur);
    c += texture(glow, at).rgb * glowPower;
    c = vec3(dot(red, c), dot(green, c), dot(blue, c)) + lift;
    // Bright values come together instead of being cut off.
    vec3 over = max(c - 0.8, 0);
    c -= shoulder * over * over / (over + 0.2);

    vec2 out_ = at - 0.5;
    float corner = length(vec2(out_.x, out_.y / aspect)) / 0.62;
    c *= 1 - vignette * clamp(corner * 2 - 1, 0, 1);

    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)) + moment));
    result = vec4(c + (noise - 0.5) * grain, 1);
}
