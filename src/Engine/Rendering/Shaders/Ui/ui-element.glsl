// What all elements of canvases have in common: a texture in the colour of the vertex, clipped to a rectangle of the canvas.
// The shader that includes it goes on with the main function of its fragments.
#queue transparent
#keywords _CLIPPED _TEXTURED
#property _MainTex texture white _TEXTURED
#property _Color color 1 1 1 1
#property _ClipRect vector 0 0 0 0 _CLIPPED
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
#ifdef _TEXTURED
uniform sampler2D _MainTex;
#endif
in vec2 uv;
in vec4 tint;
in vec2 place;
out vec4 result;

vec4 textured()
{
#ifdef _TEXTURED
    return texture(_MainTex, uv);
#else
    return vec4(1.0);
#endif
}

vec4 shown(vec4 color)
{
#ifdef _CLIPPED
    color.a *= clipped(place);
#endif
    // What can't be seen must not mark the stencil either.
    if (color.a < 0.001)
        discard;
    return color;
}
