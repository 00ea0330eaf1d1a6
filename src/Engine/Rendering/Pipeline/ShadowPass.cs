using System;

namespace Brimhold.Engine;

/// <summary>
/// Draws what stands between the sun and the camera's view into a depth texture. What stands still is kept in a texture
/// of its own and drawn again only when something about it changes; what moves is drawn over a copy of that.
/// With several cascades the texture is shared out: the first quarter shows the nearest part of the view, finer than the others.
/// </summary>
internal sealed class ShadowPass : RenderPass
{
    private const int MostCascades = 4;

    /// <summary>How far towards the sun things are looked for that throw their shadow into the view.</summary>
    private const float CasterReach = 200;

    /// <summary>How much more than the view a cascade covers, so that it can stay while the camera moves a little.</summary>
    private const float Room = 1.15f;

    private static readonly int mapId = Shader.PropertyId("_SunShadowMap");

    private readonly Cascade[] cascades = [new(), new(), new(), new()];
    private RenderTarget? standing, moving;
    private Material? plain;

    public ShadowPass() => Event = PassEvent.BeforeShadows;

    public override void Execute(RenderContext context)
    {
        var settings = PipelineAsset.Current;
        var camera = context.Camera;
        if (!settings.Shadows || !camera.DrawsShadows || Light.CurrentSun is not { CastShadows: true, Intensity: > 0 } sun)
            return;
        var end = Math.Min(settings.ShadowDistance, camera.Far);
        // A camera for the interface alone would also push out the shadows that are kept for the scene's camera.
        if (end <= camera.Near || !context.Items.TakesShadows)
            return;
        plain ??= new Material("Hidden/ShadowCaster");
        Prepare(ref standing, settings.UsedShadowMapSize);
        var count = settings.UsedCascades;
        var share = count == 1 ? 1 : 2;
        var shadows = new SunShadows { Settings = new Vector4(sun.ShadowStrength, 1f / standing!.Width, end, settings.ShadowNormalBias) };
        var start = camera.Near;
        var somethingMoves = false;
        for (var i = 0; i < MostCascades; i++)
        {
            if (i >= count)
            {
                shadows.Repeat(i);
                continue;
            }
            var cascade = cascades[i];
            shadows.Ends[i] = EndOf(i, count, camera.Near, end, settings.TwoCascadeSplit);
            cascade.Cover(sun.Transform.Rotation, SphereAround(camera, start, shadows.Ends[i]), standing.Width / share);
            cascade.Collect(camera);
            somethingMoves |= cascade.SomethingMoves;
            if (cascade.IsStale)
                Draw(context, cascade, standing, i, share, settings.ShadowDepthBias, false);
            shadows.FromWorld[i] = cascade.GetPlace(i, share);
            shadows.TexelSizes[i] = cascade.Texel;
            start = shadows.Ends[i];
        }
        if (somethingMoves)
            DrawMoving(context, count, share, settings.ShadowDepthBias);
        foreach (var cascade in cascades)
            cascade.Casters.Clear();
        Shader.Globals.SetTexture(mapId, somethingMoves ? moving : standing);
        context.SetShadows(shadows);
    }

    private void DrawMoving(RenderContext context, int count, int share, float bias)
    {
        Prepare(ref moving, standing!.Width);
        Framebuffers.CopyDepth(standing, moving!);
        for (var i = 0; i < count; i++)
        {
            if (cascades[i].SomethingMoves)
                Draw(context, cascades[i], moving!, i, share, bias, true);
        }
    }

    private void Draw(RenderContext context, Cascade cascade, RenderTarget map, int index, int share, float bias, bool whatMoves)
    {
        var size = map.Width / share;
        Copies.Upload();
        Framebuffers.Bind(null, null, map);
        Gpu.Viewport(index % 2 * size, index / 2 * size, size, size);
        if (!whatMoves)
            Gpu.Clear(false, true, default, true);
        context.DrawFrom(cascade.View, cascade.Projection, cascade.Casters, new DrawFilter(PassNames.ShadowCaster)
        {
            HighestQueue = DrawList.LastOpaqueQueue,
            Fallback = plain,
            DepthBias = bias,
            Moves = whatMoves,
        });
    }

    private void Prepare(ref RenderTarget? map, int size)
    {
        if (map && map.Width == size)
            return;
        EngineObject.DestroyNow(map);
        map = new RenderTarget(new TargetDescription(size, size, TargetFormat.Shadow)) { Name = "Sun's shadows" };
        foreach (var cascade in cascades)
            cascade.Forget();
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

    /// <summary>One part of the texture: the region that it shows and the things in it.</summary>
    private sealed class Cascade
    {
        private Quaternion turn;
        private Vector3 center;
        private float radius;
        private ulong drawn;

        public DrawList Casters { get; } = new();

        public Matrix4x4 View { get; private set; }

        public Matrix4x4 Projection { get; private set; }

        /// <summary>In the world.</summary>
        public float Texel { get; private set; }

        public bool IsStale { get; private set; }

        public bool SomethingMoves { get; private set; }

        public void Forget() => radius = 0;

        /// <summary>Stays where it is as long as it covers the view.</summary>
        public void Cover(Quaternion light, (Vector3 Center, float Radius) view, int size)
        {
            if (turn.Equals(light) && radius <= view.Radius * Room * 1.01f && Vector3.Distance(center, view.Center) + view.Radius <= radius)
                return;
            turn = light;
            radius = view.Radius * Room;
            drawn = 0;
            // Whole texels only, or the edges of shadows would shimmer whenever the region moves.
            Texel = radius * 2 / size;
            var seen = Quaternion.Inverse(turn) * view.Center;
            seen.x = MathF.Floor(seen.x / Texel) * Texel;
            seen.y = MathF.Floor(seen.y / Texel) * Texel;
            center = turn * seen;
            View = Matrix4x4.TRS(center, turn, Vector3.One).Inverse;
            Projection = Matrix4x4.Ortho(-radius, radius, -radius, radius, -radius - CasterReach, radius);
        }

        public void Collect(Camera camera)
        {
            var culling = Projection * View;
            RendererTable.Collect(camera, culling, View, true, Casters);
            Engine.Draw.Collect(camera, culling, View, true, Casters);
            Casters.MarkRestless();
            Casters.Prepare();
            var signature = Casters.SignStanding();
            IsStale = signature != drawn;
            drawn = signature;
            SomethingMoves = Casters.HasMoving;
        }

        /// <summary>From the world to this cascade's share of the texture, 0 to 1.</summary>
        public Matrix4x4 GetPlace(int index, int share)
        {
            var half = 0.5f / share;
            var middle = new Vector3(half + index % 2 * half * 2, half + index / 2 * half * 2, 0.5f);
            return Matrix4x4.TRS(middle, Quaternion.Identity, new Vector3(half, half, 0.5f)) * Projection * View;
        }
    }
}
