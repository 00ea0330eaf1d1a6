using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// The drawing of one camera's picture: what passes and features are given to work with.
/// One context serves all cameras, one after another.
/// </summary>
public sealed partial class RenderContext
{
    private static Material? copyMaterial;

    private static Action<RenderContext, Camera>[] finished = [];

    private readonly List<RenderPass> passes = [];
    private FrameConstants constants;
    private bool constantsCurrent, shadowsReady;
    private int identityCopy;

    /// <summary>Raised at the end of each camera, in the order of subscription: what is drawn later covers what came before.</summary>
    public static event Action<RenderContext, Camera> CameraFinished
    {
        add => finished = [.. finished, value];
        remove => finished = Array.FindAll(finished, call => call != value);
    }

    /// <summary>Null between the cameras.</summary>
    public Camera Camera { get; private set; } = null!;

    /// <summary>Whether volumes change this camera's picture.</summary>
    internal bool HasEffects { get; private set; }

    /// <summary>Whether there is more in the camera's view than the interface.</summary>
    internal bool HasSolids { get; private set; }

    /// <summary>Everything in the camera's view.</summary>
    internal DrawList Items { get; } = new();

    private static Material CopyMaterial => copyMaterial ??= new Material("Hidden/Copy");

    /// <summary>Lets a pass run for this camera in this frame. A feature that has made none adds none.</summary>
    public void AddPass(RenderPass? pass)
    {
        if (pass is null)
            return;
        // Behind all that share its number: equal ones run in the order in which they came.
        var at = passes.Count;
        while (at > 0 && passes[at - 1].Event > pass.Event)
            at--;
        passes.Insert(at, pass);
    }

    internal void BeginFrame()
    {
        identityCopy = Copies.Reserve(1, out var identity);
        identity[0] = Matrix4x4.Identity;
        SceneConstants.SetScene(ref constants);
        constantsCurrent = false;
    }

    /// <summary>Prepares for commands that run between the frames.</summary>
    internal void BeginAside(RenderTarget screen, bool beginFrame)
    {
        // Others may have used the graphics library since.
        Gpu.Forget();
        if (beginFrame)
        {
            Copies.BeginFrame();
            BeginFrame();
            Copies.Upload();
        }
        picture = screen;
        Viewport = new Rect(0, 0, screen.Width, screen.Height);
        SetViewProjection(Matrix4x4.Identity, Matrix4x4.Identity);
        shadowsReady = false;
        UseCameraTarget();
    }

    /// <summary>Draws all that the camera sees.</summary>
    /// <returns>false when there is no room for it</returns>
    internal bool DrawCamera(Camera camera, RenderTarget target, RenderPass[] usual, List<RenderFeature>? features)
    {
        Camera = camera;
        finalViewport = camera.PixelRect;
        if (finalViewport.width < 1 || finalViewport.height < 1)
            return false;
        Collect(target);
        passes.Clear();
        foreach (var pass in usual)
            AddPass(pass);
        AddFeatures(features);
        for (var i = 0; i < passes.Count; i++)
        {
            // Only what has edges in space gains from several samples.
            if (passes[i].Event >= PassEvent.AfterTransparents)
                EndSmooth();
            UseCameraTarget();
            Guard(passes[i], static (pass, context) =>
            {
                pass.Configure(context, context.TargetDescription);
                pass.Execute(context);
            });
        }
        for (var i = 0; i < passes.Count; i++)
            Guard(passes[i], static (pass, context) => pass.CleanUp(context));
        EndTargets();
        UseCameraTarget();
        return true;
    }

    /// <summary>Calls those who wait for the camera's end.</summary>
    internal void Finish()
    {
        foreach (var subscriber in finished)
        {
            UseCameraTarget();
            Guard(subscriber, static (call, context) => call(context, context.Camera));
        }
    }

