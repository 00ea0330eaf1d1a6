// Covers all that has been drawn before it; fighters in a great blow are drawn after it.
#shader Fight/Dark
#queue transparent
#property _Color color 0.03 0.04 0.12 0.78
#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
uniform vec4 _Color;
out vec4 result;
void main() { result = _Color; }
