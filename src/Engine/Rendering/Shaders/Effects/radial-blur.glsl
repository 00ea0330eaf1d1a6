// Smears the picture towards a point.
#shader Hidden/RadialBlur
#property _MainTex texture black
#pass Blur
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform vec4 _Center;   // place, reach, number of looks
void main()
{
    vec2 way = (_Center.xy - uv) * _Center.z / _Center.w;
    vec4 sum = vec4(0.0);
    for (float i = 0.0; i < _Center.w; i++)
        sum += texture(_MainTex, uv + way * i);
    result = sum / _Center.w;
}
