using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.CompilerServices;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

/// <summary>Reads its arguments from the stack, from 1 upwards, and returns how many results it has pushed.</summary>
internal delegate int LuaInvoker(LuaHost host, nint state);

/// <summary>The two ways over the border: Lua calls C# through <see cref="Enter"/>, C# calls Lua through <see cref="ScriptCall"/>.</summary>
public sealed unsafe partial class LuaHost
{
    private static Function?[] functions = new Function?[1024];
    private static int functionCount;
    private static readonly Stack<int> FreeFunctions = [];

    private readonly Dictionary<LuaInvoker, int> functionNumbers = [];
    private readonly int thread = Environment.CurrentManagedThreadId;

    /// <summary>The live callbacks by the address of their function.</summary>
    internal readonly Dictionary<nint, WeakReference<LuaCallback>> callbacks = [];

    /// <summary>The latest exception that went to a script as an error, and its text there.</summary>
    private Exception? failure;
    private string failureText = "";

    private sealed record Function(LuaHost Host, string Name, bool IsMethod, LuaInvoker Run);

    /// <summary>The first result of a C# function that has failed; the second is the message.</summary>
    internal static readonly nint Failed = Marshal.AllocHGlobal(1);

    internal (string name, LuaInvoker function)[] Primitives =>
    [
        ("bind", Bind), ("type", FindType), ("alive", IsAlive), ("pairs", Iterate), ("pairs", Step),
        ("open", ResolvePath), ("require", FindModule), ("print", Print),
    ];

    internal void PushFunction(nint state, string name, LuaInvoker function, bool isMethod = false)
    {
        if (!functionNumbers.TryGetValue(function, out var number))
        {
            var entry = new Function(this, name, isMethod, function);
            if (!FreeFunctions.TryPop(out number))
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
            FreeFunctions.Push(number);
        }
        functionNumbers.Clear();
    }

    /// <summary>Every call from Lua arrives here, and always returns.</summary>
    [UnmanagedCallersOnly(CallConvs = [typeof(CallConvCdecl)])]
    private static int Enter(nint state)
    {
        var function = functions[(int)LuaApi.ToInteger(state, LuaApi.UpValue(1), null)]!;
        var host = function.Host;
        var outer = host.state;
        host.state = state;
        try
        {
            return function.Run(host, state);
        }
        catch (Exception e)
        {
            return host.Fail(state, function, e);
        }
        finally
        {
            host.state = outer;
        }
    }

    private int Fail(nint state, Function function, Exception e)
    {
        while (e is System.Reflection.TargetInvocationException { InnerException: { } inner })
            e = inner;
        failure = e;
        failureText = e switch
        {
            LuaException or LuaUsageException => e.Message,
            LuaArgumentException argument => $"{function.Name}: {argument.Describe(function.IsMethod)}",
            _ => $"{function.Name}: {e.Message} ({e.GetType().Name})",
        };
        LuaApi.SetTop(state, 0);
        LuaApi.PushPointer(state, Failed);
        PushString(state, failureText);
        return 2;
    }

    internal ScriptCall BeginCall()
    {
        RequireOpen();
        if (Environment.CurrentManagedThreadId != thread)
            throw new InvalidOperationException("Scripts run on the main thread only");
        if (LuaApi.Reserve(state, 40) == 0)
            throw new LuaException("The scripts' stack is full");
        return new ScriptCall(this);
    }

    /// <summary>A visit to Lua. The function and its arguments are pushed after it begins; the stack is as before when it ends.</summary>
    internal readonly struct ScriptCall : IDisposable
    {
        private readonly LuaHost host;
        public readonly nint State;
        private readonly int top;

        public ScriptCall(LuaHost host)
        {
            this.host = host;
            State = host.state;
            top = LuaApi.Top(State);
            host.depth++;
            LuaApi.RawGet(State, LuaApi.Registry, host.handlerReference);
        }

        /// <summary>Where the first result of <see cref="Run"/> stands.</summary>
        public int FirstResult => top + 2;

        /// <summary>Calls the function that lies under that many arguments. A failure is raised.</summary>
        public void Run(int arguments, int results)
        {
            if (LuaApi.Call(State, arguments, results, top + 1) != 0)
                throw host.ErrorAt(State, -1);
        }

        /// <summary>The same, with all results as plain objects.</summary>
        public object?[] Invoke(int arguments)
        {
            Run(arguments, LuaApi.MultipleResults);
            var count = LuaApi.Top(State) - top - 1;
            var results = count == 0 ? [] : new object?[count];
            for (var i = 0; i < count; i++)
                results[i] = host.ReadAny(State, FirstResult + i);
            return results;
        }

        public void Dispose()
        {
            // It never began when the call was refused.
            if (host is null)
                return;
            LuaApi.SetTop(State, top);
            if (--host.depth == 0 && host.closeRequested)
                host.Dispose();
        }
    }

    private LuaException ErrorAt(nint state, int index)
    {
        var message = ReadText(state, index);
        // An exception of C# that went through the script keeps its own trace.
        var inner = failure != null && failureText.Length > 0 && message.Contains(failureText, StringComparison.Ordinal) ? failure : null;
        failure = null;
        return new LuaException(message, inner is LuaException or LuaUsageException or LuaArgumentException ? inner.InnerException : inner);
    }

    /// <summary>For calls that must not disturb their caller: writes the failure down.</summary>
    internal static void Report(Exception e)
    {
        if (e is LuaException)
            EngineLog.Error(e.InnerException == null ? e.Message : $"{e.Message}\n{e.InnerException}");
        else
            EngineLog.Exception(e, "calling a script function");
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
