using System;

namespace Brimhold.Engine;

public enum TextureFilter
{
    Point = 0,
    Linear = 1,
    /// <summary>Linear, and blended between the mip levels too.</summary>
    Trilinear = 2,
}

public enum TextureWrap
{
    Repeat = 0,
    Clamp = 1,
    Mirror = 2,
}

public enum TextureFormat
{
    /// <summary>Four 8-bit channels.</summary>
    Rgba8,
    /// <summary>One 8-bit channel that is read as red.</summary>
    R8,
    /// <summary>One 8-bit channel that is read as alpha of white.</summary>
    Alpha8,
    Rg8,
    /// <summary>Four half floats.</summary>
    RgbaHalf,
}

/// <summary>Anything that a shader can sample. Its graphics memory is made at first use.</summary>
public abstract class Texture : EngineObject
{
    private TextureFilter filter = TextureFilter.Linear;
    private TextureWrap wrap = TextureWrap.Clamp;
    private protected bool samplingDirty = true;

    public int Width { get; private protected set; }

    public int Height { get; private protected set; }

    public TextureFilter Filter
    {
        get => filter;
        set
        {
            filter = value;
            samplingDirty = true;
        }
    }

    public TextureWrap Wrap
    {
        get => wrap;
        set
        {
            wrap = value;
            samplingDirty = true;
        }
    }

    /// <summary>The texture's name in the graphics library, brought up to date.</summary>
    internal abstract uint GlId { get; }
}
