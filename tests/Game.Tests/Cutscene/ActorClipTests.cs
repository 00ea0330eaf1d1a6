using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Framework.AT.Runtime;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class ActorClipTests : IDisposable
{
    private readonly CutsceneStage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(EClipEdgeType.None, 0.25f, 1, true)]
    [InlineData(EClipEdgeType.KeepState, 0.25f, 1, true)]
    [InlineData(EClipEdgeType.KeepState, 0, 9, true)]
    [InlineData(EClipEdgeType.KeepClamp, 0, 9, true)]
    public void AnActorIsLedAndLetGo(EClipEdgeType end, float time, float left, bool isFree)
    {
        var prop = new BaseClipProp { time = time, duration = 1, endEdgeType = end };
        var role = new Role { Position = new Vector3(1, 0, 0) };
        stage.Write("dusk", [new PositionClip { baseProp = prop, position = new Vector3(9, 0, 0), lerpTime = 1 }, new ProbeClip("rest", 0, 2)],
            [new RotationClip { baseProp = prop, eulerAngle = new Vector3(0, 90, 0), lerpTime = 1 }], [new ScaleClip { baseProp = prop, scale = Vector3.One * 9, lerpTime = 1 }]);
        var playing = stage.Play("dusk");
        foreach (var group in new ushort[] { 1, 2, 3 })
            playing.BindGroupTrackData(group, new ObjId(3, 0));
        playing.SetObject(new ObjId(3, 0), role, false);
        stage.Frame(time > 0 ? 3 : 2);
        Assert.True(role.IsHeld);
        Assert.Equal((5, 5), (role.Position.x, role.Scale.x));
        Assert.Equal(45, role.Rotation.EulerAngles.y, 0.01f);
        stage.Frame(8);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
        Assert.Equal((left, left, isFree), (role.Position.x, role.Scale.x, !role.IsHeld));
        Assert.Equal(left > 1 ? 90 : 0, role.Rotation.EulerAngles.y, 0.01f);
    }

    [Fact]
    public void ActorsAreSeenOnlyWhileTheirClipLasts()
    {
        var actor = CutsceneStage.Actor(5);
        stage.Write("dusk", 5, [new ActiveClip { baseProp = new BaseClipProp { time = 0.5f, duration = 0.75f } }, new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        Assert.Equal([false, false, true, true, false], Enumerable.Range(0, 5).Select(_ =>
        {
            stage.Frame();
            return actor.ActiveSelf;
        }));
    }

    [Fact]
    public void TimeThatStandsStillGoesOn()
    {
        stage.Write("dusk", [new TimeScaleClip { baseProp = new BaseClipProp { duration = 0.5f, endEdgeType = EClipEdgeType.KeepState }, curve = Curve.Linear(0, 1, 1, 0) }], [new ProbeClip("rest", 0, 1)]);
        stage.Play("dusk");
        stage.Frame(4);
        Assert.InRange(Time.Scale, 0, 0.2f);
        stage.Frame(100);
        Assert.Equal((false, 1), (stage.Manager.IsCutscenePlaying(null), Time.Scale));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverHasTwoScenesIsSeenInBothWithoutABreak(bool isOneTrack)
    {
        var actor = CutsceneStage.Actor(5);
        var appearances = actor.AddComponent<Appearances>();
        IDataer[] scenes = [Seen(0.25f), Seen(1.5f)];
        stage.Write("dusk", 5, isOneTrack ? [scenes, [new ProbeClip("rest", 0, 4)]] : [[scenes[0]], [scenes[1]], [new ProbeClip("rest", 0, 4)]]);
        var playing = stage.Play("dusk");
        playing.SetObject(new ObjId(3, 0), ObjectBinderUtils.GetBinder(5), false);
        playing.BindGroupTrackData(2, new ObjId(3, 0));
        Assert.Equal(".xxx..xxx...", string.Concat(Enumerable.Range(0, 12).Select(_ =>
        {
            stage.Frame();
            return actor.ActiveSelf ? 'x' : '.';
        })));
        Assert.Equal(3, appearances.Count);

        static ActiveClip Seen(float time) => new() { baseProp = new BaseClipProp { time = time, duration = 1 } };
    }

    [Theory]
    [InlineData(0.5f, 1)]
    [InlineData(0.5f, 0.25f)]
    [InlineData(1, 1)]
    public void AfterSlowMotionsThatOverlapTheGameGoesOnAsBefore(float second, float duration)
    {
        stage.Write("dusk", [Slow(0.25f, 1, 0.5f)], [Slow(second, duration, 0.25f)], [new ProbeClip("rest", 0, 20)]);
        stage.Play("dusk");
        stage.Frame(4);
        Assert.NotEqual(1, Time.Scale);
        stage.Frame(40);
        Assert.Equal((true, 1), (stage.Manager.IsCutscenePlaying(null), Time.Scale));

        static TimeScaleClip Slow(float time, float duration, float scale) => new() { baseProp = new BaseClipProp { time = time, duration = duration }, curve = Curve.Linear(0, scale, 1, scale) };
    }

    [Theory]
    [InlineData(EClipEdgeType.KeepState, 0.25f, false)]
    [InlineData(EClipEdgeType.KeepState, 0.25f, true)]
    [InlineData(EClipEdgeType.KeepClamp, 0.25f, true)]
    [InlineData(EClipEdgeType.KeepState, 0, true)]
    public void WhoeverIsLedInTwoStepsComesBackToWhereHeWas(EClipEdgeType end, float time, bool isOneTrack)
    {
        var role = new Role { Position = new Vector3(1, 0, 0) };
        IDataer[] steps = [Step(time, 9), Step(1, 17)];
        stage.Write("dusk", isOneTrack ? [steps, [new ProbeClip("rest", 0, 2)]] : [[steps[1]], [steps[0]], [new ProbeClip("rest", 0, 2)]]);
        var playing = stage.Play("dusk");
        playing.BindGroupTrackData(1, new ObjId(3, 0));
        playing.BindGroupTrackData(2, new ObjId(3, 0));
        playing.SetObject(new ObjId(3, 0), role, false);
        stage.Frame(5);
        Assert.Equal(13, role.Position.x);
        stage.Frame(3);
        Assert.Equal(17, role.Position.x);
        stage.Frame(2);
        Assert.Equal((false, 1, false), (stage.Manager.IsCutscenePlaying(null), role.Position.x, role.IsHeld));

        PositionClip Step(float time, float x) => new()
        {
            baseProp = new BaseClipProp { time = time, duration = 0.5f, endEdgeType = end },
            position = new Vector3(x, 0, 0),
        };
    }

    [Fact]
    public void WhoeverIsLedElsewhereForAWhileStillComesBackToWhereHeWas()
    {
        var actor = CutsceneStage.Actor(5, new Vector3(1, 0, 0));
        stage.Write("dusk", 5, [Step(0.25f, 9, EClipEdgeType.KeepState), Step(1, 17, EClipEdgeType.None), new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(7);
        Assert.Equal(9, actor.Transform.Position.x);
        stage.Frame(3);
        Assert.Equal(1, actor.Transform.Position.x);
    }

    [Theory]
    [InlineData(3)]
    [InlineData(5)]
    [InlineData(8)]
    public void WhereAStepAtTheBeginningLeavesAnActorHeIsAlsoWhenTheRestIsSkipped(int seen)
    {
        var actor = CutsceneStage.Actor(5, new Vector3(1, 0, 0));
        stage.Write("dusk", 5, [Step(0, 9, EClipEdgeType.KeepState), Step(1, 17, EClipEdgeType.None), new ProbeClip("rest", 0, 3)]);
        stage.Play("dusk");
        stage.Frame(seen);
        stage.Manager.StopAllCutscenes();
        stage.Frame();
        Assert.Equal(9, actor.Transform.Position.x);
    }

    [Theory]
    [InlineData(EClipEdgeType.None, false)]
    [InlineData(EClipEdgeType.KeepState, false)]
    [InlineData(EClipEdgeType.KeepState, true)]
    public void AfterHisLastActionAnActorHasHisOwnSpeed(EClipEdgeType end, bool isOneTrack)
    {
        var actor = CutsceneStage.Actor(5);
        var animator = actor.AddComponent<Animator>();
        animator.Controller = new AnimatorController("Moves", [new AnimatorLayer { states = [new AnimatorState { name = "Run", clip = new AnimationClip("Run", 1, true) }] }]);
        animator.Speed = 1.5f;
        IDataer[] actions = [Run(0.25f, 2, end), Run(0.75f, 3, EClipEdgeType.None)];
        stage.Write("dusk", 5, isOneTrack ? [actions, [new ProbeClip("rest", 0, 3)]] : [[actions[0]], [], [new ProbeClip("rest", 0, 3)]]);
        if (!isOneTrack)
            stage.Write("dawn", 5, [actions[1]]);
        stage.Play("dusk");
        if (!isOneTrack)
            stage.Play("dawn");
        stage.Frame(2);
        Assert.Equal(2, animator.Speed);
        stage.Frame(3);
        Assert.Equal(3, animator.Speed);
        stage.Frame(4);
        Assert.Equal(end == EClipEdgeType.None || isOneTrack ? 1.5f : 3, animator.Speed);
        stage.Frame(5);
        Assert.Equal((false, 1.5f), (stage.Manager.IsCutscenePlaying(null), animator.Speed));

        static AnimatorActionClip Run(float time, float speed, EClipEdgeType end) =>
            new() { baseProp = new BaseClipProp { time = time, duration = 1, endEdgeType = end }, action = "Run", playSpeed = speed };
    }

    [Fact]
    public void AWayIsGoneEvenlyHoweverItIsDrawn()
    {
        var actor = CutsceneStage.Actor(5);
        stage.Write("dusk", 5, [new TransformCurvePathClip
        {
            baseProp = new BaseClipProp { duration = 4 },
            pathPoints = [Point(0, 0, 0, 7), Point(10, 0, 0, 0), Point(30, 0, 0, 0)],
            scaleToggle = false,
        }]);
        stage.Play("dusk");
        for (var i = 1; i < 16; i++)
        {
            stage.Frame();
            if (i > 1)
                Assert.Equal(30 * i / 16f, actor.Transform.Position.x, 0.1f);
        }
        Assert.Equal((90, 1), (MathF.Round(actor.Transform.EulerAngles.y), actor.Transform.LocalScale.x));
        stage.Frame(3);
        Assert.Equal(default, actor.Transform.Position);

        static PathPoint Point(float x, float y, float into, float outOf) =>
            new() { position = new Vector3(x, y, 0), inTan = new Vector3(into, 0, 0), outTan = new Vector3(outOf, 0, 0) };
    }

    [Fact]
    public void AfterWaysThatOverlapAnActorIsWhereHeWas()
    {
        var actor = CutsceneStage.Actor(5, new Vector3(1, 0, 0));
        stage.Write("dusk", 5, [Way(0.25f, 1.25f, 10), Way(1, 1, 30), new ProbeClip("rest", 0, 4)]);
        stage.Play("dusk");
        stage.Frame(7);
        Assert.Equal(22.5f, actor.Transform.Position.x, 3f);
        stage.Frame(4);
        Assert.Equal((true, 1), (stage.Manager.IsCutscenePlaying(null), actor.Transform.Position.x));

        static TransformCurvePathClip Way(float time, float duration, float x) => new()
        {
            baseProp = new BaseClipProp { time = time, duration = duration },
            pathPoints = [new PathPoint(), new PathPoint { position = new Vector3(x, 0, 0) }],
            scaleToggle = false,
        };
    }

    /// <summary>His figure goes back to its pool, and the next one to get it stands elsewhere.</summary>
    [Fact]
    public void WhoeverLeavesOnHisWayLeadsNobodyElseAlong()
    {
        var (figure, role) = (new GameObject("Figure"), new Role());
        role.Figure = figure;
        stage.Write("dusk", [new TransformCurvePathClip
        {
            baseProp = new BaseClipProp { duration = 2 },
            pathPoints = [new PathPoint(), new PathPoint { position = new Vector3(8, 0, 0) }],
        }], [new ProbeClip("rest", 0, 4)]);
        var playing = stage.Play("dusk");
        playing.BindGroupTrackData(1, new ObjId(3, 0));
        playing.SetObject(new ObjId(3, 0), role, false);
        stage.Frame(4);
        Assert.Equal(4, figure.Transform.Position.x);
        role.Figure = null;
        figure.Transform.Position = new Vector3(0, 0, 9);
        stage.Frame(2);
        Assert.Equal(new Vector3(0, 0, 9), figure.Transform.Position);
        stage.Frame(6);
        Assert.Equal(new Vector3(0, 0, 9), figure.Transform.Position);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoeverComesLateSetsOutAtOnce(bool isCurve)
    {
        var prop = new BaseClipProp { duration = 4 };
        stage.Write("dusk", 5, [isCurve
            ? new TransformCurvePathClip { baseProp = prop, pathPoints = [new PathPoint(), new PathPoint { position = new Vector3(8, 0, 0) }], scaleToggle = false }
            : new TransformMovePathClip { baseProp = prop, vPaths = [default, new Vector3(8, 0, 0), new Vector3(8, 0, 0)] }]);
        stage.Play("dusk");
        stage.Frame(4);
        var actor = CutsceneStage.Actor(5);
        stage.Frame(4);
        Assert.InRange(actor.Transform.Position.x, 3.9f, 4.1f);
        Assert.Equal(90, actor.Transform.EulerAngles.y, 0.01f);
    }

    [Fact]
    public void TheCameraFollowsWhoeverActsAlsoTheSecondTime()
    {
        var camera = new GameObject("View").AddComponent<Camera>();
        camera.GameObject.Tag = "MainCamera";
        var (hero, rider) = (CutsceneStage.Actor(5, new Vector3(1, 0, 0)), CutsceneStage.Actor(6));
        stage.Write("ride", 5, [new FollowToClip { baseProp = new BaseClipProp { duration = 1 }, camera = false, follower = 6 }]);
        stage.Write("walk", 5, [new FollowToClip { baseProp = new BaseClipProp { duration = 1 }, followOffset = new Vector3(0, 3, 0) }]);
        stage.Play("ride");
        stage.Frame(2);
        Assert.Equal(1, rider.Transform.Position.x);
        stage.Frame(5);
        Assert.Equal(0, rider.Transform.Position.x);
        stage.Play("walk");
        stage.Frame(1);
        hero.Transform.Position = new Vector3(7, 0, 0);
        stage.Frame(1);
        Assert.Equal((new Vector3(7, 3, 0), 0), (camera.Transform.Position, rider.Transform.Position.x));
        stage.Frame(5);
        Assert.Equal((default, new Vector3(1, 0, 0)), (camera.Transform.Position, hero.Transform.Position));
    }

    [Fact]
    public void ARiderWhoStaysWhereHeIsComesBackUnderHisOwnParent()
    {
        var (rider, horse) = (CutsceneStage.Actor(5), CutsceneStage.Actor(6, new Vector3(4, 0, 0)));
        var (home, saddle) = (new GameObject("Home"), new GameObject("Saddle"));
        home.Transform.Position = new Vector3(0, 0, 50);
        rider.Transform.SetParent(home.Transform);
        saddle.Transform.SetParent(horse.Transform, false);
        saddle.Transform.LocalPosition = new Vector3(0, 2, 0);
        stage.Write("dusk", 5, [Ride(0), Ride(0.75f)], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(2);
        Assert.Equal((new Vector3(4, 2, 0), horse.Transform), (rider.Transform.Position, rider.Transform.Parent));
        stage.Frame(3);
        Assert.Equal(saddle.Transform.Parent, rider.Transform.Parent);
        stage.Frame(5);
        Assert.Equal((new Vector3(4, 2, 0), home.Transform), (rider.Transform.Position, rider.Transform.Parent));

        static CutsceneGroupBindObjectFollowTargetClip Ride(float time) => new()
        {
            baseProp = new BaseClipProp { time = time, duration = 0.5f, endEdgeType = EClipEdgeType.KeepState },
            followGroup = 2,
            followBindSlot = "Saddle",
            setAsBindSlotChild = true,
        };
    }

    [Fact]
    public void AnActorGoesThroughAnAnimationWithTheTimeOfTheCutscene()
    {
        var actor = CutsceneStage.Actor(5);
        stage.Keep("Wave", new AnimationClip("Wave", 2, false, new ClipTrack { member = "LocalPosition", x = Curve.Linear(0, 0, 2, 8) }));
        stage.Write("dusk", 5, [new CutsceneAnimationClip { baseProp = new BaseClipProp { time = 0.5f, duration = 2 }, action = "Wave" }]);
        var playing = stage.Play("dusk");
        stage.Frame(6);
        Assert.Equal(4, actor.Transform.Position.x, 0.01f);
        playing.SetTime(0.75f);
        stage.Frame();
        Assert.Equal(2, actor.Transform.Position.x, 0.01f);
    }

    /// <summary>His own animator moves him to 5 and lets him grow, or lets him stand there.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnAnimationOfACutsceneIsSeenWhateverTheActorDoesHimself(bool moves)
    {
        var actor = CutsceneStage.Actor(5);
        var own = new AnimationClip("Own", moves ? 20 : 0.1f, false, Move("LocalPosition", 5, 5), Move("LocalScale", 1, 21));
        actor.AddComponent<Animator>().Controller = new AnimatorController("Moves", [new AnimatorLayer { states = [new AnimatorState { name = "Own", clip = own }] }]);
        stage.Keep("Wave", new AnimationClip("Wave", 2, false, Move("LocalPosition", 0, 80)));
        stage.Write("dusk", 5, [Wave(0.5f), Wave(1)], [new ProbeClip("rest", 0, 9)]);
        stage.Frame();
        Assert.Equal(5, actor.Transform.Position.x);

        var playing = stage.Play("dusk");
        Assert.Equal([5, 0, 1, 0, 1], Enumerable.Range(0, 5).Select(_ => Frame()).ToArray());
        playing.Pause();
        Assert.Equal([1, 1], Enumerable.Range(0, 2).Select(_ => Frame()).ToArray());
        Assert.Equal(moves, actor.Transform.LocalScale.x > 2);
        playing.Resume();
        Assert.Equal(5, Frame());

        float Frame()
        {
            stage.Frame();
            return MathF.Round(actor.Transform.Position.x, 2);
        }

        static CutsceneAnimationClip Wave(float time) => new() { baseProp = new BaseClipProp { time = time, duration = 0.5f }, action = "Wave" };

        static ClipTrack Move(string member, float from, float to) => new() { member = member, x = Curve.Linear(0, from, 20, to) };
    }

    private static PositionClip Step(float time, float x, EClipEdgeType end) =>
        new() { baseProp = new BaseClipProp { time = time, duration = 0.5f, endEdgeType = end }, position = new Vector3(x, 0, 0) };

    private sealed class Appearances : Behaviour
    {
        public int Count { get; private set; }

        protected override void OnEnable() => Count++;
    }

    /// <summary>Leads himself, as the people of the city do.</summary>
    private sealed class Role : ICutsceneObject
    {
        public Vector3 Position, Scale = Vector3.One;
        public Quaternion Rotation = Quaternion.Identity;
        public bool IsHeld;

        public GameObject? Figure;

        public GameObject? GetUniyObject() => Figure;

        public Transform? GetUniyTransform() => Figure?.Transform;

        public Animator? GetAnimator() => null;

        public Camera? GetCamera() => null;

        public bool SetParameter(EParamType type, CutsceneParam paramData)
        {
            switch (type)
            {
                case EParamType.ePosition:
                    Position = paramData.ToVector3();
                    break;
                case EParamType.eQuraternion:
                    Rotation = paramData.ToQuaternion();
                    break;
                case EParamType.eScale:
                    Scale = paramData.ToVector3();
                    break;
                case EParamType.eHold:
                    IsHeld = paramData.GetBool();
                    break;
            }
            return true;
        }

        public bool GetParameter(EParamType type, ref CutsceneParam paramData)
        {
            if (type == EParamType.eQuraternion)
                paramData.SetQuaternion(Rotation);
            else
                paramData.SetVector3(type == EParamType.eScale ? Scale : Position);
            return true;
        }

        public void Destroy()
        {
        }
    }
}
