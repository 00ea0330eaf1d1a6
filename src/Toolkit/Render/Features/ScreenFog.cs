using System;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

[Serializable]
public class ScreenFogSettings
{
    public int renderPassEvent = PassEvent.AfterTransparents;
    public Material? fogMaterial;

    /// <summary>-1: all passes of the material, one after another.</summary>
    public int fogMaterialPassIndex = -1;

    public TextureFilter filterMode = TextureFilter.Linear;
}

/// <summary>Lays fog over the whole picture, as a material wants it.</summary>
public abstract class ScreenFogFeature<TSettings> : SteeredFeature where TSettings : ScreenFogSettings, new()
{
    public TSettings settings = new();

    private ScreenFogPass? pass;
    private bool isTold;

    public override void Create()
    {
        var last = settings.fogMaterial is { IsDestroyed: false, Shader: { } shader } ? shader.PassCount - 1 : 1;
        settings.fogMaterialPassIndex = Math.Clamp(settings.fogMaterialPassIndex, -1, last);
        pass = CreatePass();
    }

    public override void AddPasses(RenderContext context)
    {
        if (settings.fogMaterial)
        {
            context.AddPass(pass);
        }
        else if (!isTold)
        {
            isTold = true; // once, not for each camera in every frame
            Log.Warn("Missing Fog Material. {0} Fog pass will not execute. Check for missing reference in the assigned renderer.", GetType().Name);
        }
    }

    protected abstract ScreenFogPass CreatePass();
}

public abstract class ScreenFogPass : RenderPass
{
    private static readonly int foggy = Shader.PropertyId("_TemporaryColorTexture");

    private readonly int fogShaderPassIndex;
    private readonly TextureFilter filterMode;

    protected ScreenFogPass(ScreenFogSettings settings)
    {
        Event = settings.renderPassEvent;
        (FogMaterial, fogShaderPassIndex, filterMode) = (settings.fogMaterial, settings.fogMaterialPassIndex, settings.filterMode);
    }

    protected Material? FogMaterial { get; }

    public override void Execute(RenderContext context)
    {
        if (!FogMaterial)
            return;
        var foggy = context.TakeTemporary(ScreenFogPass.foggy, context.TargetDescription with { HasDepth = false, Filter = filterMode });
        context.Blit(context.Target, foggy, FogMaterial, fogShaderPassIndex);
        context.Copy(foggy, context.Target);
    }

    public override void CleanUp(RenderContext context) => context.ReleaseTemporary(foggy);
}

[Serializable]
public class DistanceFogSettings : ScreenFogSettings;

/// <summary>Fog for materials that need nothing but the picture and its depth.</summary>
public class DistanceFogFeature : ScreenFogFeature<DistanceFogSettings>
{
    protected override ScreenFogPass CreatePass() => new DistanceFogPass(settings);
}

public class DistanceFogPass(DistanceFogSettings settings) : ScreenFogPass(settings);

[Serializable]
public class DepthFogSettings : ScreenFogSettings;

/// <summary>Fog for materials that must know where in the world each pixel lies, such as fog that fills valleys.</summary>
public class DepthFogFeature : ScreenFogFeature<DepthFogSettings>
{
    protected override ScreenFogPass CreatePass() => new DepthFogPass(settings);
}

/// <summary>Tells its material the ways from the camera to the corners of the picture. One of them times a depth is a place at that depth.</summary>
public class DepthFogPass(DepthFogSettings settings) : ScreenFogPass(settings)
{
    private static readonly int frustumCornersRay = Shader.PropertyId("_FrustumCornersRay");

    public override void Execute(RenderContext context)
    {
        if (FogMaterial is { IsDestroyed: false } material)
            material.SetMatrix(frustumCornersRay, CornerRays(context.Camera));
        base.Execute(context);
    }

    /// <summary>In rows: lower left, lower right, upper right, upper left.</summary>
    internal static Matrix4x4 CornerRays(Camera camera)
    {
        var place = camera.Transform;
        var halfHeight = camera.Near * MathF.Tan(camera.FieldOfView * 0.5f * Maths.DegToRad);
        Vector3 ahead = place.Forward * camera.Near, up = place.Up * halfHeight, right = place.Right * (halfHeight * camera.Aspect);
        var scale = (ahead + up - right).Length / camera.Near;
        Vector3 lowerLeft = Ray(ahead - up - right), lowerRight = Ray(ahead - up + right);
        Vector3 upperRight = Ray(ahead + up + right), upperLeft = Ray(ahead + up - right);
        return new Matrix4x4
        {
            m00 = lowerLeft.x, m01 = lowerLeft.y, m02 = lowerLeft.z,
            m10 = lowerRight.x, m11 = lowerRight.y, m12 = lowerRight.z,
            m20 = upperRight.x, m21 = upperRight.y, m22 = upperRight.z,
            m30 = upperLeft.x, m31 = upperLeft.y, m32 = upperLeft.z,
        };

        Vector3 Ray(Vector3 corner) => corner.Normalized * scale;
    }
}
