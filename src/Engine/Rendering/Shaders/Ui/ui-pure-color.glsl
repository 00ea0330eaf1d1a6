// Only the shape of the texture, filled with the colour.
#shader UI/Pure Color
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
#shared
#include ui-element
#vertex
#fragment
void main() { result = shown(vec4(tint.rgb, textured().a * tint.a)); }
