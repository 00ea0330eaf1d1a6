// Ribbons over the ground: each corner comes with a unit vector across the ribbon, as it is seen.
#shader UIHUDLine
#queue transparent
#moves-vertices
#property _MainTex texture clear
#property _ReverseY float 1
#property _Width float 0.42

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#vertex
uniform float _ReverseY;
uniform float _Width;   // from the middle, in the world; far away it stays wide enough to be seen
out vec2 uv;
out vec4 tint;
void main()
{
    uv = Uv0.xy;
    tint = Color;
    gl_Position = toClip(Position);
    float pixels = max(_Width * Projection[1][1] * TargetSize.y * 0.5 / max(gl_Position.w, 0.01), TargetSize.y * 0.0025);
    gl_Position.xy += vec2(Uv1.x, Uv1.y * _ReverseY) * pixels * 2.0 * TargetSize.zw * gl_Position.w;
    // The lower half would sink into the ground; what stands on it still covers the line.
    vec4 nearer = toClip(Position + normalize(CameraPosition.xyz - Position) * _Width * 2.0);
    gl_Position.z = nearer.z / nearer.w * gl_Position.w;
}
#fragment
uniform sampler2D _MainTex;
in vec2 uv;
in vec4 tint;
out vec4 result;
void main() { result = texture(_MainTex, uv) * tint; }
