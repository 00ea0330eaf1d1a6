using System;
using System.Diagnostics;
using System.IO;
using System.Runtime.CompilerServices;
using System.Threading;
using Brimhold.Engine;

namespace Brimhold.Engine.Tests;

/// <summary>An engine of its own for one test: with a window when it has a size, else without graphics.</summary>
public sealed partial class Stage : IDisposable
{
    /// <param name="content">A folder with packed content; null for none.</param>
    public Stage(int width = 0, int height = 0, string? content = null)
    {
        DataFolder = Directory.CreateTempSubdirectory("brimhold-test-").FullName;
        Host = new EngineHost(new HostOptions
        {
            Width = width,
            Height = height,
            Graphics = width > 0,
            Offscreen = true,
            DataFolder = DataFolder,
            ContentFolder = content,
        });
        EndGame(); // which a test without a stage may have begun
    }

    /// <summary>Ends what the tested program keeps for its whole process, where it keeps something.</summary>
    static partial void EndGame();

    public EngineHost Host { get; }

    public string DataFolder { get; }

    public void Frame(int count = 1, float delta = 1 / 60f)
    {
        for (var i = 0; i < count; i++)
            Host.RunFrame(delta);
    }

    /// <summary>Runs frames until other threads have done their part.</summary>
    public void Until(Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "") => Until(() => Frame(), done, what);

    /// <summary>For what other threads or processes do alone.</summary>
    public static void Wait(Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "") => Until(() => { }, done, what);

    /// <summary>For what needs other steps than frames. Only the clock ends the wait: on a busy machine the others get their turn late.</summary>
    public static void Until(Action step, Func<bool> done, [CallerArgumentExpression(nameof(done))] string what = "")
    {
        for (var clock = Stopwatch.StartNew(); !done(); Thread.Sleep(1))
        {
            if (clock.Elapsed.TotalSeconds > 60)
                throw new TimeoutException($"Still waiting for {what}");
            step();
        }
    }

    /// <summary>From now on <see cref="Time.RealTime"/> moves only by these calls, so that a test doesn't race it. It runs again after the stage.</summary>
    public static void HoldClock(double movedOn = 0) => HoldRealTime(null, movedOn);

    [UnsafeAccessor(UnsafeAccessorKind.StaticMethod, Name = nameof(HoldRealTime))]
    private static extern void HoldRealTime([UnsafeAccessorType("Brimhold.Engine.Time, Brimhold.Engine")] object? time, double movedOn);

    /// <summary>
    /// The bytes that this thread allocates whenever it does the work: the least of three times, because now and then the
    /// runtime allocates something of its own on whatever thread is running.
    /// </summary>
    public static long Allocated(Action work)
    {
        var least = long.MaxValue;
        for (var i = 0; i < 3; i++)
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            work();
            least = Math.Min(least, GC.GetAllocatedBytesForCurrentThread() - before);
        }
        return least;
    }

    /// <summary>Pixels counted from the upper left corner. Set BRIMHOLD_SHOTS to a folder to look at what the tests draw.</summary>
    public Picture Picture([CallerMemberName] string test = "")
    {
        var picture = Host.ReadFrame()!;
        if (Environment.GetEnvironmentVariable("BRIMHOLD_SHOTS") is { Length: > 0 } folder)
            picture.SavePng(Path.Combine(folder, $"{test}.png"));
        return picture;
    }

    public void Dispose()
    {
        EndGame();
        Host.Dispose();
        for (var clock = Stopwatch.StartNew(); Directory.Exists(DataFolder); Thread.Sleep(10))
        {
            try
            {
                Directory.Delete(DataFolder, true);
            }
            catch (IOException) when (clock.Elapsed.TotalSeconds < 10)
            {
                // Somebody's last record was still on its way into it.
            }
        }
    }
}
