using System;
using System.IO;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Engine;
using Brimhold.Framework.Tests.Logging;
using Quarn.Runtime.Collections;
using Quarn.Runtime.Memory;
using Xunit;

namespace Brimhold.Framework.Tests.Base;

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
        using var log = new FrameworkLog();
        MemoryMonitor.RegisterClean(Fail);
        MemoryMonitor.RegisterClean(Clean);
        MemoryMonitor.RegisterClean(Clean);
        EngineMemory.RaiseLow();
        MemoryMonitor.UnRegisterClean(Fail);
        MemoryMonitor.UnRegisterClean(Clean);
        Assert.Equal(1, cleaned);
        MemoryMonitor.CleanMemory();
        Assert.Equal(1, cleaned);
        Assert.Contains(log.All, l => l.StartsWith("FATAL Memory Warning Delegate Exception: Message: bad cache, StackTrace:    at "));
        Assert.Contains("INFO 内存警告!!", log.All);
        Assert.Equal(2, log.All.Count(l => l == "INFO Clean Memory Done..."));
    }

    [Fact]
    public void AssetsThatNobodyUsesAreUnloaded()
    {
        using var stage = new Stage();
        File.WriteAllText(Path.Combine(stage.DataFolder, "Used.txt"), "a");
        File.WriteAllText(Path.Combine(stage.DataFolder, "Unused.txt"), "b");
        var bundle = Assets.OpenLoose(stage.DataFolder);
        var used = bundle.Load<TextAsset>("Used")!;
        var unused = Forgotten(bundle);
        MemoryMonitor.CleanMemory();
        Assert.False(unused.IsAlive);
        Assert.Same(used, bundle.Load<TextAsset>("Used"));
        Assert.Equal("b", bundle.Load<TextAsset>("Unused")!.Text);
    }

    [MethodImpl(MethodImplOptions.NoInlining)]
    private static WeakReference Forgotten(Bundle bundle) => new(bundle.Load<TextAsset>("Unused"));

    [Fact]
    public void TheReportIsWrittenToAFileThatIsAlwaysClosed()
    {
        using var stage = new Stage();
        ClassPoolMgr.Reset(); // it would write a section too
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
