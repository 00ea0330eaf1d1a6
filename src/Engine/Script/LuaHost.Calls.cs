using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;
using System.Threading;

namespace Brimhold.Engine;

/// <summary>Reads its arguments from the stack, from 1 upwards, and returns how many results it has pushed.</summary>
internal delegate int LuaInvoker(LuaHost host, nint state);

/// <summary>The two ways over the border: Lua calls C# through <see cref="Enter"/>, C# calls Lua through <see cref="ScriptCall"/>.</summary>
public sealed unsafe partial class LuaHost
{
    private static Function?[] functions = new Function?[1024];
    private static int functionCount;
    private static readonly Stack<int> freeFunctions = [];

    private readonly Dictionary<LuaInvoker, int> functionNumbers = [];
    /// <summary>Each thread's own number, which costs less to ask for than the runtime's.</summary>
    [ThreadStatic]
    private static int threadNumber;
    private static int threadCount;
    private readonly int thread = threadNumber == 0 ? threadNumber = Interlocked.Increment(ref threadCount) : threadNumber;

    /// <summary>The live callbacks by the address of their function.</summary>
    internal readonly Dictionary<nint, WeakReference<LuaCallback>> callbacks = [];

    internal readonly LuaFaults faults = new();

    /// <summary>What the watch needs to see: the number of the outermost call, how often scripts have called C#, and who is at work.</summary>
    internal long CallNumber, Crossings;
    internal bool IsInScript => frame == ScriptFrame;
    internal bool IsCalling => depth > 0;

    private const int ScriptFrame = -1, InnerFrame = 0;

    /// <summary>
    /// Who is at work: a script, C# that a script has called, or else the outermost C#. Then it tells where in that one's part
    /// of the stack the function stands for good that adds the trace to errors.
    /// </summary>
    private int frame;

    /// <summary>The latest exception that went to a script as an error, and its text there.</summary>
    private Exception? failure;
    private string failureText = "";

    private sealed record Function(LuaHost Host, string Name, bool IsMethod, LuaInvoker Run);

    /// <summary>Makes the error of a value on its way out of the function that has failed.</summary>
    internal int failureClass;

    internal (string name, LuaInvoker function)[] Primitives =>
    [
        ("bind", Bind), ("type", FindType), ("alive", IsAlive), ("pairs", Iterate), ("pairs", Step),
        ("open", ResolvePath), ("require", FindModule), ("print", Print), ("resume", watch.Enter), ("resume", watch.Leave),
        ("near", NearMembers),
    ];

    internal void PushFunction(nint state, string name, LuaInvoker function, bool isMethod = false)
    {
        if (!functionNumbers.TryGetValue(function, out var number))
        {
            var entry = new Function(this, name, isMethod, function);
            if (!freeFunctions.TryPop(out number))
                number = functionCount++;
            if (number == functions.Length)
                Array.Resize(ref functions, number * 2);
            functions[number] = entry;
            functionNumbers.Add(function, number);
        }
        LuaApi.PushInteger(state, number);
        LuaApi.PushClosure(state, &Enter, 1);
    }

    private void ForgetFunctions()
    {
        foreach (var number in functionNumbers.Values)
        {
            functions[number] = null;
            freeFunctions.Push(number);
        }
        functionNumbers.Clear();
    }

    /// <summary>Every call from Lua arrives here, and always returns.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Enter(nint state)
    {
        var function = functions[(int)LuaApi.ToInteger(state, LuaApi.UpValue(1), null)]!;
        var host = function.Host;
        var (outer, outerFrame) = (host.state, host.frame);
        (host.state, host.frame) = (state, InnerFrame);
        host.Crossings++;
        int results;
        try
        {
            results = function.Run(host, state);
        }
        catch (Exception e)
        {
            results = host.Fail(state, function, e);
        }
        (host.state, host.frame) = (outer, outerFrame);
        return results;
    }

    /// <summary>
    /// Leaves a value behind that Lua closes once the C# function has returned, and whose closing raises the error:
    /// so the error crosses no C# frame, and functions that succeed need no wrapper that looks at their results.
    /// </summary>
    private int Fail(nint state, Function function, Exception e)
    {
        while (e is System.Reflection.TargetInvocationException { InnerException: { } inner })
            e = inner;
        var missing = e is NullReferenceException or ArgumentNullException ? LuaMembers.FindMissing(this, state, function.Run) : null;
        failure = e;
        failureText = Describe(function, missing ?? e);
        LuaApi.SetTop(state, 0);
        LuaApi.NewTable(state, 1, 0);
        PushString(state, failureText);
        LuaApi.RawSet(state, 1, 1);
        LuaApi.RawGet(state, LuaApi.Registry, failureClass);
        LuaApi.SetMetaTable(state, 1);
        LuaApi.CloseOnReturn(state, 1);
        return 0;
    }

    private static string Describe(Function function, Exception e)
    {
        try
        {
            return e switch
            {
                LuaException or LuaUsageException => e.Message,
                LuaArgumentException argument => $"{function.Name}: {argument.Describe(function.IsMethod)}",
                _ => $"{function.Name}: {e.Message} ({e.GetType().Name})",
            };
        }
        catch (Exception)
        {
            // An exception of the game may fail to tell about itself, and nothing may leave here.
            return $"{function.Name}: {e.GetType().Name}";
        }
    }

