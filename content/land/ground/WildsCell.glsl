// The outline of a cell, and what lights it up.
#shader Wilds/Cell
#queue transparent
#property _Color color 1 1 1 1
#property _Alpha float 1
#property _Line float 0.12
#property _Fill float 0
#property _Strength float 1

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#offset -2 -2
#vertex
out vec2 corner;
out float far;
void main()
{
    vec3 world = toWorld(Position);
    corner = (Uv0.xy - 0.5) * vec2(6.9282, 8.0);
    far = distance(world, CameraPosition.xyz);
    gl_Position = toClip(world);
}
#fragment
uniform vec4 _Color;
uniform float _Alpha, _Line, _Fill, _Strength;
in vec2 corner;
in float far;
out vec4 result;

void main()
{
    vec2 at = abs(corner);
    float inward = 3.4641 - max(at.x, at.x * 0.5 + at.y * 0.866025);
    float soft = max(fwidth(inward), 0.001);
    float border = clamp((_Line - inward) / soft + 0.5, 0.0, 1.0);
    float shade = mix(_Fill * (1.0 - 0.35 * clamp(inward / 3.4641, 0.0, 1.0)), 1.0, border);
    float fade = _Fill > 0.0 ? 1.0 : clamp(1.6 - far / 190.0, 0.0, 1.0);
    result = vec4(_Color.rgb, min(_Color.a * _Alpha * _Strength * shade * fade, 1.0));
}
