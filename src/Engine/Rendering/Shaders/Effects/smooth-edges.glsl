// Smooths the stairs along slanting edges of a finished picture.
#shader Hidden/FXAA
#property _MainTex texture black
#property _Sharpness float 4
#property _Threshold float 0.2

#pass SmoothEdges
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform float _Sharpness;   // the higher, the less is taken from along edges that are nearly level or upright
uniform float _Threshold;   // the contrast that makes an edge, as a part of the brightest place around

float brightness(vec4 color) { return dot(color.rgb, vec3(0.299, 0.587, 0.114)); }

vec4 look(vec2 way) { return texture(_MainTex, uv + way * _MainTex_TexelSize.xy); }

void main()
{
    vec4 middle = texture(_MainTex, uv);
    // Half a pixel off, each look is the mean of four.
    vec4 a = look(vec2(-0.5, 0.5)), b = look(vec2(0.5, 0.5)), c = look(vec2(-0.5, -0.5)), d = look(vec2(0.5, -0.5));
    vec4 around = vec4(brightness(a), brightness(b), brightness(c), brightness(d));
    float own = brightness(middle);
    float darkest = min(min(min(around.x, around.y), min(around.z, around.w)), own);
    float brightest = max(max(max(around.x, around.y), max(around.z, around.w)), own);
    result = middle;
    if (brightest - darkest <= max(0.04, brightest * _Threshold))
        return;
    // Along the edge it is equally bright.
    vec2 along = vec2(around.z + around.w - around.x - around.y, around.y + around.w - around.x - around.z);
    float size = length(along);
    if (size < 0.001)
        return;
    along /= size;
    vec4 near = 0.5 * (look(along * 0.5) + look(along * -0.5));
    vec2 reach = clamp(along / max(0.001, min(abs(along.x), abs(along.y)) * _Sharpness), -2.0, 2.0);
    vec4 far = 0.5 * near + 0.25 * (look(reach) + look(-reach));
    float found = brightness(far);
    // Beyond what is around, it has come upon something else.
    result = found < darkest || found > brightest ? near : far;
    // At the rim of a thing that stands before nothing, clear black has been mixed in: it makes the rim clearer, not darker.
    if (result.a > 0.01 && min(min(a.a + around.x, b.a + around.y), min(c.a + around.z, d.a + around.w)) < 0.5 * result.a)
        result.rgb = min(result.rgb / result.a, 1.0);
}
