// What all elements of canvases have in common.
#ifdef VERTEX
uniform vec4 _Color;
out vec2 uv;
out vec4 tint;
out vec2 place;
void main()
{
    uv = Uv0.xy;
    tint = Color * _Color;
    place = Position.xy;
    gl_Position = toClip(toWorld(Position));
}
#else
#include ui-clip
#ifdef _TEXTURED
uniform sampler2D _MainTex;
#endif
in vec2 uv;
in vec4 tint;
in vec2 place;
out vec4 result;

vec4 textured()
{
#ifdef _TEXTURED
    return texture(_MainTex, uv);
#else
    return vec4(1.0);
#endif
}

vec4 shown(vec4 color)
{
#ifdef _CLIPPED
    color.a *= clipped(place);
#endif
    // What can't be seen must not mark the stencil either.
    if (color.a < 0.001)
        discard;
    return color;
}
#endif
