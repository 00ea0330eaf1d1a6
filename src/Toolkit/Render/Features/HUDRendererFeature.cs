/*
 * Draws the mesh held in static fields of the pass, which all its instances share. Create fixes
 * the event and AddPasses queues the pass for each camera; Execute then leaves out scene views and
 * draws nothing until both mesh and material are set.
 */
using System;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

/// <summary>Draws one mesh, where it stands in the world, over the picture of each camera.</summary>
public class HUDRendererFeature : SteeredFeature
{
    [Serializable]
    public class Settings
    {
        public int Event = PassEvent.AfterPostProcessing;
    }

    public Settings settings = new();

    private HUDRendererPass? pass;

    public override void Create() => pass = new HUDRendererPass { Event = settings.Event };

    public override void AddPasses(RenderContext context) => context.AddPass(pass);
}

public class HUDRendererPass : RenderPass
{
    /// <summary>What is drawn; null: nothing.</summary>
    public static Mesh? mesh;
    public static Material? mat;

    /// <summary>
    /// Drops both when a session ends, so that its mesh isn't drawn after it.
    /// </summary>
    static HUDRendererPass() => GameSession.Ended += () => (mesh, mat) = (null, null);

    public override void Execute(RenderContext context)
    {
        if (context.Camera.Kind == CameraKind.SceneView || !mesh || !mat)
            return;
        var commands = CommandList.Take("HUDRender");
        commands.BeginScope("HUDRender");
        // The identity matrix moves nothing, so the vertices must already be world positions.
        commands.DrawMesh(mesh, Matrix4x4.Identity, mat);
        commands.EndScope();
        context.Run(commands);
        commands.Return();
    }
}
