// Vertices that follow bones, for crowds: the places of all bones in all frames lie in a texture, and each copy says at which
// frame it is. A bone takes three pixels, the rows of the matrix that moves the modelled mesh along with it. Uv2 holds a bone's
// number, its weight, and the same of a second bone; with _FOUR_BONES Uv3 holds two more.
#ifdef VERTEX
uniform sampler2D BoneAnimTex;
uniform vec4 BoneAnimTex_Size_BoneNum;   // width, height, bones

vec4 boneRows[3];

void addBone(float frame, float bone, float weight)
{
    float pixel = frame + bone * 3.0;
    for (int i = 0; i < 3; i++, pixel += 1.0)
    {
        float row = floor((pixel + 0.5) / BoneAnimTex_Size_BoneNum.x);
        boneRows[i] += texelFetch(BoneAnimTex, ivec2(pixel - row * BoneAnimTex_Size_BoneNum.x, row), 0) * weight;
    }
}

void addFrame(float frame, float share)
{
    addBone(frame, Uv2.x, Uv2.y * share);
    addBone(frame, Uv2.z, Uv2.w * share);
#ifdef _FOUR_BONES
    addBone(frame, Uv3.x, Uv3.y * share);
    addBone(frame, Uv3.z, Uv3.w * share);
#endif
}

// Two frames by their numbers and how far it is from the first to the second; or, with w above 0, one by its first pixel.
void pose(vec4 frame)
{
    boneRows[0] = boneRows[1] = boneRows[2] = vec4(0.0);
    float size = frame.w > 0.0 ? 1.0 : BoneAnimTex_Size_BoneNum.z * 3.0;
    addFrame(frame.x * size, 1.0 - frame.z);
    if (frame.z > 0.0)
        addFrame(frame.y * size, frame.z);
}

vec3 posed(vec4 v) { return vec3(dot(boneRows[0], v), dot(boneRows[1], v), dot(boneRows[2], v)); }
#endif
