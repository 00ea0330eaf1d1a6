using System;

namespace Brimhold.Engine;

/// <summary>
/// What a camera is going to draw in this frame. Sorting puts equal things next to each other, and what follows
/// one another with the same mesh and material becomes one draw of many copies.
/// </summary>
public sealed class DrawList
{
    internal const int LastOpaqueQueue = 2500;

    /// <summary>The part of an opaque thing's key that tells its distance.</summary>
    private const ulong DistanceBits = 0xFFF;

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
        return ref items[count++];
    }

    internal void Clear()
    {
        // New items start from nothing, and nothing may be kept alive by the list of a camera that no longer draws.
        Array.Clear(items, 0, count);
        Array.Clear(batches, 0, batchCount);
        count = batchCount = 0;
    }

    /// <summary>Sorts, joins and writes the matrices. The copies must be uploaded before the batches are drawn.</summary>
    internal void Prepare()
    {
        var before = 0;
        for (var i = 0; i < count; i++)
        {
            // Neighbours are mostly alike, and then differ in their distance alone.
            if (i == 0 || !HasSameState(items[before], items[i]))
                before = i;
            keys.Set(i, before == i ? KeyOf(items[i]) : (keys[before] & ~(UInt128)DistanceBits) | DistanceKey(items[i]));
        }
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
            batches[batchCount++] = Join(i, order[i..end]);
            i = end;
        }
    }

    /// <summary>Whether a shadow could be seen on anything in the list.</summary>
    internal bool TakesShadows
    {
        get
        {
            foreach (ref readonly var batch in Batches)
            {
                if (batch.Material.Shader is { TakesShadows: true })
                    return true;
            }
            return false;
        }
    }

    internal bool HasMoving => batchCount > 0 && batches[batchCount - 1].Moves;

    /// <summary>Marks what has been added since there were that many items.</summary>
    internal void MarkMoving(int first)
    {
        for (var i = first; i < count; i++)
            items[i].Moves = true;
    }

    /// <summary>Marks what changes its shape all the time.</summary>
    internal void MarkRestless()
    {
        foreach (ref var item in items.AsSpan(0, count))
            item.Moves |= item.Mesh.Version == 0 || item.Material.Shader is { HasMovingShadows: true };
    }

    /// <summary>A number for the shadows of all that stands still.</summary>
    internal ulong SignStanding()
    {
        var sum = new Checksum();
        foreach (ref readonly var batch in Batches)
        {
            if (batch.Moves)
                break;
            sum.Add((uint)batch.Mesh.Version, (uint)batch.SubMesh);
            sum.Add((uint)batch.Material.InstanceId, (uint)batch.Material.Values.Version);
            sum.Add((uint)(batch.Material.Shader?.InstanceId ?? 0), (uint)batch.Queue << 1 | (PassNames.ShadowCaster.AreOn(batch.Material) ? 1u : 0));
            sum.Add(batch.Block?.Signature ?? 0);
            sum.Add((uint)batch.Count);
            sum.Add(batch.Material.KeywordMask);
            sum.Add(Copies.Written(batch.FirstCopy, batch.Count));
        }
        return sum.Value;
    }

    /// <summary>
    /// What another material draws with one call, from a copy of the batch on: objects with overrides that it takes from each copy,
    /// or with the same ones. The copies must be uploaded before it is drawn.
    /// </summary>
    internal DrawBatch PartFor(Material material, in DrawBatch batch, int from)
    {
        var part = batch;
        var members = keys.Order.Slice(batch.FirstMember, batch.MemberCount);
        if (items[members[0]].CopyCount == 0)
        {
            members = members[from..];
            var block = part.Block = items[members[0]].Block;
            var shader = material.Shader;
            var end = 1;
            while (end < members.Length && SharesValues(shader, block, items[members[end]].Block))
                end++;
            members = members[..end];
            (part.FirstCopy, part.Count) = (batch.FirstCopy + from, end);
        }
        WriteValues(members, material, ref part);
        return part;
    }

    private DrawBatch Join(int place, ReadOnlySpan<int> members)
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
            Moves = first.Moves,
            FirstMember = place,
            MemberCount = members.Length,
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
        WriteValues(members, first.Material, ref batch);
        return batch;
    }

    private void WriteValues(ReadOnlySpan<int> members, Material material, ref DrawBatch batch)
    {
        if (members.Length == 1 || items[members[0]].CopyCount > 0)
        {
            batch.WriteValues(material);
            return;
        }
        if (material.Shader is not { InstanceStride: > 0 and var stride } shader)
            return;
        batch.FirstValue = Copies.ReserveValues(batch.Count * stride, out var values);
        for (var i = 0; i < members.Length; i++)
            shader.WriteCopies(material, items[members[i]].Block, values.Slice(i * stride, stride));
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
            || first.SubMesh != next.SubMesh || first.Layer != next.Layer || first.Moves != next.Moves)
            return false;
        // Copies that are in the stream already can only be joined as they lie there.
        if (first.CopyCount > 0 || next.CopyCount > 0)
            return next.FirstCopy == last.FirstCopy + last.CopyCount && first.CopyCount > 0 && next.CopyCount > 0 && first.Block is null && next.Block is null;
        return SharesValues(first.Material.Shader, first.Block, next.Block);
    }

    /// <summary>Whether one draw can serve both.</summary>
    private static bool SharesValues(Shader? shader, MaterialBlock? one, MaterialBlock? other) => ReferenceEquals(one, other)
        || (shader is { InstanceStride: > 0 } && shader.TakesFromEachCopy(one) && shader.TakesFromEachCopy(other));

    private static int QueueOf(in DrawItem item) => item.Queue > 0 ? item.Queue : item.Material.RenderQueue;

    // Opaque things by shader, material and mesh, and only then by distance: fewer changes of state beat a few hidden pixels.
    // But small things come before large ones, or the ground would be painted where trees and houses hide it.
    // Transparent things from back to front.
    private static UInt128 KeyOf(in DrawItem item)
    {
        var queue = QueueOf(item);
        var opaque = queue <= LastOpaqueQueue;
        var high = (item.Moves ? 1ul << 63 : 0) | (opaque ? 0ul : 1ul << 62)
            | (ulong)(ushort)(item.SortingLayer + 0x8000) << 46
            | (ulong)(ushort)(item.SortingOrder + 0x8000) << 30
            | (ulong)queue << 17;
        if (!opaque)
            return new UInt128(high, (ulong)~Ascending(item.Distance) << 32 | (uint)(item.Sequence ^ int.MinValue));
        var low = SizeClass(item.Mesh) << 60 | ((ulong)item.Material.InstanceId & 0xFFFFFF) << 36 | ((ulong)item.Mesh.InstanceId & 0xFFFFF) << 16
            | ((ulong)item.SubMesh & 0xF) << 12;
        return new UInt128(high, low | DistanceKey(item));
    }

    // Many copies have no one distance; they stay in the order of their calls.
    private static ulong DistanceKey(in DrawItem item) => item.CopyCount > 0 ? 0 : Ascending(item.Distance) >> 20;

    private static bool HasSameState(in DrawItem a, in DrawItem b) =>
        ReferenceEquals(a.Material, b.Material) && ReferenceEquals(a.Mesh, b.Mesh) && a.SubMesh == b.SubMesh && a.SortingOrder == b.SortingOrder
        && a.SortingLayer == b.SortingLayer && a.Queue == b.Queue && a.Moves == b.Moves && QueueOf(a) <= LastOpaqueQueue;

    /// <summary>0 to 15: each is four times as large as the one before.</summary>
    private static ulong SizeClass(Mesh mesh) => (ulong)Math.Clamp(Math.ILogB(mesh.Bounds.Extents.SqrLength) / 4 + 6, 0, 15);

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
    public bool Moves;
    public int FirstCopy;
    public int Count;
    public int FirstValue;
    /// <summary>The items that were joined, by their places in the order of the list.</summary>
    public int FirstMember, MemberCount;

    /// <summary>Writes what the shader reads for each copy: from its own place where the overrides hold an array.</summary>
    public void WriteValues(Material material)
    {
        if (material.Shader is not { InstanceStride: > 0 and var stride } shader)
            return;
        FirstValue = Copies.ReserveValues(Count * stride, out var values);
        shader.WriteCopies(material, Block, values);
    }
}
