// Before every stage of every shader: what is known of the view, the vertex and its copy.
layout(std140) uniform Frame
{
    mat4 ViewProjection;
    mat4 View;
    mat4 Projection;
    mat4 ShadowFromWorld[4];   // one for each cascade
    vec4 ShadowEnds;           // where the cascades end
    vec4 ShadowTexels;         // world size of their texels
    vec4 Shadows;              // strength, one texel, where shadows end, offset towards the sun in texels
    vec4 CameraPosition;   // w: 1 for a parallel projection
    vec4 CameraForward;    // w: far plane
    vec4 Times;            // game time, unscaled time, frame delta
    vec4 TargetSize;       // of the part that is drawn into: width, height, one pixel of them
    vec4 SunDirection;     // towards the sun
    vec4 SunColor;
    vec4 AmbientSky;
    vec4 AmbientSide;
    vec4 AmbientGround;
    vec4 FogColor;         // w: 0 none, 1 linear, 2 exponential, 3 exponential squared
    vec4 FogRange;         // linear: end and 1 / (end - start), else density
};

// A mesh with soft normals looks faceted when each face takes the values of its last corner.
#ifdef _FLAT
#undef FACE
#define FACE flat
#endif

#ifdef VERTEX
layout(location = 0) in vec3 Position;
layout(location = 1) in vec3 Normal;
layout(location = 2) in vec4 Tangent;
layout(location = 3) in vec4 Color;
layout(location = 4) in vec4 Uv0;
layout(location = 5) in vec4 Uv1;
layout(location = 6) in vec4 Uv2;
layout(location = 7) in vec4 Uv3;

// The copy's matrix, column by column. CopyOrigin.w: 0 = receives no shadows.
#ifdef GROUPED
layout(location = 11) in float GroupPlace;
uniform samplerBuffer _CopyMatrices;
uniform ivec3 _Group;   // first matrix, copies drawn before, copies in a group
#define copyNumber (_Group.y + gl_InstanceID * _Group.z + int(GroupPlace))
#define CopyX copyColumn(0)
#define CopyY copyColumn(1)
#define CopyZ copyColumn(2)
#define CopyOrigin copyColumn(3)
vec4 copyColumn(int column) { return texelFetch(_CopyMatrices, (_Group.x + copyNumber) * 4 + column); }
#else
#define copyNumber gl_InstanceID
layout(location = 12) in vec4 CopyX;
layout(location = 13) in vec4 CopyY;
layout(location = 14) in vec4 CopyZ;
layout(location = 15) in vec4 CopyOrigin;
#endif

vec3 toWorld(vec3 point) { return CopyX.xyz * point.x + CopyY.xyz * point.y + CopyZ.xyz * point.z + CopyOrigin.xyz; }

vec3 directionToWorld(vec3 v) { return CopyX.xyz * v.x + CopyY.xyz * v.y + CopyZ.xyz * v.z; }

// Right for uneven scales too. Its length is not 1.
vec3 normalToWorld(vec3 n)
{
    return cross(CopyY.xyz, CopyZ.xyz) * n.x + cross(CopyZ.xyz, CopyX.xyz) * n.y + cross(CopyX.xyz, CopyY.xyz) * n.z;
}

vec4 toClip(vec3 world) { return ViewProjection * vec4(world, 1.0); }

mat4 objectToWorld() { return mat4(vec4(CopyX.xyz, 0.0), vec4(CopyY.xyz, 0.0), vec4(CopyZ.xyz, 0.0), vec4(CopyOrigin.xyz, 1.0)); }
#endif

// Two numbers of half precision that share one: the one in the high bits first. What is as good as zero becomes zero.
float halfNumber(uint bits) { return uintBitsToFloat((bits & 0x8000u) << 16 | (bits & 0x7FFFu) << 13) * 5.192296858534828e33; }
vec2 halves(uint bits) { return vec2(halfNumber(bits >> 16), halfNumber(bits)); }

// The distance along the view direction that a value of the depth texture stands for.
float eyeDistance(float depth)
{
    float place = depth * 2.0 - 1.0;
    return Projection[2][3] > 0.5 ? Projection[3][2] / (place - Projection[2][2]) : (place - Projection[3][2]) / Projection[2][2];
}

// A picture between its pixels, in full precision. Software drawing blends in 256 steps, which make staircases where pixels hold distances.
vec4 blended(sampler2D picture, vec2 uv)
{
    vec2 size = vec2(textureSize(picture, 0));
    vec2 place = clamp(uv * size - 0.5, vec2(0.0), max(size - 1.01, 0.0));
    ivec2 low = ivec2(place);
    vec2 part = place - vec2(low);
    return mix(mix(texelFetch(picture, low, 0), texelFetchOffset(picture, low, 0, ivec2(1, 0)), part.x),
        mix(texelFetchOffset(picture, low, 0, ivec2(0, 1)), texelFetchOffset(picture, low, 0, ivec2(1, 1)), part.x), part.y);
}

// From 0 to 1, by chance, but always the same for a cell of whole numbers from -100000 on.
float luckOf(vec2 cell)
{
    uvec2 c = uvec2(ivec2(cell) + 100000);
    uint h = c.x * 374761393u + c.y * 668265263u;
    h = (h ^ (h >> 13)) * 1274126177u;
    return float(h >> 16 & 255u) / 255.0;
}

// 0 = clear, 1 = nothing but fog.
float fogAmount(vec3 world)
{
    float far = distance(world, CameraPosition.xyz);
    float linear = clamp(1.0 - (FogRange.x - far) * FogRange.y, 0.0, 1.0);
    float dense = far * FogRange.x;
    float exponential = 1.0 - exp(FogColor.w > 2.5 ? -dense * dense : -dense);
    return FogColor.w == 0.0 ? 0.0 : FogColor.w < 1.5 ? linear : exponential;
}
