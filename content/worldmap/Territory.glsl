// The alliances' land on the world map: their colours over the ground, a line where two of them meet, and the provinces' own borders
// from nearby. What stands on the land is drawn after it. The game paints the pictures, one pixel for a tile. Land where armies stand has
// stripes instead.
#shader World/Territory
#queue 2005
#keywords _STRIPES
#moves-vertices
#property _LandHeights texture black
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
uniform sampler2D _AreaImage;    // pieces of borders: shares of 27 in red and green
uniform sampler2D _ColorImage;   // clear where nobody owns the land
uniform vec4 _DefaultColor;
uniform int _HideDefaultColor;
uniform float _lineWidth;        // share of a tile
in vec2 cell;
out vec4 result;

// What each piece draws, a bit for each of the eight directions, clockwise from the upper side.
const int Pieces[28] = int[28](0, 65, 5, 80, 20, 69, 84, 81, 21, 4, 16, 64, 1, 8, 32, 128, 2, 170, 130, 10, 40, 160, 34, 136, 138, 42, 168, 162);

vec4 owner(vec2 place) { return texelFetch(_ColorImage, clamp(ivec2(floor(place)), ivec2(0), textureSize(_ColorImage, 0) - 1), 0); }

float line(int pieces, vec2 at)
{
    float away = 1.0;
    vec2 other = 1.0 - at;
    if ((pieces & 1) != 0) away = min(away, other.y);
    if ((pieces & 4) != 0) away = min(away, other.x);
    if ((pieces & 16) != 0) away = min(away, at.y);
    if ((pieces & 64) != 0) away = min(away, at.x);
    if ((pieces & 2) != 0) away = min(away, length(other));
    if ((pieces & 8) != 0) away = min(away, length(vec2(other.x, at.y)));
    if ((pieces & 32) != 0) away = min(away, length(at));
    if ((pieces & 128) != 0) away = min(away, length(vec2(at.x, other.y)));
    return away;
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
    vec4 own = owner(cell);
    float size = log2(max(CameraPosition.y, 200.0) / 280.0), width = exp2(floor(size));
    result = vec4(own.rgb, own.a < 0.01 ? 0.0 : 0.12 + 0.45 * mix(stripes(width), stripes(width * 2.0), fract(size)));
}
#else
void main()
{
    vec4 own = owner(cell);
    bool isFree = own.a < 0.01;
    vec3 color = isFree ? _DefaultColor.rgb : own.rgb;
    float cover = isFree && _HideDefaultColor != 0 ? 0.0 : 0.22;
    // Two pixels of each side's colour where owners change, however far the land is.
    vec2 wide = fwidth(cell) * 2.0;
    vec4 east = owner(cell + vec2(wide.x, 0.0)), west = owner(cell - vec2(wide.x, 0.0)), north = owner(cell + vec2(0.0, wide.y)), south = owner(cell - vec2(0.0, wide.y));
    if (!isFree && (own != east || own != west || own != north || own != south))
        cover = 0.95;
    vec2 codes = floor(texelFetch(_AreaImage, ivec2(cell), 0).rg * 27.0 + 0.5);
    float pixel = max(wide.x, wide.y) * 0.5;
    float border = clamp((_lineWidth - line(Pieces[int(codes.x)] | Pieces[int(codes.y)], fract(cell))) / pixel + 0.5, 0.0, 1.0) * clamp(1.2 - pixel * 4.0, 0.0, 1.0);
    result = vec4(mix(color, color * 0.55, border), max(cover, border * 0.7));
}
#endif
