#version 330

// Far layers fill the whole picture: no light is looked up for them.
in vec2 pictureAt;
in vec4 tint;

uniform sampler2D picture;

out vec4 result;

void main()
{
    result = texture(picture, pictureAt) * tint;
}
