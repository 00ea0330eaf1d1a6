using System;
using System.Collections.Generic;
using System.IO;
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
    private static readonly HashSet<CleanMemoryDelegate> _delegateRegisters = [];
    private static readonly HashSet<PrintMemoryDelegate> _printRegisters = [];

    static MemoryMonitor() => EngineMemory.Low += Application_lowMemory;

    public static void RegisterClean(CleanMemoryDelegate? register)
    {
        if (register != null)
            _delegateRegisters.Add(register);
    }

    public static void UnRegisterClean(CleanMemoryDelegate? unRegister)
    {
        if (unRegister != null)
            _delegateRegisters.Remove(unRegister);
    }

    public static void RegisterPrint(PrintMemoryDelegate? printFunc)
    {
        if (printFunc != null)
            _printRegisters.Add(printFunc);
    }

    public static void UnRegisterPrint(PrintMemoryDelegate? unPrintFunc)
    {
        if (unPrintFunc != null)
            _printRegisters.Remove(unPrintFunc);
    }

    public static void CleanMemory()
    {
        Log.Info("Clean Memory!!");
        // A copy, because a callback may withdraw itself or others.
        foreach (var clean in new List<CleanMemoryDelegate>(_delegateRegisters))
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
        foreach (var print in new List<PrintMemoryDelegate>(_printRegisters))
            print(sw);
        sw.WriteLine("===============================Memory Info End====================================");
    }

    private static void Application_lowMemory()
    {
        Log.Info("内存警告!!");
        CleanMemory();
    }
}
