// A road of trodden earth. Its edges are uneven, and it is a little darker there.
#shader Wilds/Road
#queue 2005
#keywords _SUN_SHADOWS _SUN_CASCADES
#property _Color color 0.86 0.75 0.55 1

#pass UniversalForward
#cull off
#offset -1 -1
#vertex
#include lighting
out vec3 road;   // x, z and the place across, from edge to edge
void main()
{
    vec3 world = toWorld(Position);
    road = vec3(world.xz, Uv0.y * 2.0 - 1.0);
    light(world, vec3(0.0, 1.0, 0.0));
#ifdef _SUN_SHADOWS
    receives = 1.0;
#endif
    gl_Position = toClip(world);
}
#fragment
#include lighting
uniform vec4 _Color;
in vec3 road;
out vec4 result;

void main()
{
    float uneven = sin(road.x * 1.7 + sin(road.y * 1.3) * 1.5) * 0.07 + sin(road.x * 0.6 - road.y * 0.8) * 0.06;
    float out_ = abs(road.z) + uneven;
    if (out_ > 0.88)
        discard;
    float rut = smoothstep(0.14, 0.06, abs(abs(road.z) - 0.36));
    vec3 color = _Color.rgb * (1.0 - 0.12 * step(0.68, out_) - 0.07 * rut);
    result = vec4(fogged(lit(color)), 1.0);
}
