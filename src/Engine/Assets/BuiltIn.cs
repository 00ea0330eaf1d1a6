using System;

namespace Brimhold.Engine;

/// <summary>Resources that come with the program, found by path without the last ending.</summary>
public static class BuiltIn
{
    public static T? Load<T>(string path) where T : EngineObject => (T?)Load(path, typeof(T));

    public static EngineObject? Load(string path, Type type) => null;

    /// <summary>All texts below a folder, in the order of their paths.</summary>
    public static TextAsset[] LoadTexts(string folder) => [];
}
