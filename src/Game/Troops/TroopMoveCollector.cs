using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Troops;

internal struct TroopMoveData
{
    public Vector3 targetPos;

    /// <summary>Units in a second.</summary>
    public float speed;

    public bool disable;

    /// <summary>The job has found it at its target, which is still to be reported.</summary>
    public bool reached;
}

/// <summary>The troops that <see cref="TroopMoveServer"/> moves. Between frames nothing runs, so anything may change then.</summary>
internal sealed class TroopMoveCollector(int capacity) : IDisposable
{
    private const int Batch = 64;

    private readonly JobList<TroopMoveData> mTroopMoveDatas = new(capacity);

    /// <summary>By the same places; free ones hold null.</summary>
    private readonly TransformList mTransformArray = new();

    private readonly Queue<int> mRemainingIndexQueue = new();
    private bool mDispose;

    public Action<int, bool>? Callback { get; set; }

    /// <returns>the troop's place, where it stands until it is moved; -1 after the end</returns>
    public int Add(Transform transform)
    {
        if (mDispose)
            return -1;
        if (mRemainingIndexQueue.TryDequeue(out var index))
        {
            mTransformArray[index] = transform;
            mTroopMoveDatas[index] = new TroopMoveData { disable = true };
            return index;
        }
        mTroopMoveDatas.Add(new TroopMoveData { disable = true });
        return mTransformArray.Add(transform);
    }

    public void Move(int index, Vector3 targetPos, float speed)
    {
        if (!Has(index))
            return;
        ref var data = ref mTroopMoveDatas[index];
        // Who hears of one arrival may send on another troop that has arrived, too.
        (data.targetPos, data.speed, data.disable, data.reached) = (targetPos, speed, false, false);
    }

    public void Remove(int index)
    {
        if (!Has(index))
            return;
        mTransformArray[index] = null;
        mTroopMoveDatas[index] = new TroopMoveData { disable = true };
        mRemainingIndexQueue.Enqueue(index);
    }

    public void SetEnable(int index)
    {
        if (Has(index))
            mTroopMoveDatas[index].disable = false;
    }

    public void SetDisable(int index)
    {
        if (Has(index))
            (mTroopMoveDatas[index].disable, mTroopMoveDatas[index].reached) = (true, false);
    }

    public void Pause(int index)
    {
        if (!Has(index))
            return;
        SetDisable(index);
        Callback?.Invoke(index, false);
    }

    public JobHandle ToJob() => new TroopMoveJob(mTroopMoveDatas, Time.DeltaTime).Schedule(mTransformArray, Batch);

    /// <summary>Whoever is told may free places and give them to others, which then haven't arrived.</summary>
    public void CheckArrivals()
    {
        for (var i = 0; i < mTroopMoveDatas.Count; i++)
        {
            if (!mTroopMoveDatas[i].reached)
                continue;
            mTroopMoveDatas[i].reached = false;
            Callback?.Invoke(i, true);
        }
    }

    public void Dispose()
    {
        mDispose = true;
        Callback = null;
        mTroopMoveDatas.Clear();
        mTransformArray.Clear();
        mRemainingIndexQueue.Clear();
    }

    /// <summary>A destroyed troop still holds its place until it is removed.</summary>
    private bool Has(int index) => (uint)index < (uint)mTroopMoveDatas.Count && mTransformArray[index] is not null;
}

internal readonly struct TroopMoveJob(JobList<TroopMoveData> datas, float deltaTime) : ITransformJob
{
    private const float Arrived = 0.1f;

    public void Execute(int index, ref TransformCopy place)
    {
        ref var data = ref datas[index];
        if (data.disable || data.reached)
            return;
        place.Position = Vector3.MoveTowards(place.Position, data.targetPos, data.speed * deltaTime);
        data.reached = Vector3.Distance(place.Position, data.targetPos) < Arrived;
    }
}
