layout(location = 0) in vec2 inPosition;
layout(location = 1) in vec2 inUv;
layout(location = 2) in vec4 inColor;
layout(location = 3) in vec2 inFillAndEdge;

uniform vec2 screenSize;

out vec2 uv;
out vec4 color;
flat out vec2 fillAndEdge;

void main()
{
    uv = inUv;
    color = inColor;
    fillAndEdge = inFillAndEdge;
    gl_Position = vec4(inPosition / screenSize * 2.0 - 1.0, 0.0, 1.0);
}
