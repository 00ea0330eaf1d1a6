// What both sizes of smoke have in common.
#vertex
uniform vec4 _MainTex_ST;
uniform vec4 _MainColor;
out vec2 uv;
out vec4 tint;
void main()
{
    uv = Uv0.xy * _MainTex_ST.xy + _MainTex_ST.zw;
    tint = Color * _MainColor;
    gl_Position = toClip(toWorld(Position));
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 result;
void main()
{
    result = texture(_MainTex, uv) * tint;
    if (result.a < 0.002)
        discard;
}
