// Light of sun and sky for surfaces without gloss.
uniform sampler2DShadow _SunShadowMap;

vec3 ambientLight(vec3 normal)
{
    vec3 pole = normal.y > 0.0 ? AmbientSky.rgb : AmbientGround.rgb;
    return mix(AmbientSide.rgb, pole, abs(normal.y));
}

// 1 = in the sun. The place is moved along the normal, so that a surface doesn't shade itself.
float sunReaching(vec3 world, vec3 normal)
{
#ifdef _SUN_SHADOWS
    float away = distance(world, CameraPosition.xyz);
    int cascade = int(dot(step(ShadowEnds.xyz, vec3(away)), vec3(1.0)));
    vec3 at = (ShadowFromWorld[cascade] * vec4(world + normal * (Shadows.w * ShadowTexels[cascade]), 1.0)).xyz;
    vec2 texel = vec2(Shadows.y) * 0.5;
    float lit = texture(_SunShadowMap, at + vec3(-texel.x, -texel.y, 0.0)) + texture(_SunShadowMap, at + vec3(texel.x, -texel.y, 0.0))
        + texture(_SunShadowMap, at + vec3(-texel.x, texel.y, 0.0)) + texture(_SunShadowMap, at + vec3(texel.x, texel.y, 0.0));
    // Shadows fade out where the texture ends, instead of breaking off.
    float fade = clamp((away / Shadows.z - 0.85) / 0.15, 0.0, 1.0);
    return mix(1.0, lit * 0.25, Shadows.x * (1.0 - fade));
#else
    return 1.0;
#endif
}

vec3 sunLight(vec3 normal, float reaching) { return SunColor.rgb * (max(dot(normal, SunDirection.xyz), 0.0) * reaching); }
