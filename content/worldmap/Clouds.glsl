// Clouds from above: heaps of domes in flat steps of light, which dissolve from their valleys on, and their shadow on the land beside them.
// They lie as a sheet over land that nobody has explored. A _SINGLE one drifts alone, or belongs to a group that parts.
#shader World/Clouds
#queue transparent
#moves-vertices
#keywords _TILES _SINGLE
#property _Heaps texture black
#property _MaskTex texture black
#property _MaskTexAlpha texture clear
#property _CloudColor color 1 1 1 1
#property Cluster_ColorExposureDisslove vector 0 0 0 0 instanced

#pass UniversalForward
#blend premultiplied
#cull off
#depth test always write off
#vertex
uniform vec4 _ClusterCloudDissloveDir;
out vec3 world;
out vec2 part;          // of the sheet, from 0 to 1; of a single cloud from its middle on, and 1 where it ends
flat out vec4 sheet;    // its middle and its sides
flat out vec3 heaping;  // how far the small heaps have sunk into the large ones, how wide the picture of them is, and how dark their shadow
flat out vec2 look;     // how thick a single cloud is, and how bright

void main()
{
    world = toWorld(Position);
    part = Uv0.xy;
    sheet = vec4(CopyOrigin.xz, vec2(CopyX.x, CopyZ.z) * 10.0);
    // Heaps grow as the camera rises.
    float size = log2(max(CameraPosition.y, 200.0) * 0.5);
    heaping = vec3(fract(size) * 2.0 - 1.0, exp2(floor(size)), 0.4);
#ifdef _SINGLE
    // Struck by something it flashes. While it dissolves, it drifts aside. It also goes where it would hide the view, or be a speck in it.
    vec4 values = Cluster_ColorExposureDisslove;
    float side = dot(CopyOrigin.xz - CameraPosition.xz, vec2(_ClusterCloudDissloveDir.z, -_ClusterCloudDissloveDir.x)) < 0.0 ? -1.0 : 1.0;
    float drift = side * sheet.z * 0.5 * values.y * values.y;
    world.x += drift;
    sheet.x += drift;
    part = (part - 0.5) * 2.6;
    heaping.yz *= 0.5;
    float above = CameraPosition.y - CopyOrigin.y;
    look = vec2(1.5 * (1.0 - values.y) * clamp(min(above / 400.0 - 0.5, 1.6 - above / 6000.0), 0.0, 1.0), values.x);
    gl_Position = look.x > 0.0 ? toClip(world) : vec4(0.0, 0.0, 2.0, 1.0);
#else
    gl_Position = toClip(world);
#endif
}
#fragment
uniform sampler2D _Heaps;   // how much light a place gets, and how high it lies
in vec3 world;
in vec2 part;
flat in vec4 sheet;
flat in vec3 heaping;
flat in vec2 look;
out vec4 result;

// 1 above zero, with an edge that is as soft as a pixel.
float soft(float above) { return clamp(above / clamp(fwidth(above), 0.001, 0.1) + 0.5, 0.0, 1.0); }

// Bent a little, or one would see that the picture comes again and again.
vec2 heaps(vec2 place) { return texture(_Heaps, place + sin(place.yx * 0.6) * 0.22).rg; }

// How thick the clouds are at a place, which way that falls away, a place that drifts with them, and what they are tinted with.
vec4 clouds(float thick, vec2 fall, vec2 place, vec4 tint)
{
    place = vec2(place.x, -place.y) / heaping.y;
    vec2 heap = heaps(place), large = heaps(place * 0.5);
    heap.g -= max(heaping.x, 0.0);
    large.g -= max(-heaping.x, 0.0);
    heap = large.g > heap.g ? large : heap;
    float over = thick - clamp(1.2 - heap.g * 0.9, 0.3, 0.95), cover = soft(over) * tint.a;
    // Where they end they turn down, or they would look cut off.
    float light = (heap.r + min(dot(fall, vec2(-0.6, 0.7)), 0.0) - max(0.4 - over * 2.5, 0.0)) * 5.0, next = floor(light + 0.5);
    light = (next - 1.0 + soft(light - next)) / 4.0;
    vec3 color = mix(vec3(0.58, 0.68, 0.86), vec3(1.0, 0.99, 0.97), clamp(light, 0.0, 1.0)) * tint.rgb;
    float shadow = smoothstep(0.05, 0.6, thick + dot(fall, vec2(0.8, -0.8))) * heaping.z;
    return vec4(mix(vec3(0.14, 0.24, 0.42) * shadow, color, cover), mix(shadow, 1.0, cover));
}

#ifdef _SINGLE
void main()
{
    vec4 tint = vec4(1.0 + look.y * vec3(0.5, 0.42, 0.2), 1.0);
    result = clouds(look.x * (1.0 - length(part)), part * 0.3 * look.x, world.xz - sheet.xy + sheet.zw * 9.0, tint);
}
#else
uniform sampler2D _MaskTex;
uniform vec4 _CloudColor;

#ifdef _TILES
uniform sampler2D _MaskTexAlpha;   // half where clouds lie; the other mask has what is highlighted
float thickness(vec2 at) { return texture(_MaskTexAlpha, at).a * 3.0 - 0.5; }
vec2 shown() { return part; }
#else
uniform sampler2D _CameraDepthTexture;
float thickness(vec2 at) { return texture(_MaskTex, at).r * 1.4 - 0.08; }

// Which land a pixel shows is told by the depth behind the sheet, so that clouds wrap around hills and leave the towers before them clear.
vec2 shown()
{
    vec3 way = world - CameraPosition.xyz;
    float behind = eyeDistance(texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r);
    // Never farther than the sheet: while the land for another height is on its way, there may be nothing behind it.
    return (CameraPosition.xz + way.xz * min(behind / dot(way, CameraForward.xyz), 1.0) - sheet.xy) / sheet.zw + 0.5;
}
#endif

void main()
{
    // Bent a little, or the mask's squares would show. Looks to four sides make a broad edge.
    vec2 squares = vec2(textureSize(_MaskTex, 0)), at = shown() * squares;
    at = (at + (sin(at.yx * 1.1) + sin(at.yx * 0.7 + 2.0)) * 0.35) / squares;
    vec2 aside = 1.3 / squares;
    vec4 around = vec4(thickness(at - aside), thickness(at + vec2(aside.x, -aside.y)), thickness(at + vec2(-aside.x, aside.y)), thickness(at + aside));
    float thick = dot(around, vec4(0.25));
    vec2 fall = vec2(dot(around, vec4(0.16, -0.16, 0.16, -0.16)), dot(around, vec4(0.16, 0.16, -0.16, -0.16)));
    vec4 tint = _CloudColor;
#ifdef _TILES
    tint.rgb = mix(tint.rgb, vec3(1.0, 0.93, 0.72), texture(_MaskTex, at).a);
#endif
    result = clouds(thick, fall, world.xz + vec2(1.4, 0.6) * Times.x, tint);
}
#endif
