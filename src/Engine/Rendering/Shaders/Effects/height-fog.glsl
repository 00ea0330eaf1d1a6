// Mist that lies on the ground and gets thinner with the height. It drifts a little.
#shader Hidden/HeightFog
#property _MainTex texture black
#property _Tint color 0.8 0.88 0.95 0.9
#property _Mist vector 0 3 0.02 1
#property _FrustumCornersRay matrix

#pass Fog
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform sampler2D _CameraDepthTexture;
uniform mat4 _FrustumCornersRay;   // in rows: lower left, lower right, upper right, upper left
uniform vec4 _Tint;                // a: the most that it covers
uniform vec4 _Mist;                // where it begins, in how much height it thins out, how dense it is, how high its waves are

vec3 corner(int row) { return vec3(_FrustumCornersRay[0][row], _FrustumCornersRay[1][row], _FrustumCornersRay[2][row]); }

void main()
{
    vec3 ray = mix(mix(corner(0), corner(1), uv.x), mix(corner(3), corner(2), uv.x), uv.y);
    vec3 way = ray * eyeDistance(texture(_CameraDepthTexture, uv).r);
    vec2 place = CameraPosition.xz + way.xz;
    float wave = sin(place.x * 0.23 + Times.x * 0.31) + sin(place.y * 0.19 - Times.x * 0.23) + sin((place.x + place.y) * 0.11 + Times.x * 0.17);
    // The sum of all mist between here and there.
    float from = max(-3.0, (CameraPosition.y - _Mist.x - wave * _Mist.w * 0.33) / _Mist.y);
    float rise = way.y / _Mist.y;
    float there = max(-3.0, from + rise);
    float mean = abs(there - from) < 0.001 ? exp(-from) : (exp(-from) - exp(-there)) / (there - from);
    float amount = _Tint.a * (1.0 - exp(-_Mist.z * mean * length(way)));
    vec4 color = texture(_MainTex, uv);
    result = vec4(mix(color.rgb, _Tint.rgb, amount), color.a);
}
