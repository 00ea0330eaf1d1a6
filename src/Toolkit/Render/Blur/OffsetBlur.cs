using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>How a picture is blurred: twice along x and along y, the second time twice as far, at a quarter of its size.</summary>
[Serializable]
public class BlurSettings
{
    public int m_renderPassEvent = PassEvent.AfterTransparents;

    /// <summary>Pixels of the screen between two looks.</summary>
    public Vector2 m_BlurAmount = new(2, 2);

    /// <summary>Looks along the global vector "offsets".</summary>
    public Material? m_Material;
}

/// <summary>Writes the blur into command lists, for passes that do different things with its result.</summary>
internal sealed class OffsetBlur(BlurSettings settings)
{
    public static readonly TargetId Result = TargetId.Named("_BlurRT1");

    private const int Smaller = 4;
    private static readonly int first = Shader.PropertyId("_BlurRT1"), second = Shader.PropertyId("_BlurRT2"), offsets = Shader.PropertyId("offsets");

    private readonly Vector2 amount = settings.m_BlurAmount;
    private readonly Material? material = settings.m_Material;

    /// <summary>Leaves the camera's picture in <see cref="Result"/>, blurred if there is a material. End it with <see cref="Release"/>.</summary>
    public void Blur(CommandList commands, in TargetDescription picture)
    {
        var small = picture.Resized(picture.Width / Smaller, picture.Height / Smaller) with { HasDepth = false, Filter = TextureFilter.Linear };
        commands.TakeTemporary(first, small);
        commands.TakeTemporary(second, small);
        commands.Copy(TargetId.Camera, Result);
        if (!material)
            return;
        for (var far = 1; far <= 2; far++)
        {
            commands.SetGlobalVector(offsets, new Vector4(far * amount.x / Screen.Width, 0));
            commands.Blit(Result, TargetId.Named(second), material);
            commands.SetGlobalVector(offsets, new Vector4(0, far * amount.y / Screen.Height));
            commands.Blit(TargetId.Named(second), Result, material);
        }
    }

    public static void Release(CommandList commands)
    {
        commands.ReleaseTemporary(first);
        commands.ReleaseTemporary(second);
    }
}
