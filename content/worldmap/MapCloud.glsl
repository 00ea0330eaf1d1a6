// Clouds over the world map. They thin out as the camera rises, since from far above they would be specks.
#shader World/Cloud
#queue transparent
#moves-vertices

#pass UniversalForward
#blend alpha
#depth test lessequal write off
#vertex
#include lighting
flat out float cover;

void main()
{
    vec3 world = toWorld(Position);
    cover = 0.85 * clamp(1.6 - CameraPosition.y / 6000.0, 0.0, 1.0);
    light(world, normalToWorld(Normal));
    // What can't be seen isn't filled.
    gl_Position = cover > 0.0 ? toClip(world) : vec4(0.0, 0.0, 2.0, 1.0);
}
#fragment
#include lighting
flat in float cover;
out vec4 result;
void main() { result = vec4(min(lit(vec3(0.98, 0.99, 1.0)), vec3(1.0)), cover); }
