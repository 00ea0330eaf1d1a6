using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>The place of a canvas, and what the jobs find out about it.</summary>
public struct TransformData
{
    public Matrix4x4 localToWorld;

    /// <summary>In units of the canvas, of which a hundred are one of the world.</summary>
    public Vector2 boundCenter, boundSize;

    /// <summary>A root canvas outside the view.</summary>
    public bool culling;

    public bool disable;
    public bool root;

    /// <summary>Grows with the distance from the camera.</summary>
    public float zvalue;
}

/// <summary>A root canvas that is seen.</summary>
public struct TransformSort
{
    public int transId;
    public float weights;
}

/// <summary>
/// The places of all canvases of a batch. Its jobs turn them towards the camera, leave out root canvases that can't be seen, and put the
/// others in order, the farthest first. Nothing here may be changed while they run.
/// </summary>
public sealed class TransformCollector(int capacity) : IDisposable
{
    /// <summary>Canvases that a job takes at a time.</summary>
    private const int Share = 32;

    public readonly JobList<TransformData> transformData = new(capacity);
    public readonly JobList<TransformSort> transformSort = new(capacity);
    private readonly TransformList transformArray = new();
    private readonly Queue<int> remaining = [];
    private bool dispose;

    /// <summary>Slots that have been handed out, those given back included.</summary>
    public int count => transformData.Count;

    /// <returns>the slot; those given back are used first</returns>
    public int Add(Transform transform, bool root)
    {
        if (dispose)
            return 0;
        var added = new TransformData { root = root };
        if (remaining.TryDequeue(out var slot))
        {
            transformArray[slot] = transform;
            transformData[slot] = added;
            return slot;
        }
        if (transformData.Count == transformData.Capacity)
            transformData.Capacity += capacity;
        transformData.Add(added);
        return transformArray.Add(transform);
    }

    public void Remove(int index)
    {
        if (!Has(index))
            return;
        SetDisable(index);
        remaining.Enqueue(index);
    }

    public void SetEnable(int index, Transform transform)
    {
        if (!Has(index))
            return;
        transformArray[index] = transform;
        transformData[index].disable = false;
    }

    public void SetDisable(int index)
    {
        if (!Has(index))
            return;
        transformArray[index] = null;
        transformData[index].disable = true;
    }

    public void SetBounds(int index, Vector2 center, Vector2 size)
    {
        if (!Has(index))
            return;
        transformData[index].boundCenter = center;
        transformData[index].boundSize = size;
    }

    public JobHandle ToJob(in Matrix4x4 vpMatrix, Vector3 forward)
    {
        if (dispose)
            return default;
        var places = new LocalToWorldJob { Transforms = transformData, ViewProjection = vpMatrix, Forward = forward }.Schedule(transformArray, Share);
        return new TransformSortJob { Transforms = transformData, Sorted = transformSort }.Schedule(places);
    }

    public void Dispose()
    {
        dispose = true;
        remaining.Clear();
        transformArray.Clear();
        transformData.Clear();
        transformSort.Clear();
    }

    private bool Has(int index) => !dispose && (uint)index < (uint)transformData.Count;

    private struct LocalToWorldJob : ITransformJob
    {
        public JobList<TransformData> Transforms;
        public Matrix4x4 ViewProjection;
        public Vector3 Forward;

        public readonly void Execute(int index, ref TransformCopy place)
        {
            ref var data = ref Transforms[index];
            if (data.disable)
                return;
            // Half the turn about the own z axis, as quaternions count.
            var (sine, cosine) = MathF.SinCos(place.Rotation.EulerAngles.z * (Maths.DegToRad / 2));
            data.localToWorld = Matrix4x4.TRS(place.Position, new Quaternion(Forward.x * sine, Forward.y * sine, Forward.z * sine, cosine), place.Scale);
            if (data.root)
                data.culling = IsOutside(ViewProjection * data.localToWorld, ref data);
        }

        /// <summary>Where it begins is looked at first, then its corners. The last one looked at tells the depth.</summary>
        private static bool IsOutside(in Matrix4x4 toClip, ref TransformData data)
        {
            if (InView(toClip, 0, 0, ref data))
                return false;
            Vector2 center = data.boundCenter / 100, reach = data.boundSize / 200;
            return !InView(toClip, center.x - reach.x, center.y - reach.y, ref data) && !InView(toClip, center.x - reach.x, center.y + reach.y, ref data)
                && !InView(toClip, center.x + reach.x, center.y + reach.y, ref data) && !InView(toClip, center.x + reach.x, center.y - reach.y, ref data);
        }

        private static bool InView(in Matrix4x4 toClip, float x, float y, ref TransformData data)
        {
            var clip = toClip * new Vector4(x, y, 0, 1);
            data.zvalue = clip.z / clip.w;
            return MathF.Abs(clip.x / clip.w) <= 1 && MathF.Abs(clip.y / clip.w) <= 1 && MathF.Abs(data.zvalue) <= 1;
        }
    }

    private struct TransformSortJob : IJob
    {
        public JobList<TransformData> Transforms;
        public JobList<TransformSort> Sorted;

        public readonly void Execute()
        {
            Sorted.Clear();
            for (var i = 0; i < Transforms.Count; i++)
            {
                ref readonly var data = ref Transforms[i];
                if (data.root && !data.culling && !data.disable)
                    Sorted.Add(new TransformSort { transId = i, weights = data.zvalue });
            }
            // Equally far ones keep their order, or overlapping labels would flicker.
            Sorted.Items.Sort(static (a, b) => a.weights.Equals(b.weights) ? a.transId - b.transId : b.weights.CompareTo(a.weights));
        }
    }
}
