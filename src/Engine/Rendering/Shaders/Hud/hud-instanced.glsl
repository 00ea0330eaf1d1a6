// The instanced head-up display. Each copy of the mesh "NineQuads" is up to nine pictures or nine letters, told by 32 numbers:
// _Param1 holds the first 16, _Param2 the others, and many of them are two halves in one.
//   0 to 8    lower left corner of each quad             16 to 24  its width and height
//   9 to 13   its number in the mapping + 1; 0: hidden   25 to 27  pictures: axis, end and part that is filled; letters: -, -, margin
//   14, 15    place of the whole in the world's units    28        its angle
//   29        1 for letters                              30, 31    red and green, blue and alpha
// A pixel of a mapping texture is where a picture or letter lies in its atlas: left, bottom, width, height in pixels.
#shader HUD/Instanced
#queue transparent
#moves-vertices
#property _AtlasTex texture clear
#property _AtlasWidth int 1
#property _AtlasHeight int 1
#property _AtlasMappingTex texture clear
#property _AtlasMappingWidth int 1
#property _AtlasMappingHeight int 1
#property _MainTex texture clear
#property _TextureWidth int 1
#property _TextureHeight int 1
#property _FontMappingTex texture clear
#property _FontMappingWidth int 1
#property _FontMappingHeight int 1
#property _Param1 matrix instanced
#property _Param2 matrix instanced

#pass UniversalForward
#blend alpha
#cull off
#depth test always write off
#vertex
uniform float _AtlasWidth, _AtlasHeight, _AtlasMappingWidth, _TextureWidth, _TextureHeight, _FontMappingWidth;
uniform sampler2D _AtlasMappingTex, _FontMappingTex;
out vec2 uv;
out vec4 tint;
flat out float isText;

uint first(int index) { return _Param1Bits(index >> 2)[index & 3]; }

vec4 find(sampler2D mapping, float width, float number)
{
    float row = floor((number + 0.5) / width);
    return texelFetch(mapping, ivec2(number - row * width, row), 0);
}

void main()
{
    int quad = int(Position.z);
    vec2 corner = Position.xy;
    vec2 numbers = halves(first(9 + (quad >> 1)));
    float number = ((quad & 1) == 0 ? numbers.x : numbers.y) - 1.0;
    uvec4 sizes = _Param2Bits(quad >> 2), last = _Param2Bits(3);
    vec4 kind = uintBitsToFloat(_Param2Bits(2)), look = uintBitsToFloat(last);
    vec2 place = halves(first(quad)) + halves(sizes[quad & 3]) * corner;
    isText = look.y;
    if (isText > 0.5)
    {
        vec4 letter = find(_FontMappingTex, _FontMappingWidth, number);
        uv = (letter.xy - kind.w + (letter.zw + 2.0 * kind.w) * corner) / vec2(_TextureWidth, _TextureHeight);
    }
    else
    {
        // Nothing filled is as good as all: the quad itself has no size then.
        vec2 part = vec2(1.0);
        if (kind.w > 0.0)
            part[int(kind.y)] = kind.w;
        vec4 picture = find(_AtlasMappingTex, _AtlasMappingWidth, number);
        uv = (picture.xy + picture.zw * ((1.0 - part) * kind.z + part * corner)) / vec2(_AtlasWidth, _AtlasHeight);
        place *= 0.01;   // a hundred units of a canvas are one of the world
    }
    tint = vec4(halves(last.z), halves(last.w));
    float sine = sin(look.x), cosine = cos(look.x);
    place = vec2(cosine * place.x - sine * place.y, sine * place.x + cosine * place.y);
    place += vec2(uintBitsToFloat(first(14)), uintBitsToFloat(first(15)));
    // Whichever way the camera looks, the whole faces it.
    vec3 facing = vec3(View[0][0], View[1][0], View[2][0]) * place.x + vec3(View[0][1], View[1][1], View[2][1]) * place.y;
    gl_Position = number < 0.0 ? vec4(2.0, 2.0, 2.0, 1.0) : toClip(toWorld(facing));
}
#fragment
uniform sampler2D _AtlasTex, _MainTex;
in vec2 uv;
in vec4 tint;
flat in float isText;
out vec4 result;
void main() { result = (isText > 0.5 ? texture(_MainTex, uv) : texture(_AtlasTex, uv)) * tint; }
