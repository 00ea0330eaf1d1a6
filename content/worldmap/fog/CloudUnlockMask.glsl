// Paints the masks that cut clouds and fog open: 1 where nothing is covered any more. What was open before stays open.
#shader EN/CloudUnlockMask
#property _MainTex texture black
#property _CloudAreaWorldBounds vector 0 0 7168 7168
#property _WorldCenter vector 0 0 0 0
#property _Radius float 0
#property _MaxRadius float 0
#property _InnerRadius float 0
#property _RadiusFade float 0
#property _SectorAngle float 360
#property _SectorDir vector 0 0 1 0
#property _ShapeTex texture white
#property _ShapeScale float 1
#property _ShapeExpand float 1
#property _OnlyShapeSimple float 0
#property _ShapeSimpleChanel float 0
#shared
#include full-screen
#ifdef FRAGMENT
uniform sampler2D _ShapeTex;
uniform vec4 _CloudAreaWorldBounds;
uniform vec4 _WorldCenter;
uniform float _ShapeSimpleChanel;

// The picture's shape at a place from -1 to 1 on both axes; nothing beyond.
float shape(vec2 at)
{
    vec4 color = texture(_ShapeTex, at * 0.5 + 0.5);
    return max(abs(at.x), abs(at.y)) > 1.0 ? 0.0 : _ShapeSimpleChanel > 0.5 ? color.a : color.r;
}

void open(float amount) { result = vec4(vec3(max(texture(_MainTex, uv).r, amount)), 1.0); }
#endif

#pass Shape
#cull off
#depth test always write off
#vertex
#fragment
uniform float _Radius;
uniform float _MaxRadius;
uniform float _InnerRadius;
uniform float _RadiusFade;
uniform float _SectorAngle;
uniform vec4 _SectorDir;
uniform float _ShapeScale;
uniform float _ShapeExpand;
uniform float _OnlyShapeSimple;

void main()
{
    vec2 way = _CloudAreaWorldBounds.xy + uv * _CloudAreaWorldBounds.zw - _WorldCenter.xz;
    float far = length(way);
    float radius = min(_Radius, _MaxRadius);
    float amount = clamp((radius - far) / max(_RadiusFade, 0.001), 0.0, 1.0) * step(_InnerRadius, far);
    vec2 ahead = length(_SectorDir.xz) > 0.0001 ? normalize(_SectorDir.xz) : vec2(0.0, 1.0);
    vec2 turned = vec2(way.x * ahead.y - way.y * ahead.x, dot(way, ahead));
    if (_SectorAngle < 360.0)
        amount *= step(abs(atan(turned.x, turned.y)), radians(_SectorAngle) * 0.5);
    if (_OnlyShapeSimple > 0.5)
        amount *= shape(turned / max((_ShapeExpand > 0.5 ? _MaxRadius : radius) * _ShapeScale, 0.001));
    open(amount);
}

#pass Clear
#cull off
#depth test always write off
#vertex
#fragment
void main() { result = vec4(0.0, 0.0, 0.0, 1.0); }

#pass Area
#cull off
#depth test always write off
#vertex
#fragment
void main() { open(shape((uv - _WorldCenter.xy) / max(_WorldCenter.zw, vec2(0.00001)))); }
