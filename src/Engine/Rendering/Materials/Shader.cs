using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// A program for the graphics card with its properties, passes and keywords, written as text (see <see cref="ShaderText"/>).
/// Each pass is compiled for a set of keywords when something is first drawn with it.
/// </summary>
public sealed partial class Shader : EngineObject
{
    private static readonly Dictionary<string, Shader> known = [];
    private static Dictionary<string, string>? builtIn;

    private readonly ShaderText text;
    private readonly ShaderProperty[] instanced;
    private readonly Dictionary<ulong, ShaderProgram?>[] programs;
    private readonly (int Id, ulong Keyword, Texture Fallback)[] valueKeywords;
    private readonly ulong shadowKeyword, cascadesKeyword;

    private Shader(ShaderText text)
    {
        this.text = text;
        Name = text.Name;
        programs = new Dictionary<ulong, ShaderProgram?>[text.Passes.Count * 4];
        for (var i = 0; i < programs.Length; i++)
            programs[i] = [];
        instanced = [.. text.Properties.Where(p => p.Instanced)];
        foreach (var property in instanced)
        {
            property.CopySlot = InstanceStride;
            InstanceStride += property.Kind == PropertyKind.Matrix ? 4 : 1;
        }
        shadowKeyword = KeywordBit("_SUN_SHADOWS");
        cascadesKeyword = KeywordBit("_SUN_CASCADES");
        valueKeywords = [.. text.Properties.Where(p => p.Keyword.Length > 0).Select(p => (p.Id, KeywordBit(p.Keyword), DefaultTexture(p.Name)))];
        HasMovingShadows = text.Passes.Exists(p => p.UsesTime && PassNames.ShadowCaster.Contains(p.Name));
    }

    /// <summary>What a material of this shader can set.</summary>
    public IReadOnlyList<ShaderProperty> Properties => text.Properties;

    public IReadOnlyList<string> Keywords => text.Keywords;

    public int RenderQueue => text.Queue;

    public int PassCount => text.Passes.Count;

    /// <summary>How many values of four numbers each copy of an instanced draw brings along.</summary>
    internal int InstanceStride { get; }

    /// <summary>Finds a shader by the name in its text, such as <c>UI/Default</c>.</summary>
    public static Shader? Find(string name)
    {
        if (known.TryGetValue(name, out var shader))
            return shader;
        builtIn ??= ListBuiltIn();
        return builtIn.TryGetValue(name, out var source) ? FromText(source) : null;
    }

    /// <summary>
    /// Makes a shader from its text and lets <see cref="Find"/> know it; a later one takes the place of an earlier one.
    /// A text with mistakes is logged and gives null.
    /// </summary>
    public static Shader? FromText(string source)
    {
        try
        {
            var shader = new Shader(ShaderText.Read(source));
            known[shader.Name] = shader;
            return shader;
        }
        catch (ShaderTextException e)
        {
            var firstLine = source.AsSpan().TrimStart();
            var end = firstLine.IndexOf('\n');
            EngineLog.Error($"Shader text \"{(end < 0 ? firstLine : firstLine[..end]).Trim()}\": {e.Message}");
            return null;
        }
    }

    public string GetPassName(int pass) => text.Passes[pass].Name;

    /// <returns>-1 when there is no pass of that name</returns>
    public int FindPass(string name) => text.Passes.FindIndex(p => p.Name == name);

    public bool HasProperty(int id) => Property(id) is not null;

    /// <returns>null when materials of this shader can't set it</returns>
    public ShaderProperty? Property(int id)
    {
        foreach (var property in text.Properties)
        {
            if (property.Id == id)
                return property;
        }
        return null;
    }

    /// <summary>Lets go of what was drawn last with each shader.</summary>
    internal static void ForgetLastUses()
    {
        foreach (var program in known.Values.SelectMany(s => s.programs).SelectMany(variants => variants.Values))
            program?.ForgetLastUse();
    }

    protected override void OnRelease()
    {
        if (ReferenceEquals(known.GetValueOrDefault(Name), this))
            known.Remove(Name);
        foreach (var variants in programs)
        {
            foreach (var program in variants.Values)
                program?.Free();
        }
    }

    internal float[] DefaultNumbers(string name)
    {
        if (text.Properties.Find(p => p.Name == name) is { } property)
            return property.Default;
        // The scale and offset of a texture.
        return name.EndsWith("_ST", StringComparison.Ordinal) ? [1, 1, 0, 0] : [0];
    }

