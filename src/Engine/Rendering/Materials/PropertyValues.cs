/*
 * Keeps values in two parallel arrays, `ids` and `entries`, where an entry describes a run of
 * floats in the shared array `numbers` or holds a texture. Setters for numbers end in `Store`,
 * which skips equal values and otherwise lets `Write` find or reserve the run; textures call
 * `Write` with length 0. `Reserve` hands out runs from the end and calls `Compact` when there is
 * no room. Changes raise `Version`, on which the cached `Signature` and the keyword masks of
 * materials depend.
 */
using System;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>What a shader property holds. The numbers are those that scripts and content see.</summary>
public enum PropertyKind
{
    Color = 0,
    Vector = 1,
    Float = 2,
    Range = 3,
    Texture = 4,
    Int = 5,
    Matrix = 6,
}

/// <summary>
/// Shader values by property id. Materials, override blocks and the globals are all made of it.
/// Numbers are kept bit for bit, so packed values survive.
/// </summary>
public class PropertyValues
{
    /// <summary>
    /// `Length` floats from `Start` are in use, `Capacity` are reserved. A matrix replaced by a
    /// float has length 1 and capacity 16, so a later matrix fits in the same run.
    /// </summary>
    internal struct Entry
    {
        public PropertyKind Kind;
        public int Start;
        public int Length;
        public int Capacity;
        public Texture? Texture;
    }

    /// <summary>
    /// The first `count` slots belong together by index. Ids behind them may be stale, but entries
    /// there must be default, since `Write` relies on the capacity it finds in a new slot.
    /// </summary>
    private int[] ids = new int[4];
    private Entry[] entries = new Entry[4];
    private float[] numbers = new float[16];
    private int count;
    /// <summary>
    /// End of the reserved part of `numbers`, including runs that removed or grown values left
    /// behind.
    /// </summary>
    private int used;
    private ulong signature;
    private int signedVersion;

    /// <summary>Changes with every change of a value.</summary>
    internal int Version { get; private set; } = 1;

    /// <summary>The same for the same values, whoever holds them.</summary>
    internal ulong Signature
    {
        get
        {
            // `signedVersion` starts at 0 and `Version` at 1, so the first read computes the sum.
            if (signedVersion == Version)
                return signature;
            signedVersion = Version;
            var sum = new Checksum();
            for (var i = 0; i < count; i++)
            {
                // No texture counts as 0. The kind isn't added, so float 1 and int 1 under one id
                // add the same.
                sum.Add((uint)ids[i], (uint)(entries[i].Texture?.InstanceId ?? 0));
                sum.AddNumbers(NumbersAt(i));
            }
            return signature = sum.Value;
        }
    }

    public bool IsEmpty => count == 0;

    internal int Count => count;

    internal int IdAt(int index) => ids[index];

    internal ref readonly Entry EntryAt(int index) => ref entries[index];

    /// <returns>-1 when there is no such value.</returns>
    internal int IndexOf(int id) => ids.AsSpan(0, count).IndexOf(id);

    internal ReadOnlySpan<float> NumbersAt(int index) => numbers.AsSpan(entries[index].Start, entries[index].Length);

    /// <summary>
    /// Also true for a texture set to null or an empty array, as both leave an entry.
    /// </summary>
    public bool Has(int id) => IndexOf(id) >= 0;

    public bool Has(string name) => Has(Shader.PropertyId(name));

    public void Clear()
    {
        if (count == 0)
            return;
        // Lets go of the textures and sets the capacities to 0, because the runs are handed out
        // again from the start.
        Array.Clear(entries, 0, count);
        count = used = 0;
        Version++;
    }

    public void Remove(int id)
    {
        var index = IndexOf(id);
        if (index < 0)
            return;
        count--;
        for (var i = index; i < count; i++)
        {
            ids[i] = ids[i + 1];
            entries[i] = entries[i + 1];
        }
        // After the move the last entry may be there twice; the next new id would then take over
        // its run and overwrite a living value.
        entries[count] = default;
        Version++;
    }

    public void SetFloat(int id, float value) => Store(id, PropertyKind.Float, new ReadOnlySpan<float>(in value));

    /// <summary>
    /// The int becomes a float, exact up to 16777216; 16777217 is stored as 16777216.
    /// </summary>
    public void SetInt(int id, int value) => Store(id, PropertyKind.Int, [value]);

