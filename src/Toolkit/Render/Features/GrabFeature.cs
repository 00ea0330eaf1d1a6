using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Gives shaders and the interface a copy of the picture as _GrabCacheRT, from cameras that draw the interface.</summary>
public class GrabFeature : SteeredFeature
{
    [Serializable]
    public class Settings
    {
        public int m_renderPassEvent = PassEvent.AfterTransparents;
    }

    public Settings settings = new();

    private GrabPass? pass;

    public override void Create() => pass = new GrabPass { Event = settings.m_renderPassEvent };

    public override void AddPasses(RenderContext context)
    {
        if (IsGameView(context) && (context.Camera.CullingMask & 1 << Layers.UI) != 0)
            context.AddPass(pass);
    }
}

public class GrabPass : RenderPass
{
    private static readonly int grabCache = Shader.PropertyId(RenderPipelineDefine.GRAB_CACHE_RT);

    /// <summary>Nobody gives the copy back before the camera is done, and it stays to be read after that.</summary>
    public override void Execute(RenderContext context) =>
        context.Copy(context.Target, context.TakeTemporary(grabCache, context.TargetDescription));
}
