using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Formats.Content;

namespace Brimhold.Engine;

/// <summary>
/// What comes with the program and is always there, found by path without the last ending. Besides the files of the packaged
/// content these are the engine's own shapes and textures, shaders by their name, fonts, and for each shader a material.
/// </summary>
public static class BuiltIn
{
    private static readonly Dictionary<string, Material> materials = [];
    private static Bundle? bundle;
    private static bool opened;

    /// <summary>Opened at first use, because tools and tests may do without.</summary>
    private static Bundle? Files
    {
        get
        {
            if (opened)
                return bundle;
            opened = true;
            var path = $"{Folders.PackagedContent}/{BundlePlan.BuiltInBundle}";
            return bundle = File.Exists(path) ? Bundle.Open(path) : null;
        }
    }

    public static T? Load<T>(string path) where T : EngineObject => (T?)Load(path, typeof(T));

    /// <returns>null when there is nothing of that path and kind.</returns>
    public static EngineObject? Load(string path, Type type) => Files?.Load(path, type) ?? OfEngine(path, type);

    /// <summary>All texts below a folder, in the order of their paths.</summary>
    public static TextAsset[] LoadTexts(string folder)
    {
        if (Files is not { } files)
            return [];
        var start = folder.TrimEnd('/') + "/";
        return
        [
            .. files.AssetNames
                .Where(n => n.StartsWith(start, StringComparison.Ordinal) || start == "/")
                .Order(StringComparer.Ordinal)
                .Select(files.Load<TextAsset>)
                .OfType<TextAsset>(),
        ];
    }

    /// <summary>Makes sure that scenes of the packaged content can be found.</summary>
    internal static void Open() => _ = Files;

    internal static void Use(Bundle files)
    {
        bundle?.Unload(withObjects: true);
        (bundle, opened) = (files, true);
    }

    internal static void Reset()
    {
        bundle?.Unload(withObjects: true);
        (bundle, opened) = (null, false);
        materials.Clear();
    }

    private static EngineObject? OfEngine(string name, Type type)
    {
        EngineObject? found = name switch
        {
            "Quad" => Mesh.Quad,
            "Plane" => Mesh.Plane,
            "NineQuads" => BuiltInMeshes.NineQuads,
            "White" => Texture2D.White,
            "Black" => Texture2D.Black,
            "Clear" => Texture2D.Clear,
            _ when type == typeof(Font) => Font.Find(name),
            _ when type == typeof(Shader) => Shader.Find(name),
            _ when type == typeof(Material) => MaterialOf(name),
            _ => null,
        };
        return type.IsInstanceOfType(found) ? found : null;
    }

    private static Material? MaterialOf(string shaderName)
    {
        if (materials.TryGetValue(shaderName, out var known) && known != null)
            return known;
        return Shader.Find(shaderName) is { } shader ? materials[shaderName] = new Material(shader) : null;
    }
}
