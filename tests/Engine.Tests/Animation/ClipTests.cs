/*
 * Checks where clips come from and what they write when they are sampled directly, without a
 * player. Clips are read from a model built in memory, from authored JSON, or made by Figure;
 * Sample then poses a tree of objects at a given time, and the tests read the values back. The
 * later tests turn to targets that come, go or wake other animation while a clip is in use. Dial
 * and Waker are the components that serve as targets for this.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.CompilerServices;
using System.Text.Json.Nodes;
using Brimhold.Engine.Tests.Assets;
using SharpGLTF.Schema2;
using SharpGLTF.Transforms;
using Xunit;
using Numerics = System.Numerics;

namespace Brimhold.Engine.Tests.Animation;

public sealed class ClipTests
{
    [Fact]
    public void AModelBringsItsClips()
    {
        using var stage = new Stage();
        using var content = new ContentFolder();
        var model = ModelRoot.CreateModel();
        var hips = model.UseScene("Scene").CreateNode("Hips");
        hips.LocalTransform = new AffineTransform(null, null, new Numerics.Vector3(1, 2, 3));
        // A slash separates the steps of a path, so the object is found as "Arm_L" below.
        var arm = hips.CreateNode("Arm/L");
        arm.LocalTransform = new AffineTransform(null, null, Numerics.Vector3.UnitY);
        var turn = model.CreateAnimation("Turn");
        turn.Extras = new JsonObject { ["loop"] = true };
        var quarter = Numerics.Quaternion.CreateFromAxisAngle(Numerics.Vector3.UnitY, Maths.DegToRad * 90);
        // The keys stand far apart, one is told as its negative, and the clip begins late.
        turn.CreateRotationChannel(arm, new Dictionary<float, Numerics.Quaternion> { [1] = Numerics.Quaternion.Identity, [2] = -quarter });
        // The keys run from 1 to 3, so the clip is 2 s long and its time 0 is key time 1. Going 4
        // units in these 2 s matches the apparent speed of 2.
        turn.CreateTranslationChannel(hips, new Dictionary<float, Numerics.Vector3> { [1] = new(1, 2, 3), [2] = new(5, 2, 3), [3] = new(5, 2, 3) });
        turn.CreateScaleChannel(hips, new Dictionary<float, Numerics.Vector3> { [1] = new(1, 1, 1), [3] = new(1, 1, 1) });
        Directory.CreateDirectory(Path.Combine(content.Path, "a"));
        model.SaveGLB(Path.Combine(content.Path, "a/Robot.glb"));

        var bundle = Brimhold.Engine.Assets.OpenLoose(content.Path);
        var clip = bundle.Load<AnimationClip>("Robot/Turn")!;
        Assert.Equal("Turn", clip.Name);
        Assert.Equal(2, clip.Length);
        Assert.True(clip.IsLooping);
        Assert.Equal(2, clip.ApparentSpeed);

        var robot = EngineObject.Copy(bundle.Load<GameObject>("Robot")!);
        // Key time 1.25, a quarter of the way to the second keys: x = 1 + 4 * 0.25 = 2 and a turn
        // of 90 * 0.25 = 22.5 degrees, before mirroring.
        clip.Sample(robot, 0.25f);
        // Mirrored from the model's space into the engine's: x and the sense of turning change.
        var (hipsNow, armNow) = (robot.Transform.Find("Hips")!, robot.Transform.Find("Hips/Arm_L")!);
        Assert.Equal(new Vector3(-2, 2, 3), hipsNow.LocalPosition);
        Assert.Equal(360 - 22.5f, armNow.LocalEulerAngles.y, 2);
        Assert.Equal(Vector3.Up, armNow.LocalPosition);
        // The arm has no more keys after its second; a looping clip starts over.
        clip.Sample(robot, 1.9f);
        Assert.Equal(270, armNow.LocalEulerAngles.y, 2);
        // 4.5 s is two rounds of 2 s and 0.5 s more, half of the quarter turn.
        clip.Sample(robot, 4.5f);
        Assert.Equal(360 - 45, armNow.LocalEulerAngles.y, 2);

        var ended = PoseAndDestroy();
        stage.Frame(2);
        GC.Collect();
        // The clip has posed the destroyed object, yet must not keep it in memory.
        Assert.False(ended.IsAlive);

        // Inlined, the method could leave its local reference on the test's own stack frame and
        // keep the object alive through the collection.
        [MethodImpl(MethodImplOptions.NoInlining)]
        WeakReference PoseAndDestroy()
        {
            var other = EngineObject.Copy(bundle.Load<GameObject>("Robot")!);
            clip.Sample(other, 1);
            EngineObject.DestroyNow(other);
            return new WeakReference(other);
        }
    }

    [Fact]
    public void AuthoredClipsChangeAnyPublicValue()
    {
        using var stage = new Stage();
        using var content = new ContentFolder();
        // Members are named in lower camel case or as declared, and x, y, z stand for the parts of
        // a value. A part without a curve is left as it is. The infinite tangent makes "active"
        // jump at 0.5 instead of blending.
        content.Write("a/Blink.data.json", """
            { "type": "AnimationClip", "fields": {
              "loop": true,
              "tracks": [
                { "component": "CanvasGroup", "member": "alpha", "x": { "keys": [{ "time": 0, "value": 0, "outTangent": 1 }, { "time": 1, "value": 1, "inTangent": 1 }] } },
                { "component": "RectTransform", "member": "anchoredPosition", "y": { "keys": [{ "time": 0, "value": 8 }] } },
                { "component": "RectTransform", "member": "localEulerAngles", "z": { "keys": [{ "time": 0, "value": 30 }] } },
                { "path": "Lamp", "component": "GameObject", "member": "active", "x": { "keys": [{ "time": 0, "value": 0 }, { "time": 0.5, "value": 1, "inTangent": Infinity }] } },
                { "path": "Lamp", "component": "Dial", "member": "Reading", "x": { "keys": [{ "time": 0, "value": 41.7 }] } },
                { "path": "Lamp", "component": "Dial", "member": "Shade", "y": { "keys": [{ "time": 0, "value": 0.5 }] } } ],
              "events": [{ "time": 1, "method": "Plain" }] } }
            """);
        var clip = Brimhold.Engine.Assets.OpenLoose(content.Path).Load<AnimationClip>("Blink")!;
        Assert.Equal(1, clip.Length);
        Assert.Equal("Plain", Assert.Single(clip.Events).method);

        var panel = new GameObject("Panel", typeof(RectTransform), typeof(CanvasGroup));
        var rect = (RectTransform)panel.Transform;
        rect.AnchoredPosition = new Vector2(3, 4);
        var lamp = new GameObject("Lamp");
        lamp.Transform.SetParent(rect, false);
        var dial = lamp.AddComponent<Dial>();
        clip.Sample(panel, 0.4f);
        Assert.Equal(0.4f, panel.GetComponent<CanvasGroup>()!.Alpha, 4);
        // There is a curve for y alone, so x keeps the 3 set above.
        Assert.Equal(new Vector2(3, 8), rect.AnchoredPosition);
        Assert.Equal(30, rect.LocalEulerAngles.z, 3);
        Assert.False(lamp.ActiveSelf);
        // A whole number is rounded, not cut off: 41.7 becomes 42. The lamp is inactive by now and
        // its dial is written all the same.
        Assert.Equal(42, dial.Reading);
        // The y curve drives the second part of a colour, green; the others keep their initial
        // values.
        Assert.Equal(new Color(0.2f, 0.5f, 0.2f, 1), dial.Shade);
        clip.Sample(panel, 0.6f);
        Assert.True(lamp.ActiveSelf);
    }

    [Fact]
    public void AClipMovesTheFiguresPresentParts()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        var clip = Figure.Clip("Wave", false, Figure.Slide("Model/Hand", 0, 8), new ClipTrack { path = "Model", component = "Dial", member = "Reading", x = Curve.Linear(0, 0, 1, 100) });
        var figure = new GameObject("Figure");
        // Neither the hand nor the dial exists yet. The clip has to pass over both, and must find
        // them once the model is there.
        clip.Sample(figure, 0.5f);
        var first = AddModel();
        clip.Sample(figure, 0.5f);
        Assert.Equal((4, 50), Shown(first));

        // A borrowed model goes back to its pool, where it is alive.
        first.SetParent(null, false);
        var second = AddModel();
        clip.Sample(figure, 0.25f);
        // The first model keeps its pose although it is still alive: targets have to be looked up
        // anew when the tree changes, not just when they are destroyed.
        Assert.Equal(((4, 50), (2, 25)), (Shown(first), Shown(second)));

        EngineObject.DestroyNow(second.Find("Hand")!.GameObject);
        EngineObject.DestroyNow(second.GetComponent<Dial>());
        // Samples with both targets gone, which must neither fail nor keep the clip from finding
        // their successors.
        clip.Sample(figure, 0.5f);
        new GameObject("Hand").Transform.SetParent(second, false);
        second.GameObject.AddComponent<Dial>();
        clip.Sample(figure, 0.75f);
        Assert.Equal((6, 75), Shown(second));
        // Only the first look tells what isn't there.
        Assert.Equal(2, log.Lines.Count);

        Transform AddModel()
        {
            var model = Figure.Create("Hand").Transform;
            model.Name = "Model";
            model.GameObject.AddComponent<Dial>();
            model.SetParent(figure.Transform, false);
            return model;
        }

        static (float, int) Shown(Transform model) => (model.Find("Hand")!.LocalPosition.x, model.GetComponent<Dial>()!.Reading);
    }

    [Fact]
    public void AClipMayWakeObjectsThatAnimateOthersAtOnce()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Lamp", "Hand");
        var lamp = figure.Transform.Find("Lamp")!.GameObject;
        // Must come before the Waker is added. On an active object OnEnable would run within
        // AddComponent, while Other is still null.
        lamp.SetActive(false);
        var other = Figure.Create("Hand");
        lamp.AddComponent<Waker>().Other = Figure.Animate(other, Figure.Controller([], [], Figure.Clip("Idle", true, Figure.Slide("Hand", 1, 1)),
            Figure.Clip("Up", true, new ClipTrack { component = "GameObject", member = "active", x = Curve.Linear(0, 1, 1, 1) }, new ClipTrack { path = "Hand", component = "GameObject", member = "active", x = Curve.Linear(0, 0, 1, 0) })));
        var clip = Figure.Clip("Show", false, new ClipTrack { path = "Lamp", component = "GameObject", member = "active", x = Curve.Linear(0, 1, 1, 1) },
            new ClipTrack { path = "Hand", component = "GameObject", member = "active", x = Curve.Linear(0, 1, 1, 1) });
        // Waking the lamp runs a second clip inside this call. The outer one must still reach its
        // own hand afterwards, and not the other figure's, which "Up" turns off.
        clip.Sample(figure, 0);
        Assert.True(lamp.ActiveSelf && figure.Transform.Find("Hand")!.GameObject.ActiveSelf);
        Assert.False(other.Transform.Find("Hand")!.GameObject.ActiveSelf);
    }

    private sealed class Waker : Behaviour
    {
        [NotStored] public Animator? Other;

        protected internal override void OnEnable()
        {
            Other!.Play("Up");
            // Applies the pose within OnEnable rather than in the next frame, which is what nests
            // one clip in another.
            Other.Advance(0);
        }
    }

    /// <summary>
    /// Offers a field and a property, a whole number and a colour, so that clips are tried on both
    /// kinds of member.
    /// </summary>
    public sealed class Dial : Behaviour
    {
        public int Reading;

        public Color Shade { get; set; } = new(0.2f, 0.2f, 0.2f, 1);
    }
}
