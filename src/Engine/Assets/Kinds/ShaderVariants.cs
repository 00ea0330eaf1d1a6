using System;

namespace Brimhold.Engine;

/// <summary>A list of shaders with the keywords that the content uses them with, so that all can be compiled before play starts.</summary>
public sealed class ShaderVariants : DataAsset
{
    [Serializable]
    public sealed class Variant
    {
        public Shader? shader;
        public string[] keywords = [];
    }

    public Variant[] variants = [];

    /// <summary>Compiles everything on the list now, with and without received shadows. Without graphics there is nothing to do.</summary>
    public void WarmUp()
    {
        if (!Graphics.IsAvailable)
            return;
        foreach (var variant in variants)
        {
            if (variant.shader is not { } shader)
                continue;
            ulong keywords = 0;
            foreach (var keyword in variant.keywords)
                keywords |= shader.KeywordBit(keyword);
            shader.WarmUp(keywords);
        }
    }
}
