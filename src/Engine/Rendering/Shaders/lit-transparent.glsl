// Water, glass, ghosts: lit like solid surfaces, but seen through.
#shader Lit/Transparent
#queue transparent
#keywords _FLAT _SUN_SHADOWS
#property _MainTex texture white
#property _Color color 1 1 1 1 instanced
#property _Emission color 0 0 0 0
#property _Cull float 2

#pass UniversalForward
#blend alpha
#cull [_Cull]
#depth write off
#vertex
uniform vec4 _MainTex_ST;
out vec3 world;
out vec3 normal;
out vec2 uv;
out vec4 tint;
out float receives;
void main()
{
    world = toWorld(Position);
    normal = normalToWorld(Normal);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = Color * _Color;
    receives = CopyOrigin.w;
    gl_Position = toClip(world);
}
#fragment
#include lighting
uniform sampler2D _MainTex;
uniform vec4 _Emission;
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 tint;
in float receives;
out vec4 result;
void main()
{
    vec4 surface = texture(_MainTex, uv) * tint;
#ifdef _FLAT
    vec3 n = normalize(cross(dFdx(world), dFdy(world)));
    n = dot(n, CameraPosition.xyz - world) < 0.0 ? -n : n;
#else
    vec3 n = normalize(normal);
    n = gl_FrontFacing ? n : -n;
#endif
    float reaching = receives > 0.5 ? sunReaching(world, n) : 1.0;
    vec3 lit = surface.rgb * (ambientLight(n) + sunLight(n, reaching)) + _Emission.rgb;
    result = vec4(mix(lit, FogColor.rgb, fogAmount(world)), surface.a);
}
