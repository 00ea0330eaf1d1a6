uniform vec4 _ClipRect;       // left, bottom, right, top in the canvas's own space
uniform vec4 _ClipSoftness;   // width of the fading edge along x and y

// 1 inside the rectangle, 0 outside, in between on a soft edge.
float clipped(vec2 place)
{
    vec2 inside = min(place - _ClipRect.xy, _ClipRect.zw - place);
    vec2 shown = _ClipSoftness.xy == vec2(0.0) ? step(0.0, inside) : clamp(inside / max(_ClipSoftness.xy, vec2(1e-4)), 0.0, 1.0);
    return shown.x * shown.y;
}
