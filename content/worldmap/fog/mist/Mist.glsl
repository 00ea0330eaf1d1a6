// A sheet of clouds over land that nobody has explored. What is open has wispy edges, and all of it drifts slowly.
#shader World/Mist
#queue transparent
#property _MaskTex texture clear
#property _MaskTexAlpha texture clear
#property _CloudColor color 1 1 1 1

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#vertex
out vec2 uv;
out vec3 world;
void main()
{
    uv = Uv0.xy;
    world = toWorld(Position);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _MaskTex;        // what is highlighted
uniform sampler2D _MaskTexAlpha;   // half where fog lies
uniform vec4 _CloudColor;
in vec2 uv;
in vec3 world;
out vec4 result;

float grain(vec2 cell) { return fract(sin(dot(mod(cell, 512.0), vec2(12.9898, 78.233))) * 43758.5453); }

float puffs(vec2 at)
{
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    return mix(mix(grain(cell), grain(cell + vec2(1, 0)), part.x), mix(grain(cell + vec2(0, 1)), grain(cell + vec2(1, 1)), part.x), part.y);
}

void main()
{
    // From the map's middle, or the numbers would be too large for fine steps.
    vec2 at = (world.xz - 3600.0) / 26.0;
    vec2 wind = vec2(0.11, 0.05) * Times.x;
    float soft = puffs(at + wind) * 0.6 + puffs(at * 2.1 - wind * 0.7 + 7.0) * 0.3 + puffs(at * 4.3 + wind) * 0.1;
    // Some looks around the place make the edge broad enough to fray.
    vec2 stride = vec2(7.0) / 7200.0;
    float fog = 0.0;
    for (int i = 0; i < 9; i++)
        fog += texture(_MaskTexAlpha, uv + stride * vec2(i % 3 - 1, i / 3 - 1)).a;
    fog = clamp(fog * 2.0 / 9.0, 0.0, 1.0);
    float cover = smoothstep(0.35, 0.65, fog + (soft - 0.5) * 2.4 * fog * (1.0 - fog));
    // Flat colours in three steps, as the rest of the land has them; darker where the edge falls away.
    float shade = floor((soft * 0.8 + fog * 0.35) * 6.0) / 6.0;
    vec3 color = mix(vec3(0.62, 0.71, 0.84), vec3(0.97, 0.98, 1.0), clamp(shade, 0.0, 1.0)) * _CloudColor.rgb;
    color = mix(color, vec3(1.0, 0.93, 0.72), texture(_MaskTex, uv).a);
    result = vec4(color, cover * _CloudColor.a);
}
