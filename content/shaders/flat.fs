#version 330

in vec2 pictureAt;
in vec4 tint, kind;

uniform sampler2D picture, letters;

out vec4 result;

void main()
{
    // Text and pictures alternate all the time, so both lie ready.
    result = (kind.x > 0.5 ? texture(letters, pictureAt) : texture(picture, pictureAt)) * tint;
}
