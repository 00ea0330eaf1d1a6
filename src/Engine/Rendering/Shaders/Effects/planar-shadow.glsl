// The shadow that a thing throws on level ground, for a feature that draws things once more. What several parts cover is darkened once.
#shader Effects/PlanarShadow
#queue transparent
#moves-vertices
#property _Color color 0.07 0.09 0.2 0.4
#property _ShadowOffset vector 0.45 0 0.3 0

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#offset -1 -1
#stencil ref 128 test notequal pass replace read 128 write 128
#vertex
uniform vec4 _ShadowOffset;   // x and z: how far a point one unit up throws its shadow; y: how high the ground lies
void main()
{
    vec3 world = toWorld(Position);
    float height = max(0.0, world.y - _ShadowOffset.y);
    gl_Position = toClip(vec3(world.x + height * _ShadowOffset.x, _ShadowOffset.y, world.z + height * _ShadowOffset.z));
}
#fragment
uniform vec4 _Color;
out vec4 result;
void main() { result = _Color; }
