using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Lets a material fill a box in the world with clouds, in a picture of its own size.</summary>
public class VolumetricCloudFeature : SteeredFeature
{
    [Serializable]
    public class Settings
    {
        /// <summary>Its first pass draws the clouds over the camera's picture, its second brings them back.</summary>
        public Material? m_Material;
        public int m_renderPassEvent = PassEvent.AfterTransparents;
        /// <summary>Size of the clouds' picture in parts of the camera's.</summary>
        public float RTScale = 1;
        /// <summary>Middle and size of the box.</summary>
        public Vector4 CloudPostion, CloudScale;
    }

    public Settings settings = new();

    private VolumetricCloudPass? pass;

    public override void Create() => pass = new VolumetricCloudPass(settings) { Event = settings.m_renderPassEvent };

    public override void AddPasses(RenderContext context)
    {
        if (settings.m_Material && context.Camera.Kind is CameraKind.Game or CameraKind.SceneView)
            context.AddPass(pass);
    }
}

public class VolumetricCloudPass(VolumetricCloudFeature.Settings settings) : RenderPass
{
    private static readonly int boundsMin = Shader.PropertyId("_boundsMin"), boundsMax = Shader.PropertyId("_boundsMax");
    private static readonly int cloud = Shader.PropertyId("_CloudTex");

    public override void Execute(RenderContext context)
    {
        if (settings.m_Material is not { IsDestroyed: false } material)
            return;
        material.SetVector(boundsMin, settings.CloudPostion - settings.CloudScale * 0.5f);
        material.SetVector(boundsMax, settings.CloudPostion + settings.CloudScale * 0.5f);
        var size = context.TargetDescription;
        var commands = CommandList.Take("Volumetric Cloud Pass");
        commands.TakeTemporary(cloud, size.Resized((int)(size.Width * settings.RTScale), (int)(size.Height * settings.RTScale)) with
        {
            Format = TargetFormat.Rgba8,
            HasDepth = false,
        });
        commands.Blit(TargetId.Camera, TargetId.Named(cloud), material, 0);
        commands.Blit(TargetId.Named(cloud), TargetId.Camera, material, 1);
        commands.ReleaseTemporary(cloud);
        context.Run(commands);
        commands.Return();
    }
}