    internal Texture DefaultTexture(string name) => text.Properties.Find(p => p.Name == name)?.DefaultTexture switch
    {
        "black" => Texture2D.Black,
        "grey" => Texture2D.Grey,
        "clear" => Texture2D.Clear,
        "flat" => Texture2D.Flat,
        _ => Texture2D.White,
    };

    /// <summary>The keywords of those properties that are set among these values.</summary>
    internal ulong ValueKeywords(PropertyValues values)
    {
        ulong mask = 0;
        foreach (var (id, keyword, fallback) in valueKeywords)
        {
            var index = values.IndexOf(id);
            if (index < 0)
                continue;
            // The texture that holds anyway counts as none.
            ref readonly var value = ref values.EntryAt(index);
            if (value.Kind != PropertyKind.Texture || (value.Texture is { destroyed: false } texture && !ReferenceEquals(texture, fallback)))
                mask |= keyword;
        }
        return mask;
    }

    internal ulong KeywordBit(string keyword)
    {
        var index = text.Keywords.IndexOf(keyword);
        return index < 0 ? 0 : 1ul << index;
    }

    /// <summary>The render state of a pass with the numbers that this material and these overrides give it.</summary>
    internal RenderState GetState(int pass, Material material, MaterialBlock? block)
    {
        var state = RenderState.Default;
        foreach (var (field, value) in text.Passes[pass].State)
        {
            var number = value.PropertyId == 0 ? value.Number : FindNumber(value.PropertyId, material, block);
            switch (field)
            {
                case StateField.BlendSource: state.BlendSource = (BlendFactor)number; break;
                case StateField.BlendTarget: state.BlendTarget = (BlendFactor)number; break;
                case StateField.BlendSourceAlpha: state.BlendSourceAlpha = (BlendFactor)number; break;
                case StateField.BlendTargetAlpha: state.BlendTargetAlpha = (BlendFactor)number; break;
                case StateField.Cull: state.Cull = (CullMode)number; break;
                case StateField.DepthTest: state.DepthTest = (CompareFunction)number; break;
                case StateField.DepthWrite: state.DepthWrite = number != 0; break;
                case StateField.ColorMask: state.ColorMask = (byte)number; break;
                case StateField.OffsetFactor: state.OffsetFactor = number; break;
                case StateField.OffsetUnits: state.OffsetUnits = number; break;
                case StateField.StencilReference: state.StencilReference = (byte)number; break;
                case StateField.StencilReadMask: state.StencilReadMask = (byte)number; break;
                case StateField.StencilWriteMask: state.StencilWriteMask = (byte)number; break;
                case StateField.StencilTest: state.StencilTest = (CompareFunction)number; break;
                case StateField.StencilPass: state.StencilPass = (StencilOperation)number; break;
                case StateField.StencilFail: state.StencilFail = (StencilOperation)number; break;
                case StateField.StencilDepthFail: state.StencilDepthFail = (StencilOperation)number; break;
            }
        }
        return state;
    }

    /// <summary>Compiles all that things with these keywords are drawn with, so that nothing has to wait for it later.</summary>
    internal void WarmUp(ulong keywords)
    {
        for (var pass = 0; pass < PassCount; pass++)
        {
            GetProgram(pass, keywords, shadows: false);
            GetProgram(pass, keywords, shadows: true);
            if (!CanDrawFaces(pass))
                continue;
            GetProgram(pass, keywords, shadows: false, faces: true);
            GetProgram(pass, keywords, shadows: true, faces: true);
        }
    }

    /// <summary>The program of a pass for these keywords, compiled now if need be; null when it doesn't compile.</summary>
    /// <param name="grouped">For small meshes that are drawn in groups.</param>
    /// <param name="faces">For meshes whose faces have one colour each, see <see cref="CanDrawFaces"/>.</param>
    internal ShaderProgram? GetProgram(int pass, ulong keywords, bool shadows, bool grouped = false, bool faces = false)
    {
        if (shadows)
            keywords |= shadowKeyword | (PipelineAsset.Current.UsedCascades > 1 ? cascadesKeyword : 0);
        var variants = programs[pass + PassCount * ((grouped ? 1 : 0) + (faces ? 2 : 0))];
        if (variants.TryGetValue(keywords, out var program) && program is null or { IsValid: true })
            return program;
        program = ShaderProgram.Compile(this, text.Passes[pass].Name,
            ShaderSource.Compose(text, pass, keywords, InstanceStride, grouped, faces, vertex: true),
            ShaderSource.Compose(text, pass, keywords, InstanceStride, grouped, faces, vertex: false));
        variants[keywords] = program;
        return program;
    }

