/*
 * Works out occlusion in two blits: material pass 0 writes it to a half-size target, and pass 1
 * draws that onto the camera's target. Create must run before AddPasses, which leaves the pass out
 * while intensity is not above 0.
 */
using System;

namespace Brimhold.Engine;

/// <summary>Darkens corners and places where things stand close together.</summary>
public sealed class AmbientOcclusionFeature : RenderFeature
{
    [Serializable]
    public sealed class Settings
    {
        public float intensity = 1;
        /// <summary>In the world: how far around a place is looked for what hides the sky from it.</summary>
        public float radius = 0.5f;
        public int passEvent = PassEvent.AfterOpaques;
    }

    public Settings settings = new();

    private Pass? pass;

    /// <summary>
    /// The pass shares the settings object, so radius and intensity take effect at the next
    /// Execute, while passEvent is copied here and needs another Create.
    /// </summary>
    public override void Create() => pass = new Pass(settings) { Event = settings.passEvent };

    public override void AddPasses(RenderContext context)
    {
        if (settings.intensity > 0)
            context.AddPass(pass);
    }

    private sealed class Pass(Settings settings) : RenderPass
    {
        private static readonly int occlusion = Shader.PropertyId("_Occlusion");

        private Material? material;

        public override void Execute(RenderContext context)
        {
            material ??= new Material("Hidden/AmbientOcclusion");
            material.SetVector(occlusion, new Vector4(settings.radius, settings.intensity));
            context.ShareDepth();
            var target = context.TargetDescription;
            var half = TargetPool.Take(target.Resized(target.Width / 2, target.Height / 2) with
            {
                Format = TargetFormat.Rgba8,
                HasDepth = false,
                Filter = TextureFilter.Linear,
            });
            context.Blit(null, half, material, 0);
            context.Blit(half, context.Target, material, 1);
            // Only after the second blit, which still reads it.
            TargetPool.Return(half);
        }
    }
}
