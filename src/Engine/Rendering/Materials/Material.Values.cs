/*
 * Writes go straight into the material's own `values`, and the overloads by name turn it into an
 * id through `Shader.PropertyId`. Numbers are read through `Find`, which takes the own value if it
 * has numbers, else the shader's default; matrices, textures and the `_ST` vectors come from the
 * own values alone. A write that changes something raises the version of `values`, by which
 * `KeywordMask` notices that its mask is out of date.
 */
using System;

namespace Brimhold.Engine;

// The values of a material, by id and by name.
public partial class Material
{
    public void SetFloat(int id, float value) => values.SetFloat(id, value);

    public void SetFloat(string name, float value) => SetFloat(Shader.PropertyId(name), value);

    public void SetInt(int id, int value) => values.SetInt(id, value);

    public void SetInt(string name, int value) => SetInt(Shader.PropertyId(name), value);

    public void SetVector(int id, Vector4 value) => values.SetVector(id, value);

    public void SetVector(string name, Vector4 value) => SetVector(Shader.PropertyId(name), value);

    public void SetColor(int id, Color value) => values.SetColor(id, value);

    public void SetColor(string name, Color value) => SetColor(Shader.PropertyId(name), value);

    public void SetMatrix(int id, in Matrix4x4 value) => values.SetMatrix(id, value);

    public void SetMatrix(string name, in Matrix4x4 value) => SetMatrix(Shader.PropertyId(name), value);

    /// <summary>
    /// Null is stored as a value too: `HasProperty` is then true even if the shader lacks the
    /// property.
    /// </summary>
    public void SetTexture(int id, Texture? value) => values.SetTexture(id, value);

    public void SetTexture(string name, Texture? value) => SetTexture(Shader.PropertyId(name), value);

    public void SetFloats(int id, ReadOnlySpan<float> values) => this.values.SetFloats(id, values);

    public void SetFloats(string name, ReadOnlySpan<float> values) => SetFloats(Shader.PropertyId(name), values);

    public void SetVectors(int id, ReadOnlySpan<Vector4> values) => this.values.SetVectors(id, values);

    public void SetVectors(string name, ReadOnlySpan<Vector4> values) => SetVectors(Shader.PropertyId(name), values);

    public void SetMatrices(int id, ReadOnlySpan<Matrix4x4> values) => this.values.SetMatrices(id, values);

    public void SetMatrices(string name, ReadOnlySpan<Matrix4x4> values) => SetMatrices(Shader.PropertyId(name), values);

    /// <summary>
    /// Zero if neither the material nor the shader's default has a number. A texture entry has
    /// none, so its id falls through to the default as well.
    /// </summary>
    public float GetFloat(int id) => Find(id) is { Length: > 0 } numbers ? numbers[0] : 0;

    public float GetFloat(string name) => GetFloat(Shader.PropertyId(name));

    public int GetInt(int id) => (int)GetFloat(id);

    public int GetInt(string name) => GetInt(Shader.PropertyId(name));

    /// <summary>
    /// Missing components become zero and aren't taken from the default: an own float 0.5 reads as
    /// (0.5, 0, 0, 0).
    /// </summary>
    public Vector4 GetVector(int id) => PropertyValues.ToVector(Find(id));

    public Vector4 GetVector(string name) => GetVector(Shader.PropertyId(name));

    public Color GetColor(int id)
    {
        var v = GetVector(id);
        return new Color(v.x, v.y, v.z, v.w);
    }

    public Color GetColor(string name) => GetColor(Shader.PropertyId(name));

    /// <summary>
    /// The shader's default isn't asked here: without 16 own numbers it is the identity.
    /// </summary>
    public Matrix4x4 GetMatrix(int id) => values.GetMatrix(id);

    public Matrix4x4 GetMatrix(string name) => GetMatrix(Shader.PropertyId(name));

    public Texture? GetTexture(int id) => values.GetTexture(id);

    public Texture? GetTexture(string name) => GetTexture(Shader.PropertyId(name));

    public void SetTextureOffset(string name, Vector2 offset)
    {
        var id = Shader.PropertyId(name + "_ST");
        // Scale (x, y) and offset (z, w) share one vector, so the other half is read and written
        // back. With scale (2, 2), the offset (0.5, 0) gives (2, 2, 0.5, 0).
        var scale = GetTextureScale(name);
        SetVector(id, new Vector4(scale.x, scale.y, offset.x, offset.y));
    }

    public void SetTextureScale(string name, Vector2 scale)
    {
        var id = Shader.PropertyId(name + "_ST");
        var offset = GetTextureOffset(name);
        SetVector(id, new Vector4(scale.x, scale.y, offset.x, offset.y));
    }

    public Vector2 GetTextureOffset(string name) =>
        values.Read(Shader.PropertyId(name + "_ST")) is { Length: 4 } v ? new Vector2(v[2], v[3]) : default;

    /// <summary>
    /// Falls back to 1, so an offset that is set first isn't stored with a scale of zero.
    /// </summary>
    public Vector2 GetTextureScale(string name) =>
        values.Read(Shader.PropertyId(name + "_ST")) is { Length: 4 } v ? new Vector2(v[0], v[1]) : new Vector2(1, 1);

    // What the material would draw with, apart from overrides and globals.
    private ReadOnlySpan<float> Find(int id) =>
        values.Read(id) is { IsEmpty: false } own ? own : shader?.Property(id)?.Default;
}
