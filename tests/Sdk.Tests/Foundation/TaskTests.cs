using System;
using System.Collections.Generic;
using System.Linq;
using System.Threading;
using Brimhold.Engine;
using ORN.Base.Foundation.Scheduler;
using ORN.Core.Components.Engine;
using ORN.Foundation.Wrappers;
using Xunit;
using Timer = ORN.Base.Foundation.Scheduler.Timer;

namespace Brimhold.Sdk.Tests.Foundation;

public sealed class TaskTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly ORNGlobalGameObject tasks = ORNGlobalGameObject.GetInstance();
    private readonly List<string> done = [];

    public void Dispose() => stage.Dispose();

    private Runnable Note(string what) => () => done.Add(what);

    private string Take()
    {
        var text = string.Join(' ', done);
        done.Clear();
        return text;
    }

    [Fact]
    public void RunnablesTakeOneFrameEach()
    {
        foreach (var name in (string[])["a", "b", "c"])
            tasks.AddRunnable(Note(name));
        Assert.Equal("", Take());
        stage.Frame();
        Assert.Equal("a", Take());
        stage.Frame(2);
        Assert.Equal("b c", Take());
    }

    [Fact]
    public void TimerTasksRunWhileTheGamesTimeStandsStill()
    {
        Time.Scale = 0;
        try
        {
            tasks.AddTimerTask(Note("a"), 0.01f);
            stage.Until(() => done.Count > 0);
            Assert.Equal("a", Take());
        }
        finally
        {
            Time.Scale = 1;
        }
    }

    [Fact]
    public void RemovingDropsWhatWaitsAndNothingThatComesLater()
    {
        var a = Note("a");
        tasks.RemoveRunnable(a);
        tasks.AddRunnable(a);
        tasks.AddRunnable(a);
        tasks.RemoveRunnable(a);
        stage.Frame(3);
        Assert.Equal("a", Take());

        tasks.AddTimerTask(a, 0);
        tasks.RemoveTimerTask(a);
        tasks.RemoveTimerTask(a);
        tasks.AddTimerTask(a, 0);
        Thread.Sleep(1); // frames without work can be shorter than the timers' clock tells apart
        for (var i = 0; i < 5; i++)
            stage.Frame(delta: Time.FixedStep);
        Assert.Equal("a", Take());
    }

    [Fact]
    public void TimerTasksRunWhenTheyAreDueOneInAStep()
    {
        stage.Frame(); // the object's first one, which has no steps yet
        Stage.HoldClock();
        tasks.AddTimerTask(Note("later"), 0.1f);
        tasks.AddTimerTask(Note("now"), 0);
        tasks.AddTimerTask(Note("too"), 0);
        Stage.HoldClock(0.01);
        stage.Frame(delta: Time.FixedStep);
        Assert.Equal("", Take());
        stage.Frame(2, Time.FixedStep);
        Assert.Equal("now too", Take());
        Stage.HoldClock(0.1);
        stage.Frame(delta: Time.FixedStep);
        Assert.Equal("later", Take());
    }

    private sealed class Job(List<string> done) : IDelayerTask, ITimerTask
    {
        public void Run() => done.Add("run");
    }

    [Fact]
    public void ATimerRepeatsADelayerRunsOnceUntilTheyAreCancelled()
    {
        var timer = new Timer(tasks);
        timer.Schedule(new Job(done), 1);
        Assert.Equal("run", Take());
        stage.Frame(22, 0.1f);
        Assert.Equal("run run", Take());
        timer.Cancel();
        stage.Frame(22, 0.1f);

        var delayer = new Delayer(tasks);
        delayer.Schedule(new Job(done), 1);
        delayer.Schedule(new Job(done), 0);
        stage.Frame(5, 0.1f);
        Assert.Equal("", Take());
        stage.Frame(20, 0.1f);
        Assert.Equal("run", Take());
        delayer.Cancel();
        delayer.Schedule(new Job(done), 0);
        stage.Frame(5);
        Assert.Equal("", Take());
    }

    private sealed class Work(ITaskManager tasks, List<string> done) : AsyncTask<int, int>(tasks)
    {
        protected override int DoInBackground(int inParams)
        {
            Assert.False(MainThread.IsCurrent);
            if (inParams == 0)
                throw new InvalidOperationException("nothing to do");
            PostProgress(() => done.Add("half"));
            return inParams * 2;
        }

        protected override void OnPostExecute(int result) => done.Add($"{result} {MainThread.IsCurrent}");
    }

    [Fact]
    public void BackgroundWorkReportsToTheMainThreadAndMayFail()
    {
        var work = new Work(tasks, done);
        using var log = new LogLines();
        work.Execute(0);
        Stage.Wait(() => log.Lines.Any(line => line.Contains("DoInBackground")));
        work.Execute(21);
        stage.Until(() => done.Count == 2);
        Assert.Equal("half 42 True", Take());
    }

    [Fact]
    public void ADestroyedObjectForgetsItsWorkAndIsReplaced()
    {
        tasks.AddRunnable(Note("old"));
        EngineObject.DestroyNow(tasks.GameObject);
        var next = ORNGlobalGameObject.GetInstance();
        Assert.NotSame(tasks, next);
        next.AddRunnable(Note("new"));
        stage.Frame(3);
        Assert.Equal("new", Take());
    }

    [Fact]
    public void ActivityResultsReachEveryHandlerOnTheMainThreadAlsoBehindOneThatFails()
    {
        var thread = Thread.CurrentThread;
        ActivityResultHandler bad = (_, _, _) => throw new InvalidOperationException("a game's fault");
        ActivityResultHandler good = (request, result, _) => done.Add($"{request} {result} {Thread.CurrentThread == thread}");
        UnityPlayer.AddActivityResultListener(bad);
        UnityPlayer.AddActivityResultListener(good);
        GameActivity.currentActivity.SendResult(7, -1, null);
        stage.Until(() => done.Count > 0);
        UnityPlayer.RemoveActivityResultListener(good);
        UnityPlayer.RemoveActivityResultListener(bad);
        Assert.Equal("7 -1 True", Take());
    }
}
