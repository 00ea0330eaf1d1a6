// Matte surfaces in flat colours: the look of the world's low-poly art.
#shader Lit/Colour
#queue opaque
#keywords _FLAT _ALPHATEST_ON _SUN_SHADOWS
#property _MainTex texture white
#property _Color color 1 1 1 1 instanced
#property _Emission color 0 0 0 0
#property _Cutoff range 0 1 0.5
#property _Cull float 2

#pass UniversalForward
#cull [_Cull]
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
uniform float _Cutoff;
in vec3 world;
in vec3 normal;
in vec2 uv;
in vec4 tint;
in float receives;
out vec4 result;
void main()
{
    vec4 surface = texture(_MainTex, uv) * tint;
#ifdef _ALPHATEST_ON
    if (surface.a < _Cutoff)
        discard;
#endif
#ifdef _FLAT
    // The face's own normal, whatever the mesh says: every triangle is one plane of light.
    vec3 n = normalize(cross(dFdx(world), dFdy(world)));
    n = dot(n, CameraPosition.xyz - world) < 0.0 ? -n : n;
#else
    vec3 n = normalize(normal);
    n = gl_FrontFacing ? n : -n;
#endif
    float reaching = receives > 0.5 ? sunReaching(world, n) : 1.0;
    vec3 light = ambientLight(n) + sunLight(n, reaching);
    vec3 lit = surface.rgb * light + _Emission.rgb;
    result = vec4(mix(lit, FogColor.rgb, fogAmount(world)), 1.0);
}

#pass ShadowCaster
#cull [_Cull]
#vertex
uniform vec4 _MainTex_ST;
out vec2 uv;
out float alpha;
void main()
{
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    alpha = Color.a * _Color.a;
    gl_Position = toClip(toWorld(Position));
}
#fragment
uniform sampler2D _MainTex;
uniform float _Cutoff;
in vec2 uv;
in float alpha;
void main()
{
#ifdef _ALPHATEST_ON
    if (texture(_MainTex, uv).a * alpha < _Cutoff)
        discard;
#endif
}
