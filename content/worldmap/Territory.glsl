// The alliances' land on the world map: their colours over the ground, a line on their side of each border, and the provinces' own borders
// from nearby. Lakes and the sea belong to nobody. What stands on the land is drawn after it. The game paints the owners, one pixel for a
// tile. Land where armies stand has stripes instead.
#shader World/Territory
#queue 2005
#keywords _STRIPES
#moves-vertices
#property _LandHeights texture black
#property _LandLines texture grey
#property _GridImage texture black
#property _AreaImage texture black
#property _ColorImage texture clear
#property _LineImage texture black
#property _DefaultColor color 0.25 0.45 0.47 1
#property _HideDefaultColor int 1
#property _SchemeType int 0
#property _lineWidth float 0.06

#pass UniversalForward
#blend alpha
#depth test always write off
#vertex
uniform sampler2D _LandHeights;
out vec2 cell;

void main()
{
    vec3 world = toWorld(Position);
    cell = world.xz / 10.0;
    vec2 parts = texelFetch(_LandHeights, clamp(ivec2(cell), ivec2(0), textureSize(_LandHeights, 0) - 1), 0).rg;
    float height = (parts.r * 256.0 + parts.g) * (255.0 / 65535.0) * 24.0 - 4.0;
    // As high as World/Land has it.
    world.y += max(height, 0.0) * clamp(4.5 * pow(CameraPosition.y / 500.0, 0.45), 4.5, 26.0);
    gl_Position = toClip(world);
}
#fragment
uniform sampler2D _LandHeights;  // in blue how far a tile is from its province's border, in alpha a number that neighbours don't share
uniform sampler2D _LandLines;    // distances in tiles to river, road and shore
uniform sampler2D _ColorImage;   // clear where nobody owns the land
uniform vec4 _DefaultColor;
uniform int _HideDefaultColor;
uniform float _lineWidth;        // share of a tile
in vec2 cell;
out vec4 result;

vec4 owner(ivec2 tile) { return texelFetch(_ColorImage, clamp(tile, ivec2(0), textureSize(_ColorImage, 0) - 1), 0); }

// 1 on land, with an edge that is as soft as a pixel. Gives the way to the next river, too.
float onLand(out float river)
{
    vec2 at = cell / vec2(textureSize(_LandLines, 0)), wide = fwidth(cell);
    vec2 fromAfar = texture(_LandLines, at).rb;
    vec2 ways = ((wide.x + wide.y < 1.0 ? blended(_LandLines, at).rb : fromAfar) - 0.5) * 4.0;
    ways.x -= clamp(CameraPosition.y / 24000.0, 0.0, 0.5);   // as much broader as World/Land draws them
    river = ways.x;
    vec2 shares = clamp(ways / max(fwidth(ways), vec2(0.001)) + 0.5, 0.0, 1.0);
    return min(shares.x, shares.y);
}

// Between the middles of four tiles a border runs where their provinces hold each other the balance, which makes a smooth line.
struct Place { vec4 own; vec4 other; float away; };   // whose it is, who is beyond the nearest border, and how many tiles away that is

Place find()
{
    const float Steps = 1.5;   // tiles to the border where a province's share is 1 more
    vec2 at = cell - 0.5;
    ivec2 low = ivec2(floor(at));
    vec2 part = at - vec2(low);
    vec4 weights = vec4((1.0 - part.x) * (1.0 - part.y), part.x * (1.0 - part.y), (1.0 - part.x) * part.y, part.x * part.y), shares, signs;
    for (int i = 0; i < 4; i++)
    {
        vec2 known = texelFetch(_LandHeights, clamp(low + ivec2(i & 1, i >> 1), ivec2(0), textureSize(_LandHeights, 0) - 1), 0).ba;
        shares[i] = known.r * 2.0 - 1.0;
        signs[i] = known.g;
    }
    int best = 0;
    float most = -9.0;
    vec4 field = shares;
    for (int i = 0; i < 4; i++)
    {
        // The sea counts for whoever is there.
        vec4 isSame = min(vec4(equal(signs, vec4(signs[i]))) + vec4(equal(signs, vec4(0.0))), 1.0);
        vec4 seen = mix(-shares, shares, isSame);
        float value = signs[i] == 0.0 ? -8.0 : dot(weights, seen);
        if (value > most)
        {
            most = value;
            best = i;
            field = seen;
        }
    }
    Place place;
    place.own = owner(low + ivec2(best & 1, best >> 1));
    place.away = max(most, 0.0) * Steps;
    vec2 inwards = vec2(mix(field.y - field.x, field.w - field.z, part.y), mix(field.z - field.x, field.w - field.y, part.x));
    place.other = length(inwards) < 0.02 ? place.own : owner(ivec2(floor(cell - normalize(inwards) * (place.away + 0.9))));
    return place;
}

