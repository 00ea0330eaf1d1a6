// Brings layers of transparent surfaces into the picture, for a feature that draws them one behind the other.
#shader Hidden/PeeledLayers
#property _MainTex texture black

#pass Copy
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
void main() { result = texture(_MainTex, uv); }

#pass Depth
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform sampler2D _DepthTex;
void main() { result = vec4(texture(_DepthTex, uv).rrr, 1.0); }

#pass Layer
#blend alpha
#cull off
#depth test always write off
#vertex
#include full-screen
#fragment
#include full-screen
uniform sampler2D _DepthTex;   // 0 where the layer has nothing
void main()
{
    if (texture(_DepthTex, uv).r == 0.0)
        discard;
    result = texture(_MainTex, uv);
}
