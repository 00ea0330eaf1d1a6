// Matte surfaces in flat colours: the look of the world's low-poly art.
#shader Lit/Colour
#queue opaque
#keywords _FLAT _ALPHATEST_ON _SUN_SHADOWS _SUN_CASCADES _TEXTURED _LIGHTMAP _PROBE
#property _MainTex texture white _TEXTURED
#property _Color color 1 1 1 1 instanced
#property _Emission color 0 0 0 0
#property _Cutoff range 0 1 0.5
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
void main()
{
    vec4 color = surface();
    result = vec4(fogged(lit(color.rgb) + _Emission.rgb), 1.0);
}

#pass ShadowCaster
#cull [_Cull]
#vertex
#include surface
void main()
{
    surface();
    gl_Position = toClip(toWorld(Position));
}
#fragment
#include surface
void main() { surface(); }
