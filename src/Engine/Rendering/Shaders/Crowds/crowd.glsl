// Figures by the thousand in flat colours: one draw shows copies at different moments of different movements.
#shader Crowd/Colour
#queue opaque
#keywords _FLAT _SUN_SHADOWS _SUN_CASCADES _TEXTURED _FOUR_BONES _FACE_COLOURS
#property _MainTex texture white _TEXTURED
#property _Color color 1 1 1 1
#property BoneAnimTex texture black
#property BoneAnimTex_Size_BoneNum vector 1 1 1 1
#property VTFSkinning_Frame_LeftFrame_RightFrame_Percent vector 0 0 0 0 instanced
#property Gpu_Instanced_Vector4_Param vector 1 1 1 1 instanced
#property Gpu_Instanced_Float_Param float 1 instanced

#pass UniversalForward
#vertex
uniform vec4 _Color;
out float shine;   // 0 to 1: white, as for the moment of a blow
#include skinning
#include lighting
#include surface
void main()
{
    pose(VTFSkinning_Frame_LeftFrame_RightFrame_Percent);
    vec3 world = toWorld(posed(vec4(Position, 1.0)));
    light(world, normalToWorld(posed(vec4(Normal, 0.0))));
    surface();
#ifdef _FACE_COLOURS
    // Red as the whole and green as the broken part of one number, and blue.
    tint.rgb *= vec3(floor(Uv1.x) / 255.0, fract(Uv1.x) * 256.0 / 255.0, Uv1.y);
#endif
    tint *= Gpu_Instanced_Vector4_Param;
    shine = 1.0 - Gpu_Instanced_Float_Param;
    gl_Position = toClip(world);
}
#fragment
in float shine;
out vec4 result;
#include lighting
#include surface
void main() { result = vec4(fogged(mix(lit(surface().rgb), vec3(1.0), shine)), 1.0); }

#pass ShadowCaster
#vertex
#include skinning
void main()
{
    pose(VTFSkinning_Frame_LeftFrame_RightFrame_Percent);
    gl_Position = toClip(toWorld(posed(vec4(Position, 1.0))));
}
#fragment
void main() { }