    /// <summary>Draws things that no camera sees, in pixels from the target's lower left.</summary>
    internal void DrawOverlay(RenderTarget target)
    {
        picture = target;
        Viewport = new Rect(0, 0, target.Width, target.Height);
        RenderSystem.CollectSources(null, Items);
        if (Items.Count == 0)
            return;
        Items.Prepare();
        Copies.Upload();
        const float depth = 10000;
        SceneConstants.SetView(ref constants, Matrix4x4.Identity, Matrix4x4.Ortho(0, target.Width, 0, target.Height, -depth, depth));
        constants.CameraPosition = new Vector4(0, 0, -depth, 1);
        constants.CameraForward = new Vector4(0, 0, 1, depth);
        constants.Shadows = default;
        shadowsReady = constantsCurrent = false;
        UseCameraTarget();
        Gpu.Clear(false, true, default, false);
        DrawObjects(new DrawFilter(PassNames.Usual));
    }

    /// <summary>The camera's picture is complete, and everybody has heard of it.</summary>
    internal void End()
    {
        ReleaseTemporaries();
        Items.Clear();
        Camera = null!;
    }

    /// <summary>From here on, surfaces ask this texture whether the sun reaches them.</summary>
    internal void SetShadows(in SunShadows shadows)
    {
        constants.Shadows = shadows;
        shadowsReady = true;
        constantsCurrent = false;
    }

    /// <summary>Draws with another view, such as the sun's, and goes back to the camera's own.</summary>
    internal void DrawFrom(in Matrix4x4 view, in Matrix4x4 projection, DrawList items, in DrawFilter filter)
    {
        var kept = constants;
        SceneConstants.SetView(ref constants, view, projection);
        SendConstants();
        BatchPainter.Draw(items, filter);
        constants = kept;
        constantsCurrent = false;
    }

    /// <summary>Draws objects in the camera's view once more.</summary>
    public void DrawObjects(ObjectFilter filter) => DrawObjects(filter.Value);

    /// <summary>Changes the view of what is drawn next.</summary>
    public void SetViewProjection(in Matrix4x4 view, in Matrix4x4 projection)
    {
        SceneConstants.SetView(ref constants, view, projection);
        constantsCurrent = false;
    }

    internal void DrawObjects(in DrawFilter filter)
    {
        if (!constantsCurrent)
            SendConstants();
        BatchPainter.Draw(Items, filter with { Shadows = shadowsReady });
    }

    internal static void Reset() => finished = [];

    private void Collect(RenderTarget target)
    {
        var view = Camera.ViewMatrix;
        var projection = Camera.ProjectionMatrix;
        RendererTable.Collect(Camera, projection * view, view, false, Items);
        Draw.Collect(Camera, projection * view, view, false, Items);
        HasEffects = EffectsPass.IsWantedBy(Camera);
        HasSolids = Items.Count > 0;
        BeginTargets(target, HasSolids);
        RenderSystem.CollectSources(Camera, Items);
        Items.Prepare();
        Copies.Upload();
        SceneConstants.SetView(ref constants, view, projection);
        SceneConstants.SetCamera(ref constants, Camera);
        SceneConstants.SetTarget(ref constants, Viewport.width, Viewport.height);
        constants.Shadows = default;
        shadowsReady = constantsCurrent = false;
    }

    private void AddFeatures(List<RenderFeature>? features)
    {
        if (features is null)
            return;
        for (var i = 0; i < features.Count; i++)
        {
            if (features[i] is { destroyed: false, Active: true } feature)
                Guard(feature, static (f, context) => f.AddPassesCreated(context));
        }
        for (var i = 0; i < features.Count; i++)
        {
            if (features[i] is { destroyed: false, Active: true } feature)
                Guard(feature, static (f, context) => f.TargetsReady(context));
        }
    }

    private void SendConstants()
    {
        constants.Upload();
        BatchPainter.View = new Frustum(constants.ViewProjection);
        constantsCurrent = true;
    }

    private void Guard<T>(T target, Action<T, RenderContext> step) where T : class
    {
        try
        {
            step(target, this);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"{target.GetType().Name} of camera \"{Camera.Name}\"");
            // It may have stopped anywhere.
            Gpu.Forget();
            constantsCurrent = false;
        }
    }
}
