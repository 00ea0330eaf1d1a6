// Darkens the screen but for a hole with a thin golden edge around what the guide points at. All lengths are in units of the root canvas.
#shader UI/Guide Mask
#property _Center vector 0 0 0 0
#property _SliderX float 0
#property _SliderY float 0
#property _MaskType int 0
#include ui-element
const vec3 Gold = vec3(1.0, 0.886, 0.627);
const float Margin = 10.0;
const float Corner = 26.0;
uniform vec4 _Center;
uniform float _SliderX;
uniform float _SliderY;
uniform int _MaskType;

float box(vec2 from, vec2 halfSize, float corner)
{
    vec2 beyond = abs(from) - halfSize + corner;
    return length(max(beyond, 0.0)) + min(max(beyond.x, beyond.y), 0.0) - corner;
}

// How far a place lies outside the hole.
float outside(vec2 from)
{
    vec2 halfSize = vec2(_SliderX, _SliderY) + Margin;
    if (_MaskType == 2)
        return length(from) - length(halfSize);
    if (_MaskType == 3)
        return (abs(from.x) + abs(from.y) - halfSize.x - halfSize.y) * 0.7071;
    if (_MaskType == 4)
        return length(from) - min(halfSize.x, halfSize.y);
    return box(from, halfSize, min(Corner, min(halfSize.x, halfSize.y)));
}

void main()
{
    vec4 color = textured() * tint;
    if (_MaskType != 0)
    {
        float far = outside(place - _Center.xy);
        float edge = max(1.0 - smoothstep(2.5, 4.5, abs(far - 2.5)), 0.35 * exp(-max(far, 0.0) / 14.0));
        float dark = smoothstep(-1.0, 2.0, far);
        // As strong as the darkness, so that both come and go together.
        float shine = edge * smoothstep(-2.5, 0.5, far) * min(color.a * 1.6, 1.0);
        color = vec4(mix(color.rgb, Gold, shine), max(color.a * dark, shine));
    }
    result = shown(color);
}
