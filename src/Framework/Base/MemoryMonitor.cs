using System;
using System.Collections.Generic;
using System.IO;
using System.Threading;
using Brimhold.Engine;
using Quarn.Runtime.Util;

namespace Quarn.Runtime.Memory;

/// <summary>Releases caches when memory runs low.</summary>
public delegate void CleanMemoryDelegate();

/// <summary>Writes one owner's section of the memory report.</summary>
public delegate void PrintMemoryDelegate(StreamWriter sw);

/// <summary>
/// Knows who can release memory and who can report on it. Owners of caches register when they start and withdraw when they end.
/// </summary>
public static class MemoryMonitor
{
    // Pools register on the thread that uses them first.
    private static readonly Lock gate = new();
    private static readonly HashSet<CleanMemoryDelegate> _delegateRegisters = [];
    private static readonly HashSet<PrintMemoryDelegate> _printRegisters = [];

    static MemoryMonitor() => EngineMemory.Low += Application_lowMemory;

    public static void RegisterClean(CleanMemoryDelegate? register)
    {
        if (register == null)
            return;
        lock (gate)
            _delegateRegisters.Add(register);
    }

    public static void UnRegisterClean(CleanMemoryDelegate? unRegister)
    {
        if (unRegister == null)
            return;
        lock (gate)
            _delegateRegisters.Remove(unRegister);
    }

    public static void RegisterPrint(PrintMemoryDelegate? printFunc)
    {
        if (printFunc == null)
            return;
        lock (gate)
            _printRegisters.Add(printFunc);
    }

    public static void UnRegisterPrint(PrintMemoryDelegate? unPrintFunc)
    {
        if (unPrintFunc == null)
            return;
        lock (gate)
            _printRegisters.Remove(unPrintFunc);
    }

    public static void CleanMemory()
    {
        Log.Info("Clean Memory!!");
        foreach (var clean in Copy(_delegateRegisters))
        {
            try
            {
                clean();
            }
            catch (Exception e)
            {
                Log.Fatal("Memory Warning Delegate Exception: Message: {0}, StackTrace: {1}", e.Message, e.StackTrace);
            }
        }
        EngineMemory.UnloadUnused();
        GC.Collect();
        Log.Info("Clean Memory Done...");
    }

    /// <summary>Writes a new report into the folder "MemoryInfo" of the persistent data. A failing owner ends it and its failure reaches the caller.</summary>
    public static void PrintMemoryInfo()
    {
        var folder = PathHelper.Combine(Folders.PersistentData, "MemoryInfo");
        PathHelper.EnsuerFolder(folder);
        var now = DateTime.Now;
        var file = $"memory_detail_{now.ToLongDateString()} {now.Hour}.{now.Minute}.{now.Second}.txt";
        using var sw = new StreamWriter(PathHelper.Combine(folder, file));
        sw.WriteLine("===============================Memory Info Begin====================================");
        foreach (var print in Copy(_printRegisters))
            print(sw);
        sw.WriteLine("===============================Memory Info End====================================");
    }

    /// <summary>A callback may withdraw itself or others.</summary>
    private static T[] Copy<T>(HashSet<T> callbacks)
    {
        lock (gate)
            return [.. callbacks];
    }

    private static void Application_lowMemory()
    {
        Log.Info("内存警告!!");
        CleanMemory();
    }
}
