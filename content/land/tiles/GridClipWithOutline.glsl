// Land that somebody holds: whole cells in the colour of their picture, with a line where the next cell begins.
#shader GridClipWithOutline
#queue transparent
#property _MainTex texture white

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#offset -2 -2
#vertex
out vec2 uv;
out vec2 from;     // the cell's middle
out float cover;
out float far;
void main()
{
    vec3 world = toWorld(Position);
    uv = Uv0.xy;
    from = world.xz - Uv1.xy;
    cover = Color.a;
    far = distance(world, CameraPosition.xyz);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec2 from;
in float cover;
in float far;
out vec4 result;

void main()
{
    vec2 at = abs(from);
    float inward = 3.4641 - max(at.x, at.x * 0.5 + at.y * 0.866025);
    if (inward < 0.0)
        discard;
    vec4 color = texture(_MainTex, uv);
    float line = clamp((0.16 - inward) / max(fwidth(inward), 0.001) + 0.5, 0.0, 1.0) * clamp(1.6 - far / 190.0, 0.3, 1.0);
    result = vec4(color.rgb, color.a * cover * mix(0.30, 0.75, line));
}
