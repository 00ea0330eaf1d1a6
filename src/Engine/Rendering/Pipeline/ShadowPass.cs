using System;

namespace Brimhold.Engine;

/// <summary>
/// Draws what stands between the sun and the camera's view into a depth texture. With several cascades the texture is
/// shared out: the first quarter shows the nearest part of the view, finer than the others.
/// </summary>
internal sealed class ShadowPass : RenderPass
{
    private static readonly int MapId = Shader.PropertyId("_SunShadowMap");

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
        if (end <= camera.Near || context.Items.Count == 0)
            return;
        PrepareMap(settings.ShadowMapSize);
        var cascades = settings.ShadowCascades;
        var shadows = new SunShadows { Settings = new Vector4(sun.ShadowStrength, 1f / map!.Width, end, settings.ShadowNormalBias) };
        var any = false;
        for (var i = 0; i < 4; i++)
        {
            // Unused cascades repeat the last one.
            if (i >= cascades)
            {
                shadows.Repeat(i);
                continue;
            }
            shadows.Ends[i] = EndOf(i, cascades, camera.Near, end, settings.TwoCascadeSplit);
            any |= DrawCascade(context, sun, ref shadows, i, cascades, i == 0 ? camera.Near : shadows.Ends[i - 1], settings.ShadowDepthBias);
        }
        if (any)
            context.SetShadows(shadows);
    }

    private bool DrawCascade(RenderContext context, Light sun, ref SunShadows shadows, int index, int cascades, float start, float bias)
    {
        var camera = context.Camera;
        var share = cascades == 1 ? 1 : 2;
        var size = map!.Width / share;
        var (center, radius) = SphereAround(camera, start, shadows.Ends[index]);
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
        var any = casters.Count > 0;
        if (any)
        {
            casters.Prepare();
            Copies.Upload();
            Framebuffers.Bind(null, null, map);
            Gpu.Viewport(index % 2 * size, index / 2 * size, size, size);
            context.DrawFrom(view, projection, casters, new DrawFilter(PassNames.ShadowCaster)
            {
                HighestQueue = DrawList.LastOpaqueQueue,
                Fallback = plain,
                DepthBias = bias,
            });
        }
        casters.Clear();
        // From -1..1 to this cascade's share of the texture, 0..1.
        var half = 0.5f / share;
        var place = Matrix4x4.TRS(new Vector3(half + index % 2 * half * 2, half + index / 2 * half * 2, 0.5f), Quaternion.Identity, new Vector3(half, half, 0.5f));
        shadows.FromWorld[index] = place * projection * view;
        shadows.TexelSizes[index] = texel;
        return any;
    }

    private void PrepareMap(int size)
    {
        plain ??= new Material("Hidden/ShadowCaster");
        if (!map || map.Width != size)
        {
            EngineObject.DestroyNow(map);
            map = new RenderTarget(new TargetDescription(size, size, TargetFormat.Shadow)) { Name = "Sun's shadows" };
        }
        Framebuffers.Bind(null, null, map);
        Gpu.Viewport(0, 0, size, size);
        Gpu.Clear(false, true, default, false);
        if (Shader.Globals.GetTexture(MapId) != map)
            Shader.Globals.SetTexture(MapId, map);
    }

    /// <summary>Where a cascade gives way to the next: each covers about three times as much as the one before.</summary>
    private static float EndOf(int index, int cascades, float near, float end, float twoSplit) => (cascades - index) switch
    {
        1 => end,
        _ when cascades == 2 => near + (end - near) * twoSplit,
        var left => near + (end - near) / MathF.Pow(3, left - 1),
    };

    /// <summary>A sphere around a part of the view: unlike a tight box it keeps its size when the camera turns.</summary>
    private static (Vector3 Center, float Radius) SphereAround(Camera camera, float start, float end)
    {
        Span<Vector3> corners = stackalloc Vector3[8];
        for (var i = 0; i < 8; i++)
            corners[i] = camera.ViewportToWorld(new Vector3(i & 1, i >> 1 & 1, (i & 4) != 0 ? end : start));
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
