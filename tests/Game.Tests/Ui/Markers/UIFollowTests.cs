/*
 * Checks marks on a UI canvas that follow points of a 3D scene, and the order in which they cover
 * each other. A point is projected by the scene camera, and the mark must appear at the same pixel
 * through the UI camera; Miss measures the difference. The two cameras differ in place, angle and
 * viewport, so a mix-up of their spaces shows up as a distance. Targets are moved first and a
 * frame is run after that, since the marks are placed during the frame.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A perspective camera looks at the scene, another one at a canvas that hangs before it.</summary>
public sealed class UIFollowTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly Camera scene;
    private readonly Camera ui;
    private readonly RectTransform layer;

    public UIFollowTests()
    {
        scene = new GameObject("Scene camera").AddComponent<Camera>();
        scene.Transform.Position = new Vector3(3, 40, -60);
        scene.Transform.LookAt(Vector3.Zero);
        // The scene fills only a part of the screen, so the offset and size of the viewport count
        // in each projection.
        scene.ViewportRect = new Rect(0.1f, 0.2f, 0.8f, 0.5f);
        ui = new GameObject("UI camera").AddComponent<Camera>();
        ui.Transform.Position = new Vector3(500, 0, 0);
        ui.Transform.EulerAngles = new Vector3(0, 30, 0);
        (stage.Canvas.RenderMode, stage.Canvas.Camera) = (CanvasMode.Camera, ui);
        (GameConfig.Instance.worldCamera, GameConfig.Instance.uiCamera) = (scene, ui);
        // The layer is moved off the origin of the canvas, so a mark's local position differs from
        // its position on the canvas.
        layer = UiStage.Add<RectTransform>(stage.Canvas, "layer", 30, 40, 500, 600);
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    private static Transform AddTarget(float x, float y, float z)
    {
        var made = new GameObject("target").Transform;
        made.Position = new Vector3(x, y, z);
        return made;
    }

    private UIFollow AddMark() => UiStage.Add<RectTransform>(layer, "mark", 0, 0, 20, 20).GameObject.AddComponent<UIFollow>();

    /// <summary>How far the mark is from where the scene's camera shows the point, in pixels.</summary>
    private float Miss(UIFollow mark, Vector3 point)
    {
        var (is_, wanted) = (ui.WorldToScreen(mark.Transform.Position), scene.WorldToScreen(point));
        // The larger of the two differences is taken, so a limit on it holds for x and y alike.
        return MathF.Max(MathF.Abs(is_.x - wanted.x), MathF.Abs(is_.y - wanted.y));
    }

    [Fact]
    public void AMarkIsWhereItsTargetIsSeenInTheSameFrame()
    {
        var (mark, target) = (AddMark(), AddTarget(5, 0, 8));
        UIFollow.SetUIFollow(mark.GameObject, target, false, false);
        for (var i = 0; i < 5; i++)
        {
            // Target and camera both move before the single frame. A mark placed from the values
            // of the frame before would miss by more than 0.05 pixels.
            target.Position += new Vector3(1.7f, 0.2f, -3);
            scene.Transform.Position += new Vector3(-1, 0, 0.5f);
            stage.Frame();
            Assert.InRange(Miss(mark, target.Position), 0, 0.05f);
        }

        // Its height and its place to the side may come from two points.
        mark.SetFollowTargetWithBothOffset(target, 0, 3, 0, 4, 0, 0, false, false);
        stage.Frame();
        var seen = ui.WorldToScreen(mark.Transform.Position);
        Assert.Equal(scene.WorldToScreen(target.Position + new Vector3(4, 0, 0)).x, seen.x, 0.05f);
        Assert.Equal(scene.WorldToScreen(target.Position + new Vector3(0, 3, 0)).y, seen.y, 0.05f);

        mark.SetFollowPos(-4, 1, 2);
        stage.Frame();
        Assert.InRange(Miss(mark, new Vector3(-4, 1, 2)), 0, 0.05f);

        // A target that is gone leaves its mark where it was.
        mark.SetFollowTarget(target, false, false);
        stage.Frame();
        var last = mark.Transform.LocalPosition;
        EngineObject.DestroyNow(target.GameObject);
        // The camera moves as well, so a mark that still followed the last known point would
        // change its place.
        scene.Transform.Position = default;
        stage.Frame();
        Assert.Equal(last, mark.Transform.LocalPosition);
    }

    [Fact]
    public void MarksOfNearerTargetsCoverThoseOfFartherOnes()
    {
        // The camera stands at z = -60, so a smaller z is nearer.
        var targets = new[] { 10f, 5, 7, 30, -2 }.Select(z => AddTarget(0, 0, z)).ToArray();
        var marks = targets.Select(_ => AddMark()).ToArray();
        int[] Orders() => marks.Select(m => m.GetComponent<Canvas>()!.SortingOrder).ToArray();
        UIFollow.SetUIFollow(marks[0].GameObject, targets[0], true, true);
        // The first mark gets its order at once, without a frame. The last argument switches its
        // raycaster on.
        Assert.Equal((4001, true), (marks[0].GetComponent<Canvas>()!.SortingOrder, marks[0].GetComponent<GraphicRaycaster>()!.enabled));
        for (var i = 1; i < marks.Length; i++)
            UIFollow.SetUIFollow(marks[i].GameObject, targets[i], true, false);
        stage.Frame(2);
        // Orders go up from 4001, beginning with the farthest target: z = 30 gets 4001, then 10, 7
        // and 5, and -2 gets 4005.
        Assert.Equal([4002, 4004, 4003, 4001, 4005], Orders());

        targets[4].Position = new Vector3(0, 0, 20);
        targets[3].Position = default;
        stage.Frame(2);
        // The target at z = 20 is now the farthest and the one at 0 the nearest, so the last two
        // marks change places.
        Assert.Equal([4002, 4004, 4003, 4005, 4001], Orders());

        marks[0].Clear();
        Assert.Equal((false, false), (UIFollowManager.Instance.HasFollow(marks[0].GetId()), marks[0].GetComponent<GraphicRaycaster>()!.enabled));
        EngineObject.DestroyNow(marks[4].GameObject);
        stage.Frame(2);
        // Three marks are left, with targets at 5, 7 and 0. They are numbered from 4001 again
        // without gaps, and the slice skips the cleared and the destroyed mark.
        Assert.Equal([4002, 4001, 4003], Orders()[1..4]);
    }
}
