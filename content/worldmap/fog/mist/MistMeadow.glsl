// A meadow that is damp and shaded where banks of mist lie on it.
#shader World/Mist Meadow
#queue opaque
#keywords _SUN_SHADOWS _SUN_CASCADES
#property _Color color 1 1 1 1

#pass UniversalForward
#vertex
#include lighting
uniform mat4 _FogAreaMaskMatrix;
out vec2 inMask, place;
void main()
{
    vec3 world = toWorld(Position);
    place = world.xz;
    inMask = (_FogAreaMaskMatrix * vec4(world, 1.0)).xy * 0.5 + 0.5;
    light(world, normalToWorld(Normal));
    gl_Position = toClip(world);
}
#fragment
#include lighting
uniform vec4 _Color;
uniform sampler2D _MaskTex;   // white under mist
in vec2 inMask, place;
out vec4 result;

// Flat faces as in the city, each a little lighter or darker than the next one, in patches of lush and of dry grass.
vec3 meadow()
{
    const float Face = 15.0;
    vec2 at = place + sin(place.yx * 0.07 + sin(place * 0.04) * 1.3) * 4.5;
    vec2 slanted = vec2(at.x - at.y * 0.57735, at.y * 1.1547) / Face;
    vec2 cell = floor(slanted), part = slanted - cell;
    float upper = step(1.0, part.x + part.y);
    vec2 middle = cell + upper * 0.33;
    float dry = sin(middle.x * 0.43 + sin(middle.y * 0.31) * 1.6) * sin(middle.y * 0.37 + middle.x * 0.16 + 1.0);
    vec3 color = mix(_Color.rgb, dry > 0.0 ? vec3(0.70, 0.76, 0.42) : vec3(0.42, 0.65, 0.36), abs(dry) * 0.55);
    return color * (0.94 + 0.12 * luckOf(cell * 2.0 + upper));
}

void main()
{
    float damp = max(abs(inMask.x - 0.5), abs(inMask.y - 0.5)) < 0.5 ? texture(_MaskTex, inMask).r : 0.0;
    result = vec4(fogged(lit(mix(meadow(), vec3(0.33, 0.50, 0.47), damp * 0.75))), 1.0);
}
