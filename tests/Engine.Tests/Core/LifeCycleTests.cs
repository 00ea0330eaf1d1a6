/*
 * Checks in which order and how often components get their hooks while objects are made, switched,
 * moved, copied and destroyed. Probe writes each hook into a shared list and can run one action at
 * a chosen hook, so a test can change the hierarchy in the middle of the engine's walk through it.
 * Make builds the objects, and Take returns the list as text and empties it, so each check sees
 * what happened since the last one. Further tests cover failing hooks and constructors, the time
 * for switching off many children, and allocations.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Core;

public class LifeCycleTests
{
    /// <summary>
    /// Static because probes are made by the engine and have no way to the test that runs.
    /// </summary>
    private static readonly List<string> calls = [];

    /// <summary>
    /// xUnit makes a new instance for each test, so each one starts with an empty list.
    /// </summary>
    public LifeCycleTests() => calls.Clear();

    /// <summary>Notes each of its hooks, and does at one of them what a test asks for.</summary>
    private class Probe : Behaviour
    {
        /// <summary>
        /// Actions by object name and hook, such as "a created".
        /// </summary>
        public static readonly Dictionary<string, Action<Probe>> At = [];

        protected internal override void Awake() => Note("created");
        protected internal override void OnEnable() => Note("enabled");
        protected internal override void Start() => Note("started");
        protected internal override void Update() => Note("update");
        protected internal override void LateUpdate() => Note("late");
        protected internal override void OnDisable() => Note("disabled");
        protected internal override void OnDestroy() => Note("destroyed");

        private void Note(string hook)
        {
            calls.Add($"{Name} {hook}");
            // The action is taken out before it runs, so it happens once, even if it sets off the
            // same hook again or a second probe bears the same name.
            if (At.Remove($"{Name} {hook}", out var action))
                action(this);
        }
    }

    private static Probe Make(string name, Transform? parent = null)
    {
        var made = new GameObject(name);
        // The parent comes before the component, so under an inactive parent the probe gets no
        // hook yet.
        made.Transform.SetParent(parent, false);
        return made.AddComponent<Probe>();
    }

    private static string Take()
    {
        var text = string.Join(", ", calls);
        calls.Clear();
        return text;
    }

    [Fact]
    public void HooksRunInTheirOrderAndOnlyWhileActive()
    {
        using var stage = new Stage();
        var parent = Make("a");
        var child = Make("b", parent.Transform);
        Assert.Equal("a created, a enabled, b created, b enabled", Take());
        stage.Frame();
        Assert.Equal("a started, b started, a update, b update, a late, b late", Take());
        parent.GameObject.SetActive(false);
        // Switching off what is off already must not bring a second "disabled".
        parent.GameObject.SetActive(false);
        stage.Frame();
        Assert.Equal("a disabled, b disabled", Take());
        // The child is inactive through its parent, so this calls no hook now, but it keeps the
        // child out of the next activation.
        child.enabled = false;
        parent.GameObject.SetActive(true);
        stage.Frame();
        Assert.Equal("a enabled, a update, a late", Take());
        // Destroy waits for the end of the frame: both objects still exist afterwards, and the
        // parent gets one more update.
        EngineObject.Destroy(parent.GameObject);
        Assert.True(parent != null && !child.IsDestroyed);
        stage.Frame();
        Assert.Equal("a update, a late, a disabled, a destroyed, b destroyed", Take());
        // A destroyed component equals null by the overloaded operator, while the reference itself
        // remains.
        Assert.True(child == null && child is not null && child.GameObject == null);
    }

    [Fact]
    public void WhatWasNeverActiveIsNeitherCreatedNorDestroyed()
    {
        using var stage = new Stage();
        var sleeper = new GameObject("s");
        // Switched off before the probe is added, so its first hook never runs and no last one is
        // owed.
        sleeper.SetActive(false);
        sleeper.AddComponent<Probe>();
        EngineObject.DestroyNow(sleeper);
        Assert.Equal("", Take());
    }

    [Fact]
    public void ObjectsMayEndThemselvesInAnyHook()
    {
        using var stage = new Stage();
        foreach (var hook in new[] { "created", "enabled", "started", "update", "late", "disabled" })
        {
            // The neighbours made before and after it show whether an object that vanishes during
            // a walk makes the engine skip another.
            Probe.At[$"x {hook}"] = p => EngineObject.DestroyNow(p.GameObject);
            var before = Make("before");
            var x = Make("x");
            var after = Make("after");
            stage.Frame();
            if (hook == "disabled")
                x.enabled = false;
            // A second frame, so that the later neighbour has an update after the end of x in
            // whichever hook that came.
            stage.Frame();
            Assert.True(x == null, hook);
            Assert.Single(calls, "x destroyed");
            Assert.True(calls.LastIndexOf("after update") > calls.LastIndexOf("x destroyed") || hook == "disabled");
            EngineObject.DestroyNow(before.GameObject);
            EngineObject.DestroyNow(after.GameObject);
            calls.Clear();
        }
    }

    [Fact]
    public void WhoEndsOrMovesInAHookHidesNoneOfTheOthers()
    {
        using var stage = new Stage();
        var parent = new GameObject("p").Transform;
        parent.GameObject.SetActive(false);
        var twin = Make("a", parent);
        // Two probes on one object: the action below destroys only the first, and the second must
        // still get its hooks.
        twin.GameObject.AddComponent<Probe>();
        foreach (var name in new[] { "b", "c", "d", "e" })
            Make(name, parent);
        Take();
        // Destroys the component alone, whereas the action for "b" ends the whole object. Neither
        // was enabled yet, so no "disabled" precedes their "destroyed".
        Probe.At["a created"] = EngineObject.DestroyNow;
        Probe.At["b created"] = p => EngineObject.DestroyNow(p.GameObject);
        // The move shifts the siblings behind it during the walk. D must not be skipped, nor C
        // visited twice.
        Probe.At["c enabled"] = p => p.Transform.SetAsLastSibling();
        parent.GameObject.SetActive(true);
        Assert.Equal("a created, a destroyed, a created, a enabled, b created, b destroyed, c created, c enabled, d created, d enabled, e created, e enabled", Take());

        // A pool takes its object back while the screen around it goes down.
        var saved = parent.Find("d")!;
        // D leaves for the active root in its own hook. It is enabled again at once and escapes
        // the destruction.
        Probe.At["d disabled"] = p => p.Transform.SetParent(null);
        // This and the next action destroy what is already being destroyed, which must not repeat
        // any hook.
        Probe.At["c destroyed"] = EngineObject.DestroyNow;
        Probe.At["e destroyed"] = _ => EngineObject.DestroyNow(parent.GameObject);
        EngineObject.DestroyNow(parent.GameObject);
        Assert.Equal("a disabled, d disabled, d enabled, e disabled, c disabled, a destroyed, e destroyed, c destroyed", Take());
        Assert.True(saved.GameObject.ActiveInHierarchy);
        EngineObject.DestroyNow(saved.GameObject);
        Assert.Equal("d disabled, d destroyed", Take());
    }

    [Fact]
    public void WhoIsTakenElsewhereBeforeItsTurnMissesNoHook()
    {
        using var stage = new Stage();
        var (idle, other) = (new GameObject("idle").Transform, new GameObject("other").Transform);
        idle.GameObject.SetActive(false);
        var parent = new GameObject("p").Transform;
        parent.GameObject.SetActive(false);
        Make("a", parent);
        var b = Make("b", parent);
        Make("c", b.Transform);
        // Moves B out of the walk and under an active parent before its turn. It gets its first
        // hooks exactly once, and its child C with it.
        Probe.At["a created"] = _ => b.Transform.SetParent(other);
        parent.GameObject.SetActive(true);
        Assert.Equal("a created, a enabled, b created, b enabled, c created, c enabled", Take());

        b.Transform.SetParent(parent);
        // B goes from an active parent to an inactive one before the walk reaches it and still has
        // to be disabled once.
        Probe.At["a disabled"] = _ => b.Transform.SetParent(idle);
        parent.GameObject.SetActive(false);
        Assert.Equal("a disabled, b disabled, c disabled", Take());

        b.Transform.SetParent(parent);
        // Here B lands beneath the very object whose hooks are running and must not be enabled
        // twice.
        Probe.At["a enabled"] = p => b.Transform.SetParent(p.Transform);
        parent.GameObject.SetActive(true);
        Assert.Equal("a enabled, b enabled, c enabled", Take());
    }

    [Fact]
    public void WhatComesBackToAPoolAfterItsLastHooksEndsWithTheFrame()
    {
        using var stage = new Stage();
        var pool = new GameObject("pool").Transform;
        var screen = new GameObject("screen").Transform;
        var (early, self, late) = (Make("early", screen), Make("self", screen), Make("late", screen));
        Make("part", self.Transform);
        Take();
        // This one leaves during its own last hook, whereas "early" is moved by another's when its
        // own has already run.
        Probe.At["self destroyed"] = p => p.Transform.SetParent(pool);
        Probe.At["late destroyed"] = _ => early.Transform.SetParent(pool);
        EngineObject.DestroyNow(screen.GameObject);
        // Those that moved to the pool outlast the call, but only until the end of the frame.
        Assert.True(early != null && self != null && late == null);
        stage.Frame();
        Assert.True(early == null && self == null && pool.ChildCount == 0);
        foreach (var name in (string[])["early", "self", "part", "late"])
            Assert.Single(calls, $"{name} destroyed");
    }

    [Fact]
    public void WhatComesBackToAPoolThatHasJustEndedGetsItsLastHooks()
    {
        using var stage = new Stage();
        var game = new GameObject("game").Transform;
        var (pool, screen) = (Make("pool", game).Transform, Make("screen", game).Transform);
        var (row, guest) = (Make("row", screen), Make("guest"));
        Take();
        // The pool has had its last hook already when row and guest arrive. The guest comes from
        // outside the destroyed tree, so it is still enabled and is first disabled.
        Probe.At["screen destroyed"] = _ =>
        {
            row.Transform.SetParent(pool);
            guest.Transform.SetParent(pool);
        };
        EngineObject.DestroyNow(game.GameObject);
        Assert.Equal("pool disabled, screen disabled, row disabled, pool destroyed, screen destroyed, guest disabled, row destroyed, guest destroyed", Take());
        Assert.True(row == null && guest == null);
    }

    [Fact]
    public void ACopyMayEndItselfAtOnce()
    {
        using var stage = new Stage();
        var source = Make("s");
        Probe.At["s(Clone) created"] = p => EngineObject.DestroyNow(p.GameObject);
        // Copy hands back an object that its first hook has destroyed, and it equals null instead
        // of causing an exception.
        Assert.True(EngineObject.Copy(source) == null);
        Assert.Null(GameObject.Find("s(Clone)"));
    }

    [Fact]
    public void AFailingHookEndsOnlyItsOwnCall()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        Probe.At["a update"] = Probe.At["a late"] = _ => throw new InvalidOperationException("on purpose");
        Make("a");
        Make("b");
        stage.Frame();
        // One error for each failing hook; B's hooks and A's later ones run all the same.
        Assert.Equal(2, log.Errors.Length);
        Assert.EndsWith("a update, b update, a late, b late", Take());
    }

    [Fact]
    public void AComponentAddedByAnothersFirstHookStartsBeforeItsFirstUpdate()
    {
        using var stage = new Stage();
        Probe.At["a created"] = _ => Make("b");
        Probe.At["a started"] = _ => Make("c");
        Make("a");
        // Two frames, so that C, which is made only while A starts, gets an update too.
        stage.Frame(2);
        // A missing entry has index -1, which would pass as earlier than any update, hence the
        // lower bound of 0.
        foreach (var name in new[] { "a", "b", "c" })
            Assert.True(calls.IndexOf($"{name} started") is >= 0 and var start && start < calls.IndexOf($"{name} update"), name);
    }

    [Fact]
    public void OneComponentTakesAnothersPlaceInTheSameCall()
    {
        using var stage = new Stage();
        var owner = Make("a").GameObject;
        EngineObject.DestroyNow(owner.GetComponent<Probe>());
        Assert.Null(owner.GetComponent<Probe>());
        var next = owner.AddComponent<Probe>();
        Assert.Same(next, owner.GetComponent<Probe>());
        Assert.Throws<ObjectDestroyedException>(() =>
        {
            EngineObject.DestroyNow(owner);
            owner.AddComponent<Probe>();
        });
    }

    /// <summary>Leaves for the pool when it is switched off; the first of all also brings the last one to the front.</summary>
    private sealed class Leaver : Behaviour
    {
        /// <summary>
        /// Counts the calls over all leavers; the test sets it back before each measurement.
        /// </summary>
        public static int Disabled { get; set; }

        public bool leaves;

        protected internal override void OnDisable()
        {
            // Changes the order of the children while the parent is walking through them.
            if (Disabled++ == 0)
                Transform.Parent!.GetChild(Transform.Parent.ChildCount - 1).SetAsFirstSibling();
            if (leaves)
                Transform.SetParent(GameObject.Find("Pool")!.Transform, false);
        }
    }

    [Fact]
    public void ChildrenMayLeaveWhileAllAreSwitchedOff()
    {
        using var stage = new Stage();
        const int count = 20000;
        // Lets every share-th child leave: with 2 these are 10000 of 20000. Returns the processor
        // time of the switching off in milliseconds.
        double Take(int share)
        {
            var (parent, pool) = (new GameObject("Parent"), new GameObject("Pool"));
            for (var i = 0; i < count; i++)
            {
                var leaver = new GameObject("c").AddComponent<Leaver>();
                leaver.Transform.SetParent(parent.Transform, false);
                leaver.leaves = i % share == 0;
            }
            Leaver.Disabled = 0;
            var before = Environment.CpuUsage.TotalTime; // of this process alone, since others use the machine, too
            parent.SetActive(false);
            var time = (Environment.CpuUsage.TotalTime - before).TotalMilliseconds;
            // Each child is disabled exactly once, whether it leaves or stays.
            Assert.Equal((count, count / share), (Leaver.Disabled, pool.Transform.ChildCount));
            EngineObject.DestroyNow(parent);
            EngineObject.DestroyNow(pool);
            return time;
        }
        // The smaller of two runs leaves out chance delays such as compiling or garbage
        // collection.
        double all = Math.Min(Take(1), Take(1)), half = Math.Min(Take(2), Take(2));
        // If the walk began anew after each departure, it would pass again and again over those
        // who stay, and the time would grow with the square of their number. When all leave nobody
        // is left to pass, so that run serves as the measure.
        Assert.True(half < all * 6, $"{half:0} ms for every second one, {all:0} ms for all");
    }

    private sealed class Unmakeable : Behaviour
    {
        public Unmakeable() => throw new InvalidOperationException("no");
    }

    [Fact]
    public void AFailingConstructorTellsItsOwnFaultAndLeavesNothing()
    {
        using var stage = new Stage();
        var owner = new GameObject("a");
        // Throws wants this exact type, so a TargetInvocationException wrapped around it by
        // reflection would fail.
        Assert.Throws<InvalidOperationException>(owner.AddComponent<Unmakeable>);
        Assert.Null(owner.GetComponent<Unmakeable>());
    }

    [Fact]
    public void UpdatesOfAStandingSceneAllocateNothing()
    {
        using var stage = new Stage();
        for (var i = 0; i < 100; i++)
            new GameObject("m").AddComponent<Mover>();
        // Lets first starts and growing lists get done, so that only the steady state is measured.
        stage.Frame(10);
        Assert.Equal(0, Stage.Allocated(() => stage.Frame(100)));
    }

    private sealed class Mover : Behaviour
    {
        /// <summary>
        /// Writes the position in each frame, so the check covers moving transforms and not just
        /// empty hooks.
        /// </summary>
        protected internal override void Update() => Transform.LocalPosition += new Vector3(Time.DeltaTime, 0, 0);
    }
}
