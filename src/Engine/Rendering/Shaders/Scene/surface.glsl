// The colour of a surface: that of the vertex and the material, times the texture where there is one.
#ifdef VERTEX
FACE out vec4 tint;
#ifdef _TEXTURED
uniform vec4 _MainTex_ST;
out vec2 uv;
#endif

void surface()
{
    tint = Color * _Color;
#ifdef _TEXTURED
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
#endif
}
#else
FACE in vec4 tint;
#ifdef _TEXTURED
uniform sampler2D _MainTex;
in vec2 uv;
#endif
#ifdef _ALPHATEST_ON
uniform float _Cutoff;
#endif

vec4 surface()
{
    vec4 color = tint;
#ifdef _TEXTURED
    color *= texture(_MainTex, uv);
#endif
#ifdef _ALPHATEST_ON
    if (color.a < _Cutoff)
        discard;
#endif
    return color;
}
#endif
