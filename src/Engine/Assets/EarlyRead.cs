using System;
using System.Threading;
using System.Threading.Tasks;

namespace Brimhold.Engine;

/// <summary>
/// Work that a background thread does, unless the main thread needs the result before one got round to it: then it does the
/// work itself instead of waiting behind everything that was queued earlier.
/// </summary>
internal sealed class EarlyRead
{
    private readonly TaskCompletionSource<object?> done = new();
    private readonly Func<object?> read;
    private int taken;

    public EarlyRead(Func<object?> read)
    {
        this.read = read;
        ThreadPool.UnsafeQueueUserWorkItem(static r => r.Run(), this, preferLocal: false);
    }

    public Task Task => done.Task;

    /// <summary>Waits only for work that is under way.</summary>
    public object? Result
    {
        get
        {
            Run();
            return done.Task.GetAwaiter().GetResult();
        }
    }

    private void Run()
    {
        if (Interlocked.Exchange(ref taken, 1) != 0)
            return;
        try
        {
            done.SetResult(read());
        }
        catch (Exception e)
        {
            done.SetException(e);
        }
    }
}
