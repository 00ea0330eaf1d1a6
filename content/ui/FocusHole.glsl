// Darkens what an image covers, but for a hole around what the player is to touch. All lengths are in units of the canvas.
#shader UI/Focus Hole
#keywords _ROUND _MANY
#property _Center vector 0 0 0 0
#property _Silder float 0
#property _SliderX float 0
#property _SliderY float 0
#property _Count int 1
#include ui-element
uniform vec4 _Center;
uniform float _Silder;
uniform float _SliderX;
uniform float _SliderY;
const int Most = 16;
uniform int _Count;
uniform vec4 _CenterList[Most];
uniform float _SilderList[Most];
uniform float _SliderXList[Most];
uniform float _SliderYList[Most];

// 1 where all is dark, 0 in the hole; between the two an edge that is easy on the eye.
float dark(vec2 from, float radius, vec2 halfSize)
{
#ifdef _ROUND
    float far = length(from) - radius;
#else
    vec2 beyond = abs(from) - halfSize;
    float far = length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0);
#endif
    return smoothstep(0.0, 6.0, far);
}

void main()
{
#ifdef _MANY
    float cover = 1.0;
    for (int i = 0; i < min(_Count, Most); i++)
        cover *= dark(place - _CenterList[i].xy, _SilderList[i], vec2(_SliderXList[i], _SliderYList[i]));
#else
    float cover = dark(place - _Center.xy, _Silder, vec2(_SliderX, _SliderY));
#endif
    vec4 color = textured() * tint;
    color.a *= cover;
    result = shown(color);
}
