/*
 * Gives property names their ids and holds the values and keywords that apply to all materials.
 * `PropertyId` hands out the ids under which `PropertyValues` stores, and the `SetGlobal` and
 * `GetGlobal` methods pass on to `Globals`. A material computes its `KeywordMask` anew when the
 * version of `Globals` or `GlobalKeywordsVersion` has moved, so changes must go through the
 * methods that raise them.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

// Property ids and the values that fill in where neither overrides nor material have one.
public sealed partial class Shader
{
    private static readonly Dictionary<string, int> propertyIds = [];
    /// <summary>
    /// The id is the index in this list. The entry it starts with takes index 0, so the first name
    /// gets 1.
    /// </summary>
    private static readonly List<string> propertyNames = [""];

    internal static PropertyValues Globals { get; } = new();

    /// <summary>
    /// Changed directly, it would leave the version as it was, and materials would keep their old
    /// masks.
    /// </summary>
    internal static HashSet<string> GlobalKeywords { get; } = [];

    internal static int GlobalKeywordsVersion { get; private set; }

    /// <summary>A number for the name, never 0, valid for one run.</summary>
    public static int PropertyId(string name)
    {
        if (propertyIds.TryGetValue(name, out var id))
            return id;
        // Taken before the name is added, so it is the index the name is about to get. Ids follow
        // the order of first use and may differ in the next run.
        id = propertyNames.Count;
        propertyNames.Add(name);
        propertyIds.Add(name, id);
        return id;
    }

    internal static string PropertyName(int id) => propertyNames[id];

    public static void SetGlobalFloat(string name, float value) => Globals.SetFloat(name, value);

    public static void SetGlobalFloat(int id, float value) => Globals.SetFloat(id, value);

    public static float GetGlobalFloat(string name) => Globals.GetFloat(name);

    public static void SetGlobalInt(string name, int value) => Globals.SetInt(name, value);

    public static void SetGlobalInt(int id, int value) => Globals.SetInt(id, value);

    public static void SetGlobalVector(string name, Vector4 value) => Globals.SetVector(name, value);

    public static void SetGlobalVector(int id, Vector4 value) => Globals.SetVector(id, value);

    public static Vector4 GetGlobalVector(string name) => Globals.GetVector(name);

    public static void SetGlobalColor(string name, Color value) => Globals.SetColor(name, value);

    public static void SetGlobalColor(int id, Color value) => Globals.SetColor(id, value);

    public static void SetGlobalVectors(string name, ReadOnlySpan<Vector4> values) => Globals.SetVectors(name, values);

    public static void SetGlobalMatrix(string name, in Matrix4x4 value) => Globals.SetMatrix(name, value);

    public static void SetGlobalMatrix(int id, in Matrix4x4 value) => Globals.SetMatrix(id, value);

    public static void SetGlobalTexture(string name, Texture? value) => Globals.SetTexture(name, value);

    public static void SetGlobalTexture(int id, Texture? value) => Globals.SetTexture(id, value);

    public static Texture? GetGlobalTexture(string name) => Globals.GetTexture(name);

    public static Texture? GetGlobalTexture(int id) => Globals.GetTexture(id);

    /// <summary>Switches a keyword on for every material whose shader knows it.</summary>
    public static void EnableGlobalKeyword(string keyword)
    {
        // Calls aren't counted: after switching on twice, one `DisableGlobalKeyword` is enough.
        // The second call leaves the version alone, so no mask is computed again.
        if (GlobalKeywords.Add(keyword))
            GlobalKeywordsVersion++;
    }

    /// <summary>
    /// A material that has the keyword on for itself keeps it.
    /// </summary>
    public static void DisableGlobalKeyword(string keyword)
    {
        if (GlobalKeywords.Remove(keyword))
            GlobalKeywordsVersion++;
    }

    public static bool IsGlobalKeywordEnabled(string keyword) => GlobalKeywords.Contains(keyword);
}
