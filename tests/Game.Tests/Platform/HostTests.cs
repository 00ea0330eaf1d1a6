using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using Plateform;
using Xunit;
using ITaskManager = Plateform.ITaskManager;

namespace Brimhold.Game.Tests.Platform;

/// <summary>The game's side of the platform: whose turn it is on the main thread, and which dialog the back key closes.</summary>
public sealed class HostTests : IDisposable
{
    private readonly Stage stage = new();

    private readonly TivGlobalMonoBehaviour host = new GameObject("Host").AddComponent<TivGlobalMonoBehaviour>();

    public void Dispose()
    {
        EngineObject.DestroyNow(host.GameObject);
        KungfuInstance.Reset(""); // which its first frame has started
        stage.Dispose();
    }

    private sealed class Dialog : ORNBaseMonoBehaviour
    {
        public bool IsClosable = true, HasChild;
        public int Closed;

        public override bool CanClose() => IsClosable;
        public override bool HasChildDialog() => HasChild;
        public override void Close() => Closed++;

        public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle)
        {
        }

        protected override void OnEnable()
        {
        }
    }

    private Dialog Open(string name, bool isShown = true)
    {
        var dialog = new GameObject(name).AddComponent<Dialog>();
        dialog.GameObject.SetActive(isShown);
        host.AddCommonMonoBehaviour(dialog);
        return dialog;
    }

    [Fact]
    public void TheBackKeyClosesTheNewestDialogThatIsStillThere()
    {
        Dialog below = Open("below"), shown = Open("shown"), gone = Open("gone"), hidden = Open("hidden", false);
        EngineObject.DestroyNow(gone.GameObject);
        Assert.True(host.RemoveTopCommonMonoBehaviour());
        Assert.Equal((0, 1, 0), (below.Closed, shown.Closed, hidden.Closed));

        below.IsClosable = false;
        Assert.False(host.RemoveTopCommonMonoBehaviour());
        below.HasChild = true;
        Assert.True(host.RemoveTopCommonMonoBehaviour());
        below.IsClosable = true;
        Assert.True(host.RemoveTopCommonMonoBehaviour());
        Assert.Equal(2, below.Closed);
        Assert.False(host.RemoveTopCommonMonoBehaviour());
    }

    [Fact]
    public void WorkFromOtherThreadsRunsInItsOrderAndWhatFailsTakesNothingWithIt()
    {
        List<string> heard = [];
        ITaskManager tasks = host;
        tasks.AddRunnable(() => heard.Add("first"));
        tasks.AddRunnable(() => heard.Add("second"));
        host.RunInMainThread(() => throw new InvalidOperationException("on purpose"));
        stage.Frame(2);
        Assert.Equal(["first", "second"], heard);

        Runnable late = () => heard.Add("late"), never = () => heard.Add("never");
        tasks.AddTimerTask(never, 0);
        tasks.AddTimerTask(late, 0);
        host.RemoveTimerTask(never);
        stage.Until(() => heard.Count > 2);
        stage.Frame(10);
        Assert.Equal(["first", "second", "late"], heard);
    }
}
