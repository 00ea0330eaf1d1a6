// Fighters: the colours of their clothes, tinted by the place, and a flash when they are hit.
#shader Fight/Figure
#queue opaque
#property _BaseColor color 1 1 1 1
#property _Fresnel float 0
#include lit-surface
uniform vec4 _BaseColor;
uniform float _Fresnel;
void main()
{
    vec3 color = shine().rgb * _BaseColor.rgb;
    result = vec4(mix(color, vec3(1.0, 0.93, 0.8), 0.42 * _Fresnel), 1.0);
}
