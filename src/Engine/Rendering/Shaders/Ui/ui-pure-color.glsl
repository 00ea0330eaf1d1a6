// Only the shape of the texture, filled with the colour.
#shader UI/Pure Color
#include ui-element
void main() { result = shown(vec4(tint.rgb, textured().a * tint.a)); }
