// What solid and transparent surfaces in the light have in common.
// The shader that includes it goes on with the main function of its fragments.
#keywords _FLAT _SUN_SHADOWS _SUN_CASCADES _TEXTURED _LIGHTMAP _PROBE
#property _MainTex texture white _TEXTURED
#property _Color color 1 1 1 1 instanced
#property _Emission color 0 0 0 0
#property _Cull float 2
#property _Lightmap texture black _LIGHTMAP
#property _ProbeLight vector 0 0 0 0 _PROBE

#pass UniversalForward
#cull [_Cull]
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

vec4 shine()
{
    vec4 color = surface();
    return vec4(fogged(lit(color.rgb) + _Emission.rgb), color.a);
}