    public void SetVector(int id, Vector4 value) => Store(id, PropertyKind.Vector, Numbers(in value));

    public void SetColor(int id, Color value) => Store(id, PropertyKind.Color, Numbers(in value));

    public void SetMatrix(int id, in Matrix4x4 value) => Store(id, PropertyKind.Matrix, Numbers(in value));

    public void SetTexture(int id, Texture? value)
    {
        var index = IndexOf(id);
        // The kind counts too: an entry with numbers also has a null texture, and setting null
        // must still turn it into a texture.
        if (index >= 0 && entries[index].Kind == PropertyKind.Texture && ReferenceEquals(entries[index].Texture, value))
            return;
        Write(id, PropertyKind.Texture, 0);
        // `Write` may have added the entry and has cleared its texture, so the texture goes in
        // afterwards, at an index looked up anew.
        entries[IndexOf(id)].Texture = value;
    }

    public void SetFloats(int id, ReadOnlySpan<float> values) => Store(id, PropertyKind.Float, values);

    public void SetVectors(int id, ReadOnlySpan<Vector4> values) => Store(id, PropertyKind.Vector, MemoryMarshal.Cast<Vector4, float>(values));

    public void SetMatrices(int id, ReadOnlySpan<Matrix4x4> values) => Store(id, PropertyKind.Matrix, MemoryMarshal.Cast<Matrix4x4, float>(values));

    public void SetFloat(string name, float value) => SetFloat(Shader.PropertyId(name), value);

    public void SetInt(string name, int value) => SetInt(Shader.PropertyId(name), value);

    public void SetVector(string name, Vector4 value) => SetVector(Shader.PropertyId(name), value);

    public void SetColor(string name, Color value) => SetColor(Shader.PropertyId(name), value);

    public void SetMatrix(string name, in Matrix4x4 value) => SetMatrix(Shader.PropertyId(name), value);

    public void SetTexture(string name, Texture? value) => SetTexture(Shader.PropertyId(name), value);

    public void SetFloats(string name, ReadOnlySpan<float> values) => SetFloats(Shader.PropertyId(name), values);

    public void SetVectors(string name, ReadOnlySpan<Vector4> values) => SetVectors(Shader.PropertyId(name), values);

    public void SetMatrices(string name, ReadOnlySpan<Matrix4x4> values) => SetMatrices(Shader.PropertyId(name), values);

    /// <summary>An absent value reads as zero.</summary>
    public float GetFloat(int id) => Read(id) is { Length: > 0 } numbers ? numbers[0] : 0;

    public int GetInt(int id) => (int)GetFloat(id);

    public Vector4 GetVector(int id) => ToVector(Read(id));

    public Color GetColor(int id)
    {
        var v = ToVector(Read(id));
        return new Color(v.x, v.y, v.z, v.w);
    }

    public Matrix4x4 GetMatrix(int id)
    {
        var read = Read(id);
        // Fewer than 16 numbers give the identity, where other reads fill up with zeros. Of
        // several matrices it is the first.
        return read.Length < 16 ? Matrix4x4.Identity : MemoryMarshal.Cast<float, Matrix4x4>(read)[0];
    }

    public Texture? GetTexture(int id)
    {
        var index = IndexOf(id);
        return index < 0 ? null : entries[index].Texture;
    }

    public float GetFloat(string name) => GetFloat(Shader.PropertyId(name));

    public int GetInt(string name) => GetInt(Shader.PropertyId(name));

    public Vector4 GetVector(string name) => GetVector(Shader.PropertyId(name));

    public Color GetColor(string name) => GetColor(Shader.PropertyId(name));

    public Matrix4x4 GetMatrix(string name) => GetMatrix(Shader.PropertyId(name));

    public Texture? GetTexture(string name) => GetTexture(Shader.PropertyId(name));

    /// <summary>Takes over all values of the other one and forgets its own.</summary>
    public void CopyFrom(PropertyValues other)
    {
        if (ReferenceEquals(this, other))
            return;
        if (ids.Length < other.count)
        {
            ids = new int[other.ids.Length];
            entries = new Entry[other.ids.Length];
        }
        if (numbers.Length < other.used)
            numbers = new float[other.numbers.Length];
        Array.Copy(other.ids, ids, other.count);
        Array.Copy(other.entries, entries, other.count);
        // `Write` needs default entries beyond the count, and old ones would keep their textures
        // alive.
        if (count > other.count)
            Array.Clear(entries, other.count, count - other.count);
        // Gaps are copied too, so that the starts in the copied entries stay right.
        other.numbers.AsSpan(0, other.used).CopyTo(numbers);
        count = other.count;
        used = other.used;
        Version++;
    }

