// What all ways of drawing glass have in common.
#vertex
uniform vec4 _Color;
out vec4 tint;
out vec3 world, normal;
void main()
{
    world = toWorld(Position);
    normal = normalToWorld(Normal);
    tint = Color * _Color;
    gl_Position = toClip(world);
}
#fragment
uniform vec4 _Rim;
uniform sampler2D _CameraDepthTexture;
in vec4 tint;
in vec3 world, normal;
layout(location = 0) out vec4 result;

// Solid things stand before it. Layers have a depth of their own, which doesn't know them.
bool isHidden() { return gl_FragCoord.z > texelFetch(_CameraDepthTexture, ivec2(gl_FragCoord.xy), 0).r; }

vec4 shine()
{
    float edge = 1.0 - abs(dot(normalize(normal), normalize(CameraPosition.xyz - world)));
    float light = 0.75 + 0.25 * abs(dot(normalize(normal), SunDirection.xyz));
    vec4 color = vec4(tint.rgb * light, tint.a);
    return mix(color, _Rim, pow(edge, 3.0) * _Rim.a);
}
