// The round shadow below each figure of a crowd.
#shader Crowd/Shade
#queue transparent
#property _Color color 0.08 0.1 0.2 0.3
#pass UniversalForward
#blend alpha
#depth test lessequal write off
#offset -1 -1
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
uniform vec4 _Color;
out vec4 result;
void main() { result = _Color; }
