// Marks on the small maps of the interface. They stand and grow with their element, and masks cut them as they cut others.
#shader UIMapHUDSprite
#queue transparent
#keywords _CLIPPED
#property _MainTex texture clear
#property _ClipRect vector 0 0 0 0 _CLIPPED
#property _ClipSoftness vector 0 0 0 0
#property _Stencil int 0
#property _StencilComp int 8
#property _StencilReadMask int 255

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#stencil ref [_Stencil] test [_StencilComp] read [_StencilReadMask]
#vertex
out vec2 uv;
out vec4 tint;
out vec2 place;
void main()
{
    uv = Uv0.xy;
    tint = Color;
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
#ifdef _CLIPPED
    result.a *= clipped(place);
#endif
}
