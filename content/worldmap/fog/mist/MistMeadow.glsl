// A meadow that is damp and shaded where banks of mist lie on it.
#shader World/Mist Meadow
#queue opaque
#keywords _SUN_SHADOWS _SUN_CASCADES
#property _Color color 1 1 1 1

#pass UniversalForward
#vertex
#include lighting
uniform mat4 _FogAreaMaskMatrix;
out vec2 inMask;
void main()
{
    vec3 world = toWorld(Position);
    inMask = (_FogAreaMaskMatrix * vec4(world, 1.0)).xy * 0.5 + 0.5;
    light(world, normalToWorld(Normal));
    gl_Position = toClip(world);
}
#fragment
#include lighting
uniform vec4 _Color;
uniform sampler2D _MaskTex;   // white under mist
in vec2 inMask;
out vec4 result;
void main()
{
    float damp = max(abs(inMask.x - 0.5), abs(inMask.y - 0.5)) < 0.5 ? texture(_MaskTex, inMask).r : 0.0;
    result = vec4(fogged(lit(mix(_Color.rgb, vec3(0.33, 0.50, 0.47), damp * 0.75))), 1.0);
}
