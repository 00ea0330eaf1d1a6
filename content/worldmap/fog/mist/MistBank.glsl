// A bank of mist that lies on a place. Once it is unlocked, the fire draws it in: what is nearest to the fire goes first, and grows thin.
#shader World/Mist Bank
#queue opaque
#moves-vertices
#property _UnlockArea float 0
#property _Heaps texture black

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
out vec2 part, place;
void main()
{
    part = Position.xz / 4.5;
    place = (CopyOrigin.xz + Position.xz * vec2(CopyX.x, CopyZ.z)) / vec2(128.0, -128.0);
    gl_Position = _UnlockArea < 0.999 ? toClip(drawnIn(Position)) : vec4(0.0, 0.0, 2.0, 1.0);
}
#fragment
uniform sampler2D _Heaps;
in vec2 part, place;
out vec4 result;

// The same heaps as the clouds around it.
void main()
{
    vec2 heap = texture(_Heaps, place).rg;
    float over = 1.6 * (1.0 - length(part)) - (1.43 - heap.g * 1.33);
    if (over < 0.0)
        discard;
    float light = floor((heap.r + dot(part, vec2(-0.12, 0.15)) - max(0.4 - over * 2.5, 0.0)) * 5.0) / 4.0;
    result = vec4(mix(vec3(0.58, 0.68, 0.86), vec3(1.0, 0.99, 0.97), clamp(light, 0.0, 1.0)), 1.0);
}

#pass FogAreaMask
#cull off
#depth test always write off
#vertex
void main() { gl_Position = _UnlockArea < 0.999 ? toClip(drawnIn(Position)) : vec4(0.0, 0.0, 2.0, 1.0); }
#fragment
out vec4 result;
void main() { result = vec4(1.0); }
