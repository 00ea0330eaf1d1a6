// An element without its colours, as disabled ones are shown.
#shader UI/Image Gray
#queue transparent
#property _MainTex texture white
#property _Color color 1 1 1 1
#property _ClipRect vector -1e30 -1e30 1e30 1e30
#property _ClipSoftness vector 0 0 0 0
#property _Stencil int 0
#property _StencilComp int 8
#property _StencilOp int 0
#property _StencilReadMask int 255
#property _StencilWriteMask int 255
#property _ColorMask int 15

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#stencil ref [_Stencil] test [_StencilComp] pass [_StencilOp] read [_StencilReadMask] write [_StencilWriteMask]
#color-mask [_ColorMask]
#vertex
uniform vec4 _Color;
out vec2 uv;
out vec4 tint;
out vec2 place;
void main()
{
    uv = Uv0.xy;
    tint = Color * _Color;
    place = Position.xy;
    gl_Position = toClip(toWorld(Position));
}
#fragment
#include ui-clip
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
in vec2 place;
out vec4 result;
void main()
{
    result = texture(_MainTex, uv) * tint;
    result.rgb = vec3(dot(result.rgb, vec3(0.299, 0.587, 0.114)));
    result.a *= clipped(place);
    // What can't be seen must not mark the stencil either.
    if (result.a < 0.001)
        discard;
}
