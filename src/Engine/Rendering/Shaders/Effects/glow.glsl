// Passes: bright places at half size, half the size again, a level joined with the wider ones.
#shader Hidden/Glow
#property _MainTex texture black
#property _Wider texture black
#shared
#include full-screen
#ifdef FRAGMENT
// Sixteen pixels with four looks, each between four of them.
vec3 around()
{
    vec4 d = _MainTex_TexelSize.xyxy * vec4(-1.0, -1.0, 1.0, 1.0);
    return (texture(_MainTex, uv + d.xy).rgb + texture(_MainTex, uv + d.zy).rgb + texture(_MainTex, uv + d.xw).rgb + texture(_MainTex, uv + d.zw).rgb) * 0.25;
}
#endif

#pass Bright
#cull off
#depth test always write off
#vertex
#fragment
uniform float _Threshold;
void main()
{
    vec3 color = around();
    float light = max(color.r, max(color.g, color.b));
    // The edge of what glows is soft, or it would flicker.
    float knee = _Threshold * 0.5 + 1e-4;
    float soft = clamp(light - _Threshold + knee, 0.0, 2.0 * knee);
    float over = max(light - _Threshold, soft * soft / (4.0 * knee));
    result = vec4(color * over / max(light, 1e-4), 1.0);
}

#pass Half
#cull off
#depth test always write off
#vertex
#fragment
void main() { result = vec4(around(), 1.0); }

#pass Join
#cull off
#depth test always write off
#vertex
#fragment
uniform sampler2D _Wider;
uniform vec4 _Wider_TexelSize;
uniform float _Scatter;
void main()
{
    vec2 d = _Wider_TexelSize.xy * 0.75;
    vec3 wide = texture(_Wider, uv).rgb * 0.5 + (texture(_Wider, uv + vec2(d.x, d.y)).rgb + texture(_Wider, uv + vec2(-d.x, d.y)).rgb
        + texture(_Wider, uv + vec2(d.x, -d.y)).rgb + texture(_Wider, uv - d).rgb) * 0.125;
    result = vec4(mix(texture(_MainTex, uv).rgb, wide, _Scatter), 1.0);
}
