using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// A program for the graphics card with its properties, passes and keywords, written as text.
/// Also the home of property ids and of the global values that fill in where a material has none.
/// </summary>
public sealed partial class Shader : EngineObject
{
    private static readonly Dictionary<string, int> PropertyIds = [];
    private static readonly List<string> PropertyNames = [""];
    private static readonly Dictionary<string, Shader> Known = [];

    internal static PropertyValues Globals { get; } = new();

    /// <summary>Finds a shader by the name in its text, such as <c>UI/Default</c>.</summary>
    public static Shader? Find(string name) => Known.GetValueOrDefault(name);

    /// <summary>A number for the name, never 0, valid for one run.</summary>
    public static int PropertyId(string name)
    {
        if (PropertyIds.TryGetValue(name, out var id))
            return id;
        id = PropertyNames.Count;
        PropertyNames.Add(name);
        PropertyIds.Add(name, id);
        return id;
    }

    internal static string PropertyName(int id) => PropertyNames[id];

    public static void SetGlobalFloat(string name, float value) => Globals.SetFloat(name, value);

    public static void SetGlobalFloat(int id, float value) => Globals.SetFloat(id, value);

    public static void SetGlobalInt(string name, int value) => Globals.SetInt(name, value);

    public static void SetGlobalInt(int id, int value) => Globals.SetInt(id, value);

    public static void SetGlobalVector(string name, Vector4 value) => Globals.SetVector(name, value);

    public static void SetGlobalVector(int id, Vector4 value) => Globals.SetVector(id, value);

    public static void SetGlobalColor(string name, Color value) => Globals.SetColor(name, value);

    public static void SetGlobalColor(int id, Color value) => Globals.SetColor(id, value);

    public static void SetGlobalMatrix(string name, in Matrix4x4 value) => Globals.SetMatrix(name, value);

    public static void SetGlobalMatrix(int id, in Matrix4x4 value) => Globals.SetMatrix(id, value);

    public static void SetGlobalTexture(string name, Texture? value) => Globals.SetTexture(name, value);

    public static void SetGlobalTexture(int id, Texture? value) => Globals.SetTexture(id, value);

    public static Texture? GetGlobalTexture(string name) => Globals.GetTexture(name);

    public static Texture? GetGlobalTexture(int id) => Globals.GetTexture(id);
}
