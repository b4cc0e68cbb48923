#version 330

// Everything that stands in the world. Colours carry their opacity multiplied in.
layout(location = 0) in vec2 place;
layout(location = 1) in vec2 source;
layout(location = 2) in vec4 color;
layout(location = 3) in vec4 look;

uniform vec3 toViewX, toViewY;

out vec2 pictureAt, lightAt;
out vec4 tint, kind;

void main()
{
    vec2 view = vec2(dot(toViewX, vec3(place, 1)), dot(toViewY, vec3(place, 1)));
    gl_Position = vec4(view, 0, 1);
    pictureAt = source;
    tint = color;
    kind = look;
    // The light on walls lies above the light on things in the same picture.
    lightAt = vec2(view.x * 0.5 + 0.5, (view.y * 0.5 + 0.5 + look.z) * 0.5);
}
