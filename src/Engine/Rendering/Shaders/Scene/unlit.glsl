// Colours as they are, for signs, effects and everything that brings its own light.
#shader Unlit/Texture
#queue opaque
#keywords _FOG _ALPHATEST_ON
#property _MainTex texture white
#property _Color color 1 1 1 1
#property _Cutoff range 0 1 0.5
#property _SrcBlend float 1
#property _DstBlend float 0
#property _ZWrite float 1
#property _ZTest float 4
#property _Cull float 2

#pass UniversalForward
#blend [_SrcBlend] [_DstBlend]
#depth test [_ZTest] write [_ZWrite]
#cull [_Cull]
#vertex
uniform vec4 _MainTex_ST;
uniform vec4 _Color;
out vec2 uv;
out vec4 tint;
out float fog;
void main()
{
    vec3 world = toWorld(Position);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = Color * _Color;
#ifdef _FOG
    fog = fogAmount(world);
#else
    fog = 0.0;
#endif
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _MainTex;
uniform float _Cutoff;
in vec2 uv;
in vec4 tint;
in float fog;
out vec4 result;
void main()
{
    vec4 color = texture(_MainTex, uv) * tint;
#ifdef _ALPHATEST_ON
    if (color.a < _Cutoff)
        discard;
#endif
    result = vec4(mix(color.rgb, FogColor.rgb, fog), color.a);
}
