// Hot air: shows what is behind it trembling. It needs a feature that draws what bends the picture.
#shader Effects/HeatHaze
#queue transparent
#property _Strength float 0.006

#pass Distort
#blend alpha
#cull off
#depth test lessequal write off
#vertex
out vec2 uv;
out float strength;
void main()
{
    uv = Uv0.xy;
    strength = Color.a;
    gl_Position = toClip(toWorld(Position));
}
#fragment
uniform sampler2D _CustomAfterPostProcessTexture;
uniform float _Strength;   // in parts of the picture's height
in vec2 uv;
in float strength;
out vec4 result;
void main()
{
    // Strongest in the middle low down, nothing at the rim.
    vec2 off = (uv - vec2(0.5, 0.35)) * vec2(2.0, uv.y > 0.35 ? 1.54 : 2.86);
    float hot = strength * smoothstep(1.0, 0.2, length(off));
    float rising = uv.y * 26.0 - Times.x * 5.0;
    vec2 way = vec2(sin(rising + 4.0 * sin(uv.x * 9.0 + Times.x)) + 0.5 * sin(rising * 2.3 + uv.x * 17.0), 0.6 * cos(rising * 1.3 + uv.x * 11.0));
    vec2 at = gl_FragCoord.xy / TargetSize.xy + way * hot * _Strength * vec2(TargetSize.y / TargetSize.x, 1.0);
    result = vec4(texture(_CustomAfterPostProcessTexture, at).rgb, clamp(hot * 3.0, 0.0, 1.0));
}
