// Brings what was drawn at half the size into the picture. Its alpha says how much of the picture is still seen.
#shader Hidden/HalfSizeLayer
#property _MainTex texture black

#pass Blend
#blend one srcalpha zero one
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
void main()
{
    // The layer itself is kept in whole pixels, so the mean of the four around is made here.
    vec2 at = uv * _MainTex_TexelSize.zw - 0.5;
    ivec2 low = ivec2(floor(at)), last = ivec2(_MainTex_TexelSize.zw) - 1;
    vec2 part = fract(at);
    ivec2 a = clamp(low, ivec2(0), last), b = clamp(low + 1, ivec2(0), last);
    result = mix(mix(texelFetch(_MainTex, a, 0), texelFetch(_MainTex, ivec2(b.x, a.y), 0), part.x),
        mix(texelFetch(_MainTex, ivec2(a.x, b.y), 0), texelFetch(_MainTex, b, 0), part.x), part.y);
}
