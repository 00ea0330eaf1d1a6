/*
 * Draws each frame when the host reaches its render phase: the cameras in ascending depth, each
 * followed by the overlay cameras in its stack, then the screen overlay. All drawing goes through
 * the one shared context, which must be ended after a camera before the next begins. Draw sources
 * that have joined by Add are asked for their items while a camera is collected, and with a null
 * camera for the overlay. Command lists enter through Run, during a camera or between them.
 */
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Draws the frame: every active camera in its order, then the screen overlay.</summary>
internal static class RenderSystem
{
    private static readonly List<IDrawSource> sources = [];
    private static readonly List<Camera> cameras = [];
    /// <summary>
    /// Whether a frame has begun since the start or the last Reset. While it is false, Run has to
    /// begin one itself.
    /// </summary>
    private static bool hasFrame;
    /// <summary>
    /// AddPass sorts by Event and keeps the order of arrival among equals, so the order here
    /// decides only between equal numbers. These go in before the features' passes and thus run
    /// ahead of those with the same number.
    /// </summary>
    private static readonly RenderPass[] usualPasses =
    [
        new ClearPass(), new ShadowPass(), new OpaquePass(), new ShareDepthPass(), new SkyPass(), new ShareColorsPass(),
        new TransparentPass(), new EffectsPass(),
    ];

    /// <summary>Serves all cameras, one after another.</summary>
    public static RenderContext Context { get; } = new();

    /// <summary>What would be drawn to the window isn't. All else goes on, so that nothing piles up until it is seen again.</summary>
    public static bool IsWindowUnseen { get; set; }

    public static void Install(EngineHost host)
    {
        if (Graphics.IsAvailable)
            host.OnPhase(FramePhase.Render, RenderFrame);
        host.OnClose(Reset);
    }

    public static void Add(IDrawSource source) => sources.Add(source);

    public static void Remove(IDrawSource source) => sources.Remove(source);

    public static void RenderFrame()
    {
        // Others may have used the graphics library since the last frame.
        Gpu.Forget();
        Gpu.DrawCalls = 0;
        GpuHandle.DeleteAbandoned();
        Copies.BeginFrame();
        hasFrame = true;
        Draw.BeginFrame();
        RendererTable.Refresh();
        // Writes the identity matrix into a place reserved in Copies, so it has to stand between
        // Copies.BeginFrame and the Upload.
        Context.BeginFrame();
        Copies.Upload();
        SortCameras();
        var screen = Graphics.Target;
        // Counts an unseen window as cleared, which also skips the clearing after the loop.
        var cleared = IsWindowUnseen;
        foreach (var camera in cameras)
        {
            var target = camera.TargetTexture;
            if (!target)
            {
                if (IsWindowUnseen)
                    continue;
                target = screen;
                // Only the first camera on the screen can cause this. One that covers just the
                // left half would leave the last frame's picture in the right half.
                if (!cleared && !ClearsAll(camera))
                    Clear(screen);
                cleared = true;
            }
            DrawStack(camera, target);
        }
        if (!cleared)
            Clear(screen);
        if (!IsWindowUnseen)
            Context.DrawOverlay(screen);
        Context.End();
        TargetPool.EndFrame();
    }

    public static void CollectSources(Camera? camera, DrawList list)
    {
        foreach (var source in sources)
            source.Collect(camera, list);
    }

    public static void Run(CommandList list)
    {
        // Between cameras the context has no target or view of its own, so both are set up here.
        // During a camera the list runs with what that camera has set.
        if (Context.Camera is null)
            Context.BeginAside(Graphics.Target, beginFrame: !hasFrame);
        hasFrame = true;
        Context.Run(list);
    }

    private static void DrawStack(Camera camera, RenderTarget target)
    {
        DrawCamera(camera, target);
        foreach (var overlay in camera.Stack)
        {
            // The pattern also rejects null entries. An overlay draws into its base camera's
            // target, whatever its own texture is.
            if (overlay is { destroyed: false, IsActiveAndEnabled: true, Role: CameraRole.Overlay })
                DrawCamera(overlay, target);
        }
    }

    private static void DrawCamera(Camera camera, RenderTarget target)
    {
        var renderers = PipelineAsset.Current.Renderers;
        // As an unsigned number -1 becomes 4294967295, so one comparison catches both ends. A bad
        // index or an empty entry means no features, and the usual passes still run.
        var features = (uint)camera.RendererIndex < (uint)renderers.Count ? renderers[camera.RendererIndex]?.Features : null;
        if (Context.DrawCamera(camera, target, usualPasses, features))
        {
            HookLists.RunCameraRendered(camera);
            Context.Finish();
        }
        // Needed even when nothing was drawn, since the context has already taken the camera by
        // the time it returns false.
        Context.End();
    }

    private static bool ClearsAll(Camera camera) =>
        camera.ClearsColors && camera.ViewportRect == new Rect(0, 0, 1, 1);

    // What no camera covers is black, whatever the last frame left there.
    private static void Clear(RenderTarget screen)
    {
        Framebuffers.Bind(screen, null, screen);
        Gpu.Viewport(0, 0, screen.Width, screen.Height);
        Gpu.Clear(true, true, Color.Black, false);
    }

    // Few and mostly in order already; equal ones keep theirs, which List.Sort doesn't promise.
    private static void SortCameras()
    {
        cameras.Clear();
        foreach (var camera in Camera.Active)
        {
            if (camera.Role == CameraRole.Overlay)
                continue;
            var at = cameras.Count;
            // With depths 0, 1, 0 the third camera moves ahead of the 1 but stops behind the first
            // 0.
            while (at > 0 && cameras[at - 1].Depth > camera.Depth)
                at--;
            cameras.Insert(at, camera);
        }
    }

    private static void Reset()
    {
        hasFrame = IsWindowUnseen = false;
        sources.Clear();
        cameras.Clear();
        Camera.Active.Clear();
        RendererTable.Clear();
        Draw.Reset();
        TargetPool.Reset();
        Framebuffers.Reset();
        Shader.Reset();
        PipelineAsset.Reset();
        RenderSettings.Reset();
        Lightmaps.Reset();
        LightProbes.Current = null;
        Light.Reset();
        Volume.Active.Clear();
        RenderContext.Reset();
        Gpu.Close();
    }
}
