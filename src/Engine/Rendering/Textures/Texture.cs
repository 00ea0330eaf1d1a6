/*
 * Common ground of the textures: size, filter, wrap and the promise that GlId returns a name ready
 * for use. Changing filter or wrap only marks the sampling as stale and raises the shared counter;
 * the subclass calls ApplySampling from GlId when it finds the mark. So setting properties makes
 * no graphics call.
 */
using System;
using System.Collections.Generic;
using Silk.NET.OpenGL;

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

/// <summary>Anything that a shader can sample. Its graphics memory is made at first use.</summary>
public abstract class Texture : EngineObject
{
    /// <summary>
    /// Starts true because a new graphics texture has OpenGL's own defaults. Subclasses raise it
    /// again whenever they make or exchange the texture behind GlId.
    /// </summary>
    private protected bool samplingStale = true;

    /// <summary>Grows when any texture has something new to show, so that materials look at theirs again.</summary>
    internal static int Changes { get; private protected set; }

    public int Width { get; private protected set; }

    public int Height { get; private protected set; }

    public TextureFilter Filter
    {
        get;
        set => ChangeSampling(ref field, value);
    } = TextureFilter.Linear;

    public TextureWrap Wrap
    {
        get;
        set => ChangeSampling(ref field, value);
    } = TextureWrap.Clamp;

    /// <summary>The texture's name in the graphics library, brought up to date.</summary>
    internal abstract uint GlId { get; }

    internal abstract TextureTarget Target { get; }

    private void ChangeSampling<T>(ref T field, T value) where T : struct, Enum
    {
        // Setting the same value again must not raise Changes, which would make materials look at
        // their textures for nothing.
        if (EqualityComparer<T>.Default.Equals(field, value))
            return;
        field = value;
        samplingStale = true;
        Changes++;
    }

    private protected void ApplySampling(uint id, bool mips)
    {
        var gl = Gpu.Gl;
        Gpu.EditTexture(Target, id);
        var near = Filter == TextureFilter.Point ? TextureMagFilter.Nearest : TextureMagFilter.Linear;
        // Order matters: the third arm takes Linear and Trilinear alike when there are no mips,
        // since a mip filter would leave such a texture incomplete. With mips, Linear reads the
        // nearest level and Trilinear blends two.
        var far = (Filter, mips) switch
        {
            (TextureFilter.Point, false) => TextureMinFilter.Nearest,
            (TextureFilter.Point, true) => TextureMinFilter.NearestMipmapNearest,
            (_, false) => TextureMinFilter.Linear,
            (TextureFilter.Linear, true) => TextureMinFilter.LinearMipmapNearest,
            _ => TextureMinFilter.LinearMipmapLinear,
        };
        var wrap = Wrap switch
        {
            TextureWrap.Repeat => TextureWrapMode.Repeat,
            TextureWrap.Mirror => TextureWrapMode.MirroredRepeat,
            _ => TextureWrapMode.ClampToEdge,
        };
        gl.TexParameter(Target, TextureParameterName.TextureMagFilter, (int)near);
        gl.TexParameter(Target, TextureParameterName.TextureMinFilter, (int)far);
        gl.TexParameter(Target, TextureParameterName.TextureWrapS, (int)wrap);
        gl.TexParameter(Target, TextureParameterName.TextureWrapT, (int)wrap);
        samplingStale = false;
    }
}
