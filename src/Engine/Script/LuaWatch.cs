using System;
using System.Diagnostics;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>
/// Ends calls of scripts that would never return or take all memory, so that a fault in a script freezes no window.
/// It looks on from another thread and costs the scripts nothing until then.
/// </summary>
internal sealed unsafe class LuaWatch : IDisposable
{
    private const int CountEvent = 8, MostOverflows = 3;
    private const long MostMemory = 2L << 30;

    /// <summary>
    /// All in seconds. A call may take as long as reading all tables of a large game takes on a slow machine. Soon after one that
    /// had to be stopped the next gets less: a function that hangs in each frame must still leave the window usable.
    /// </summary>
    private const double Interval = 0.1, ShortPatience = 0.5, Memory = 3;

    public double Patience { get; set; } = 10;

    /// <summary>
    /// Raises an error in Lua without a C# frame that it would have to cross. As a hook it gets the event's description where it
    /// expects a text. That begins with the event's number, 3, so <see cref="Mark"/> is all that the text holds.
    /// </summary>
    private static readonly nint raiseError = LuaApi.Export("luaL_error");

    private const string Mark = "\u0003";

    private readonly LuaHost host;
    private readonly nint mainState;
    private readonly Lock gate = new();
    private readonly Timer timer;
    private bool isDisposed, isReported;
    private long seenCall, seenCrossings, overflowingCall, latestStop;
    private int overflows;
    /// <summary>Where the coroutine was that had to be stopped: the trace of who called it doesn't tell.</summary>
    private string place = "";
    private double spent;

    /// <summary>The thread of Lua that runs when C# doesn't: the main one or a coroutine. As long as it is set here, it isn't collected.</summary>
    private nint running;

    public LuaWatch(LuaHost host, nint mainState)
    {
        this.host = host;
        this.mainState = running = mainState;
        timer = new Timer(_ => Look(), null, TimeSpan.FromSeconds(Interval), TimeSpan.FromSeconds(Interval));
    }

    /// <summary>Whether everything that scripts do now fails, until the outermost call has returned.</summary>
    public volatile bool IsStopping;

    public void Dispose()
    {
        lock (gate)
            isDisposed = true;
        timer.Dispose();
    }

    private void Look()
    {
        lock (gate)
        {
            if (isDisposed || Debugger.IsAttached)
                return;
            var (call, crossings) = (host.CallNumber, host.Crossings);
            if (!host.IsCalling || call != seenCall)
                spent = 0;
            // A long stay in C# is no fault of the script: loading a scene takes what it takes.
            else if (host.IsInScript || crossings != seenCrossings)
                spent += Interval;
            (seenCall, seenCrossings) = (call, crossings);
            var patience = latestStop != 0 && Stopwatch.GetElapsedTime(latestStop).TotalSeconds < Memory ? Math.Min(ShortPatience, Patience) : Patience;
            if (IsStopping || spent > patience || spent > 0 && host.MemoryUsed > MostMemory)
                Stop(running);
        }
    }

    private void Stop(nint thread)
    {
        IsStopping = true;
        LuaApi.SetHook(thread, raiseError, CountEvent, 1);
    }

    /// <summary>The outermost call has ended.</summary>
    public void Settle()
    {
        lock (gate)
        {
            LuaApi.SetHook(mainState, 0, 0, 0);
            (IsStopping, isReported, place, spent, latestStop) = (false, false, "", 0, Stopwatch.GetTimestamp());
        }
        if (host.MemoryUsed > MostMemory / 2)
            host.CollectGarbage();
    }

    /// <summary>A script is about to go on in a coroutine.</summary>
    public int Enter(LuaHost _, nint state)
    {
        var thread = LuaApi.ToThread(state, 1);
        if (thread == 0)
            throw LuaRead.Mismatch(state, 1, "coroutine");
        // It may have been left out in the middle of being stopped.
        if (!IsStopping && LuaApi.HookedEvents(thread) != 0)
            LuaApi.SetHook(thread, 0, 0, 0);
        lock (gate)
            running = thread;
        return 0;
    }

    /// <summary>The coroutine has given back control.</summary>
    public int Leave(LuaHost _, nint state)
    {
        lock (gate)
            running = state;
        if (!IsStopping)
            return 0;
        if (place.Length == 0)
        {
            LuaApi.PushTrace(state, LuaApi.ToThread(state, 1), null, 0);
            place = "\nin a coroutine, " + LuaRead.String(state, -1);
        }
        Stop(state);
        return 0;
    }

    /// <summary>Makes an exception of an error, and ends calls that fail by recursion again and again.</summary>
    public LuaException Explain(string message, Exception? inner)
    {
        if (message.Contains("stack overflow", StringComparison.Ordinal))
        {
            overflows = overflowingCall == host.CallNumber ? overflows + 1 : 1;
            overflowingCall = host.CallNumber;
            if (overflows == MostOverflows)
                Stop(running);
        }
        if (!IsStopping)
            return new LuaException(message, inner);
        var isEcho = isReported;
        isReported = true;
        return new LuaException(message.Replace(Mark, "the script went on without end and was stopped") + place, inner) { IsEcho = isEcho };
    }
}
