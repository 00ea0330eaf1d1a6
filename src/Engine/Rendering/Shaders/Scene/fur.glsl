// A matte surface with hair. The hair is seen where a feature draws its shells, each a little farther out and with fewer hairs left.
#shader Lit/Fur
#queue opaque
#property _Hair vector 0.12 38 0.5 0

#include lit-surface
void main() { result = vec4(shine().rgb, 1.0); }

#pass FurSkin
#vertex
#include lighting
#include surface
void main()
{
    vec3 world = toWorld(Position);
    light(world, normalToWorld(Normal));
    surface();
    gl_Position = toClip(world);
}
#fragment
#include lighting
#include surface
uniform vec4 _Hair;
out vec4 result;
void main()
{
    vec4 color = surface();
    result = vec4(fogged(lit(color.rgb)) * _Hair.z, 1.0);
}

#pass FurShell
#cull off
#vertex
#include lighting
#include surface
uniform vec4 _Hair;             // length, hairs in a unit, how dark it is between them
uniform float _FurLayerOffset;
out vec3 root;
void main()
{
    root = Position;
    // The tips hang down.
    vec3 world = toWorld(Position + normalize(Normal) * (_Hair.x * _FurLayerOffset)) - vec3(0.0, _Hair.x * 0.35 * _FurLayerOffset * _FurLayerOffset, 0.0);
    light(world, normalToWorld(Normal));
    surface();
    gl_Position = toClip(world);
}
#fragment
#include lighting
#include surface
uniform vec4 _Hair;
uniform float _FurLayerOffset;
in vec3 root;
out vec4 result;
void main()
{
    vec3 place = root * _Hair.y;
    vec3 cell = floor(place);
    float longest = fract(sin(dot(cell, vec3(12.9898, 78.233, 37.719))) * 43758.5453);
    // Hairs get thinner towards their tips.
    if (longest < _FurLayerOffset || length(place - cell - 0.5) > 0.85 * (1.0 - 0.6 * _FurLayerOffset / max(longest, 0.01)))
        discard;
    vec4 color = surface();
    result = vec4(fogged(lit(color.rgb)) * mix(_Hair.z, 1.08, _FurLayerOffset), 1.0);
}
