// The last touch on a picture: glow, colours, vignette.
#shader Hidden/Look
#keywords _GLOW _VIGNETTE _COLORS _TONES
#property _MainTex texture black
#property _Glow texture black
#pass Look
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform sampler2D _Glow;
uniform vec4 _GlowTint;
uniform vec4 _VignetteColor;
uniform vec4 _VignetteShape;   // centre, strength, softness
uniform vec4 _Exposure;        // filter with exposure, contrast
uniform vec4 _ColorTurn;       // hue in radians, saturation
uniform vec4 _Dark;
uniform vec4 _Middle;
uniform vec4 _Bright;
uniform vec4 _Tones;           // where dark ends and bright begins

float brightness(vec3 color) { return dot(color, vec3(0.2126, 0.7152, 0.0722)); }

vec3 turned(vec3 color, float angle)
{
    // Around the grey axis.
    vec3 grey = vec3(0.57735);
    return color * cos(angle) + cross(grey, color) * sin(angle) + grey * dot(grey, color) * (1.0 - cos(angle));
}

void main()
{
    vec4 source = texture(_MainTex, uv);
    vec3 color = source.rgb;
#ifdef _GLOW
    color += texture(_Glow, uv).rgb * _GlowTint.rgb;
#endif
#ifdef _COLORS
    color *= _Exposure.rgb;
    color = (color - 0.5) * _Exposure.w + 0.5;
    color = turned(max(color, 0.0), _ColorTurn.x);
    color = mix(vec3(brightness(color)), color, _ColorTurn.y);
#endif
#ifdef _TONES
    float light = brightness(color);
    float dark = 1.0 - smoothstep(_Tones.x, _Tones.y, light);
    float bright = smoothstep(_Tones.z, _Tones.w, light);
    color *= _Dark.rgb * dark + _Middle.rgb * (1.0 - dark - bright) + _Bright.rgb * bright;
#endif
#ifdef _VIGNETTE
    vec2 away = abs(uv - _VignetteShape.xy) * _VignetteShape.z;
    float open = pow(clamp(1.0 - dot(away, away), 0.0, 1.0), _VignetteShape.w);
    color *= mix(_VignetteColor.rgb, vec3(1.0), open);
#endif
    result = vec4(max(color, 0.0), source.a);
}
