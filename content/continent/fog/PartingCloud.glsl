// A cloud of a group that parts: each one flashes when something strikes it, and dissolves while it drifts aside and shrinks.
#shader World/Parting Cloud
#queue 3010
#moves-vertices
#property Cluster_ColorExposureDisslove vector 0 0 0 0 instanced

#pass UniversalForward
#blend alpha
#depth test lessequal write off
#vertex
#include lighting
uniform vec4 _ClusterCloudDissloveDir;
flat out vec2 look;

void main()
{
    // Brightness, how far it has dissolved, and how far it has turned meanwhile.
    vec4 values = Cluster_ColorExposureDisslove;
    float turn = values.z * 6.2831853, size = 1.0 - 0.45 * values.y;
    vec3 point = vec3(Position.x * cos(turn) - Position.z * sin(turn), Position.y, Position.x * sin(turn) + Position.z * cos(turn)) * size;
    vec3 aside = CopyOrigin.xyz - CameraPosition.xyz;
    float side = dot(aside.xz, vec2(_ClusterCloudDissloveDir.z, -_ClusterCloudDissloveDir.x)) < 0.0 ? -1.0 : 1.0;
    vec3 world = toWorld(point) + length(CopyX.xyz) * values.y * values.y * vec3(side * 4.0, 1.5, 0.0);
    look = vec2(values.x, 0.92 * (1.0 - values.y));
    light(world, normalToWorld(Normal));
    gl_Position = look.y > 0.0 ? toClip(world) : vec4(0.0, 0.0, 2.0, 1.0);
}
#fragment
#include lighting
flat in vec2 look;
out vec4 result;
void main() { result = vec4(min(lit(vec3(0.98, 0.99, 1.0)) + look.x * vec3(0.5, 0.42, 0.2), vec3(1.0)), look.y); }