    /// <summary>Takes over one value.</summary>
    internal void SetFrom(PropertyValues other, int id)
    {
        var index = other.IndexOf(id);
        if (index < 0)
            return;
        if (other.entries[index].Kind == PropertyKind.Texture)
            SetTexture(id, other.entries[index].Texture);
        else
            Store(id, other.entries[index].Kind, other.NumbersAt(index));
    }

    internal ReadOnlySpan<float> Read(int id)
    {
        var index = IndexOf(id);
        // The span looks into `numbers` itself, so later writes may change what it shows or leave
        // it on a replaced array.
        return index < 0 ? default : NumbersAt(index);
    }

    internal static Vector4 ToVector(ReadOnlySpan<float> read) => new(
        read.Length > 0 ? read[0] : 0,
        read.Length > 1 ? read[1] : 0,
        read.Length > 2 ? read[2] : 0,
        read.Length > 3 ? read[3] : 0);

    /// <summary>Setting what is already there changes nothing, so that whoever looks at <see cref="Version"/> may rest.</summary>
    internal void Store(int id, PropertyKind kind, ReadOnlySpan<float> values)
    {
        var index = IndexOf(id);
        // Compared as bytes, not as floats: a NaN equals the same NaN and causes no change, while
        // 0 and -0 differ. Equal numbers under another kind are a change.
        if (index >= 0 && entries[index].Kind == kind && entries[index].Length == values.Length
            && MemoryMarshal.AsBytes(NumbersAt(index)).SequenceEqual(MemoryMarshal.AsBytes(values)))
            return;
        values.CopyTo(Write(id, kind, values.Length));
    }

    /// <summary>The place for the value's numbers. It keeps its place unless the value has grown.</summary>
    internal Span<float> Write(int id, PropertyKind kind, int length)
    {
        // Raised before the numbers are there: the caller must fill the whole span, which may hold
        // old numbers, before `Signature` is read.
        Version++;
        var index = IndexOf(id);
        if (index < 0)
        {
            if (count == ids.Length)
            {
                Array.Resize(ref ids, count * 2);
                Array.Resize(ref entries, count * 2);
            }
            index = count++;
            ids[index] = id;
        }
        // A new slot has capacity 0 and gets its run here, unless the length is 0 as for textures.
        if (entries[index].Capacity < length)
        {
            var start = Reserve(length);
            entries[index].Start = start;
            entries[index].Capacity = length;
        }
        ref var entry = ref entries[index];
        entry.Length = length;
        entry.Kind = kind;
        entry.Texture = null;
        return numbers.AsSpan(entry.Start, length);
    }

    private int Reserve(int length)
    {
        if (used + length > numbers.Length)
            Compact(length);
        // Read only now, since `Compact` moves `used`.
        var start = used;
        used += length;
        return start;
    }

    /// <summary>Makes room, first by dropping the places that grown values have left behind.</summary>
    private void Compact(int wanted)
    {
        var live = 0;
        for (var i = 0; i < count; i++)
            live += entries[i].Capacity;
        // With a matrix filling 16 floats and a vector wanted, (16 + 4) * 2 gives 40, and the
        // vector starts at 16.
        var next = new float[Math.Max(numbers.Length, (live + wanted) * 2)];
        var end = 0;
        for (var i = 0; i < count; i++)
        {
            ref var entry = ref entries[i];
            // Entries needn't be in the order of their runs; a second array keeps one from
            // overwriting another that is still to be moved.
            numbers.AsSpan(entry.Start, entry.Length).CopyTo(next.AsSpan(end));
            entry.Start = end;
            end += entry.Capacity;
        }
        numbers = next;
        used = end;
    }

    /// <summary>
    /// Views the argument itself without copying, so the span must be used up within the call;
    /// `Store` copies it.
    /// </summary>
    private static ReadOnlySpan<float> Numbers<T>(in T value) where T : unmanaged => MemoryMarshal.Cast<T, float>(new ReadOnlySpan<T>(in value));
}
