// Soft clouds of a texture. They can be drawn at half the picture's size, where they take away from the alpha what they hide.
#shader Effects/Smoke
#queue transparent
#property _MainTex texture white
#property _MainColor color 1 1 1 1

#pass UniversalForward
#blend alpha
#cull off
#depth test lessequal write off
#include smoke-body

#pass HalfSize
#blend srcalpha oneminussrcalpha zero oneminussrcalpha
#cull off
#depth test lessequal write off
#include smoke-body
