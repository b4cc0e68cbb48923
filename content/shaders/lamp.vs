#version 330

layout(location = 0) in vec2 place;
layout(location = 1) in vec2 source;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 cone;
layout(location = 4) in vec2 reach;

uniform vec3 toViewX, toViewY;

out vec2 at;
flat out vec4 light, shape;
flat out vec2 size;

void main()
{
    gl_Position = vec4(dot(toViewX, vec3(place, 1)), dot(toViewY, vec3(place, 1)), 0, 1);
    at = source;
    light = color;
    shape = cone;
    size = reach;
}
