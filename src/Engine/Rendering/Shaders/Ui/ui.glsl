#shader UI/Default
#include ui-element
void main() { result = shown(textured() * tint); }
