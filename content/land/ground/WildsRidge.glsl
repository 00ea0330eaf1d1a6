// Hills and mountains. One flat patch serves for all of them: it takes its heights from a picture with one pixel for a tile, so that ridges
// run on from patch to patch. Where the picture has no height the patch lies below the ground.
#shader Wilds/Ridge
#queue opaque
#moves-vertices
#keywords _SUN_SHADOWS _SUN_CASCADES
#property _LandRise texture black
#property _LandTones texture white
#shared
const vec2 Cell = vec2(6.9282, 6.0);

#pass UniversalForward
#cull off
#vertex
#include lighting
uniform sampler2D _LandRise, _LandTones;
out vec3 place;
flat out vec3 tint;

float riseAt(int column, int row)
{
    return texelFetch(_LandRise, clamp(ivec2(column, row), ivec2(0), textureSize(_LandRise, 0) - 1), 0).r * 42.5;
}

float alongRow(float x, int row)
{
    x -= float(row & 1) * 0.5;
    return mix(riseAt(int(floor(x)), row), riseAt(int(floor(x)) + 1, row), fract(x));
}

// Moved a little, or one would see the rows of corners.
vec3 risen(vec3 world)
{
    uvec2 c = uvec2(ivec2(round(world.xz * 4.0)) + 400000);
    uint h = c.x * 374761393u + c.y * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    h ^= h >> 16;
    vec3 luck = vec3(uvec3(h, h >> 8, h >> 16) & 255u) / 255.0 - 0.5;
    vec2 at = world.xz / Cell;
    float height = mix(alongRow(at.x, int(floor(at.y))), alongRow(at.x, int(floor(at.y)) + 1), fract(at.y)) - 1.25;
    height = height > 0.0 ? height * (1.0 + luck.y * min(0.12, height * 0.03)) : -0.4;
    return vec3(world.x + luck.x * 1.5, height, world.z + luck.z * 1.4);
}

void main()
{
    vec3 world = toWorld(Position);
    place = risen(world);
    vec3 tone = textureLod(_LandTones, (world.xz / Cell + vec2(0.25, 0.5)) / 1500.0, 0.0).rgb;
    float grain = fract(sin(dot(world.xz, vec2(12.9898, 78.233))) * 43758.5453);
    // The foot has the land's own colour. Snow lies on the tops, and reaches lower here and there.
    vec3 rock = mix(vec3(0.65, 0.61, 0.55), vec3(0.60, 0.565, 0.51), grain);
    tint = mix(tone * (0.97 + 0.08 * grain), rock, smoothstep(3.4, 6.5, place.y + grain));
    tint = mix(tint, vec3(0.84, 0.87, 0.92), step(12.5 + grain * 1.6, place.y));
    light(place, vec3(0.0, 1.0, 0.0));
    gl_Position = toClip(place);
}
#fragment
#include lighting
in vec3 place;
flat in vec3 tint;
out vec4 result;

void main()
{
    vec3 normal = normalize(cross(dFdx(place), dFdy(place)));
    normal *= sign(normal.y);
    vec3 ambient = mix(AmbientSide.rgb, AmbientSky.rgb, normal.y);
    result = vec4(fogged(tint * (ambient + SunColor.rgb * max(dot(normal, SunDirection.xyz), 0.0) * sunReaching())), 1.0);
}
