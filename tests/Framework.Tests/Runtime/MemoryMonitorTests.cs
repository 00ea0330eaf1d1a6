using System;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Collections;
using Quarn.Runtime.Memory;
using Xunit;

namespace Brimhold.Framework.Tests.Runtime;

public sealed class MemoryMonitorTests
{
    private int cleaned;

    private void Clean() => cleaned++;

    private static void Fail() => throw new InvalidOperationException("bad cache");

    private static void Print(StreamWriter sw) => sw.WriteLine("a cache");

    private static void FailToPrint(StreamWriter sw) => throw new InvalidOperationException("bad report");

    [Fact]
    public void EachCacheIsCleanedOnceAlsoWhenAnotherFails()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        MemoryMonitor.RegisterClean(Fail);
        MemoryMonitor.RegisterClean(Clean);
        MemoryMonitor.RegisterClean(Clean);
        MemoryMonitor.CleanMemory();
        MemoryMonitor.UnRegisterClean(Fail);
        MemoryMonitor.UnRegisterClean(Clean);
        Assert.Equal(1, cleaned);
        MemoryMonitor.CleanMemory();
        Assert.Equal(1, cleaned);
        Assert.Contains(log.All, l => l.StartsWith("FATAL Memory Warning Delegate Exception: Message: bad cache, StackTrace:    at "));
        Assert.Equal(2, log.All.Count(l => l == "INFO Clean Memory Done..."));
    }

    [Fact]
    public void TheReportIsWrittenToAFileThatIsAlwaysClosed()
    {
        using var stage = new Stage();
        string Report() => Directory.GetFiles(Folders.PersistentData + "/MemoryInfo", "memory_detail_*.txt").Single();
        MemoryMonitor.RegisterPrint(FailToPrint);
        Assert.Throws<InvalidOperationException>(MemoryMonitor.PrintMemoryInfo);
        MemoryMonitor.UnRegisterPrint(FailToPrint);
        File.Delete(Report());

        MemoryMonitor.RegisterPrint(Print);
        MemoryMonitor.PrintMemoryInfo();
        MemoryMonitor.UnRegisterPrint(Print);
        var lines = File.ReadAllLines(Report());
        Assert.Contains("Memory Info Begin", lines[0]);
        Assert.Equal("a cache", lines[1]);
        Assert.Contains("Memory Info End", lines[2]);
    }
}
