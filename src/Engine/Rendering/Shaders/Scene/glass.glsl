// Coloured glass. Surfaces of one thing that lie behind each other are in the right order where a feature draws them in layers.
#shader Lit/Glass
#queue transparent
#property _Color color 0.6 0.85 1 0.4
#property _Rim color 1 1 1 0.8

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#include glass-body
void main() { result = shine(); }

#pass DepthPeelingFirstPass
#cull off
#include glass-body
layout(location = 1) out vec4 depth;
void main()
{
    if (isHidden())
        discard;
    result = shine();
    depth = vec4(gl_FragCoord.z);
}

#pass DepthPeelingPass
#cull off
#include glass-body
uniform sampler2D _MaxDepthTex;   // of the layer before this one; 0 where it has nothing
layout(location = 1) out vec4 depth;
void main()
{
    float nearer = texelFetch(_MaxDepthTex, ivec2(gl_FragCoord.xy), 0).r;
    if (isHidden() || nearer == 0.0 || gl_FragCoord.z <= nearer + 1e-6)
        discard;
    result = shine();
    depth = vec4(gl_FragCoord.z);
}
