using System;
using System.Collections.Generic;
using System.Linq;
using System.Runtime.InteropServices;

namespace Brimhold.Engine;

[JavaName("java.lang.System")]
[HiddenFromScripts]
public static class JavaSystem
{
    public static long currentTimeMillis() => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    public static void exit(int code)
    {
        Preferences.Save();
        Application.Quit(code);
    }

    /// <summary>The desktop's libraries are loaded by those who need them.</summary>
    public static void load(string path)
    {
    }
}

[JavaName("android.os.SystemClock")]
public static class JavaSystemClock
{
    private const int BootTime = 7;

    private readonly record struct Moment(nint Seconds, nint Nanoseconds);

    /// <summary>Milliseconds since the machine's start, its sleep included, never going back.</summary>
    public static long elapsedRealtime()
    {
        // The runtime's own count stands still while a Linux machine sleeps.
        if (!OperatingSystem.IsLinux() || clock_gettime(BootTime, out var now) != 0)
            return Environment.TickCount64;
        return now.Seconds * 1000L + now.Nanoseconds / 1_000_000;
    }

    [DllImport("libc")]
    private static extern int clock_gettime(int clock, out Moment time);
}

/// <summary>The client's own class on a phone, where it reads what notches cover. Windows have none that the system wouldn't tell.</summary>
[JavaName(Name)]
public static class JavaSafeArea
{
    public const string Name = "game.brimhold.client.SafeArea";

    /// <summary>Pixels at the left, right, bottom and top.</summary>
    public static string getSafeAreaInsets() => "0, 0, 0, 0";
}

/// <summary>The client's own class on a phone, where it reads the name of the chip.</summary>
[JavaName("CpuInfo")]
public static class JavaProcessor
{
    public static string GetCPU(object activity) => SystemInfo.ProcessorType;
}

[JavaName("java.util.ArrayList")]
public sealed class JavaArrayList
{
    public JavaArrayList()
    {
    }

    public JavaArrayList(IEnumerable<object?> items) => Items.AddRange(items);

    /// <summary>The elements themselves: handles on them may have been released.</summary>
    public List<object?> Items { get; } = [];

    public bool add(object? item)
    {
        Items.Add(item);
        return true;
    }

    public int size() => Items.Count;

    public object? get(int index) => (uint)index < Items.Count
        ? Items[index]
        : throw new JavaException($"java.lang.IndexOutOfBoundsException: Index {index} out of bounds for length {Items.Count}");

    public override string ToString() => $"[{string.Join(", ", Items)}]";
}

[JavaName("java.lang.Exception")]
public sealed class JavaThrowable(string message)
{
    private JavaStackTraceElement[] trace = [];

    public string getMessage() => message;
    public JavaStackTraceElement[] getStackTrace() => trace;
    public void setStackTrace(JavaStackTraceElement[] elements) => trace = elements;

    public override string ToString() => $"java.lang.Exception: {message}{string.Concat(trace.Select(e => $"\n  at {e}"))}";
}

[JavaName("java.lang.StackTraceElement")]
public sealed class JavaStackTraceElement(string className, string method, string file, int line)
{
    public string getClassName() => className;
    public string getMethodName() => method;
    public string getFileName() => file;
    public int getLineNumber() => line;

    public override string ToString() => $"{className}.{method}({file}:{line})";
}
