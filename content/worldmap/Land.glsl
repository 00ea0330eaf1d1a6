// The land of the world map, and what stands on it. Both take their heights from the same pictures, one pixel for a tile, so that a
// mesh serves at every place and on every level of detail. Mountains grow as the camera rises, or they would look flat from afar.
#shader World/Land
#queue opaque
#moves-vertices
#keywords _GROUND _PAINTED
#property _LandHeights texture black
#property _LandPaint texture white
#property _LandLines texture grey

#pass UniversalForward
#cull off
#vertex
#include lighting
uniform sampler2D _LandHeights;

const float Tile = 10.0;

// World units for a height of one tile's width.
float relief() { return clamp(4.5 * pow(CameraPosition.y / 500.0, 0.45), 4.5, 26.0); }

float tileHeight(ivec2 tile)
{
    vec2 parts = texelFetch(_LandHeights, clamp(tile, ivec2(0), textureSize(_LandHeights, 0) - 1), 0).rg;
    return (parts.r * 256.0 + parts.g) * (255.0 / 65535.0) * 24.0 - 4.0;
}

float landHeight(vec2 place)
{
    vec2 at = place / Tile - 0.5;
    ivec2 tile = ivec2(floor(at));
    vec2 part = at - vec2(tile);
    return mix(mix(tileHeight(tile), tileHeight(tile + ivec2(1, 0)), part.x), mix(tileHeight(tile + ivec2(0, 1)), tileHeight(tile + ivec2(1, 1)), part.x), part.y);
}

#ifdef _GROUND
uniform sampler2D _LandPaint;
flat out vec3 face;
out vec2 uv;
out float depth;

void main()
{
    vec3 world = toWorld(Position);
    float height = landHeight(world.xz);
#ifndef _PAINTED
    // Ashore each corner lies between two of the next row and a little aside, and the rows wind, or the faces would show a grid.
    vec2 aside = vec2(luckOf(round(world.xz)) + mod(Position.z, 2.0), luckOf(round(world.zx) + 7.0)) * 0.5 - vec2(0.5, 0.25) + sin(world.zx * 0.06) * 0.5;
    world.xz += aside * CopyX.x * clamp(height * 8.0, 0.0, 1.0);
    height = landHeight(world.xz);
#endif
    depth = max(-height, 0.0);
    world.y += max(height, 0.0) * relief();
    uv = world.xz / (Tile * vec2(textureSize(_LandPaint, 0)));
    // Each face takes the colour of the tile at its last corner, a little lighter or darker than its neighbour.
    face = textureLod(_LandPaint, uv, 0.0).rgb * (0.975 + 0.05 * luckOf(round(world.xz)));
    light(world, vec3(0.0, 1.0, 0.0));
    gl_Position = toClip(world);
}
#else
FACE out vec3 tint;

void main()
{
    vec3 world = toWorld(Position);
    world.y += max(landHeight(CopyOrigin.xz), 0.0) * relief();
    tint = Color.rgb;
    light(world, normalToWorld(Normal));
    gl_Position = toClip(world);
}
#endif
#fragment
#include lighting
out vec4 result;

#ifdef _GROUND
uniform sampler2D _LandPaint;
uniform sampler2D _LandLines;   // distances in tiles to river, road and shore; alpha tells where a road's are right
flat in vec3 face;
in vec2 uv;
in float depth;

// How much a distance grows from one pixel to the next.
float perPixel(float distance) { return max(fwidth(distance), 0.001); }

// 1 inside of the line, with a soft edge.
float inside(float distance, float edge) { return clamp(0.5 - distance / edge, 0.0, 1.0); }

void main()
{
#ifdef _PAINTED
    // Bent a little, or fields and woods would show the squares of the picture.
    vec2 tile = uv * vec2(textureSize(_LandPaint, 0));
    vec2 bend = sin(tile.yx * 2.3 + sin(tile * 1.7) * 1.6) * 0.4;
    vec3 color = texture(_LandPaint, uv + bend / vec2(textureSize(_LandPaint, 0))).rgb;
    vec4 lines = texture(_LandLines, uv);
#else
    vec3 color = face;
    vec4 lines = blended(_LandLines, uv);
#endif
    lines = (lines - 0.5) * 4.0;
    // Lines broaden from afar, or they couldn't be seen; roads then fade, so that the rivers stay clear.
    float widen = clamp(CameraPosition.y / 24000.0, 0.0, 0.5);
    float roads = clamp(CameraPosition.y / 9000.0, 0.15, 0.4);
    color = mix(color, vec3(0.87, 0.76, 0.56), inside(abs(lines.g) - roads, perPixel(lines.g)) * clamp(4.0 - lines.a * 4.0, 0.0, 1.0) * clamp(1.5 - CameraPosition.y / 9000.0, 0.0, 1.0));
    float river = lines.r - widen;
    color *= 1.0 - inside(river - 0.12, perPixel(river)) * (0.14 - widen * 0.07);
    // One shore lies around rivers, lakes and the sea together, with rounded corners where they meet.
    float meet = max(1.5 - abs(river - lines.b), 0.0);
    float shore = min(river, lines.b) - meet * meet / 6.0;
    float edge = perPixel(shore);
    // Lakes and the sea grow deeper in steps, and foam lies along their shore. Rivers are of one colour.
    float deep = min(depth * 0.42 + clamp(lines.b * -0.08, 0.0, 0.16), 1.0);
    vec3 water = mix(vec3(0.42, 0.74, 0.83), vec3(0.17, 0.43, 0.62), floor(deep * 14.0 + 0.5) / 14.0);
    water = mix(water, vec3(0.90, 0.97, 0.97), inside(abs(shore + 0.16) - 0.07 - widen * 0.1, edge) * 0.75);
    water = mix(vec3(0.33, 0.66, 0.80), water, clamp(0.8 - lines.b * 1.5, 0.0, 1.0));
    color = mix(color, water, inside(shore, edge));
    result = vec4(fogged(lit(color)), 1.0);
}
#else
FACE in vec3 tint;
void main() { result = vec4(fogged(lit(tint)), 1.0); }
#endif
