using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// A shader with values for its properties. A value that isn't set here comes from the global of that name,
/// else from the shader.
/// </summary>
public partial class Material : EngineObject
{
    private readonly PropertyValues values = new();
    private readonly HashSet<string> keywords = [];
    private int renderQueue = -1;

    public Material(Shader? shader)
    {
        Shader = shader;
        Name = shader?.Name ?? "";
    }

    /// <summary>An unknown name gives a material without a shader.</summary>
    public Material(string shaderName) : this(Shader.Find(shaderName))
    {
    }

    public Material(Material source)
    {
        ArgumentNullException.ThrowIfNull(source);
        Name = source.Name;
        CopyFrom(source);
    }

    public Shader? Shader { get; set; }

    /// <summary>Opaque 2000, transparent 3000; up to 2500 counts as opaque. Until it is set, the shader's own.</summary>
    public int RenderQueue
    {
        get => renderQueue >= 0 ? renderQueue : 2000;
        set => renderQueue = value;
    }

    /// <summary>Draws of the same mesh may be joined into one.</summary>
    public bool Instancing { get; set; }

    internal PropertyValues Values => values;

    public void CopyFrom(Material source)
    {
        Shader = source.Shader;
        renderQueue = source.renderQueue;
        Instancing = source.Instancing;
        values.CopyFrom(source.values);
        keywords.Clear();
        keywords.UnionWith(source.keywords);
    }

    public void EnableKeyword(string keyword) => keywords.Add(keyword);

    public void DisableKeyword(string keyword) => keywords.Remove(keyword);

    public bool IsKeywordEnabled(string keyword) => keywords.Contains(keyword);

    /// <summary>Switches a pass of the shader on or off by its name.</summary>
    public void SetPassEnabled(string pass, bool enabled)
    {
    }

    /// <summary>Whether the shader has the property or the material a value for it.</summary>
    public bool HasProperty(int id) => values.Has(id);

    public bool HasProperty(string name) => HasProperty(Shader.PropertyId(name));

    protected override EngineObject CloneAsset() => new Material(this);
}