#ifdef _STRIPES
float stripes(float width)
{
    float at = (cell.x + cell.y) / width - Times.x * 0.12, soft = fwidth(at);
    return smoothstep(0.0, soft, fract(at)) * (1.0 - smoothstep(0.5, 0.5 + soft, fract(at)));
}

// They move slowly, and are about as wide on the screen from every height.
void main()
{
    float river;
    vec4 own = find().own;
    float size = log2(max(CameraPosition.y, 200.0) / 280.0), width = exp2(floor(size));
    result = vec4(own.rgb, own.a < 0.01 ? 0.0 : onLand(river) * (0.12 + 0.45 * mix(stripes(width), stripes(width * 2.0), fract(size))));
}
#else
vec4 paint(vec4 own, vec4 other, float away, float pixel)
{
    bool isFree = own.a < 0.01;
    vec4 color = isFree ? vec4(_DefaultColor.rgb, _HideDefaultColor != 0 ? 0.0 : 0.22) : vec4(own.rgb, 0.22);
    if (own != other)
    {
        // On each side in the colour of whom it belongs to.
        float line = clamp((clamp(pixel * 2.2, 0.14, 1.4) - away) / pixel + 0.5, 0.0, 1.0);
        return isFree ? color : mix(color, vec4(own.rgb, 0.95), line);
    }
    float border = clamp((_lineWidth - away) / pixel + 0.5, 0.0, 1.0) * clamp(1.2 - pixel * 4.0, 0.0, 1.0);
    return mix(color, vec4(color.rgb * 0.55, 0.7), border);
}

// From afar a line is broader than what is known around a border, but there tiles are too small to show.
bool isBeside(vec4 own, vec2 away)
{
    ivec2 tile = clamp(ivec2(floor(cell + away)), ivec2(0), textureSize(_LandHeights, 0) - 1);
    return owner(tile) != own && texelFetch(_LandHeights, tile, 0).a > 0.0;
}

void main()
{
    Place place = find();
    float river, land = onLand(river);
    // A border in a river lies on its banks.
    if (place.own != place.other && place.away < 1.3)
        place.away = min(place.away, max(river, 0.0));
    vec2 wide = fwidth(cell);
    float pixel = max((wide.x + wide.y) * 0.5, 0.001);
    if (pixel > 0.6 && place.own.a > 0.0)
    {
        wide *= 2.0;
        if (isBeside(place.own, vec2(wide.x, 0.0)) || isBeside(place.own, vec2(-wide.x, 0.0)) || isBeside(place.own, vec2(0.0, wide.y)) || isBeside(place.own, vec2(0.0, -wide.y)))
        {
            result = vec4(place.own.rgb, 0.95 * land);
            return;
        }
    }
    vec4 near = paint(place.own, place.other, place.away, pixel);
    // A pixel on the border itself shows a little of both sides.
    vec4 beyond = paint(place.other, place.own, place.away, pixel);
    float share = clamp(place.away / pixel + 0.5, 0.5, 1.0);
    float cover = mix(beyond.a, near.a, share);
    result = vec4(mix(beyond.rgb * beyond.a, near.rgb * near.a, share) / max(cover, 0.001), cover * land);
}
#endif
