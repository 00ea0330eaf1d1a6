using System;
using System.Collections.Generic;
using System.IO;
using Brimhold.Formats.Bundles;
using Brimhold.Formats.Content;
using SkiaSharp;

namespace Brimhold.Engine.Tests.Assets;

/// <summary>A content folder for one test.</summary>
public sealed class ContentFolder : IDisposable
{
    /// <summary>One triangle in the plane z = 0, below a node.</summary>
    public const string Triangle = """
        { "asset": { "version": "2.0" }, "scene": 0, "scenes": [ { "nodes": [0] } ],
          "nodes": [ { "name": "Node", "mesh": 0, "translation": [5, 1, 2] } ],
          "meshes": [ { "primitives": [ { "attributes": { "POSITION": 0 } } ] } ],
          "accessors": [ { "bufferView": 0, "componentType": 5126, "count": 3, "type": "VEC3", "min": [0, 0, 0], "max": [1, 1, 0] } ],
          "bufferViews": [ { "buffer": 0, "byteLength": 36 } ],
          "buffers": [ { "byteLength": 36, "uri": "data:application/octet-stream;base64,AAAAAAAAAAAAAAAAAACAPwAAAAAAAAAAAAAAAAAAgD8AAAAA" } ] }
        """;

    public string Path { get; } = Directory.CreateTempSubdirectory("brimhold-content-").FullName;

    public static byte[] Png(int width, int height)
    {
        using var picture = new SKBitmap(width, height);
        picture.Erase(SKColors.Orange);
        return picture.Encode(SKEncodedImageFormat.Png, 100).ToArray();
    }

    public void Write(string file, string text) => Write(file, System.Text.Encoding.UTF8.GetBytes(text));

    public void Write(string file, byte[] bytes)
    {
        var path = System.IO.Path.Combine(Path, file);
        Directory.CreateDirectory(System.IO.Path.GetDirectoryName(path)!);
        File.WriteAllBytes(path, bytes);
    }

    /// <summary>Everything in one bundle file.</summary>
    public string Pack(string name = "all.bundle")
    {
        var writer = new BundleWriter();
        var faults = new List<ContentFault>();
        foreach (var asset in ContentLibrary.Read(Path).Assets)
            asset.AddTo(writer, faults);
        var path = System.IO.Path.Combine(Path, "." + name);
        using var file = File.Create(path);
        writer.Write(file);
        return path;
    }

    /// <summary>The folder as it is, and then packed; the first is closed before the second is opened.</summary>
    public IEnumerable<Bundle> BothWays()
    {
        var loose = Engine.Assets.OpenLoose(Path);
        yield return loose;
        loose.Unload(true);
        var packed = Bundle.Open(Pack())!;
        yield return packed;
        packed.Unload(true);
    }

    public void Dispose() => Directory.Delete(Path, true);
}