    internal ScriptCall BeginCall() => Refusal() is { } reason ? throw reason : new ScriptCall(this, OpenCall());

    /// <returns>Why there can be no call now; null when there can.</returns>
    internal Exception? Refusal()
    {
        if (IsDisposed)
            return Ended();
        if (threadNumber != thread)
            return new InvalidOperationException("Scripts run on the main thread only");
        // In the outermost frame there is room for all that can be open there.
        return frame == InnerFrame && LuaApi.Reserve(state, 40) == 0 ? new LuaException("The scripts' stack is full") : null;
    }

    /// <summary>Begins a visit to Lua that nothing refuses: see <see cref="ScriptCall"/>, which is this for all who aren't in a hurry.</summary>
    /// <returns>The top of the stack, for the calls below.</returns>
    internal int OpenCall()
    {
        // Between calls only that one function lies in the outermost C#'s part of the stack.
        var top = depth == 0 && frame > InnerFrame ? frame : LuaApi.Top(state);
        if (frame == InnerFrame)
            LuaApi.RawGet(state, LuaApi.Registry, handlerReference);
        if (depth++ == 0)
        {
            CallNumber++;
            if (watch.IsStopping)
                watch.Settle();
        }
        return top;
    }

    /// <summary>Calls the function that lies under that many arguments. A failure is raised.</summary>
    /// <returns>Where the first result stands.</returns>
    internal int RunCall(int top, int arguments, int results) =>
        Call(top, arguments, results) == 0 ? FirstResult(top) : throw ErrorAt(state, -1);

    /// <summary>The same for calls that must not disturb their caller: a failure is written down.</summary>
    /// <param name="function">The reference of the called one. It is named where the error tells no place, as after <c>return cs.List()</c>.</param>
    /// <returns>0 after a failure.</returns>
    internal int TryCall(int top, int arguments, int results, int function)
    {
        if (Call(top, arguments, results) == 0)
            return FirstResult(top);
        var error = ErrorAt(state, -1);
        faults.Write(LuaFaults.PlaceIn(error.Message) != null ? error
            : new LuaException($"{PlaceOf(function)}: {error.Message}", error.InnerException) { IsEcho = error.IsEcho });
        return 0;
    }

    private int Call(int top, int arguments, int results)
    {
        var ours = frame;
        frame = ScriptFrame;
        var result = LuaApi.Call(state, arguments, results, ours == InnerFrame ? top + 1 : ours);
        frame = ours;
        return result;
    }

    private int FirstResult(int top) => frame == InnerFrame ? top + 2 : top + 1;

    internal void CloseCall(int top)
    {
        LuaApi.SetTop(state, top);
        if (--depth > 0)
            return;
        if (watch.IsStopping)
            watch.Settle();
        if (closeRequested)
            Dispose();
    }

    /// <summary>A visit to Lua. The function and its arguments are pushed after it begins; the stack is as before when it ends.</summary>
    internal readonly struct ScriptCall(LuaHost host, int top) : IDisposable
    {
        public nint State => host.state;

        public int FirstResult => host.FirstResult(top);

        public void Run(int arguments, int results) => host.RunCall(top, arguments, results);

        /// <summary>The same, with all results as plain objects.</summary>
        public object?[] Invoke(int arguments)
        {
            Run(arguments, LuaApi.MultipleResults);
            var count = LuaApi.Top(State) - FirstResult + 1;
            var results = count == 0 ? [] : new object?[count];
            for (var i = 0; i < count; i++)
                results[i] = host.ReadAny(State, FirstResult + i);
            return results;
        }

        public void Dispose() => host.CloseCall(top);
    }

    private LuaException ErrorAt(nint state, int index)
    {
        var message = ReadText(state, index);
        // An exception of C# that went through the script keeps its own trace.
        var inner = failure != null && failureText.Length > 0 && message.Contains(failureText, StringComparison.Ordinal) ? failure : null;
        failure = null;
        return watch.Explain(message, inner is LuaException or LuaUsageException or LuaArgumentException ? inner.InnerException : inner);
    }

    private static int IsAlive(LuaHost host, nint state)
    {
        var alive = LuaApi.Kind(state, 1) switch
        {
            LuaKind.None or LuaKind.Nil => false,
            LuaKind.UserData => host.ObjectAt(state, 1) is not (EngineObject { IsDestroyed: true } or Loosened),
            _ => true,
        };
        LuaApi.PushBoolean(state, alive ? 1 : 0);
        return 1;
    }

    private static int Print(LuaHost host, nint state)
    {
        EngineLog.Write(LuaRead.String(state, 1));
        return 0;
    }

    private static int ResolvePath(LuaHost host, nint state)
    {
        host.PushString(state, host.PathBelowFolder(LuaRead.String(state, 1)));
        return 1;
    }

    /// <summary>The full path of a file that a script names. Raises when it lies outside the folder.</summary>
    internal string PathBelowFolder(string name)
    {
        var path = Path.GetFullPath(name, folder);
        if (!path.StartsWith(folder + Path.DirectorySeparatorChar, StringComparison.Ordinal) || name.Contains('\0'))
            throw new UnauthorizedAccessException($"'{name}' lies outside the data folder");
        return path;
    }
}
