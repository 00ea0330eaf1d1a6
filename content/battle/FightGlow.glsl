// Light of blades and bolts: flat colour that adds to what lies behind it.
#shader Fight/Light
#queue transparent
#property _Color color 1 0.8 0.4 1 instanced
#pass UniversalForward
#blend add
#cull off
#depth test lessequal write off
#vertex
out vec4 tint;
void main()
{
    tint = _Color * Color;
    gl_Position = toClip(toWorld(Position));
}
#fragment
in vec4 tint;
out vec4 result;
void main() { result = tint; }
