// Passes: a blurred picture of half the size, and its mixing in by distance.
#shader Hidden/DepthOfField
#property _MainTex texture black
#property _Blurred texture black
#shared
#include full-screen
#ifdef FRAGMENT
uniform sampler2D _CameraDepthTexture;
uniform vec4 _Focus;   // gaussian: start, 1 / length; lens: distance, strength, 1

// 0 = sharp, 1 = as blurred as it gets.
float blurAt(vec2 at)
{
    float far = eyeDistance(texture(_CameraDepthTexture, at).r);
    return clamp(_Focus.z > 0.5 ? abs(far - _Focus.x) / far * _Focus.y : (far - _Focus.x) * _Focus.y, 0.0, 1.0);
}
#endif

#pass Blur
#cull off
#depth test always write off
#vertex
#fragment
uniform vec4 _Kernel[36];   // shape, the same in pixels
void main()
{
    float own = blurAt(uv);
    vec4 sum = vec4(texture(_MainTex, uv).rgb, 1.0);
    for (int i = 0; i < 36; i++)
    {
        vec2 at = uv + _Kernel[i].zw * own * _MainTex_TexelSize.xy;
        // Sharp things must not bleed into the blur around them.
        float counts = min(1.0, blurAt(at) + 0.05);
        sum += vec4(texture(_MainTex, at).rgb * counts, counts);
    }
    result = vec4(sum.rgb / sum.a, 1.0);
}

#pass Mix
#cull off
#depth test always write off
#vertex
#fragment
uniform sampler2D _Blurred;
void main()
{
    vec4 sharp = texture(_MainTex, uv);
    result = vec4(mix(sharp.rgb, texture(_Blurred, uv).rgb, smoothstep(0.0, 0.5, blurAt(uv))), sharp.a);
}
