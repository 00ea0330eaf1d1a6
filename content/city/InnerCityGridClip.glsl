// The squares of the building ground, with a coloured disc under what is being placed.
#shader InnerCityGridClip
#queue transparent
#property _MainTex texture white
#property _CenterPos vector 0 0 0 0
#property _CenterColor color 0 1 0 1
#property _Radius float 0
#pass UniversalForward
#offset -1 -1
#blend alpha
#cull off
#depth test lessequal write off
#vertex
out vec2 uv;
out vec3 place;
void main()
{
    uv = Uv0.xy;
    place = toWorld(Position) + vec3(0.0, 0.06, 0.0);
    gl_Position = toClip(place);
}
#fragment
uniform sampler2D _MainTex;
uniform vec4 _CenterPos;
uniform vec4 _CenterColor;
uniform float _Radius;
in vec2 uv;
in vec3 place;
out vec4 result;
void main()
{
    float way = distance(place.xz, _CenterPos.xz) / max(_Radius, 0.001);
    float inside = 1.0 - smoothstep(1.1, 1.3, way);
    // Pure red and green hurt the eyes over grass.
    vec3 mark = mix(_CenterColor.rgb, vec3(1.0, 0.86, 0.55), 0.22);
    vec4 line = texture(_MainTex, uv);
    vec3 color = mix(vec3(1.0, 0.97, 0.86), mark, inside);
    result = vec4(color, mix(line.a * 0.42, 0.4 + 0.5 * line.a, inside) * (1.0 - smoothstep(3.0, 7.0, way)));
}
