// The ground of the hex map, and the banks that are cut into it. A piece's picture has the ground's colour and, in alpha, the way to the
// water's edge. The ground is flat: where the view passes below that edge, it meets the bank, the foam or, where nothing is drawn, the water.
#shader URP/TerrainObject
#queue opaque
#keywords _BANK _SUN_SHADOWS _SUN_CASCADES
#property _SplatTex texture white
#property _NormalRGTex texture flat
#property _Layer0_ST vector 1 1 0 0
#property _Layer1_ST vector 1 1 0 0
#property _Layer2_ST vector 1 1 0 0
#property _Layer3_ST vector 1 1 0 0
#property _BumpScale float 1.8
#property _BumpScale0 float 1
#property _BumpScale1 float 1
#property _BumpScale2 float 1
#property _BumpScale3 float 1
#property _NormalTilingFar float 1.8
#property _SunDirection vector 0 1 0 0
#property _TerrainBlockST vector 500 500 0 0
#property _HolesMask float 255

#pass UniversalForward
#cull off
#stencil ref 0 test equal read [_HolesMask] write 0
#shared
const float PieceSize = 500.0;
const vec2 Inside = vec2(124.0, 2.0) / 128.0;   // the part of the picture that belongs to the piece, and its margin

#vertex
#include lighting
out vec3 place;
out vec2 uv;
void main()
{
    place = toWorld(Position);
#ifdef _BANK
    uv = (place.xz - floor(CopyOrigin.xz / PieceSize) * PieceSize) / PieceSize * Inside.x + Inside.y;
#else
    uv = Uv0.xy;
#endif
    light(place, vec3(0.0, 1.0, 0.0));
#ifdef _SUN_SHADOWS
    receives = 1.0;   // whatever the renderer says: trees without shadows would float
#endif
    gl_Position = toClip(place);
}
#fragment
#include lighting
uniform sampler2D _SplatTex;
in vec3 place;
in vec2 uv;
out vec4 result;

float toWater(vec2 at) { return blended(_SplatTex, at).a * 16.0 - 8.0; }

// Each face of the ground has one colour, as all things on it have: that of its middle.
vec3 groundColor()
{
    const float Face = 3.4;
    vec2 at = place.xz + sin(place.zx * 0.31 + sin(place.xz * 0.17) * 1.3) * 1.1;
    vec2 slanted = vec2(at.x - at.y * 0.57735, at.y * 1.1547) / Face;
    vec2 cell = floor(slanted), part = slanted - cell;
    float upper = step(1.0, part.x + part.y);
    vec2 middle = (cell + (1.0 + upper) / 3.0) * Face;
    middle = vec2(middle.x + middle.y * 0.5, middle.y * 0.866025);
    vec3 color = textureLod(_SplatTex, uv + (middle - at) / PieceSize * Inside.x, 0.0).rgb;
    return color * (0.955 + 0.09 * luckOf(cell * 2.0 + upper));
}

void main()
{
    vec3 color = groundColor();
#ifdef _BANK
    color = mix(color, vec3(0.62, 0.50, 0.36), step(place.y, -0.05) * 0.6);
#else
    float edge = toWater(uv);
    // A lighter rim where the grass ends.
    color *= 1.0 + 0.07 * step(edge, 0.55);
    if (edge < 0.0)
    {
        // One unit below the ground the view has gone on that far.
        vec3 view = place - CameraPosition.xyz;
        float below = toWater(uv + view.xz / max(-view.y, 1.0) / PieceSize * Inside.x);
        float wave = sin(Times.x * 0.9 + place.x * 0.21 + sin(place.z * 0.17) * 2.0) * 0.22;
        if (below < -2.6 - wave)
            discard;
        // As soft as a pixel is wide.
        float soft = 1.0 / (0.02 + length(view) * 0.0009);
        vec3 water = mix(vec3(0.47, 0.76, 0.84), vec3(0.88, 0.96, 0.96), clamp((below + 1.05 - wave * 0.6) * soft + 0.5, 0.0, 1.0));
        color = mix(color, vec3(0.60, 0.47, 0.33), 0.62) * (0.86 + 0.2 * clamp((below + 0.25) * soft + 0.5, 0.0, 1.0));
        color = mix(water, color, clamp((below + 0.8) * soft + 0.5, 0.0, 1.0));
    }
#endif
    result = vec4(fogged(lit(color)), 1.0);
}
