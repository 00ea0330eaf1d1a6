namespace Brimhold.Toolkit.Render;

/// <summary>Pictures that passes share with shaders and with each other.</summary>
public static class RenderPipelineDefine
{
    public const string BLIT_RT_COLOR_ATTACHMENT = "_BlitRTColorAttachment";
    public const string CAMERA_DEPTH_TEXTURE = "_CameraDepthTexture";
    public const string GRAB_CACHE_RT = "_GrabCacheRT";
}
