// Water, glass, ghosts: lit like solid surfaces, but seen through.
#shader Lit/Transparent
#queue transparent
#include lit-surface
#blend alpha
#depth write off
void main() { result = shine(); }
