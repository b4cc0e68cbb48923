#version 330

// The finished picture of the world: blur, glow, colours, dark corners, grain.
in vec2 at;

uniform sampler2D world, glow, blurred;
uniform vec3 red, green, blue, lift;
uniform float fading, glowPower, blur, shoulder, vignette, grain, moment;
uniform vec2 cornerScale, colorful;

out vec4 result;

void main()
{
    vec3 c = texelFetch(world, ivec2(gl_FragCoord.xy), 0).rgb;
    if (blur > 0) c = mix(c, texture(blurred, at).rgb, blur);
    c += texture(glow, at).rgb * glowPower;
    c = vec3(dot(red, c), dot(green, c), dot(blue, c)) + lift;
    c = mix(c, vec3(dot(vec3(0.299, 0.587, 0.114), c)), fading * smoothstep(0.1, 0.45, length((at - colorful) * cornerScale)));

    // What is brighter than white comes together below it instead of being cut off.
    vec3 over = clamp(c - 0.9, 0, 0.2);
    c = min(c, 1.1) - shoulder * over * over;

    vec2 corner = (at - 0.5) * cornerScale;
    c *= 1 - vignette * clamp(dot(corner, corner) * 1.33 - 0.33, 0, 1);

    float noise = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)) + moment));
    result = vec4(c + (noise - 0.5) * grain, 1);
}
