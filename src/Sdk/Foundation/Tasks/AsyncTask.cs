using System;
using System.Threading.Tasks;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Scheduler;

/// <summary>
/// Work for another thread whose result comes back to the main thread. Each execution is a run of its own.
/// A run whose work throws is logged and has no result.
/// </summary>
public abstract class AsyncTask<TParams, TResult>(ITaskManager taskManager)
{
    public void Execute(TParams inParams) => Task.Run(() =>
    {
        TResult result;
        try
        {
            result = DoInBackground(inParams);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(GetType().Name, "DoInBackground", e);
            return;
        }
        taskManager.AddRunnable(() => OnPostExecute(result));
    });

    /// <summary>On a worker thread.</summary>
    protected abstract TResult DoInBackground(TParams inParams);

    /// <summary>On the main thread.</summary>
    protected abstract void OnPostExecute(TResult result);

    /// <summary>Runs the action on the main thread, before the result arrives there.</summary>
    protected void PostProgress(Action action) => taskManager.AddRunnable(new Runnable(action));
}
