/*
 * Tests loading, unloading and keeping scenes, and the order in which hooks reach the objects in
 * them. Scene files are written into a ContentFolder as JSON, opened as loose assets and then
 * loaded by name, while Stage supplies the frames that asynchronous work needs. The behaviours
 * Session, Guest and Actor write what happens to them into static lists, which the assertions
 * compare with expected sequences. Session and Guest share one list, Actor has its own.
 */
using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine.Tests.Assets;
using Xunit;

namespace Brimhold.Engine.Tests.Core;

public sealed class SceneTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly ContentFolder content = new();

    /// <summary>
    /// Static members outlive the instance that xUnit makes for each test, so the record, the live
    /// session and the numbering are put back here. Actor's list isn't; its test clears that for
    /// each case.
    /// </summary>
    public SceneTests() => Session.Reset();

    public void Dispose()
    {
        stage.Dispose();
        content.Dispose();
    }

    /// <summary>The one live root of its kind. The way back to the beginning leads through its own update.</summary>
    public sealed class Session : Behaviour
    {
        public static readonly List<string> Calls = [];
        public static Session? Live;
        public static bool ShallRestart;
        private static int made;

        public int number;

        public static void Reset()
        {
            Calls.Clear();
            (Live, ShallRestart, made) = (null, false, 0);
        }

        /// <summary>
        /// A session that wakes while another is live records "has lost" and leaves Live as it was.
        /// It starts its routine in either case.
        /// </summary>
        protected internal override void Awake()
        {
            number = ++made;
            Calls.Add(Live == null ? $"{number} begins" : $"{number} has lost");
            Live ??= this;
            StartRoutine(Steps());
        }

        protected internal override void Update()
        {
            if (!ShallRestart)
                return;
            ShallRestart = false;
            // Runs OnDestroy at once, so "ends" is recorded and Live is null before the load is
            // asked for. The method still runs to its end on the destroyed component, which "goes
            // on" proves. ShallRestart is cleared beforehand so that the next session doesn't
            // restart as well.
            DestroyNow(GameObject);
            SceneManager.LoadAsync("Start");
            Calls.Add($"{number} goes on");
        }

        protected internal override void OnDestroy()
        {
            Calls.Add($"{number} ends");
            Live = null;
        }

        private IEnumerator Steps()
        {
            yield return null;
            Calls.Add($"{number} steps");
        }
    }

    public sealed class Guest : Behaviour
    {
        protected internal override void Update() => Session.Calls.Add($"{Name} updates");

        protected internal override void OnDestroy() => Session.Calls.Add($"{Name} ends");
    }

    /// <summary>Notes its first hooks. The first root does what a test asks for when it is created.</summary>
    public sealed class Actor : Behaviour
    {
        public static readonly List<string> Calls = [];
        public static Action<Actor>? First;

        /// <summary>
        /// The action runs inside A's Awake, before A's own OnEnable and before the later objects
        /// of the scene have woken. What it records through other actors therefore stands between
        /// "A" and "+A".
        /// </summary>
        protected internal override void Awake()
        {
            Calls.Add(Name);
            if (Name == "A")
                First!(this);
        }

        protected internal override void OnEnable() => Calls.Add("+" + Name);
    }

    [Fact]
    public void TheFirstRootFindsAllOthersAndMayDoWithThemWhatItLikes()
    {
        const string actor = """ "components": [ { "type": "SceneTests.Actor" } ] """;
        content.Write("a/Stage.scene.json", $$"""
            { "objects": [ { "name": "A", {{actor}} },
                           { "id": 1, "name": "B", {{actor}} },
                           { "name": "C", "parent": 1, {{actor}} },
                           { "name": "D", "active": false, {{actor}} },
                           { "name": "E", {{actor}} } ] }
            """);
        content.Write("a/Other.scene.json", $$"""{ "objects": [ { "name": "F", {{actor}} }, { "name": "G", {{actor}} } ] }""");
        Engine.Assets.OpenLoose(content.Path);
        using var log = new LogLines();
        static Transform At(string name) => GameObject.Find(name)!.Transform;

        // A name stands for Awake and "+" with a name for OnEnable. Undisturbed, the order is
        // parents before children and then the next root, with the inactive D left out. Moving an
        // object moves its turn: C put under A wakes before B, and C made a root wakes after E.
        // Destroying or deactivating B at once silences C too, while the deferred Destroy comes
        // too late to do so, and disabling B's component costs only its "+B".
        var cases = new (string Expected, Action<Actor> First)[]
        {
            ("A +A B +B C +C E +E", _ => Assert.Equal("ABCE", string.Concat(Array.ConvertAll(GameObject.FindAll<Actor>(), a => At(a.Name).Name)))),
            ("A +A E +E", _ => EngineObject.DestroyNow(At("B").GameObject)),
            ("A +A B +B C +C E +E", _ => EngineObject.Destroy(At("B").GameObject)),
            ("A +A E +E", _ => At("B").GameObject.SetActive(false)),
            ("A +A B C +C E +E", _ => At("B").GetComponent<Actor>()!.enabled = false),
            ("A D +D +A B +B C +C E +E", _ => SceneManager.Find("Stage")!.GetRoots()[2].SetActive(true)),
            ("A +A B +B C +C E +E", a => At("B").SetParent(a.Transform)),
            ("A +A E +E B +B C +C", _ => At("B").SetParent(At("E"))),
            ("A +A C +C B +B E +E", a => At("C").SetParent(a.Transform)),
            ("A +A B +B E +E C +C", _ => At("C").SetParent(null)),
            ("A +A B +B C +C E +E", _ => SceneManager.KeepAcrossScenes(At("B").GameObject)),
            ("A F +F G +G +A B +B C +C E +E", _ => SceneManager.Load("Other")),
        };
        foreach (var (expected, first) in cases)
        {
            Actor.Calls.Clear();
            Actor.First = first;
            SceneManager.Load("Stage");
            Assert.Equal(expected, string.Join(' ', Actor.Calls));
            // Unloading "Stage" wouldn't take away what a case has kept across scenes or loaded
            // from "Other", and such leftovers would show up in the next case.
            foreach (var left in GameObject.FindAll<Actor>(includeInactive: true))
                EngineObject.DestroyNow(left.GameObject);
            SceneManager.UnloadAsync("Stage");
            stage.Frame();
        }
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void ARootMayEndItselfAndItsSceneFromWithinItsOwnUpdate()
    {
        content.Write("a/Start.scene.json", """
            { "objects": [ { "name": "Root", "components": [ { "type": "SceneTests.Session" } ] },
                           { "name": "Guest", "components": [ { "type": "SceneTests.Guest" } ] } ] }
            """);
        Engine.Assets.OpenLoose(content.Path);
        SceneManager.Load("Start");
        var kept = new GameObject("Kept");
        SceneManager.KeepAcrossScenes(kept);
        Session.ShallRestart = true;
        stage.Frame();
        stage.Until(() => Session.Live != null);

        // "1 steps" is missing because the session was destroyed before its routine could resume.
        // The old Guest may update several more times until the load is done, so just the two ends
        // of the record are compared.
        Assert.Equal(["1 begins", "1 ends", "1 goes on", "Guest updates"], Session.Calls[..4]);
        Assert.Equal(["Guest ends", "2 begins"], Session.Calls[^2..]);
        Assert.True(SceneManager.IsKept(kept) && GameObject.Find("Kept") == kept);
        Assert.Same(Session.Live!.GameObject, GameObject.Find("Root"));
        Assert.Single(GameObject.FindAll<Guest>());
        stage.Frame();
        Assert.Equal("2 steps", Session.Calls[^1]);
    }

    [Fact]
    public void WhoIsKeptAcrossScenesMayEndOrGoElsewhereWhenThatWakesIt()
    {
        var sleeper = new GameObject("Sleeper").Transform;
        sleeper.GameObject.SetActive(false);
        foreach (var goesTo in new[] { sleeper, null })
        {
            var actor = new GameObject("A");
            actor.Transform.SetParent(sleeper);
            actor.AddComponent<Actor>();
            // The actor has been added below an inactive parent and hasn't woken yet, so First can
            // still be set. Keeping it takes it out from under the sleeper, which wakes it, and
            // the action then moves or destroys it in the middle of KeepAcrossScenes.
            Actor.First = _ =>
            {
                if (goesTo)
                    actor.Transform.SetParent(goesTo);
                else
                    EngineObject.DestroyNow(actor);
            };
            SceneManager.KeepAcrossScenes(actor);
            // The null case destroys the actor, so its parent is expected to read as null. In
            // neither case may the object be put among a scene's roots afterwards.
            Assert.Equal((goesTo, false), (actor.Transform.Parent, actor.ActiveInHierarchy));
            Assert.DoesNotContain(SceneManager.All, scene => Array.IndexOf(scene.GetRoots(), actor) >= 0);
        }
    }

    [Fact]
    public void ASceneCanWaitToLiveBesideOthersAndLeaveThem()
    {
        content.Write("a/Town.scene.json", """{ "objects": [ { "name": "Town", "components": [ { "type": "SceneTests.Guest" } ] } ] }""");
        Engine.Assets.OpenLoose(content.Path);
        var first = SceneManager.Active;
        var old = new GameObject("Old");
        var load = SceneManager.LoadAsync("Town", single: false)!;
        // Holds the load at a progress of 0.9 or more: three further frames neither finish it nor
        // make its objects findable. Once allowed, one frame is enough.
        load.MayActivate = false;
        stage.Until(() => load.Progress >= 0.9f);
        stage.Frame(3);
        Assert.False(load.IsDone || GameObject.Find("Town") != null);
        load.MayActivate = true;
        stage.Frame();
        Assert.True(load.IsDone && GameObject.Find("Town") && GameObject.Find("Old") == old);
        Assert.Same(first, SceneManager.Active);

        var gone = new List<string>();
        SceneManager.Unloaded += scene => gone.Add(scene.Name);
        var unload = SceneManager.UnloadAsync("Town")!;
        // Asking again while the first unloading is under way must not raise Unloaded twice.
        SceneManager.UnloadAsync("Town");
        stage.Until(() => unload.IsDone);
        stage.Frame();
        Assert.Equal(["Town"], gone);
        Assert.Equal("Town ends", Session.Calls[^1]);
        Assert.True(old != null && SceneManager.UnloadAsync("Town") is null && SceneManager.LoadAsync("Nowhere") is null);
    }

    [Fact]
    public void ScenesComeInTheOrderInWhichTheyWereAskedFor()
    {
        foreach (var name in (string[])["Large", "Small", "Shed"])
            content.Write($"a/{name}.scene.json", $$"""{ "objects": [ { "name": "{{name}}", "components": [ { "type": "Transform" } ] } ] }""");
        Engine.Assets.OpenLoose(content.Path);
        var heard = new List<string>();
        var large = Ask("Large");
        large.MayActivate = false; // as if there were much to build
        Ask("Small");
        Ask("Shed", single: false);
        stage.Frame(5);
        Assert.Empty(heard);
        large.MayActivate = true;
        stage.Until(() => heard.Count == 3);
        // Small replaces Large because it is loaded as a single scene, and Shed joins Small. The
        // two behind Large had to wait although nothing held them back themselves.
        Assert.Equal(["Large: Large", "Small: Small", "Shed: Small Shed"], heard);

        Ask("Large");
        // The dropped load of Large doesn't report completion, so the fourth entry is Small's.
        SceneManager.DropLoads();
        Ask("Small");
        stage.Until(() => heard.Count == 4);
        stage.Frame(5);
        Assert.Equal("Small: Small", heard[^1]);

        // One that isn't wanted any more before it has come.
        Ask("Shed", single: false);
        // The load is still pending, yet unloading returns an operation that can be waited for,
        // and Shed isn't there at its end. Further down, DropLoads removes both requests, after
        // which there is nothing to unload and the result is null.
        var unload = SceneManager.UnloadAsync("Shed")!;
        stage.Until(() => unload.IsDone);
        Assert.Null(GameObject.Find("Shed"));
        Ask("Shed", single: false);
        SceneManager.UnloadAsync("Shed");
        SceneManager.DropLoads();
        stage.Frame(5);
        Assert.True(GameObject.Find("Small") != null && SceneManager.UnloadAsync("Shed") is null);

        SceneOperation Ask(string name, bool single = true)
        {
            var load = SceneManager.LoadAsync(name, single)!;
            // Lists the objects present at the moment of completion, in the fixed order Large,
            // Small, Shed and not in that of arrival.
            load.completed += _ => heard.Add($"{name}: {string.Join(' ', Array.FindAll(["Large", "Small", "Shed"], n => GameObject.Find(n) != null))}");
            return load;
        }
    }
}
