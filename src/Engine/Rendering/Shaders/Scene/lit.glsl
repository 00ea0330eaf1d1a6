// Matte surfaces in flat colours: the look of the world's low-poly art.
#shader Lit/Colour
#queue opaque
#keywords _ALPHATEST_ON
#property _Cutoff range 0 1 0.5
#include lit-surface
void main() { result = vec4(shine().rgb, 1.0); }

#pass ShadowCaster
#cull [_Cull]
#vertex
#include surface
void main()
{
    surface();
    gl_Position = toClip(toWorld(Position));
}
#fragment
#include surface
void main() { surface(); }
