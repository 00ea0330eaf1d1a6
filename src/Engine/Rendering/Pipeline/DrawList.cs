using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>
/// What a camera is going to draw in this frame. Sorting puts equal things next to each other, and what follows
/// one another with the same mesh and material becomes one draw of many copies.
/// </summary>
public sealed class DrawList
{
    internal const int LastOpaqueQueue = 2500;

    private readonly SortKeys keys = new();
    private DrawItem[] items = new DrawItem[64];
    private DrawBatch[] batches = new DrawBatch[64];
    private int count, batchCount;

    internal int Count => count;

    internal ReadOnlySpan<DrawBatch> Batches => batches.AsSpan(0, batchCount);

    internal ref readonly DrawItem this[int index] => ref items[index];

    public void Add(in DrawItem item)
    {
        if (!item.Mesh || !item.Material)
            return;
        if (count == items.Length)
            Array.Resize(ref items, count * 2);
        items[count++] = item;
    }

    /// <summary>The place for one more item, cleared; mesh and material must be alive.</summary>
    internal ref DrawItem Next()
    {
        if (count == items.Length)
            Array.Resize(ref items, count * 2);
        ref var item = ref items[count++];
        item = default;
        return ref item;
    }

    internal void Clear()
    {
        // Nothing may be kept alive by the list of a camera that no longer draws.
        Array.Clear(items, 0, count);
        Array.Clear(batches, 0, batchCount);
        count = batchCount = 0;
    }

    /// <summary>Sorts, joins and writes the matrices. The copies must be uploaded before the batches are drawn.</summary>
    internal void Prepare()
    {
        for (var i = 0; i < count; i++)
            keys.Set(i, KeyOf(items[i]));
        var order = keys.Sort(count);
        batchCount = 0;
        for (var i = 0; i < order.Length;)
        {
            ref readonly var first = ref items[order[i]];
            var end = i + 1;
            while (end < order.Length && CanJoin(first, items[order[end - 1]], items[order[end]]))
                end++;
            if (batchCount == batches.Length)
                Array.Resize(ref batches, batchCount * 2);
            batches[batchCount++] = Join(order[i..end]);
            i = end;
        }
    }

    private DrawBatch Join(ReadOnlySpan<int> members)
    {
        ref readonly var first = ref items[members[0]];
        var batch = new DrawBatch
        {
            Mesh = first.Mesh,
            SubMesh = first.SubMesh,
            Material = first.Material,
            Block = first.Block,
            Layer = first.Layer,
            Queue = QueueOf(first),
            FirstCopy = first.FirstCopy,
            Count = first.CopyCount,
        };
        if (batch.Count > 0)
        {
            foreach (var member in members[1..])
                batch.Count += items[member].CopyCount;
        }
        else
            WriteMatrices(members, ref batch);
        if (members.Length == 1 || first.CopyCount > 0)
            batch.WriteValues();
        else if (first.Material.Shader is { InstanceStride: > 0 and var stride } shader)
        {
            batch.FirstValue = Copies.ReserveValues(batch.Count * stride, out var values);
            for (var i = 0; i < members.Length; i++)
                shader.WriteCopy(first.Material, items[members[i]].Block, 0, MemoryMarshal.Cast<Vector4, float>(values.Slice(i * stride, stride)));
        }
        return batch;
    }

    private void WriteMatrices(ReadOnlySpan<int> members, ref DrawBatch batch)
    {
        batch.Count = members.Length;
        batch.FirstCopy = Copies.Reserve(members.Length, out var matrices);
        for (var i = 0; i < members.Length; i++)
        {
            ref readonly var item = ref items[members[i]];
            matrices[i] = item.Matrix;
            matrices[i].m33 = item.IgnoresShadows ? 0 : 1;
        }
    }

    /// <param name="last">The one before <paramref name="next"/> among those that are joined already.</param>
    private static bool CanJoin(in DrawItem first, in DrawItem last, in DrawItem next)
    {
        if (!ReferenceEquals(first.Mesh, next.Mesh) || !ReferenceEquals(first.Material, next.Material)
            || first.SubMesh != next.SubMesh || first.Layer != next.Layer)
            return false;
        // Copies that are in the stream already can only be joined as they lie there.
        if (first.CopyCount > 0 || next.CopyCount > 0)
            return next.FirstCopy == last.FirstCopy + last.CopyCount && first.CopyCount > 0 && next.CopyCount > 0 && first.Block is null && next.Block is null;
        if (ReferenceEquals(first.Block, next.Block))
            return true;
        return first.Material.Shader is { InstanceStride: > 0 } shader && shader.TakesFromEachCopy(first.Block) && shader.TakesFromEachCopy(next.Block);
    }

    private static int QueueOf(in DrawItem item) => item.Queue > 0 ? item.Queue : item.Material.RenderQueue;

    // Opaque things by shader, material and mesh, and only then by distance: fewer changes of state beat a few hidden pixels.
    // Transparent things from back to front.
    private static UInt128 KeyOf(in DrawItem item)
    {
        var queue = QueueOf(item);
        var opaque = queue <= LastOpaqueQueue;
        var high = (opaque ? 0ul : 1ul << 63)
            | (ulong)(ushort)(item.SortingLayer + 0x8000) << 47
            | (ulong)(ushort)(item.SortingOrder + 0x8000) << 31
            | (ulong)queue << 18;
        // Many copies have no one distance; solid ones stay in the order of their calls.
        var distance = opaque && item.CopyCount > 0 ? 0 : Ascending(item.Distance);
        if (!opaque)
            return new UInt128(high, (ulong)~distance << 32 | (uint)(item.Sequence ^ int.MinValue));
        var shader = (ulong)(item.Material.Shader?.InstanceId ?? 0) & 0x3FFFF;
        var low = ((ulong)item.Material.InstanceId & 0xFFFFFF) << 40 | ((ulong)item.Mesh.InstanceId & 0xFFFFF) << 20
            | ((ulong)item.SubMesh & 0xF) << 16 | distance >> 16;
        return new UInt128(high | shader, low);
    }

    /// <summary>A number whose order as an integer is that of the float.</summary>
    private static uint Ascending(float value)
    {
        var bits = BitConverter.SingleToUInt32Bits(value);
        return (bits & 0x80000000) != 0 ? ~bits : bits | 0x80000000;
    }
}

/// <summary>Copies of one mesh with one material that are drawn by one call.</summary>
internal struct DrawBatch
{
    public Mesh Mesh;
    public int SubMesh;
    public Material Material;
    public MaterialBlock? Block;
    public int Layer;
    public int Queue;
    public int FirstCopy;
    public int Count;
    public int FirstValue;

    /// <summary>Writes what the shader reads for each copy: from its own place where the overrides hold an array.</summary>
    public void WriteValues()
    {
        if (Material.Shader is not { InstanceStride: > 0 and var stride } shader)
            return;
        FirstValue = Copies.ReserveValues(Count * stride, out var values);
        for (var i = 0; i < Count; i++)
            shader.WriteCopy(Material, Block, i, MemoryMarshal.Cast<Vector4, float>(values.Slice(i * stride, stride)));
    }
}
