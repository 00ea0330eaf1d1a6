using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Effects;

/// <summary>Lets things bob up and down, as on water. Their heights are worked out beside the game, one round at a time.</summary>
public class FloatingManager : MonoSingleton<FloatingManager>
{
    /// <summary>How many things there is room for at first.</summary>
    public static int capacity = 512;

    private JobHandle jobHandle;
    private FloatingCollector floatingCollector = null!;

    /// <param name="timeOffsets">Radians by which it is ahead of others.</param>
    /// <param name="baseYPositions">The height about which it moves.</param>
    /// <param name="amplitude">How far it rises and sinks.</param>
    /// <param name="frequency">Radians in a second.</param>
    /// <returns>The number of its place, for the other operations.</returns>
    public int AddTransform(Transform transform, float timeOffsets, float baseYPositions, float amplitude, float frequency)
    {
        jobHandle.Complete();
        return floatingCollector.Add(transform, timeOffsets, baseYPositions, amplitude, frequency);
    }

    public void RemoveTransform(int index)
    {
        jobHandle.Complete();
        floatingCollector.Remove(index);
    }

    public void SetTransformEnable(int index)
    {
        jobHandle.Complete();
        floatingCollector.SetEnable(index);
    }

    /// <summary>It stays at its present height.</summary>
    public void SetTransformDisable(int index)
    {
        jobHandle.Complete();
        floatingCollector.SetDisable(index);
    }

    protected override void OnInit()
    {
        base.OnInit();
        floatingCollector = new FloatingCollector(capacity);
    }

    protected override void OnDispose()
    {
        jobHandle.Complete();
        floatingCollector.Dispose();
        base.OnDispose();
    }

    protected override void LateUpdate()
    {
        if (jobHandle.IsCompleted)
            jobHandle = floatingCollector.ToJob();
    }
}

/// <summary>The things that bob, each at a place of its own that the next one takes over. Nobody may change it while its job runs.</summary>
public sealed class FloatingCollector(int capacity) : IDisposable
{
    private const int Batch = 64;

    private readonly TransformList transformArray = new();
    private readonly Queue<int> remaining = [];
    private FloatingData[] floatingDatas = new FloatingData[capacity];
    private bool dispose;

    /// <summary>How many places there are, free ones included.</summary>
    public int count => transformArray.Count;

    public int Add(Transform transform, float timeOffsets, float baseYPositions, float amplitude, float frequency)
    {
        if (dispose)
            return 0;
        if (remaining.TryDequeue(out var index))
            transformArray[index] = transform;
        else
            index = transformArray.Add(transform);
        if (index == floatingDatas.Length)
            Array.Resize(ref floatingDatas, index + capacity);
        floatingDatas[index] = new FloatingData { baseYPositions = baseYPositions, timeOffsets = timeOffsets, amplitude = amplitude, frequency = frequency };
        return index;
    }

    /// <summary>A place that is free already stays so: else two things would get it.</summary>
    public void Remove(int index)
    {
        if (!IsTaken(index))
            return;
        transformArray[index] = null;
        floatingDatas[index].disable = true;
        remaining.Enqueue(index);
    }

    public void SetEnable(int index)
    {
        if (IsTaken(index))
            floatingDatas[index].disable = false;
    }

    public void SetDisable(int index)
    {
        if (IsTaken(index))
            floatingDatas[index].disable = true;
    }

    public JobHandle ToJob() =>
        dispose || count == remaining.Count ? default : new FloatingJob { floatingDatas = floatingDatas, time = (float)Time.GameTime }.Schedule(transformArray, Batch);

    public void Dispose()
    {
        dispose = true;
        remaining.Clear();
        transformArray.Clear();
        floatingDatas = [];
    }

    // A destroyed thing still has its place until it is removed.
    private bool IsTaken(int index) => !dispose && (uint)index < (uint)count && transformArray[index] is not null;
}

public struct FloatingData
{
    /// <summary>Whether it is left where it is.</summary>
    public bool disable;

    public float baseYPositions, timeOffsets, amplitude, frequency;
}

public struct FloatingJob : ITransformJob
{
    public FloatingData[] floatingDatas;

    /// <summary>Seconds since the game began.</summary>
    public float time;

    public readonly void Execute(int index, ref TransformCopy place)
    {
        ref readonly var data = ref floatingDatas[index];
        if (!data.disable)
            place.Position.y = data.baseYPositions + data.amplitude * (float)Math.Sin(data.timeOffsets + data.frequency * time);
    }
}
