// One step of a blur whose direction and width come from outside, in parts of the picture.
#shader Hidden/OffsetBlur
#property _MainTex texture black
#property offsets vector 0 0 0 0

#pass Blur
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform vec4 offsets;
void main()
{
    const float weights[4] = float[](0.4, 0.15, 0.1, 0.05);
    result = texture(_MainTex, uv) * weights[0];
    for (int i = 1; i < 4; i++)
        result += (texture(_MainTex, uv + offsets.xy * float(i)) + texture(_MainTex, uv - offsets.xy * float(i))) * weights[i];
}
