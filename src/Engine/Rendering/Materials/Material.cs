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
    private readonly HashSet<string> switchedOff = [];
    private Shader? shader;
    private int renderQueue = -1;
    private ulong keywordMask;
    private bool maskIsCurrent;
    private (int, int, int) maskedVersion;

    public Material(Shader? shader)
    {
        this.shader = shader;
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

    public Shader? Shader
    {
        get => shader;
        set
        {
            shader = value;
            maskIsCurrent = false;
        }
    }

    /// <summary>Opaque 2000, transparent 3000; up to 2500 counts as opaque. Until it is set, or set below 0, it is the shader's own.</summary>
    public int RenderQueue
    {
        get => renderQueue >= 0 ? renderQueue : shader is null ? 2000 : shader.RenderQueue;
        set => renderQueue = Math.Clamp(value, -1, 5000);
    }

    /// <summary>
    /// Accepted for content that sets it. Equal draws of one mesh are always joined, and those with values of their own
    /// are joined when the shader marks these values as instanced.
    /// </summary>
    public bool Instancing { get; set; }

    /// <summary>The renderer for which alone it was copied, and with which it ends; 0 for none.</summary>
    internal int OwnerId { get; set; }

    internal PropertyValues Values => values;

    /// <summary>One bit for each of the shader's keywords that is on here or everywhere.</summary>
    internal ulong KeywordMask
    {
        get
        {
            var version = (Shader.GlobalKeywordsVersion, Shader.Globals.Version, values.Version);
            if (shader is null || (maskIsCurrent && maskedVersion == version))
                return keywordMask;
            (maskIsCurrent, maskedVersion) = (true, version);
            keywordMask = shader.ValueKeywords(values) | shader.ValueKeywords(Shader.Globals);
            for (var i = 0; i < shader.Keywords.Count; i++)
            {
                if (keywords.Contains(shader.Keywords[i]) || Shader.IsGlobalKeywordEnabled(shader.Keywords[i]))
                    keywordMask |= 1ul << i;
            }
            return keywordMask;
        }
    }

    public void CopyFrom(Material source)
    {
        Shader = source.shader;
        renderQueue = source.renderQueue;
        Instancing = source.Instancing;
        values.CopyFrom(source.values);
        keywords.Clear();
        keywords.UnionWith(source.keywords);
        switchedOff.Clear();
        switchedOff.UnionWith(source.switchedOff);
    }

    public void EnableKeyword(string keyword)
    {
        if (keywords.Add(keyword))
            maskIsCurrent = false;
    }

    public void DisableKeyword(string keyword)
    {
        if (keywords.Remove(keyword))
            maskIsCurrent = false;
    }

    public bool IsKeywordEnabled(string keyword) => keywords.Contains(keyword);

    /// <summary>Switches a pass of the shader on or off by its name.</summary>
    public void SetPassEnabled(string pass, bool enabled)
    {
        if (enabled)
            switchedOff.Remove(pass);
        else
            switchedOff.Add(pass);
    }

    public bool IsPassEnabled(string pass) => switchedOff.Count == 0 || !switchedOff.Contains(pass);

    /// <summary>Whether the shader has the property or the material a value for it.</summary>
    public bool HasProperty(int id) => (shader is not null && shader.HasProperty(id)) || values.Has(id);

    public bool HasProperty(string name) => HasProperty(Shader.PropertyId(name));

    protected override EngineObject CloneAsset() => new Material(this);
}
