// Light of sun and sky for matte surfaces. Where the light comes from is worked out for each vertex, and whether it
// arrives for each pixel: FACE marks what is the same all over a flat face.
#ifdef _SUN_CASCADES
int cascadeAt(vec3 world) { return int(dot(step(ShadowEnds.xyz, vec3(distance(world, CameraPosition.xyz))), vec3(1.0))); }
#endif

#ifdef VERTEX
FACE out vec2 facing;   // towards the sun, upwards: the cosines
out float fog;
#ifdef _LIGHTMAP
uniform vec4 _Lightmap_ST;
out vec2 lightmapUv;
#endif
#ifdef _PROBE
uniform vec4 _ProbeLight[9];
FACE out vec3 probe;
#endif
#ifdef _SUN_SHADOWS
FACE out float receives;
out vec4 shadowPlace;   // w: how much of a shadow is seen, less and less where the texture ends
#endif

void light(vec3 world, vec3 normal)
{
    vec3 n = normalize(normal);
    facing = vec2(dot(n, SunDirection.xyz), n.y);
    fog = fogAmount(world);
#ifdef _LIGHTMAP
    lightmapUv = Uv1.xy * _Lightmap_ST.xy + _Lightmap_ST.zw;
#endif
#ifdef _PROBE
    probe = max(vec3(0.0), _ProbeLight[0].rgb + _ProbeLight[1].rgb * n.y + _ProbeLight[2].rgb * n.z + _ProbeLight[3].rgb * n.x
        + _ProbeLight[4].rgb * (n.x * n.y) + _ProbeLight[5].rgb * (n.y * n.z) + _ProbeLight[6].rgb * (3.0 * n.z * n.z - 1.0)
        + _ProbeLight[7].rgb * (n.x * n.z) + _ProbeLight[8].rgb * (n.x * n.x - n.y * n.y));
#endif
#ifdef _SUN_SHADOWS
    receives = CopyOrigin.w;
    // Moved towards the sun, so that a surface doesn't shade itself. Corners of several faces have no one normal to go along.
#ifdef _SUN_CASCADES
    shadowPlace.xyz = world + SunDirection.xyz * (Shadows.w * ShadowTexels[cascadeAt(world)]);
#else
    shadowPlace.xyz = (ShadowFromWorld[0] * vec4(world + SunDirection.xyz * (Shadows.w * ShadowTexels.x), 1.0)).xyz;
#endif
    shadowPlace.w = Shadows.x * (1.0 - distance(world, CameraPosition.xyz) / Shadows.z) / 0.15;
#endif
}
#else
FACE in vec2 facing;
in float fog;
#ifdef _LIGHTMAP
uniform sampler2D _Lightmap;
in vec2 lightmapUv;
#endif
#ifdef _PROBE
FACE in vec3 probe;
#endif
#ifdef _SUN_SHADOWS
uniform sampler2DShadow _SunShadowMap;
FACE in float receives;
in vec4 shadowPlace;
#endif

// 1 = in the sun.
float sunReaching()
{
#ifdef _SUN_SHADOWS
#ifdef _SUN_CASCADES
    vec3 at = (ShadowFromWorld[cascadeAt(shadowPlace.xyz)] * vec4(shadowPlace.xyz, 1.0)).xyz;
#else
    vec3 at = shadowPlace.xyz;
#endif
#ifdef SOFTWARE
    float lit = texture(_SunShadowMap, at);
#else
    vec2 texel = vec2(Shadows.y) * 0.5;
    float lit = 0.25 * (texture(_SunShadowMap, at + vec3(-texel.x, -texel.y, 0.0)) + texture(_SunShadowMap, at + vec3(texel.x, -texel.y, 0.0))
        + texture(_SunShadowMap, at + vec3(-texel.x, texel.y, 0.0)) + texture(_SunShadowMap, at + vec3(texel.x, texel.y, 0.0)));
#endif
    return 1.0 - (1.0 - lit) * receives * clamp(shadowPlace.w, 0.0, Shadows.x);
#else
    return 1.0;
#endif
}

vec3 lit(vec3 color)
{
    vec2 seen = gl_FrontFacing ? facing : -facing;
#if defined(_LIGHTMAP)
    vec3 ambient = texture(_Lightmap, lightmapUv).rgb;
#elif defined(_PROBE)
    vec3 ambient = probe;
#else
    vec3 ambient = mix(AmbientSide.rgb, seen.y > 0.0 ? AmbientSky.rgb : AmbientGround.rgb, abs(seen.y));
#endif
    return color * (ambient + SunColor.rgb * (max(seen.x, 0.0) * sunReaching()));
}

vec3 fogged(vec3 color) { return mix(color, FogColor.rgb, fog); }
#endif
