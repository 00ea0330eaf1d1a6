/*
 * Drives a TouchCamera, and a TouchPicking on the same object, through queued input on a headless
 * Stage and checks where the view ends up. Input waits in InputQueue until stage.Frame runs, so a
 * test queues, runs frames and then asserts; extra frames let the smoothed motion settle. xUnit
 * makes a new instance for each test, so the constructor's camera, limits and recorded events
 * start afresh. The lists zooms and positions gather what the camera reports, and some tests clear
 * positions midway to count only later reports. Ground positions are compared through GroundPoint
 * and the sixth entry of ViewBound.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public sealed class TouchCameraTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly TouchCamera view;
    private readonly List<float> zooms = [];
    private readonly List<Vector3> positions = [];

    /// <summary>
    /// The camera looks down at 45 degrees from a height of 50, which makes the starting zoom 50 /
    /// sin 45, about 70.7, well inside 20 to 200. The listeners are added after CenterOn, so the
    /// setup leaves no reports in the lists.
    /// </summary>
    public TouchCameraTests()
    {
        var made = new GameObject("Camera", typeof(Camera));
        made.Transform.Position = new Vector3(0, 50, 0);
        made.Transform.Rotation = Quaternion.Euler(45, 0, 0);
        view = made.AddComponent<TouchCamera>();
        (view.ZoomMin, view.ZoomMax) = (20, 200);
        (view.BoundaryMin, view.BoundaryMax) = (new(-100, -100), new(100, 100));
        view.CenterOn(Vector3.Zero);
        view.ZoomChanged.Add(zooms.Add);
        view.PositionChanged.Add(positions.Add);
    }

    public void Dispose() => stage.Dispose();

    private static Vector2 Middle => new(Screen.Width / 2f, Screen.Height / 2f);

    /// <summary>
    /// Ground point under the middle of the view; its y holds the world's z, as in the rest of
    /// ViewBound.
    /// </summary>
    private Vector2 Centre => view.ViewBound()[5];

    private static void Near(Vector3 expected, Vector3 actual, float tolerance = 0.02f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"{expected} expected, {actual} found");

    /// <summary>
    /// Presses, then moves in equal steps with a frame after each one. It leaves the button down,
    /// so a caller that wants the drag to end must queue ButtonUp itself.
    /// </summary>
    private void Drag(Vector2 from, Vector2 to, int frames)
    {
        InputQueue.ButtonDown(0, from.x, from.y);
        stage.Frame();
        for (var i = 1; i <= frames; i++)
        {
            var at = Vector2.Lerp(from, to, i / (float)frames);
            InputQueue.PointerMoved(at.x, at.y);
            stage.Frame();
        }
    }

    [Fact]
    public void TheGroundFollowsTheFingerGlidesOnAndStopsAtTheBorder()
    {
        // Lets a drag pull the centre up to 5 beyond the boundary, which is where the -105.01
        // below comes from.
        view.OverDrag = new Vector2(5, 5);
        var start = new Vector2(200, 400);
        var held = view.GroundPoint(start);
        Drag(start, new Vector2(400, 500), 10);
        // The finger rests here while the view catches up with it, and the rest also takes away
        // the speed that would start a glide.
        stage.Frame(30);
        Assert.True(view.IsDragging);
        // Less the small way before it was a drag.
        Near(held, view.GroundPoint(new Vector2(400, 500) - new Vector2(20, 10)), 0.2f);
        InputQueue.ButtonUp(0, 400, 500);
        stage.Frame(2);
        Assert.False(view.IsGliding);       // the finger had rested

        // Four steps of 15 pixels and a release straight afterwards: the finger is still moving
        // when it lifts, so the view glides. The ground follows the finger to the right, which
        // sends the camera left and makes the velocity negative.
        Drag(new Vector2(300, 600), new Vector2(360, 600), 4);
        InputQueue.ButtonUp(0, 360, 600);
        stage.Frame();
        Assert.True(view.IsGliding && view.GlideVelocity.x < 0);
        var before = Centre.x;
        positions.Clear();
        stage.Frame(200);
        Assert.True(!view.IsGliding && Centre.x < before - 2 && Centre.x > -100);
        // Pairs each report with the next one: x may only fall or stay, so the glide never jerks
        // back.
        Assert.True(positions.Count > 10 && positions.Zip(positions.Skip(1)).All(p => p.Second.x <= p.First.x));

        // However hard somebody flicks, the border holds, but for its margin.
        for (var flick = 0; flick < 6; flick++)
        {
            Drag(new Vector2(100, 600), new Vector2(700, 600), 2);
            InputQueue.ButtonUp(0, 700, 600);
            for (var i = 0; i < 40; i++)
            {
                stage.Frame();
                Assert.InRange(Centre.x, -105.01f, 100);
            }
        }
        // Once nothing pulls any more, the view returns from the margin to the boundary itself.
        stage.Frame(100);
        Assert.Equal(-100, Centre.x, 0.01f);
        Assert.Empty(zooms);

        positions.Clear();
        // Neither this glide velocity nor the following drag to the left, which would carry the
        // centre away from the border, may move the view while CanDrag is off.
        view.GlideVelocity = new Vector2(50, 0);
        view.IsDragging = view.IsPinching = false;
        view.CanDrag = false;
        Drag(new Vector2(300, 600), new Vector2(100, 600), 4);
        Assert.Equal(-100, Centre.x, 0.01f);
    }

    [Fact]
    public void PinchAndWheelZoomWhatIsUnderThemWithinTheLimits()
    {
        view.OverZoom = 5;
        // Off the middle of the screen on purpose: a zoom that merely kept the screen's centre in
        // place would fail the checks on held.
        var middle = Middle + new Vector2(100, -200);
        var held = view.GroundPoint(middle);
        InputQueue.TouchBegan(1, middle.x - 50, middle.y);
        InputQueue.TouchBegan(2, middle.x + 50, middle.y);
        stage.Frame();
        InputQueue.TouchMoved(1, middle.x - 75, middle.y);
        InputQueue.TouchMoved(2, middle.x + 75, middle.y);
        // Read before the queued moves take effect, so this is the zoom the pinch starts from.
        var zoom = view.Zoom;
        stage.Frame(60);
        // The fingers went from 100 to 150 pixels apart, so the distance shrinks by 1.5, from
        // about 70.7 to 47.1.
        Assert.Equal(zoom / 1.5f, view.Zoom, 0.1f);
        Near(held, view.GroundPoint(middle), 0.1f);
        Assert.Equal(view.Zoom, zooms[^1]);

        // Now 600 pixels apart, which would ask for 70.7 / 6, about 11.8. OverZoom lets the view
        // go below the minimum of 20, but no further than 15.
        InputQueue.TouchMoved(1, middle.x - 300, middle.y);
        InputQueue.TouchMoved(2, middle.x + 300, middle.y);
        stage.Frame(60);
        Assert.InRange(view.Zoom, 15, 19.5f);
        InputQueue.TouchEnded(1, middle.x - 300, middle.y);
        InputQueue.TouchEnded(2, middle.x + 300, middle.y);
        stage.Frame(90);
        // With both fingers lifted, the zoom springs back to the minimum.
        Assert.Equal(20, view.Zoom, 0.05f);

        var turns = new List<WheelTurn>();
        view.WheelTurned.Add(turns.Add);
        // The wheel zooms about the pointer, so the pointer has to be in place before the wheel
        // turns.
        InputQueue.PointerMoved(middle.x, middle.y);
        stage.Frame();
        held = view.GroundPoint(middle);
        InputQueue.Wheel(0, -3);
        stage.Frame(60);
        // Three notches away from the ground add 10 each: 20 + 30 = 50.
        Assert.Equal(50, view.Zoom, 0.05f);
        Near(held, view.GroundPoint(middle), 0.05f);
        // One turn of the wheel gives one whole gesture, however many frames the smoothing takes.
        Assert.Equal([GesturePhase.Started, GesturePhase.Updated, GesturePhase.Ended], turns.Select(t => t.Phase));
        InputQueue.Wheel(0, -300);
        stage.Frame(60);
        // A turn this large stops at the maximum of 200.
        Assert.Equal(200, view.Zoom, 0.1f);

        // From far away a notch goes far, from nearby it doesn't.
        (view.WheelZoomsByShare, view.WheelFactor) = (true, 2);
        // Each notch now leaves the same share of the distance, 0.7225 here: 200 becomes 144.5,
        // and 144.5 becomes 104.4.
        foreach (var expected in (float[])[144.5f, 104.4f])
        {
            InputQueue.Wheel(0, 1);
            stage.Frame(60);
            Assert.Equal(expected, view.Zoom, 0.1f);
        }
    }

    /// <summary>
    /// The requests act at once, so there is no stage.Frame in this test.
    /// </summary>
    [Fact]
    public void RequestsPlaceTheCameraAndTellOnlyWhatHasChanged()
    {
        view.Zoom = 100;
        Assert.Equal(100, view.Zoom, 0.01f);
        // Asking for the zoom it already has must not be reported a second time.
        view.Zoom = 100;
        Assert.Single(zooms);
        Near(default, new Vector3(Centre.x, 0, Centre.y));

        view.CenterOn(new Vector3(30, 10, 20));
        // The target lies 10 above the ground, so GroundPoint can't check it; it is projected to
        // the screen instead, and Flat drops the depth.
        Near(new Vector3(Middle.x, Middle.y, 0), Flat(view.GetComponent<Camera>()!.WorldToScreen(new Vector3(30, 10, 20))), 0.5f);
        view.CenterOn(new Vector3(10, 0, 20), new Vector2(100, 900));
        Near(new Vector3(10, 0, 20), view.GroundPoint(new Vector2(100, 900)));
        Assert.Single(zooms);

        // Only computes a position; the camera moves, and the second zoom report comes, when Place
        // is called.
        var position = view.PositionLookingAt(new Vector3(5, 0, 5), 60);
        view.Place(position);
        Assert.Equal(60, view.Zoom, 0.01f);
        Assert.Equal(2, zooms.Count);
        Near(new Vector3(5, 0, 5), view.GroundPoint(Middle));
        // A height that zooming could never reach is left out.
        view.Place(new Vector3(0, 1, -30));
        Near(new Vector3(0, position.y, -30), view.Transform.Position);
        view.IsLocked = true;
        view.Place(position);
        Near(new Vector3(0, position.y, -30), view.Transform.Position);

        var centre = Centre;
        // Tilt works although the camera is still locked. It keeps the zoom and the centre, so the
        // position has to change: the lowest height becomes 20 * sin 60, about 17.3.
        view.Tilt(60);
        Assert.Equal(60, view.Zoom, 0.01f);
        Assert.Equal(60, view.Transform.EulerAngles.x, 0.01f);
        Near(new Vector3(centre.x, centre.y), new Vector3(Centre.x, Centre.y));
        Assert.Equal(20 * MathF.Sin(60 * Maths.DegToRad), view.LowestHeight, 3);

        positions.Clear();
        // ApplyLimits gives a report here, whereas ResetBoundaries adds none while the centre,
        // near (0, 12.4), lies inside the boundary.
        view.ApplyLimits();
        Assert.Single(positions);
        view.ResetBoundaries();
        Assert.Single(positions);
        view.BoundaryMin = new Vector2(40, 50);
        view.ResetBoundaries();
        // Raising the minimum to (40, 50) leaves the centre outside, and ResetBoundaries moves it
        // onto the new corner.
        Near(new Vector3(40, 50), new Vector3(Centre.x, Centre.y));
    }

    [Fact]
    public void TheViewBoundGoesRoundWhatIsSeen()
    {
        var bound = view.ViewBound();
        // The order of the bound: top left, top right, bottom right, bottom left, the first again
        // to close the outline, then the middle.
        var corners = new[] { new Vector2(0, Screen.Height), new(Screen.Width, Screen.Height), new(Screen.Width, 0), new(0, 0), new(0, Screen.Height), Middle };
        for (var i = 0; i < 6; i++)
            Near(view.GroundPoint(corners[i]), new Vector3(bound[i].x, 0, bound[i].y));
        // The view is tilted, so the far edge on the ground is wider than the near one.
        Assert.True(bound[0].x < bound[1].x && bound[0].y > bound[3].y && bound[3].x > bound[0].x);
        // The array is shared between calls, so a caller shouldn't write to it.
        Assert.Same(bound, view.ViewBound());

        // A plane 10 below the ground shows more.
        var below = view.ViewBoundDifference(new Plane(Vector3.Up, 10f));
        Assert.Equal(10, below.Length);
        Assert.Equal(below[0], below[4]);
        // At 45 degrees a ray that falls 10 further also goes 10 further forward.
        Assert.Equal(10, below[5].y, 2);
        for (var i = 0; i < 4; i++)
            Near(new Vector3(bound[i].x + below[i].x, bound[i].y + below[i].y), new Vector3(below[6 + i].x, below[6 + i].y));

        // The area spans x 100 to 400 and y 200 to 600, so its bottom right corner is (400, 200).
        view.ScreenArea = new Rect(100, 200, 300, 400);
        Near(view.GroundPoint(new Vector2(400, 200)), new Vector3(view.ViewBound()[2].x, 0, view.ViewBound()[2].y));

        // Above the horizon there is no ground, but still an answer.
        view.Transform.Rotation = Quaternion.Euler(5, 0, 0);
        Assert.All(view.ViewBound(), p => Assert.True(float.IsFinite(p.x) && float.IsFinite(p.y)));
    }

    [Fact]
    public void ClicksPickAndDragsMoveWhatIsPicked()
    {
        var picking = view.GameObject.AddComponent<TouchPicking>();
        var told = new List<string>();
        picking.Selected = new UiEvent<Transform>();
        picking.Selected.Add(t => told.Add(t.Name));
        picking.SnapUnit = 4;
        BoxCollider house = House("house", new Vector3(1, 0, 1)), mill = House("mill", new Vector3(-20, 0, 0)), rock = House("rock", new Vector3(20, 0, 0));
        // The rock keeps its collider but can't be picked any more, so a click on it clears the
        // selection and Selected isn't told.
        EngineObject.DestroyNow(rock.GetComponent<Pickable>());
        stage.Frame();

        Click(house);
        Click(rock);
        Assert.Empty(picking.Selection);
        Click(house);
        Click(mill);
        // While SelectsSeveral is off, a new pick replaces the old one.
        Assert.Equal([mill], picking.Selection);
        picking.SelectsSeveral = true;
        picking.Select(house);
        Assert.Equal(["house", "house", "mill", "house"], told);

        var centre = Centre;
        var from = ScreenOf(house.Transform.Position);
        // Pulling one selected object takes the other along, and the camera must stay where it is.
        Drag(from, ScreenOf(house.Transform.Position + new Vector3(9, 0, 0)), 8);
        Assert.Equal(centre, Centre);
        // Results land on multiples of SnapUnit: x goes from 1 + 9 = 10 to 12 and z from 1 to 0.
        // The mill goes from -20 + 9 = -11 to -12.
        Near(new Vector3(12, 0, 0), house.Transform.Position);
        Near(new Vector3(-12, 0, 0), mill.Transform.Position);
        stage.Frame();
        EngineObject.DestroyNow(mill.GameObject);
        // A destroyed object drops out of the selection by itself.
        Assert.Equal([house], picking.Selection);

        picking.DeselectAll();
        picking.IsListening = false;
        // Lifts the finger that Drag left down, so that the next click starts from a clean state.
        InputQueue.ButtonUp(0, 0, 0);
        stage.Frame();
        Click(house);
        Assert.Empty(picking.Selection);

        static BoxCollider House(string name, Vector3 place)
        {
            var made = new GameObject(name, typeof(BoxCollider), typeof(Pickable));
            made.Transform.Position = place;
            made.GetComponent<BoxCollider>()!.Size = new Vector3(6, 2, 6);
            return made.GetComponent<BoxCollider>()!;
        }
    }

    private static Vector3 Flat(Vector3 point) => point with { z = 0 };

    private Vector2 ScreenOf(Vector3 place) => (Vector2)view.GetComponent<Camera>()!.WorldToScreen(place);

    /// <summary>
    /// Press and release at the same spot, both queued before a frame runs, so there is no movement
    /// that could make it a drag.
    /// </summary>
    private void Click(Collider collider)
    {
        var at = ScreenOf(collider.Transform.Position);
        InputQueue.ButtonDown(0, at.x, at.y);
        InputQueue.ButtonUp(0, at.x, at.y);
        stage.Frame(2);
    }
}
