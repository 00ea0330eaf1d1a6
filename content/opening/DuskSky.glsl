// An evening sky: fire on the horizon, violet above it, then the first stars.
#shader Sky/Dusk
#queue background
#property _Glow color 1 0.74 0.5 1
#property _Low color 0.9 0.53 0.5 1
#property _Middle color 0.5 0.4 0.62 1
#property _High color 0.2 0.24 0.5 1

#pass UniversalForward
#cull off
#depth test lessequal write off
#vertex
out vec3 ray;
void main()
{
    gl_Position = vec4(Position.xy, 1.0, 1.0);
    vec3 seen = vec3((Position.xy + vec2(Projection[2][0], Projection[2][1])) / vec2(Projection[0][0], Projection[1][1]), 1.0);
    ray = transpose(mat3(View)) * seen;
}
#fragment
uniform vec4 _Glow;
uniform vec4 _Low;
uniform vec4 _Middle;
uniform vec4 _High;
in vec3 ray;
out vec4 result;
void main()
{
    vec3 direction = normalize(ray);
    float up = direction.y;
    vec3 sky = mix(_Glow.rgb, _Low.rgb, smoothstep(-0.02, 0.12, up));
    sky = mix(sky, _Middle.rgb, smoothstep(0.05, 0.32, up));
    sky = mix(sky, _High.rgb, smoothstep(0.2, 0.62, up));
    // The sun has just gone where the light comes from.
    float near = max(dot(normalize(direction.xz), normalize(SunDirection.xz)), 0.0);
    sky += vec3(0.34, 0.2, 0.08) * near * near * near * (1.0 - smoothstep(0.0, 0.35, up));
    // One star in some of the squares into which the sky is cut.
    vec2 square = vec2(atan(direction.x, direction.z), up) * 46.0;
    vec2 cell = floor(square);
    float chance = fract(sin(dot(cell, vec2(12.9898, 78.233))) * 43758.5453);
    vec2 place = fract(square) - 0.25 - 0.5 * fract(chance * vec2(57.0, 113.0));
    float star = smoothstep(0.075, 0.0, length(place)) * step(0.82, chance) * smoothstep(0.22, 0.6, up);
    result = vec4(sky + star * vec3(0.9, 0.85, 0.75), 1.0);
}
