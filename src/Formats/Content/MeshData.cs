using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Numerics;
using System.Runtime.InteropServices;

namespace Brimhold.Formats.Content;

/// <summary>
/// The packed form of a mesh: a record with the counts, then one array after another, each only if any vertex has it, in
/// the order of the lists here, then the indices of all sub-meshes. Numbers are little-endian.
/// </summary>
internal sealed class MeshData
{
    public List<Vector3> Positions { get; } = [];
    public List<Vector3> Normals { get; } = [];
    public List<Vector4> Tangents { get; } = [];
    public List<uint> Colors { get; } = [];
    public List<Vector2> Uv0 { get; } = [];
    public List<Vector2> Uv1 { get; } = [];
    public List<VertexBones> Bones { get; } = [];

    /// <summary>For each bone of a skin, from the mesh's space to that of the bone; sixteen numbers, one column after another.</summary>
    public List<Matrix4x4> BindPoses { get; } = [];

    public List<List<int>> SubMeshes { get; } = [];

    /// <summary>Adds the values of one part of the mesh. Parts without them get a filler, once any part has some.</summary>
    public static void Fill<T>(List<T> list, int first, int end, IEnumerable<T>? values, T filler)
    {
        if (values is not null)
        {
            list.AddRange(Enumerable.Repeat(filler, first - list.Count));
            list.AddRange(values.Take(end - first));
        }
        if (list.Count > 0)
            list.AddRange(Enumerable.Repeat(filler, end - list.Count));
    }

    public RecordValue Head()
    {
        ContentField Has(string name, int count) => new(name, new FlagValue(count > 0));
        return new RecordValue(null,
        [
            new("vertices", new IntegerValue(Positions.Count)),
            Has("normals", Normals.Count),
            Has("tangents", Tangents.Count),
            Has("colors", Colors.Count),
            Has("uv0", Uv0.Count),
            Has("uv1", Uv1.Count),
            new("bones", new IntegerValue(BindPoses.Count)),
            new("indices", new ListValue([.. SubMeshes.Select(s => new IntegerValue(s.Count))])),
        ]);
    }

    public byte[] Body()
    {
        var body = new MemoryStream();
        Write(Positions);
        Write(Normals);
        Write(Tangents);
        Write(Colors);
        Write(Uv0);
        Write(Uv1);
        Write(Bones);
        Write(BindPoses);
        foreach (var corners in SubMeshes)
            Write(corners);
        return body.ToArray();

        void Write<T>(List<T> values) where T : unmanaged => body.Write(MemoryMarshal.AsBytes(CollectionsMarshal.AsSpan(values)));
    }
}

/// <summary>Up to four bones that move a vertex, by their place in the skin, and how much each.</summary>
[StructLayout(LayoutKind.Sequential)]
internal readonly struct VertexBones(Vector4 joints, Vector4 weights)
{
    private readonly ushort a = (ushort)joints.X, b = (ushort)joints.Y, c = (ushort)joints.Z, d = (ushort)joints.W;

    private readonly Vector4 weights = weights;
}
