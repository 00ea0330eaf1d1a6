using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Jobs;

/// <summary>
/// Works through queued routines one after another, a step in each frame and more while many wait. Unlike the engine's own routines they
/// wait for nothing but the next step.
/// </summary>
public class RoutineManager : MonoSingleton<RoutineManager>
{
    private const int MostStepsWithoutProgress = 100;

    private readonly Queue<IEnumerator> mRoutineQueue = new();
    private IEnumerator? mCurrentWork;
    private bool mWork;

    public void EnqueueWork(IEnumerator work)
    {
        mWork = true;
        mRoutineQueue.Enqueue(work);
    }

    protected override void Update()
    {
        if (!mWork)
            return;
        // A routine that waits for a later frame would otherwise keep this one from ending.
        var idleSteps = 0;
        while (mRoutineQueue.Count > 30 && idleSteps < MostStepsWithoutProgress)
            idleSteps = DoWork() ? 0 : idleSteps + 1;
        if (mRoutineQueue.Count > 20)
            DoWork();
        if (mRoutineQueue.Count > 10)
            DoWork();
        DoWork();
    }

    /// <returns>Whether it began with a new routine.</returns>
    private bool DoWork()
    {
        var begins = mCurrentWork is null;
        if (mCurrentWork is null && !mRoutineQueue.TryDequeue(out mCurrentWork))
            return mWork = false;
        try
        {
            if (!mCurrentWork.MoveNext())
                mCurrentWork = null;
            else if (mCurrentWork.Current is IEnumerator inner)
                mCurrentWork = inner; // the one that gave it is not resumed
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "a step of queued work");
            mCurrentWork = null;
        }
        return begins;
    }
}
