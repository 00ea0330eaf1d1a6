// A gradient from the ground over the horizon to the zenith, with a soft sun.
#shader Sky/Gradient
#queue background
#property _TopColor color 0.24 0.46 0.78 1
#property _HorizonColor color 0.75 0.86 0.93 1
#property _GroundColor color 0.42 0.45 0.42 1
#property _SunSize range 0 0.2 0.04

#pass UniversalForward
#cull off
#depth test lessequal write off
#vertex
out vec3 ray;
void main()
{
    // At the far plane, behind everything that has been drawn.
    gl_Position = vec4(Position.xy, 1.0, 1.0);
    vec3 seen = vec3((Position.xy + vec2(Projection[2][0], Projection[2][1])) / vec2(Projection[0][0], Projection[1][1]), 1.0);
    ray = transpose(mat3(View)) * (CameraPosition.w > 0.5 ? vec3(0.0, 0.0, 1.0) : seen);
}
#fragment
uniform vec4 _TopColor;
uniform vec4 _HorizonColor;
uniform vec4 _GroundColor;
uniform float _SunSize;
in vec3 ray;
out vec4 result;
void main()
{
    vec3 direction = normalize(ray);
    float up = direction.y;
    vec3 sky = mix(_HorizonColor.rgb, _TopColor.rgb, pow(clamp(up, 0.0, 1.0), 0.55));
    sky = mix(sky, _GroundColor.rgb, smoothstep(0.0, -0.12, up));
    float near = dot(direction, SunDirection.xyz);
    float disc = smoothstep(1.0 - _SunSize * _SunSize, 1.0 - _SunSize * _SunSize * 0.6, near);
    float glow = pow(max(near, 0.0), 24.0) * 0.25;
    result = vec4(sky + SunColor.rgb * (disc + glow) * step(-0.02, up), 1.0);
}
