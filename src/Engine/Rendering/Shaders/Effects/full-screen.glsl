// For passes that go over a whole picture.
#ifdef VERTEX
out vec2 uv;
void main()
{
    uv = Uv0.xy;
    gl_Position = vec4(Position.xy, 0.0, 1.0);
}
#else
uniform sampler2D _MainTex;
uniform vec4 _MainTex_TexelSize;
in vec2 uv;
out vec4 result;
#endif
