using System;

namespace Brimhold.Engine;

/// <summary>Clears what the camera asks for.</summary>
internal sealed class ClearPass : RenderPass
{
    public ClearPass() => Event = PassEvent.BeforeRendering;

    public override void Execute(RenderContext context)
    {
        var camera = context.Camera;
        var whole = context.Viewport.width >= context.Target.Width && context.Viewport.height >= context.Target.Height;
        // The sky covers all that the opaque things leave, but there may be no sky material.
        Gpu.Clear(camera.ClearMode is CameraClear.Color or CameraClear.Sky, camera.ClearMode != CameraClear.None, camera.Background, !whole);
    }
}

internal sealed class OpaquePass : RenderPass
{
    public OpaquePass() => Event = PassEvent.BeforeOpaques;

    public override void Execute(RenderContext context) =>
        context.DrawObjects(new DrawFilter(PassNames.Usual) { HighestQueue = DrawList.LastOpaqueQueue });
}

internal sealed class SkyPass : RenderPass
{
    public SkyPass() => Event = PassEvent.BeforeSky;

    public override void Execute(RenderContext context)
    {
        if (context.Camera.ClearMode == CameraClear.Sky && RenderSettings.SkyMaterial is { destroyed: false } sky)
            context.DrawFullScreen(sky);
    }
}

internal sealed class TransparentPass : RenderPass
{
    public TransparentPass() => Event = PassEvent.BeforeTransparents;

    public override void Execute(RenderContext context) =>
        context.DrawObjects(new DrawFilter(PassNames.Usual) { LowestQueue = DrawList.LastOpaqueQueue + 1 });
}

/// <summary>Draws what stands between the sun and the camera's view into a depth texture.</summary>
internal sealed class ShadowPass : RenderPass
{
    public static readonly int MapId = Shader.PropertyId("_SunShadowMap");

    /// <summary>How far towards the sun things are looked for that throw their shadow into the view.</summary>
    private const float CasterReach = 200;

    private readonly DrawList casters = new();
    private Material? plain;
    private RenderTarget? map;

    public ShadowPass() => Event = PassEvent.BeforeShadows;

    public override void Execute(RenderContext context)
    {
        var settings = PipelineAsset.Current;
        var camera = context.Camera;
        if (!settings.Shadows || !camera.DrawsShadows || Light.CurrentSun is not { CastShadows: true, Intensity: > 0 } sun)
            return;
        var end = Math.Min(settings.ShadowDistance, camera.Far);
        if (end <= camera.Near)
            return;
        var (center, radius) = SphereAround(camera, end);
        var size = settings.ShadowMapSize;
        var texel = radius * 2 / size;
        // Whole texels only, or the edges of shadows would shimmer whenever the camera moves.
        var turn = sun.Transform.Rotation;
        var seen = Quaternion.Inverse(turn) * center;
        seen.x = MathF.Floor(seen.x / texel) * texel;
        seen.y = MathF.Floor(seen.y / texel) * texel;
        var view = Matrix4x4.TRS(turn * seen, turn, Vector3.One).Inverse;
        var projection = Matrix4x4.Ortho(-radius, radius, -radius, radius, -radius - CasterReach, radius);

        RendererTable.Collect(camera, projection * view, view, true, casters);
        Draw.Collect(camera, view, true, casters);
        if (casters.Count > 0)
        {
            casters.Prepare();
            Copies.Upload();
            DrawCasters(context, view, projection, size, settings.ShadowDepthBias);
            var half = Matrix4x4.TRS(new Vector3(0.5f, 0.5f, 0.5f), Quaternion.Identity, new Vector3(0.5f, 0.5f, 0.5f));
            context.SetShadows(half * projection * view,
                new Vector4(sun.ShadowStrength, 1f / size, end, texel * settings.ShadowNormalBias));
        }
        casters.Clear();
    }

    private void DrawCasters(RenderContext context, in Matrix4x4 view, in Matrix4x4 projection, int size, float bias)
    {
        if (!map || map.Width != size)
        {
            DestroyMap();
            map = new RenderTarget(new TargetDescription(size, size, TargetFormat.Shadow)) { Name = "Sun's shadows" };
        }
        plain ??= new Material("Hidden/ShadowCaster");
        Framebuffers.Bind(null, null, map);
        Gpu.Viewport(0, 0, size, size);
        Gpu.Clear(false, true, default, false);
        context.DrawFrom(view, projection, casters, new DrawFilter(PassNames.ShadowCaster)
        {
            HighestQueue = DrawList.LastOpaqueQueue,
            Fallback = plain,
            DepthBias = bias,
        });
        Shader.Globals.SetTexture(MapId, map);
    }

    private void DestroyMap() => EngineObject.DestroyNow(map);

    /// <summary>A sphere around the near part of the view: unlike a tight box it keeps its size when the camera turns.</summary>
    private static (Vector3 Center, float Radius) SphereAround(Camera camera, float end)
    {
        Span<Vector3> corners = stackalloc Vector3[8];
        for (var i = 0; i < 8; i++)
            corners[i] = camera.ViewportToWorld(new Vector3(i & 1, i >> 1 & 1, (i & 4) != 0 ? end : camera.Near));
        var center = Vector3.Zero;
        foreach (var corner in corners)
            center += corner / 8;
        var radius = 0f;
        foreach (var corner in corners)
            radius = Math.Max(radius, Vector3.Distance(corner, center));
        // Rounded up, so that it doesn't tremble with the camera's last digits.
        return (center, MathF.Ceiling(radius * 16) / 16);
    }
}
