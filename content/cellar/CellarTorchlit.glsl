// Stone and people in the cellar, seen by what burns there. Fires that stand still are known here, others are told by the scripts.
#shader Cellar/Torchlit
#queue opaque
#property _Color color 1 1 1 1 instanced
#property _Torch vector 0 4 0 1
#property _Lit vector 0 0 0 0
#pass UniversalForward
#vertex
#include lighting
#include surface
uniform vec4 _Torch;   // w: how strong it is
uniform vec4 _Lit;     // how strong the first bowl, the second one and the crown shine
out vec3 fires;
FACE out vec3 dim;     // the colour without them: no shadow falls here, so a whole face has the same, and pixels cost less

const vec3 Flame = vec3(2.0, 1.1, 0.45);
const vec3 Day = vec3(0.5, 0.72, 1.05);
const vec3 Gold = vec3(1.3, 0.95, 0.45);

// What reaches the face from a light: less far away, and some of it also from the side.
float reaching(vec3 world, vec3 normal, vec3 from, float reach)
{
    vec3 way = from - world;
    float far = length(way);
    float left = max(0.0, 1.0 - far / reach);
    return left * left * (0.4 + 0.6 * max(0.0, dot(normal, way / far)));
}

float flicker(float number)
{
    float time = Times.x + number * 7.3;
    return 0.93 + 0.04 * sin(time * 9.1) + 0.03 * sin(time * 15.7 + number);
}

void main()
{
    vec3 world = toWorld(Position);
    vec3 normal = normalize(normalToWorld(Normal));
    light(world, normal);
    surface();
    float standing = reaching(world, normal, vec3(-5.2, 3.2, 6.2), 10.5) * flicker(1.0) + reaching(world, normal, vec3(5.2, 3.2, 6.2), 10.5) * flicker(2.0)
        + reaching(world, normal, vec3(12.2, 3.2, 21.4), 10.0) * flicker(3.0) + reaching(world, normal, vec3(23.6, 3.2, 16.2), 10.0) * flicker(4.0)
        + reaching(world, normal, vec3(-5.9, 3.0, 22.6), 14.0) * flicker(5.0) * _Lit.x + reaching(world, normal, vec3(5.9, 3.0, 11.9), 14.0) * flicker(6.0) * _Lit.y;
    fires = Flame * (standing + reaching(world, normal, _Torch.xyz, 14.0) * flicker(0.0) * _Torch.w)
        + Day * 1.5 * reaching(world, normal, vec3(-11.5, 7.5, -1.2), 15.0)
        + Gold * reaching(world, normal, vec3(18.1, 3.6, 18.4), 13.0) * _Lit.z;
    vec3 ambient = mix(AmbientSide.rgb, normal.y > 0.0 ? AmbientSky.rgb : AmbientGround.rgb, abs(normal.y));
    dim = tint.rgb * (ambient + SunColor.rgb * max(facing.x, 0.0));
    gl_Position = toClip(world);
}
#fragment
#include lighting
#include surface
in vec3 fires;
FACE in vec3 dim;
out vec4 result;

// Close to a fire things get brighter, but keep their colours.
vec3 tamed(vec3 color)
{
    float high = max(color.r, max(color.g, color.b));
    return high > 0.8 ? color * (1.0 - 0.2 * exp((0.8 - high) * 2.5)) / high : color;
}

void main() { result = vec4(fogged(tamed(dim + tint.rgb * fires)), 1.0); }
