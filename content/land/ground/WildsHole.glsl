// Drawn before the ground, which leaves out what this covers.
#shader Wilds/Hole
#queue 1990
#pass UniversalForward
#cull off
#color-mask 0
#depth test always write off
#stencil ref 1 test always pass replace
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
out vec4 result;
void main() { result = vec4(0.0); }
