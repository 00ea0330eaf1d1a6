using System;
using System.Collections;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Framework.Tests.Logging;
using Quarn;
using Quarn.Base;
using Quarn.Modular;
using Quarn.Runtime;
using Xunit;

namespace Brimhold.Framework.Tests.Modular;

public sealed class ModuleTests : IDisposable
{
    private static readonly List<string> calls = [];

    public class Recorder : UpdateModule
    {
        protected void Note(string what) => calls.Add($"{GetType().Name} {what}");

        protected override void OnInit() => Note("init");
        protected override void OnInject() => Note("inject");
        protected override void OnStart() => Note("start");
        protected override void OnEnd() => Note("end");
        protected override void OnDispose() => Note("dispose");
        protected override void OnUpdate(float deltaTime) => Note($"update {deltaTime}");
        protected override void OnLateUpdate() => Note("late");
        protected override void OnFixedUpdate() => Note("fixed");
    }

    public sealed class A : Recorder;

    public sealed class B : Recorder
    {
        [Autowired] public A? a;

        protected override void OnInject() => Note(a == null ? "inject without A" : "inject with A");
    }

    public sealed class Failing : Recorder
    {
        public static bool Fails;

        protected override void OnStart()
        {
            if (Fails)
                throw new InvalidOperationException("can't start");
        }

        protected override void OnEnd() => throw new InvalidOperationException("can't end");
    }

    private sealed class Builder(params Type[] modules) : AbsCoreBuilder
    {
        public Action<Core>? Created => OnCreated;

        protected override void Create()
        {
            foreach (var module in modules)
                AddModule(module);
        }

        public IEnumerator Starting(Action pause) => StartModule(pause);
    }

    private sealed class Guest(Action<Guest> update) : IUpdate
    {
        public void Update(float deltaTime) => update(this);
    }

    public ModuleTests() => calls.Clear();

    public void Dispose() => SingletonManager.Instance.Dispose();

    private static string[] Taken()
    {
        var calls = ModuleTests.calls.ToArray();
        ModuleTests.calls.Clear();
        return calls;
    }

    [Fact]
    public void ABuilderMakesACoreThatStartsOneModulePerStep()
    {
        using var log = new FrameworkLog();
        var builder = new Builder(typeof(A), typeof(B), typeof(A));
        builder.Run(_ => calls.Add("created"));
        Assert.Equal([$"ERROR 添加重复的模块! {typeof(A).FullName}"], log.All.Where(l => l.StartsWith("ERROR")));
        Assert.Equal(["A init", "B init"], Taken());

        var core = builder.Core!;
        core.Init();
        core.Inject();
        Assert.Equal(["A inject", "B inject with A"], Taken());

        var steps = builder.Starting(() => calls.Add("pause"));
        Assert.True(steps.MoveNext());
        Assert.Equal(["A start", "pause"], Taken());
        core.Update(1);
        Assert.Empty(Taken());
        Assert.True(steps.MoveNext());
        Assert.Equal(["B start", "pause"], Taken());
        Assert.False(steps.MoveNext());
        builder.Created!(core);
        core.Update(0.5f);
        core.LateUpdate();
        core.FixedUpdate();
        Assert.Equal(["created", "A update 0.5", "B update 0.5", "A late", "B late", "A fixed", "B fixed"], Taken());

        core.End();
        core.Start();
        core.Dispose();
        Assert.Equal(["A end", "B end", "A start", "B start", "A end", "B end", "A dispose", "B dispose"], Taken());
    }

    [Fact]
    public void AModuleThatFailsToStartEndsTheStart()
    {
        Failing.Fails = true;
        var builder = new Builder(typeof(Failing), typeof(A));
        builder.Run(null);
        var steps = builder.Starting(() => { });
        Assert.Throws<InvalidOperationException>(() => steps.MoveNext());
        Assert.False(steps.MoveNext());
        Assert.False(builder.Core!.Started);
    }

    [Fact]
    public void AModuleThatFailsToEndKeepsNoOtherRunning()
    {
        Failing.Fails = false;
        using var log = new FrameworkLog();
        var core = new Core();
        foreach (var module in new Recorder[] { new Failing(), new A() })
        {
            module.Init();
            core.AddModule(module);
        }
        core.Init();
        core.Start();
        core.End();
        core.Start();
        core.Dispose();
        Assert.Equal(["Failing init", "A init", "A start", "A end", "A start", "A end", "Failing dispose", "A dispose"], Taken());
    }

    [Fact]
    public void TheUpdateFollowsChangesMadeMeanwhile()
    {
        var core = new Core();
        core.Start();
        var late = new Guest(_ => calls.Add("late"));
        var first = new Guest(me =>
        {
            calls.Add("first");
            core.AddUpdate(late);
            core.AddUpdate(late);
            core.RemoveUpdate(me);
        });
        core.AddUpdate(first);
        core.AddUpdate(new Guest(_ => calls.Add("second")));
        core.AddUpdate(new Guest(_ => calls.Add("third")));
        core.Update(0);
        // What moves into the place of the one that left is passed over once.
        Assert.Equal(["first", "third", "late"], Taken());
        core.Update(0);
        Assert.Equal(["second", "third", "late"], Taken());

        var module = new A();
        module.Init();
        core.AddModule(module);
        module.Start();
        core.RemoveModule(module);
        core.Update(0);
        Assert.Equal(["A init", "A start", "A end", "A dispose", "second", "third", "late"], Taken());
    }
}
