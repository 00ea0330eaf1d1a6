// Shows where a shader is missing or doesn't compile.
#shader Hidden/Error
#pass UniversalForward
#cull off
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
out vec4 result;
void main() { result = vec4(1.0, 0.0, 1.0, 1.0); }
