// For blurs in two passes, along x and then along y.
#include full-screen
#ifdef FRAGMENT
uniform float _BlurStrength;

// Nine looks, the middle ones counting most; the strength is the distance between two of them in pixels.
vec4 gaussianBlur(vec2 way)
{
    const float weights[5] = float[](0.2270270, 0.1945946, 0.1216216, 0.0540541, 0.0162162);
    vec2 stride = way * _MainTex_TexelSize.xy * _BlurStrength;
    vec4 sum = texture(_MainTex, uv) * weights[0];
    for (int i = 1; i < 5; i++)
        sum += (texture(_MainTex, uv + stride * float(i)) + texture(_MainTex, uv - stride * float(i))) * weights[i];
    return sum;
}

// The mean of all pixels up to the strength away.
vec4 boxBlur(vec2 way)
{
    int reach = clamp(int(_BlurStrength), 0, 32);
    vec4 sum = vec4(0.0);
    for (int i = -reach; i <= reach; i++)
        sum += texture(_MainTex, uv + way * _MainTex_TexelSize.xy * float(i));
    return sum / float(2 * reach + 1);
}
#endif
