using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>A transform's place in the world as a job sees it.</summary>
public struct TransformCopy
{
    /// <summary>Changes go back to the transform number by number, so that a job can set the height while others move x and z.</summary>
    public Vector3 Position;
    /// <summary>A change goes back to the transform.</summary>
    public Quaternion Rotation;
    /// <summary>For reading.</summary>
    public Vector3 Scale;
    /// <summary>For reading; stays as it was when the job was scheduled.</summary>
    public Matrix4x4 LocalToWorld;
}

/// <summary>The transforms of <see cref="ITransformJob"/>s. Places may be empty, and destroyed objects are skipped. Main thread only.</summary>
public sealed class TransformList
{
    private readonly List<Transform?> items = [];

    public int Count => items.Count;

    public Transform? this[int index]
    {
        get => items[index];
        set => items[index] = value;
    }

    /// <returns>the transform's index</returns>
    public int Add(Transform? transform)
    {
        items.Add(transform);
        return items.Count - 1;
    }

    public void Clear() => items.Clear();
}

internal sealed class TransformJob<T> : JobNode where T : struct, ITransformJob
{
    [Flags]
    private enum Change : byte { None = 0, X = 1, Y = 2, Z = 4, Rotation = 8 }

    private struct Entry
    {
        /// <summary>null when there is nothing to work on.</summary>
        public Transform? Transform;
        public TransformCopy Copy;
        public Change Change;
    }

    public T Job;
    public int Batch;
    private readonly Action write;
    private Entry[] entries = [];
    private int count;
    private volatile bool isChanged, isUnwritten;

    public TransformJob() => write = FinishNow;

    protected override string Name => typeof(T).Name;

    public void Copy(TransformList transforms)
    {
        count = transforms.Count;
        if (entries.Length < count)
            entries = new Entry[Math.Max(count, entries.Length * 2)];
        isChanged = false;
        for (var i = 0; i < count; i++)
        {
            ref var entry = ref entries[i];
            entry.Change = Change.None;
            entry.Transform = transforms[i];
            if (entry.Transform == null)
            {
                entry.Transform = null;    // a destroyed one counts as none from here on
                continue;
            }
            entry.Copy.LocalToWorld = entry.Transform.LocalToWorld;
            entry.Copy.Position = entry.Copy.LocalToWorld.Position;
            entry.Copy.Rotation = entry.Transform.Rotation;
            entry.Copy.Scale = entry.Transform.LossyScale;
        }
    }

    protected override void Run(int batch)
    {
        var own = Job;
        var any = false;
        var end = Math.Min(count, (batch + 1) * Batch);
        for (var i = batch * Batch; i < end; i++)
        {
            ref var entry = ref entries[i];
            if (entry.Transform is null)
                continue;
            var position = entry.Copy.Position;
            var rotation = entry.Copy.Rotation;
            own.Execute(i, ref entry.Copy);
            var moved = entry.Copy.Position;
            entry.Change = (moved.x.Equals(position.x) ? 0 : Change.X) | (moved.y.Equals(position.y) ? 0 : Change.Y)
                | (moved.z.Equals(position.z) ? 0 : Change.Z) | (entry.Copy.Rotation.Equals(rotation) ? 0 : Change.Rotation);
            any |= entry.Change != Change.None;
        }
        if (any)
            isChanged = true;
    }

    protected override bool AfterWork() => isUnwritten = isChanged;

    protected override void FinishLater() => MainThread.Post(write);

    protected override void FinishNow()
    {
        if (!isUnwritten)
            return;
        isUnwritten = false;
        for (var i = 0; i < count; i++)
        {
            ref var entry = ref entries[i];
            if (entry.Change == Change.None || entry.Transform == null)
                continue;
            if ((entry.Change & (Change.X | Change.Y | Change.Z)) != 0)
            {
                var position = entry.Transform.Position;
                if ((entry.Change & Change.X) != 0)
                    position.x = entry.Copy.Position.x;
                if ((entry.Change & Change.Y) != 0)
                    position.y = entry.Copy.Position.y;
                if ((entry.Change & Change.Z) != 0)
                    position.z = entry.Copy.Position.z;
                entry.Transform.Position = position;
            }
            if ((entry.Change & Change.Rotation) != 0)
                entry.Transform.Rotation = entry.Copy.Rotation;
        }
        EndRun();
    }

    protected override void Rest()
    {
        Job = default;
        // Else the resting node would keep the objects alive.
        for (var i = 0; i < count; i++)
            entries[i].Transform = null;
        JobPool<TransformJob<T>>.Return(this);
    }
}
