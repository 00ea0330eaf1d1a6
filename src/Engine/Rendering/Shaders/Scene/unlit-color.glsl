#shader Unlit/Color
#queue opaque
#property _Color color 1 1 1 1

#pass UniversalForward
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
uniform vec4 _Color;
out vec4 result;
void main() { result = _Color; }
