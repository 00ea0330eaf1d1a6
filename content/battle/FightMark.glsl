// Marks on the ground where a skill will land: a disc, or the part of one that _Angle opens, with a bright edge. Squares have _Angle 0.
#shader Fight/Mark
#queue transparent
#property _Color color 1 0.75 0.3 0.4
#property _Angle float 360
#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#offset -2 -2
#vertex
out vec2 place;
void main()
{
    place = Uv0.xy * 2.0 - 1.0;
    gl_Position = toClip(toWorld(Position));
}
#fragment
uniform vec4 _Color;
uniform float _Angle;
in vec2 place;
out vec4 result;
void main()
{
    float far = _Angle > 0.0 ? length(place) : max(abs(place.x), abs(place.y));
    float off = degrees(abs(atan(place.x, place.y)));
    if (far > 1.0 || (_Angle > 0.0 && off > _Angle * 0.5))
        discard;
    float edge = smoothstep(0.86, 0.9, far);
    result = vec4(mix(_Color.rgb, vec3(1.0), 0.4 * edge), mix(_Color.a * (0.35 + 0.65 * far), min(1.0, _Color.a * 2.4), edge));
}
