using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>What an instance brings along, and whether it is drawn.</summary>
public struct RenderDataState<T>
{
    public T data;
    public bool show;
}

/// <summary>
/// One kind of data for all instances of a batch, grouped by the slot of their root canvas. An entry keeps its place until its root's
/// entries are removed. <see cref="renderData"/> is what the jobs make of them for the next draw.
/// </summary>
/// <typeparam name="T">What is kept for each instance.</typeparam>
/// <typeparam name="U">What is drawn with.</typeparam>
public class GPUInstanceData<T, U>(int capacity) : IDisposable
    where T : unmanaged
    where U : unmanaged
{
    public readonly ArrayPtr<U, U> renderData = new(capacity);
    public readonly JobMultiMap<RenderDataState<T>> renderdataHashMap = new(capacity);
    private bool dispose;

    public int count => renderdataHashMap.Count;

    /// <summary>The store has grown since somebody last set this back.</summary>
    public bool expansion { get; set; }

    /// <returns>the entry's place; -1 after the end</returns>
    public int Add(int hashCode, in RenderDataState<T> value)
    {
        if (dispose)
            return -1;
        var before = renderdataHashMap.Capacity;
        var slot = renderdataHashMap.Add(hashCode, value);
        if (renderdataHashMap.Capacity != before)
        {
            renderData.Resize(renderdataHashMap.Capacity);
            expansion = true;
        }
        return slot;
    }

    public void Set(int idx, in RenderDataState<T> value)
    {
        if (!dispose)
            renderdataHashMap[idx] = value;
    }

    public void Remove(int hashCode)
    {
        if (!dispose)
            renderdataHashMap.Remove(hashCode);
    }

    public U[] GetArray(int index) => renderData.GetArray(index);

    public virtual void Dispose()
    {
        dispose = true;
        renderData.Dispose();
    }
}

/// <summary>Which transform slot each instance stands at; the jobs make matrices of it. Tells when the stores have grown.</summary>
public sealed class GPUInstanceTransform(int capacity) : GPUInstanceData<int, Matrix4x4>(capacity)
{
    private readonly HashSet<Action> expansionNotif = [];

    public void AddExpansionNotif(Action notify) => expansionNotif.Add(notify);

    public void RemoveExpansionNotif(Action notify) => expansionNotif.Remove(notify);

    public void TriggerNotif()
    {
        foreach (var notify in expansionNotif)
            notify();
    }

    public override void Dispose()
    {
        base.Dispose();
        expansionNotif.Clear();
    }
}
