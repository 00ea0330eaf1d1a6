// What stands on the land, in flat colours. Panes and fires have no blue at all: they shine once the sun is low.
#shader Wilds/Thing
#queue opaque
#keywords _SNOW _GROUND _FLAT _SUN_SHADOWS _SUN_CASCADES
#property _LandTones texture white

#pass UniversalForward
#cull back
#vertex
#include lighting
FACE out vec3 tint;
#ifdef _GROUND
uniform sampler2D _LandTones;
#endif
void main()
{
    vec3 world = toWorld(Position);
    tint = Color.rgb;
#ifdef _GROUND
    vec2 tile = world.xz / vec2(6.9282, 6.0);
    tint *= textureLod(_LandTones, (tile + vec2(0.25, 0.5)) / 1500.0, 0.0).rgb;
#endif
    light(world, normalToWorld(Normal));
    gl_Position = toClip(world);
}
#fragment
#include lighting
FACE in vec3 tint;
out vec4 result;

void main()
{
    vec3 color = tint;
#ifdef _SNOW
    color = mix(color, vec3(0.95, 0.97, 0.99), step(0.45, facing.y) * 0.92);
#endif
    if (tint.b < 0.004 && tint.r > 0.9)
    {
        float evening = smoothstep(0.55, 0.42, SunDirection.y);
        result = vec4(fogged(mix(lit(vec3(0.36, 0.42, 0.48)), vec3(1.0, 0.80, 0.42), evening)), 1.0);
        return;
    }
    result = vec4(fogged(lit(color)), 1.0);
}

#pass ShadowCaster
#cull back
#vertex
void main() { gl_Position = toClip(toWorld(Position)); }
#fragment
void main() { }
