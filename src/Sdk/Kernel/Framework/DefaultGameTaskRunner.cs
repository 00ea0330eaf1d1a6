using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Foundation.Log;

namespace ORN.Core.Engine;

public interface IGameTaskRunner
{
    /// <summary>Open to all threads.</summary>
    void RunInMainThread(Action? action);
}

/// <summary>Runs what other threads hand over, all of it in the next frame. What waits when its object is destroyed is dropped.</summary>
public class DefaultGameTaskRunner : Behaviour, IGameTaskRunner
{
    public const string DEFAULT_TASK_NAME = "orn_default_game_task_runner";

    private const string TAG = "DefaultGameTaskRunner";

    private static IGameTaskRunner? sideRunner;

    /// <summary>Its own lock, which is held while the actions run: what one of them adds runs in the same frame.</summary>
    private readonly Queue<Action> actionQueue = [];

    /// <summary>Takes over all actions from now on; null gives them back.</summary>
    public static void SetGameTaskRunner(IGameTaskRunner? runner) => sideRunner = runner;

    public void RunInMainThread(Action? action)
    {
        UniformLogger.Debug(TAG, "RunInMainThread");
        if (action == null)
            return;
        if (sideRunner is { } other)
        {
            other.RunInMainThread(action);
            return;
        }
        UniformLogger.Debug(TAG, "actionQueue.Enqueue");
        lock (actionQueue)
            actionQueue.Enqueue(action);
    }

    protected override void Update()
    {
        lock (actionQueue)
        {
            while (actionQueue.TryDequeue(out var action))
            {
                try
                {
                    action();
                }
                catch (Exception e)
                {
                    UniformLogger.Warn(TAG, e.Message, e);
                }
            }
        }
    }

    protected override void OnDestroy()
    {
        UniformLogger.Debug(TAG, "OnDestroy");
        lock (actionQueue)
            actionQueue.Clear();
    }
}
