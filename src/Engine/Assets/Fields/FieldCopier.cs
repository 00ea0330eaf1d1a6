using System;
using System.Collections.Generic;
using System.Runtime.CompilerServices;

namespace Brimhold.Engine;

/// <summary>Copies stored fields from one object to another, and turns references to copied objects into references to their copies.</summary>
internal sealed class FieldCopier
{
    private const int DeepestNesting = 64;

    /// <summary>For values that hold no references.</summary>
    public static readonly FieldCopier Plain = new();

    private readonly Dictionary<int, EngineObject> copies = [];
    private int depth;

    public void Clear() => copies.Clear();

    public void Add(EngineObject source, EngineObject copy) => copies.Add(source.InstanceId, copy);

    public EngineObject? Map(EngineObject? target) =>
        // Only parts of the copied tree have copies, and the materials that belong to one renderer. All other assets are shared.
        target is GameObject or Component or Material { OwnerId: not 0 } && copies.TryGetValue(target.InstanceId, out var copy) ? copy : target;

    public void Fields(object source, object target, StoredFields fields)
    {
        ref var from = ref FieldPlace.Start(source);
        ref var to = ref FieldPlace.Start(target);
        foreach (var field in fields.All)
            field.Kind.Copy(ref Unsafe.AddByteOffset(ref from, field.Distance), ref Unsafe.AddByteOffset(ref to, field.Distance), this);
    }

    /// <summary>A copy of a plain class. Two fields that share one get a copy each.</summary>
    public object Record(object source, StoredFields fields)
    {
        if (++depth > DeepestNesting)
            throw new InvalidOperationException($"{fields.Type.Name} leads back to itself; such a field must be marked as not stored");
        StoredHooks.BeforeSave(source);
        var copy = fields.Create();
        Fields(source, copy, fields);
        StoredHooks.AfterLoad(copy);
        depth--;
        return copy;
    }
}
