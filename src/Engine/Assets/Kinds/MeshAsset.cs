using System;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using Brimhold.Formats.Bundles;

namespace Brimhold.Engine;

/// <summary>Meshes are stored as the arrays that they are made of.</summary>
internal static class MeshAsset
{
    /// <summary>The record before the arrays: how many entries they have and which of them there are.</summary>
    private struct Head
    {
        public int vertices;
        public bool normals;
        public bool tangents;
        public bool colors;
        public bool uv0;
        public bool uv1;
        public int bones;
        public int[]? indices;
    }

    public static EngineObject Build(AssetSlot slot, object data)
    {
        var head = default(Head);
        var input = new PackedInput((byte[])data, slot.Reader().Value(ref head, (byte[])data));
        var mesh = new Mesh();
        mesh.SetPositions(Next<Vector3>(ref input, head.vertices));
        if (head.normals)
            mesh.SetNormals(Next<Vector3>(ref input, head.vertices));
        if (head.tangents)
            mesh.SetTangents(Next<Vector4>(ref input, head.vertices));
        if (head.colors)
            mesh.SetColors(Next<Color32>(ref input, head.vertices));
        if (head.uv0)
            mesh.SetUvs(0, Next<Vector2>(ref input, head.vertices));
        if (head.uv1)
            mesh.SetUvs(1, Next<Vector2>(ref input, head.vertices));
        if (head.bones > 0)
        {
            var weights = Next<BoneWeight>(ref input, head.vertices);
            mesh.SetBones(weights, Next<Matrix4x4>(ref input, head.bones));
        }
        var counts = head.indices ?? [];
        mesh.SubMeshCount = Math.Max(1, counts.Length);
        for (var i = 0; i < counts.Length; i++)
        {
            var indices = Next<int>(ref input, counts[i]);
            foreach (var index in indices)
            {
                if ((uint)index >= (uint)head.vertices)
                    throw new DamagedBundleException($"a triangle has the corner {index} of {head.vertices}");
            }
            mesh.SetTriangles(indices, i);
        }
        return mesh;
    }

    private static ReadOnlySpan<T> Next<T>(ref PackedInput input, int count) where T : unmanaged
    {
        var size = Unsafe.SizeOf<T>();
        if (count < 0 || count > input.Left / size)
            throw new DamagedBundleException("its arrays are cut off");
        return MemoryMarshal.Cast<byte, T>(input.Bytes(count * size));
    }
}
