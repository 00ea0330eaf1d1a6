// Softens the edges of a mask, in two passes.
#shader EN/TextureGaussianBlur
#property _MainTex texture black
#property _BlurStrength float 1
#shared
#include blur

#pass AlongX
#cull off
#depth test always write off
#vertex
#fragment
void main() { result = gaussianBlur(vec2(1.0, 0.0)); }

#pass AlongY
#cull off
#depth test always write off
#vertex
#fragment
void main() { result = gaussianBlur(vec2(0.0, 1.0)); }
