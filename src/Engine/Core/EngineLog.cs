using System;
using System.Diagnostics;
using System.IO;
using System.Threading;

namespace Brimhold.Engine;

public enum LogKind
{
    Error = 0,
    Assertion = 1,
    Warning = 2,
    Plain = 3,
    Exception = 4,
}

/// <summary>The console: lines from any thread, with an event for those who keep them.</summary>
public static class EngineLog
{
    private static readonly Lock gate = new();
    private static readonly bool[] withStack = [true, true, false, false, true];

    /// <summary>false keeps plain lines from the console; listeners hear all.</summary>
    public static bool ShowsPlainLines { get; set; } = true;

    /// <summary>Text, stack and kind, raised on the thread that logs. What a listener logs itself comes to no listener.</summary>
    public static event Action<string, string, LogKind>? Logged;

    /// <summary>Set while this thread tells listeners: the failure of one is logged, too, and would call it again without end.</summary>
    [ThreadStatic]
    private static bool isTelling;

    public static void Write(string? text) => Write(text, LogKind.Plain);

    public static void Warn(string? text) => Write(text, LogKind.Warning);

    public static void Error(string? text) => Write(text, LogKind.Error);

    /// <param name="doing">What was being done, and to what.</param>
    public static void Exception(Exception e, string doing) =>
        Emit($"{doing}: {e.GetType().Name}: {e.Message}", e.InnerException is null ? e.StackTrace ?? "" : e.ToString(), LogKind.Exception, true);

    /// <param name="stack">Overrides for this line whether its stack is written; null keeps the kind's setting.</param>
    public static void Write(string? text, LogKind kind, bool? stack = null)
    {
        var withStack = stack ?? EngineLog.withStack[(int)kind];
        Emit(text ?? "", withStack ? new StackTrace(1, false).ToString() : "", kind, false);
    }

    public static void SetStackTrace(LogKind kind, bool on) => withStack[(int)kind] = on;

    public static bool GetStackTrace(LogKind kind) => withStack[(int)kind];

    private static void Emit(string text, string stack, LogKind kind, bool printStack)
    {
        if (kind != LogKind.Plain || ShowsPlainLines)
            Print(text, printStack ? stack : "", kind);
        Tell(text, stack, kind);
    }

    private static void Print(string text, string stack, LogKind kind)
    {
        var target = kind is LogKind.Plain or LogKind.Warning ? Console.Out : Console.Error;
        var mark = kind switch
        {
            LogKind.Plain => "",
            LogKind.Warning => "warning: ",
            LogKind.Assertion => "assertion: ",
            _ => "error: ",
        };
        lock (gate)
        {
            try
            {
                target.WriteLine(mark + text);
                if (stack.Length > 0)
                    target.WriteLine(stack);
            }
            catch (IOException)
            {
                // The terminal has been closed. The game goes on, or ends in good order.
            }
        }
    }

    private static void Tell(string text, string stack, LogKind kind)
    {
        if (isTelling || Logged is not { } listeners)
            return;
        isTelling = true;
        foreach (var listener in listeners.GetInvocationList())
        {
            try
            {
                ((Action<string, string, LogKind>)listener)(text, stack, kind);
            }
            catch (Exception e)
            {
                Print($"a listener of the log failed: {e}", "", LogKind.Exception);
            }
        }
        isTelling = false;
    }
}
