/*
 * Checks a marker that stands behind a unit, seen from its target, with a line of a set length
 * between marker and unit. The world camera looks straight down, so world x goes right and world z
 * goes up the screen, and the UI camera shows one canvas unit as one pixel. Tests set the unit and
 * target, run frames while the line grows or turns, and compare places measured from the middle of
 * the canvas.
 */
using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>A unit is seen from above in the middle of the screen; one unit of the world is ten pixels.</summary>
public sealed class UnitTrackerTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly Transform unit = new GameObject("unit").Transform, target = new GameObject("target").Transform;
    private readonly CanvasGroup group;
    private readonly RectTransform icon, line;
    private readonly UnitTrackerUI marker;

    public UnitTrackerTests()
    {
        // Half the view is a twentieth of the screen height in world units, which makes ten pixels
        // for each unit.
        GameConfig.Instance.worldCamera = AddCamera(Screen.Height / 20f);
        GameConfig.Instance.worldCamera.Transform.Position = new Vector3(0, 50, 0);
        GameConfig.Instance.worldCamera.Transform.EulerAngles = new Vector3(90, 0, 0);
        GameConfig.Instance.uiCamera = AddCamera(Screen.Height / 2f);
        (stage.Canvas.RenderMode, stage.Canvas.Camera) = (CanvasMode.Camera, GameConfig.Instance.uiCamera);

        group = UiStage.Add<CanvasGroup>(stage.Canvas, "marker", 0, 0, 400, 400);
        Middle(group);
        icon = Middle(UiStage.Add<Image>(group, "icon", 0, 0, 40, 40));
        line = Middle(UiStage.Add<Image>(group, "line", 0, 0, 100, 4));
        // Kept inactive until the three references are set, so the component doesn't become active
        // without them.
        group.GameObject.SetActive(false);
        marker = group.GameObject.AddComponent<UnitTrackerUI>();
        (marker.canvasRectTransform, marker.unitHeadIcon, marker.lineImage) = ((RectTransform)group.Transform, icon, line.GetComponent<Image>());
        group.GameObject.SetActive(true);
        target.Position = new Vector3(20, 0, 0);
        stage.Frame();
    }

    public void Dispose() => stage.Dispose();

    private static Camera AddCamera(float size)
    {
        var made = new GameObject("Camera").AddComponent<Camera>();
        (made.Orthographic, made.OrthographicSize) = (true, size);
        return made;
    }

    private static RectTransform Middle(Component element)
    {
        var rect = (RectTransform)element.Transform;
        // With anchors and pivot in the middle, an anchored position of (0, 0) is the spot where
        // the world's origin is seen.
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0.5f, 0.5f);
        rect.AnchoredPosition = default;
        return rect;
    }

    private void AssertAt(float x, float y, float length)
    {
        Assert.InRange((icon.AnchoredPosition - new Vector2(x, y)).Length, 0, 0.05f);
        // The line shares the place of the icon, so its length and direction alone take it to the
        // unit.
        Assert.Equal(icon.AnchoredPosition, line.AnchoredPosition);
        Assert.Equal(length, line.SizeDelta.x, 0.05f);
    }

    [Fact]
    public void TheIconStandsBehindItsUnitAndFollowsIt()
    {
        marker.SetTrackerModel(unit, target);
        // The marker starts invisible and without a length, before any frame has run.
        Assert.Equal((0, 0), (group.Alpha, line.SizeDelta.x));
        stage.Frame();
        // The target is to the right, so the icon goes left. One frame brings half of the full 210
        // pixels.
        AssertAt(-105, 0, 105);
        stage.Frame(40);
        AssertAt(-210, 0, 210);
        Assert.Equal(1, group.Alpha);
        unit.Position = new Vector3(4, 0, 7);
        target.Position = new Vector3(4, 0, 20);
        stage.Frame();
        // The unit is seen at (40, 70) with its target above it, so the icon hangs 210 pixels
        // below.
        AssertAt(40, 70 - 210, 210);
        // The line points away from the target, from the unit to the icon.
        Assert.InRange(Vector3.Distance(line.Right, new Vector3(0, -1, 0)), 0, 0.001f);

        var other = new GameObject("other").Transform;
        other.Position = new Vector3(-9, 0, 7);
        marker.SetLineLength(100);
        marker.ChangeTarget(other);
        stage.Frame(40);
        AssertAt(140, 70, 100);
        // The way from unit to target is 13 units to the left. Turned to the right it is 13 up,
        // and added to the target it puts the aim at (-9, 20), up and left of the unit. The icon
        // goes the other way, 100 / √2 = 70.71 on each axis.
        marker.SetRotation(90);
        stage.Frame();
        // The aim is now the target with the way there turned to the right, which is up the screen.
        AssertAt(40 + 70.71f, 70 - 70.71f, 100);
        marker.ChangeTarget(null);
        stage.Frame();
        // Without a target the icon stands on its unit and the line has no length.
        AssertAt(40, 70, 0);
        EngineObject.DestroyNow(unit.GameObject);
        stage.Frame();
        // When the unit is gone the marker keeps its last place.
        AssertAt(40, 70, 0);
    }

    [Fact]
    public void AMarkerThatIsHiddenStaysHidden()
    {
        marker.SetTrackerModel(unit, target);
        stage.Frame(5);
        // The marker was set only five frames ago, so its own fade to 1 must not bring it back
        // after this call.
        marker.SetCanvasGroupAlpha(0, true);
        stage.Frame(60);
        Assert.Equal(0, group.Alpha);
        marker.SetCanvasGroupAlpha(1, false);
        stage.Frame(60);
        Assert.Equal(1, group.Alpha);
    }
}
