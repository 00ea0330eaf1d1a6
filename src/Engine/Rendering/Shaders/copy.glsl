// Copies a picture over the whole target.
#shader Hidden/Copy
#property _MainTex texture black

#pass Copy
#cull off
#depth test always write off
#vertex
out vec2 uv;
void main()
{
    uv = Uv0.xy;
    gl_Position = vec4(Position.xy, 0.0, 1.0);
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
out vec4 result;
void main() { result = texture(_MainTex, uv); }
