// An element without its colours, as disabled ones are shown.
#shader UI/Image Gray
#include ui-element
void main()
{
    vec4 color = textured() * tint;
    result = shown(vec4(vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), color.a));
}
