// Marks on the ground where a skill will land: a disc, or the part of one that _Angle opens, with a bright edge as wide around all of them.
// Squares have _Angle 0.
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
flat out vec2 size;
// Beside the fighting ground the land rises, at most as much as this (FightArt.Height). The mark lies on it.
float hill(vec2 at)
{
    float far = length(max(abs(at - vec2(0.0, 3.0)) - vec2(24.0, 33.0), 0.0));
    return far * far * 0.0084 + min(1.0, far / 4.0) * 1.3;
}
void main()
{
    place = Uv0.xy * 2.0 - 1.0;
    size = 5.0 * vec2(length(CopyX.xyz), length(CopyZ.xyz));
    vec3 world = toWorld(Position);
    world.y += hill(world.xz);
    gl_Position = toClip(world);
}
#fragment
uniform vec4 _Color;
uniform float _Angle;
in vec2 place;
flat in vec2 size;
out vec4 result;
void main()
{
    vec2 sides = (1.0 - abs(place)) * size;
    float inside = _Angle > 0.0 ? (1.0 - length(place)) * size.x : min(sides.x, sides.y);
    float pixel = fwidth(inside);
    if (inside < 0.0 || (_Angle > 0.0 && degrees(abs(atan(place.x, place.y))) > _Angle * 0.5))
        discard;
    float edge = 1.0 - smoothstep(0.4 - pixel, 0.4, inside);
    float glow = exp(-inside * 0.55);
    result = vec4(mix(_Color.rgb, vec3(1.0), 0.45 * edge), mix(_Color.a * (0.45 + 0.75 * glow), 0.95, edge) * smoothstep(0.0, pixel, inside));
}
