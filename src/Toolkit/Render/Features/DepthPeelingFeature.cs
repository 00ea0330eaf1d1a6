/*
 * Peels overlapping transparent surfaces apart, one depth layer at a time, and blends the layers
 * over the camera's picture. The feature builds its pass from the settings in Create and hands it
 * to the renderer in AddPasses. Execute then works in two loops: the first fills a colour and a
 * depth texture per layer, front to back, each layer reading the depth of the one before; the
 * second composites them in reverse and releases them.
 */
using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Draws transparent things whose surfaces overlap in layers, the nearest first, and brings them into the picture from back to front.
/// Each layer draws all of them once more.
/// </summary>
public class DepthPeelingFeature : SteeredFeature
{
    [Serializable]
    public class DepthPeelingSettings
    {
        public int m_renderPassEvent = PassEvent.AfterTransparents;

        /// <summary>Its third pass brings one layer into the picture.</summary>
        public Material? m_Material;

        /// <summary>The number of layers. What lies behind more surfaces isn't seen.</summary>
        public int PassCount = 4;
    }

    public DepthPeelingSettings settings = new();

    private DepthPeelingPass? pass;

    /// <summary>
    /// Count, material and event are read here only, so a later change to the settings has no
    /// effect until Create runs again.
    /// </summary>
    public override void Create() => pass = new DepthPeelingPass(settings.PassCount, settings.m_Material) { Event = settings.m_renderPassEvent };

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

public class DepthPeelingPass : RenderPass
{
    private const int CompositePass = 2;
    private static readonly int nearerDepth = Shader.PropertyId("_MaxDepthTex"), layerDepth = Shader.PropertyId("_DepthTex");
    private static readonly Color empty = new(0, 0, 0, 1);

    private readonly Material? material;
    private readonly int[] colorRTs, depthRTs;
    private readonly ObjectFilter nearest = new(["DepthPeelingFirstPass"]) { Transparent = true };
    private readonly ObjectFilter next = new(["DepthPeelingPass"]) { Transparent = true };

    public DepthPeelingPass(int passCount, Material? material)
    {
        this.material = material;
        // A negative count becomes 0, which leaves both loops in Execute with nothing to do.
        colorRTs = new int[Math.Max(0, passCount)];
        depthRTs = new int[colorRTs.Length];
        for (var i = 0; i < colorRTs.Length; i++)
            (colorRTs[i], depthRTs[i]) = (Shader.PropertyId($"_DepthPeelingColor{i}"), Shader.PropertyId($"_DepthPeelingDepth{i}"));
    }

    public override void Execute(RenderContext context)
    {
        if (!material)
            return;
        var picture = context.TargetDescription;
        var commands = CommandList.Take("Depth Peeling");
        for (var i = 0; i < colorRTs.Length; i++)
        {
            TargetId color = TargetId.Named(colorRTs[i]), depth = TargetId.Named(depthRTs[i]);
            commands.TakeTemporary(colorRTs[i], picture with { Format = TargetFormat.Rgba8, HasDepth = false });
            // Point filtering keeps neighbouring depths from being mixed into a value that lies on
            // neither surface.
            commands.TakeTemporary(depthRTs[i], picture with { Format = TargetFormat.RFloat, HasDepth = true, Filter = TextureFilter.Point });
            // Layer 2, for example, reads the depth of layer 1. Layer 0 has nothing before it,
            // hence its own filter below.
            if (i > 0)
                commands.SetGlobalTexture(nearerDepth, TargetId.Named(depthRTs[i - 1]));
            commands.SetTargets(color, depth, depth);
            commands.ClearTarget(true, true, empty);
            // The recorded commands must run before the objects are drawn, or these would land in
            // the previous targets. Clearing the list afterwards keeps the next run from repeating
            // them.
            context.Run(commands);
            commands.Clear();
            context.DrawObjects(i == 0 ? nearest : next);
        }
        // Farthest first: with 4 layers the order is 3, 2, 1, 0, so nearer ones end up on top. A
        // layer's textures are released only after its blit has read them.
        for (var i = colorRTs.Length - 1; i >= 0; i--)
        {
            commands.SetGlobalTexture(layerDepth, TargetId.Named(depthRTs[i]));
            commands.Blit(TargetId.Named(colorRTs[i]), TargetId.Camera, material, CompositePass);
            commands.ReleaseTemporary(colorRTs[i]);
            commands.ReleaseTemporary(depthRTs[i]);
        }
        context.Run(commands);
        commands.Return();
    }
}
