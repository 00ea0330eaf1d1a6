// Fog over provinces that nobody has explored. The sheet lies on the ground; which land a pixel shows is told by the depth behind it, so
// that fog wraps around hills and leaves the towers before it clear.
#shader World/Unexplored
#queue transparent
#property _MaskTex texture black
#property _Squares vector 50 50 0 0

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#vertex
out vec3 world;
void main()
{
    world = toWorld(Position);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _MaskTex;             // how thick the fog is: a pixel for each square
uniform sampler2D _CameraDepthTexture;
uniform vec4 _Squares;                  // a square's sides in world units
in vec3 world;
out vec4 result;

float grain(vec2 cell) { return fract(sin(dot(mod(cell, 512.0), vec2(12.9898, 78.233))) * 43758.5453); }

float puffs(vec2 at)
{
    vec2 cell = floor(at), part = smoothstep(0.0, 1.0, at - cell);
    return mix(mix(grain(cell), grain(cell + vec2(1, 0)), part.x), mix(grain(cell + vec2(0, 1)), grain(cell + vec2(1, 1)), part.x), part.y);
}

float cloud(vec2 at, vec2 wind) { return puffs(at + wind) * 0.55 + puffs(at * 2.1 - wind * 0.7 + 7.0) * 0.3 + puffs(at * 4.3 + wind) * 0.15; }

void main()
{
    vec3 way = world - CameraPosition.xyz;
    float behind = eyeDistance(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    vec3 place = CameraPosition.xyz + way * (behind / dot(way, CameraForward.xyz));
    // Puffs grow as the camera rises: two sizes at a time, one fading into the next.
    float size = log2(max(CameraPosition.y, 200.0) / 6.0);
    float scale = exp2(floor(size));
    vec2 wind = vec2(0.07, 0.03) * Times.x;
    float soft = mix(cloud(place.xz / scale, wind), cloud(place.xz / scale / 2.0, wind), fract(size));
    vec2 at = place.xz / _Squares.xy / vec2(textureSize(_MaskTex, 0));
    vec2 pixel = 0.8 / vec2(textureSize(_MaskTex, 0));
    float fog = 0.0;
    for (int i = 0; i < 9; i++)
        fog += texture(_MaskTex, at + pixel * vec2(i % 3 - 1, i / 3 - 1)).r / 9.0;
    // The sheet ends with the land; the fog thins out before.
    vec2 rim = min(at, 1.0 - at);
    fog *= smoothstep(0.004, 0.03, min(rim.x, rim.y));
    float cover = smoothstep(0.38, 0.62, fog + (soft - 0.5) * 2.6 * fog * (1.0 - fog));
    // Flat colours in steps, as the rest of the land has them; darker where the edge falls away.
    float shade = floor((soft * 0.9 + fog * 0.3) * 7.0) / 7.0;
    vec3 color = mix(vec3(0.60, 0.69, 0.82), vec3(0.96, 0.97, 1.0), clamp(shade, 0.0, 1.0));
    result = vec4(color, cover * 0.97);
}
