using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>The stencil values of a material; the numbers are those of the shader properties.</summary>
public readonly record struct StencilValues(
    int Reference, StencilOperation Operation, CompareFunction Comparison, int ReadMask, int WriteMask, int ColorMask = 15);

/// <summary>
/// Copies of materials with stencil values. Equal wishes get the same copy, so that what lies below one mask can be drawn together.
/// A copy follows its source when that changes.
/// </summary>
public static class StencilMaterials
{
    /// <summary>Each mask above each other needs a bit of the stencil buffer.</summary>
    public const int MostMasks = 8;

    private static readonly int reference = Shader.PropertyId("_Stencil");
    private static readonly int comparison = Shader.PropertyId("_StencilComp");
    private static readonly int operation = Shader.PropertyId("_StencilOp");
    private static readonly int readMask = Shader.PropertyId("_StencilReadMask");
    private static readonly int writeMask = Shader.PropertyId("_StencilWriteMask");
    private static readonly int colorMask = Shader.PropertyId("_ColorMask");

    private sealed class Copy(Material source, StencilValues values, Material material)
    {
        public readonly Material Source = source;
        public readonly StencilValues Values = values;
        public readonly Material Material = material;
        public int SourceVersion = source.Values.Version;
        public int Users;
    }

    private static readonly Dictionary<(Material, StencilValues), Copy> bySource = [];
    private static readonly Dictionary<Material, Copy> byMaterial = [];

    /// <summary>Draws only where all masks above have drawn.</summary>
    public static StencilValues Inside(int masksAbove)
    {
        var bits = (1 << Math.Min(masksAbove, MostMasks)) - 1;
        return new StencilValues(bits, StencilOperation.Keep, CompareFunction.Equal, bits, 0);
    }

    /// <summary>The copy with these values. Whoever takes it returns it in the end.</summary>
    public static Material Take(Material source, StencilValues values)
    {
        if (!bySource.TryGetValue((source, values), out var copy))
        {
            copy = new Copy(source, values, new Material(source) { Name = $"{source.Name} (stencil)" });
            Apply(copy);
            bySource.Add((source, values), copy);
            byMaterial.Add(copy.Material, copy);
        }
        copy.Users++;
        return copy.Material;
    }

    public static void Return(Material? material)
    {
        if (material is null || !byMaterial.TryGetValue(material, out var copy) || --copy.Users > 0)
            return;
        byMaterial.Remove(material);
        bySource.Remove((copy.Source, copy.Values));
        EngineObject.DestroyNow(material);
    }

    internal static void FollowSources()
    {
        foreach (var copy in byMaterial.Values)
        {
            var (source, material) = (copy.Source, copy.Material);
            if (source.IsDestroyed || (copy.SourceVersion == source.Values.Version
                && source.KeywordMask == material.KeywordMask && ReferenceEquals(source.Shader, material.Shader)))
                continue;
            copy.SourceVersion = source.Values.Version;
            material.CopyFrom(source);
            Apply(copy);
        }
    }

    internal static void Reset()
    {
        bySource.Clear();
        byMaterial.Clear();
    }

    private static void Apply(Copy copy)
    {
        var (material, values) = (copy.Material, copy.Values);
        material.SetInt(reference, values.Reference);
        material.SetInt(comparison, (int)values.Comparison);
        material.SetInt(operation, (int)values.Operation);
        material.SetInt(readMask, values.ReadMask);
        material.SetInt(writeMask, values.WriteMask);
        material.SetInt(colorMask, values.ColorMask);
    }
}
