// Fire, smoke, sparks, trails: a texture in the colour of the vertex, over the picture or added to it.
#shader Effects/Particle
#queue transparent
#keywords UNITY_UI_CLIP_RECT _SOFT _FOG
#property _MainTex texture white
#property _MainColor color 1 1 1 1
#property _AlphaFade float 1
#property _Offset float 0
#property _Softness float 1
#property _ClipRect vector -1e30 -1e30 1e30 1e30
#property _UIClip float 0
#property _SrcBlend float 5
#property _DstBlend float 10
#property _ZTest float 4
#property _Cull float 0
#property _Stencil int 0
#property _StencilComp int 8
#property _StencilOp int 0
#property _StencilReadMask int 255
#property _StencilWriteMask int 255
#property _ColorMask int 15

#pass UniversalForward
#blend [_SrcBlend] [_DstBlend] one oneminussrcalpha
#cull [_Cull]
#depth test [_ZTest] write off
#stencil ref [_Stencil] test [_StencilComp] pass [_StencilOp] read [_StencilReadMask] write [_StencilWriteMask]
#color-mask [_ColorMask]
#vertex
uniform vec4 _MainTex_ST;
uniform vec4 _MainColor;
uniform float _Offset;
uniform float _AlphaFade;
out vec2 uv;
out vec4 tint;
out vec3 world;
void main()
{
    world = toWorld(Position);
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw + vec2(_Offset, 0.0);
    tint = Color * _MainColor * vec4(1.0, 1.0, 1.0, _AlphaFade);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _MainTex;
uniform sampler2D _CameraDepthTexture;
uniform vec4 _ClipRect;   // in the world: left, bottom, right, top
uniform float _UIClip;
uniform float _Softness;  // world units in which it fades before solid things
in vec2 uv;
in vec4 tint;
in vec3 world;
out vec4 result;
void main()
{
    result = texture(_MainTex, uv) * tint;
#ifdef UNITY_UI_CLIP_RECT
    vec2 inside = min(world.xy - _ClipRect.xy, _ClipRect.zw - world.xy);
    result.a *= _UIClip < 0.5 || min(inside.x, inside.y) >= 0.0 ? 1.0 : 0.0;
#endif
#ifdef _SOFT
    float behind = eyeDistance(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    float own = eyeDistance(gl_FragCoord.z);
    result.a *= clamp((behind - own) / _Softness, 0.0, 1.0);
#endif
#ifdef _FOG
    // What lies behind is in the fog already.
    result.a *= 1.0 - fogAmount(world);
#endif
    if (result.a < 0.002)
        discard;
}
