/*
 * Checks what camera clips do to position, angle and view while they run, and what they leave
 * behind. Each test writes clips on the stage, plays them and steps in frames of a quarter of a
 * second, so the expected places follow from the frame count. A clip named rest keeps the cutscene
 * going after the camera clips have ended, which tells the end of a clip from the end of the
 * cutscene.
 */
using System;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class CameraClipTests : IDisposable
{
    private readonly CutsceneStage stage = new();
    /// <summary>
    /// Field initialisers run in the order written, so the stage's engine exists before this object
    /// is made.
    /// </summary>
    private readonly Camera camera = new GameObject("View").AddComponent<Camera>();

    public CameraClipTests()
    {
        // Groups without an actor move the camera that has this tag.
        camera.GameObject.Tag = "MainCamera";
        camera.FieldOfView = 60;
    }

    private Vector3 Place => camera.Transform.Position;

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData(EClipEdgeType.None, 0, 60)]
    [InlineData(EClipEdgeType.KeepState, 8, 20)]
    public void AMoveLeadsToItsViewAndBackUnlessItIsKept(EClipEdgeType end, float left, float view)
    {
        stage.Write("dusk", [Move(0.25f, 1, 8, end)], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(3);
        // After 0.75 s the move that began at 0.25 s is half done: 4 of 8, a view of 40 between 60
        // and 20, and 45 of 90 degrees.
        Assert.Equal((new Vector3(4, 0, 0), 40), (Place, camera.FieldOfView));
        Assert.Equal(45, camera.Transform.EulerAngles.y, 0.01f);
        stage.Frame(7);
        Assert.Equal((new Vector3(left, 0, 0), view), (Place, camera.FieldOfView));
        Assert.False(ControllerRefUtil.IsControlling(camera));
    }

    [Fact]
    public void OneMoveHandsTheCameraOverToTheNext()
    {
        stage.Write("dusk", [Move(0.25f, 1, 8)], [Move(0.75f, 1, 20)]);
        stage.Play("dusk");
        stage.Frame(3);
        var half = Place;
        stage.Frame(2);
        // The first one has ended, and left the camera to the second one, which set out from where it was.
        Assert.Equal(Vector3.Lerp(half, new Vector3(20, 0, 0), 0.5f), Place);
        // The second move ends at 1.75 s and returns to 4, where it set out, not to the 0 where
        // the first one began.
        stage.Frame(3);
        Assert.Equal(half, Place);
    }

    [Fact]
    public void TheGameGetsTheCameraBackAsTheLastCutLeftIt()
    {
        camera.Transform.Position = new Vector3(0, 10, 0);
        var cut = new CutsceneSetCamera { position = new Vector3(0, 2, 0), fFOV = 30 };
        cut.baseProp.time = 0.5f;
        stage.Write("dusk", [Move(0.75f, 1, 8)], [cut], [new CameraLerpGameClip { baseProp = new BaseClipProp { time = 1.5f, duration = 1 } }]);
        stage.Play("dusk");
        stage.Frame(6);
        Assert.Equal(6, Place.x);
        stage.Frame(5);
        // The cut at 0.5 s replaces what the later clips return to, so the camera ends at height 2
        // and not at its earlier 10.
        Assert.Equal(new Vector3(0, 2, 0), Place);
        Assert.Equal(30, camera.FieldOfView, 0.01f);
    }

    [Theory]
    [InlineData(EClipEdgeType.KeepState, false)]
    [InlineData(EClipEdgeType.KeepState, true)]
    [InlineData(EClipEdgeType.KeepClamp, true)]
    public void AfterAStayTheCameraComesAllTheWayBack(EClipEdgeType end, bool isLast)
    {
        var back = new CameraLerpGameClip { baseProp = new BaseClipProp { time = 1.25f, duration = 1 } };
        // With 2.25 the cutscene ends together with the way back; with 4 it plays on after it.
        IDataer[][] tracks = [[Move(0.25f, 0.5f, 8, end)], [back], [new ProbeClip("rest", 0, isLast ? 2.25f : 4)]];
        stage.Write("dusk", tracks);
        stage.Play("dusk");
        stage.Frame(5);
        Assert.Equal(8, Place.x);
        // Steps of 0.3 s go from 2.15 to 2.45 s and so jump over the end at 2.25. The camera must
        // still arrive fully, not stop at nine tenths of the way.
        stage.Frame(4, 0.3f);
        Assert.Equal((0, 60), (Place.x, camera.FieldOfView));
        stage.Frame(2);
        Assert.Equal((0, 60), (Place.x, camera.FieldOfView));
    }

    [Theory]
    [InlineData(0.25f, 0.5f)]
    [InlineData(0.5f, 1)]
    [InlineData(0.75f, 6)]
    public void EachStretchOfAFlightTakesTheSameTime(float progress, float expected)
    {
        stage.Write("dusk", [new CameraPathClip
        {
            baseProp = new BaseClipProp { duration = 4 },
            pathPoints = [Point(0), Point(1), Point(11)],
        }]);
        stage.Play("dusk");
        // Four seconds are 16 frames, and each of the two stretches takes 2 s whatever its length.
        // At 0.75, 12 frames make 3 s, half way from 1 to 11, which is 6.
        stage.Frame((int)(progress * 16));
        Assert.Equal(expected, Place.x, 0.001f);
        Assert.Equal(60, camera.FieldOfView);

        static CameraPathClip.PathPoint Point(float x) => new() { position = new Vector3(x, 0, 0) };
    }

    [Fact]
    public void AShakenCameraStandsStillInAPauseAndComesToRestWhereItWas()
    {
        stage.Write("dusk", [new CameraShakeClip { baseProp = new BaseClipProp { duration = 1 }, shakeIntense = new Vector3(0, 2, 0), shakeHertz = new Vector3(0, 3, 0) }], [new ProbeClip("rest", 0, 2)]);
        var playing = stage.Play("dusk");
        stage.Frame(2);
        var shaken = Place;
        // The angle is 3 times the 0.5 s played, taken as radians.
        Assert.Equal(MathF.Sin(1.5f), shaken.y, 0.001f);
        playing.Pause();
        stage.Frame(2);
        Assert.Equal(shaken, Place);
        playing.Resume();
        stage.Frame(3);
        Assert.Equal(default, Place);
    }

    [Fact]
    public void TheCameraOfAnActorIsMovedInsteadOfTheMainOne()
    {
        var own = CutsceneStage.Actor(5).AddComponent<Camera>();
        // The group finds this camera through the binder of its actor.
        own.GameObject.GetComponent<CutsceneObjectBinder>()!.pCamera = own;
        stage.Write("dusk", 5, [Move(0, 1, 8)]);
        stage.Play("dusk");
        stage.Frame(2);
        Assert.Equal((4, 0), (own.Transform.Position.x, Place.x));
    }

    private static CameraMoveClip Move(float time, float duration, float x, EClipEdgeType end = EClipEdgeType.None) => new()
    {
        baseProp = new BaseClipProp { time = time, duration = duration, endEdgeType = end },
        targetPos = new Vector3(x, 0, 0),
        eulerAngle = new Vector3(0, 90, 0),
        fFOV = 20,
    };
}