    /// <summary>Whether vertices may come to lie far from where the mesh has them.</summary>
    internal bool MovesVertices => text.MovesVertices;

    /// <summary>Whether the sun's shadows can fall on what it draws.</summary>
    internal bool TakesShadows => shadowKeyword != 0;

    /// <summary>Whether the pass marks what is the same all over a flat face with FACE.</summary>
    internal bool CanDrawFaces(int pass) => text.Passes[pass].MarksFaces;

    /// <summary>Whether the shape of its shadows may change without anybody setting a value.</summary>
    internal bool HasMovingShadows { get; }

    /// <summary>Whether these overrides can differ between the copies of one draw.</summary>
    internal bool TakesFromEachCopy(MaterialBlock? block)
    {
        if (block is null)
            return true;
        for (var i = 0; i < block.Count; i++)
        {
            if (!IsInstanced(block.IdAt(i)))
                return false;
        }
        return true;
    }

    private bool IsInstanced(int id)
    {
        foreach (var property in instanced)
        {
            if (property.Id == id)
                return true;
        }
        return false;
    }

    /// <summary>
    /// Writes what some copies bring along, one after another. Each takes its own place where the overrides hold an array;
    /// those for whom it is too short take the first.
    /// </summary>
    internal void WriteCopies(Material material, MaterialBlock? block, Span<Vector4> to)
    {
        foreach (var property in instanced)
        {
            var numbers = FindNumbers(property.Id, material, block);
            switch (property.Kind)
            {
                case PropertyKind.Matrix:
                    Spread<Matrix4x4>(numbers, to, property.CopySlot);
                    break;
                case PropertyKind.Color or PropertyKind.Vector:
                    Spread<Vector4>(numbers, to, property.CopySlot);
                    break;
                default:
                    Spread<float>(numbers, to, property.CopySlot);
                    break;
            }
        }
    }

    private void Spread<T>(ReadOnlySpan<float> numbers, Span<Vector4> to, int slot) where T : unmanaged
    {
        Span<T> padded = stackalloc T[1];
        scoped var values = MemoryMarshal.Cast<float, T>(numbers);
        if (values.IsEmpty)
        {
            // Set as a kind with fewer numbers.
            numbers.CopyTo(MemoryMarshal.Cast<T, float>(padded));
            values = padded;
        }
        for (var i = 0; slot < to.Length; slot += InstanceStride, i++)
            Unsafe.As<Vector4, T>(ref to[slot]) = values[i < values.Length ? i : 0];
    }

    internal static string? ReadResource(string name)
    {
        using var stream = typeof(Shader).Assembly.GetManifestResourceStream("shaders/" + name);
        if (stream is null)
            return null;
        using var reader = new StreamReader(stream);
        return reader.ReadToEnd();
    }

    /// <summary>A closed window has taken the programs along; a host that follows starts without the last one's shaders.</summary>
    internal static void Reset()
    {
        known.Clear();
        Globals.Clear();
        GlobalKeywords.Clear();
    }

    private float FindNumber(int id, Material material, MaterialBlock? block) =>
        FindNumbers(id, material, block) is { Length: > 0 } numbers ? numbers[0] : 0;

    private ReadOnlySpan<float> FindNumbers(int id, Material material, MaterialBlock? block)
    {
        var numbers = block is null ? default : block.Read(id);
        if (numbers.IsEmpty)
            numbers = material.Values.Read(id);
        if (numbers.IsEmpty)
            numbers = Globals.Read(id);
        return numbers.IsEmpty ? Property(id)?.Default : numbers;
    }

    private static Dictionary<string, string> ListBuiltIn()
    {
        var found = new Dictionary<string, string>();
        foreach (var resource in typeof(Shader).Assembly.GetManifestResourceNames())
        {
            const string mark = "#shader ";
            if (!resource.StartsWith("shaders/", StringComparison.Ordinal) || ReadResource(resource[8..]) is not { } source)
                continue;
            var start = source.IndexOf(mark, StringComparison.Ordinal);
            if (start < 0)
                continue;
            var end = source.IndexOf('\n', start);
            found[source[(start + mark.Length)..end].Trim()] = source;
        }
        return found;
    }
}
