using System;
using System.Collections.Generic;
using System.Linq;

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
    /// <summary>Milliseconds since the machine's start, never going back.</summary>
    public static long elapsedRealtime() => Environment.TickCount64;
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
