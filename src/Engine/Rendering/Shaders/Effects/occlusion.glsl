// Passes: how much is hidden from the sky, at half size; its blurred copy over the picture.
#shader Hidden/AmbientOcclusion
#property _MainTex texture white
#shared
#include full-screen
#ifdef FRAGMENT
uniform sampler2D _CameraDepthTexture;
uniform vec4 _CameraDepthTexture_TexelSize;
uniform vec4 _Occlusion;   // radius, strength

// In the camera's space.
vec3 placeAt(vec2 at)
{
    // Half pixels lie between four whole ones: always take the same of them, or lines would show.
    vec2 size = _CameraDepthTexture_TexelSize.zw;
    vec2 pixel = clamp(floor(at * size + 0.01), vec2(0.0), size - 1.0);
    float far = eyeDistance(texelFetch(_CameraDepthTexture, ivec2(pixel), 0).r);
    vec2 screen = (pixel + 0.5) / size * 2.0 - 1.0;
    vec2 side = Projection[2][3] > 0.5 ? (screen + Projection[2].xy * -1.0) * far : screen - Projection[3].xy;
    return vec3(side / vec2(Projection[0][0], Projection[1][1]), far);
}
#endif

#pass Find
#cull off
#depth test always write off
#vertex
#fragment
void main()
{
    vec3 place = placeAt(uv);
    vec2 texel = _CameraDepthTexture_TexelSize.xy;
    // The flatter neighbour on each axis lies on the same surface.
    vec3 right = placeAt(uv + vec2(texel.x, 0.0)) - place, left = place - placeAt(uv - vec2(texel.x, 0.0));
    vec3 up = placeAt(uv + vec2(0.0, texel.y)) - place, down = place - placeAt(uv - vec2(0.0, texel.y));
    vec3 normal = normalize(cross(abs(up.z) < abs(down.z) ? up : down, abs(right.z) < abs(left.z) ? right : left));
    float reach = _Occlusion.x * Projection[1][1] * (Projection[2][3] > 0.5 ? 0.5 / place.z : 0.5);
    // Each pixel looks in its own directions; the blur makes one shade of them.
    float turn = fract(52.9829189 * fract(dot(gl_FragCoord.xy, vec2(0.06711056, 0.00583715)))) * 6.2831853;
    float hidden = 0.0;
    const int looks = 8;
    for (int i = 0; i < looks; i++)
    {
        float angle = turn + float(i) * 2.3999632;
        vec2 way = vec2(cos(angle), sin(angle)) * (reach * sqrt((float(i) + 0.5) / float(looks)));
        vec3 to = placeAt(uv + way * vec2(_CameraDepthTexture_TexelSize.x * _CameraDepthTexture_TexelSize.w, 1.0)) - place;
        float far = length(to);
        hidden += max(0.0, dot(normal, to) / max(far, 1e-4) - 0.1) * smoothstep(_Occlusion.x * 2.0, _Occlusion.x * 0.5, far);
    }
    float open = clamp(1.0 - hidden * 2.0 * _Occlusion.y / float(looks), 0.0, 1.0);
    result = vec4(vec3(open), 1.0);
}

#pass Darken
#blend multiply
#cull off
#depth test always write off
#vertex
#fragment
void main()
{
    float own = eyeDistance(texture(_CameraDepthTexture, uv).r), sum = 0.0, total = 0.0;
    for (int y = -1; y <= 2; y++)
    {
        for (int x = -1; x <= 2; x++)
        {
            vec2 at = uv + (vec2(x, y) - 0.5) * _MainTex_TexelSize.xy;
            float counts = 1.0 / (1.0 + 20.0 * abs(eyeDistance(texture(_CameraDepthTexture, at).r) - own) / _Occlusion.x);
            sum += texture(_MainTex, at).r * counts;
            total += counts;
        }
    }
    result = vec4(vec3(sum / total), 1.0);
}
