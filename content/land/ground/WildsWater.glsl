// Water between the shores: deeper and darker in steps, with a few crests that wander over it.
#shader Wilds/Water
#queue 2010
#keywords _SUN_SHADOWS _SUN_CASCADES
#property _LandTones texture clear

#pass UniversalForward
#cull off
#vertex
#include lighting
out vec2 place;
void main()
{
    vec3 world = toWorld(Position);
    place = world.xz;
    light(world, vec3(0.0, 1.0, 0.0));
    gl_Position = toClip(world);
}
#fragment
#include lighting
uniform sampler2D _LandTones;
in vec2 place;
out vec4 result;

void main()
{
    vec2 tile = place / vec2(6.9282, 6.0);
    float far = blended(_LandTones, (tile + vec2(0.25, 0.5)) / 1500.0).a;
    // Bent, so that the steps are no rings.
    far += sin(place.x * 0.045 + sin(place.y * 0.06) * 1.7) * 0.02;
    float depth = clamp(far * 1.15, 0.0, 1.0) * 7.0;
    depth = (floor(depth) + smoothstep(0.44, 0.56, fract(depth))) / 7.0;
    vec3 color = mix(vec3(0.40, 0.72, 0.82), vec3(0.19, 0.47, 0.66), depth);
    // Crests: short arcs that come and go.
    vec2 at = place * vec2(0.085, 0.17) + vec2(Times.x * 0.05, Times.x * 0.02);
    vec2 cell = floor(at), part = fract(at) - 0.5;
    float luck = luckOf(cell);
    float shown = clamp(sin(Times.x * 0.6 + luck * 40.0) * 2.0 - 0.6, 0.0, 1.0) * step(0.55, luck);
    float arc = abs(part.y + part.x * part.x * 1.6 - 0.1);
    color = mix(color, vec3(0.80, 0.93, 0.95), step(arc, 0.055 * shown) * step(abs(part.x), 0.3 * shown));
    result = vec4(fogged(lit(color)), 1.0);
}
