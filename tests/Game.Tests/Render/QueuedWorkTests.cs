using System;
using System.Collections;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Jobs;
using Xunit;

namespace Brimhold.Game.Tests.Render;

public sealed class QueuedWorkTests
{
    [Fact]
    public void ManyRoutinesAreWorkedOffFasterAndNoneHoldsTheFrame()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        var queue = RoutineManager.Instance;
        int begun = 0, calls = 0;
        for (var i = 0; i < 35; i++)
            queue.EnqueueWork(Begin());
        // Each takes two steps: ten until 30 wait, and one for each of the steps above 20, above 10 and always.
        stage.Frame();
        Assert.Equal(6, begun);
        while (begun < 35)
            stage.Frame();
        stage.Frame(3);

        queue.EnqueueWork(Endless());
        for (var i = 0; i < 40; i++)
            queue.EnqueueWork(Fail());
        stage.Frame();
        Assert.InRange(calls, 100, 110);
        queue.Destroy();
        Assert.Empty(log.Errors);

        queue = RoutineManager.Instance;
        queue.EnqueueWork(Fail());
        queue.EnqueueWork(Outer());
        stage.Frame(6);
        Assert.Equal((36, 1), (begun, log.Errors.Length));
        queue.Destroy();

        IEnumerator Begin()
        {
            begun++;
            yield return null;
        }

        IEnumerator Endless()
        {
            while (true)
            {
                calls++;
                yield return null;
            }
        }

        IEnumerator Outer()
        {
            yield return Begin();
            throw new InvalidOperationException("resumed");
        }

        static IEnumerator Fail()
        {
            yield return null;
            throw new InvalidOperationException("no more");
        }
    }

    [Fact]
    public void TheTroopsServerIsThereWhileTheModuleIs()
    {
        var module = new JobModule();
        Assert.Null(module.GetServer(JobServerType.TroopMove));
        module.Init();
        module.Start();
        var server = module.GetServer(JobServerType.TroopMove);
        module.LateUpdate();
        Assert.NotNull(server);
        Assert.Same(server, module.GetServer(JobServerType.TroopMove));
        module.Dispose();
        Assert.Null(module.GetServer(JobServerType.TroopMove));
    }
}
