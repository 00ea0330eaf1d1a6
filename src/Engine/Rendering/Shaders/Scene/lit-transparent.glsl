// Water, glass, ghosts: lit like solid surfaces, but seen through.
#shader Lit/Transparent
#queue transparent
#keywords _FLAT _SUN_SHADOWS _SUN_CASCADES _TEXTURED _LIGHTMAP _PROBE
#property _MainTex texture white _TEXTURED
#property _Color color 1 1 1 1 instanced
#property _Emission color 0 0 0 0
#property _Cull float 2
#property _Lightmap texture black _LIGHTMAP
#property _ProbeLight vector 0 0 0 0 _PROBE

#pass UniversalForward
#blend alpha
#cull [_Cull]
#depth write off
#vertex
#include lighting
#include surface
void main()
{
    vec3 world = toWorld(Position);
    light(world, normalToWorld(Normal));
    surface();
    gl_Position = toClip(world);
}
#fragment
#include lighting
#include surface
uniform vec4 _Emission;
out vec4 result;
void main()
{
    vec4 color = surface();
    result = vec4(fogged(lit(color.rgb) + _Emission.rgb), color.a);
}
