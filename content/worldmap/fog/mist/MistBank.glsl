// A bank of mist that lies on a place. Once it is unlocked, the fire draws it in: what is nearest to the fire goes first, and grows thin.
#shader World/Mist Bank
#queue opaque
#moves-vertices
#property _UnlockArea float 0

#shared
#ifdef VERTEX
uniform float _UnlockArea;
uniform vec4 _AbsorbParams;   // the fire's place, how far it reaches, and up to where all of it is drawn in

vec3 drawnIn(vec3 point)
{
    vec3 world = toWorld(point);
    world.y += sin(Times.x * 0.7 + CopyOrigin.x + point.x) * 0.8;
    vec2 way = _AbsorbParams.xy - world.xz, from = _AbsorbParams.xy - CopyOrigin.xz;
    float ahead = dot(normalize(from), world.xz - CopyOrigin.xz) / 40.0;
    float share = smoothstep(0.0, 1.0, clamp(_UnlockArea * 2.2 - 0.6 + ahead * 0.5, 0.0, 1.0)) * step(0.001, _UnlockArea);
    vec3 goal = vec3(_AbsorbParams.x, 26.0, _AbsorbParams.y);
    // All that is on its way gathers in a thin wisp.
    vec3 middle = mix(CopyOrigin.xyz, goal, share);
    return mix(world, middle + (world - CopyOrigin.xyz) * 0.12 * (1.0 - share), share);
}
#endif

#pass UniversalForward
#cull off
#vertex
#include lighting
void main()
{
    vec3 world = drawnIn(Position);
    light(world, normalToWorld(Normal));
    gl_Position = _UnlockArea < 0.999 ? toClip(world) : vec4(0.0, 0.0, 2.0, 1.0);
}
#fragment
#include lighting
out vec4 result;
void main() { result = vec4(min(lit(vec3(0.90, 0.94, 1.0)), vec3(1.0)), 1.0); }

#pass FogAreaMask
#cull off
#depth test always write off
#vertex
void main() { gl_Position = _UnlockArea < 0.999 ? toClip(drawnIn(Position)) : vec4(0.0, 0.0, 2.0, 1.0); }
#fragment
out vec4 result;
void main() { result = vec4(1.0); }
