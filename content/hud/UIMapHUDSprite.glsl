// Signs of the map, which other things may have cut out by the stencil.
#shader UIMapHUDSprite
#queue transparent
#moves-vertices
#property _MainTex texture clear
#property _ReverseY float 1
#property _Stencil int 0
#property _StencilComp int 8

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#stencil ref [_Stencil] test [_StencilComp]
#vertex
uniform float _ReverseY;
out vec2 uv;
out vec4 tint;
void main()
{
    uv = Uv0.xy;
    tint = Color;
    gl_Position = toClip(Position);
    // Pixels have their own size this far from the camera, and grow as it comes closer.
    const float usualDistance = 95.0 / 5.6;
    vec2 pixels = vec2(Uv1.x, Uv1.y * _ReverseY) * usualDistance / distance(Position, CameraPosition.xyz);
    gl_Position.xy += pixels * 2.0 * TargetSize.zw * gl_Position.w;
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 result;
void main() { result = texture(_MainTex, uv) * tint; }
