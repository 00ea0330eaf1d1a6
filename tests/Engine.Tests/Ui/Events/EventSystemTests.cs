/*
 * Feeds pointer, touch and key input to an event system and compares the calls that handlers got,
 * joined into one text, with the expected order. Probes on the elements write into a static list;
 * the constructor empties it, and EventProbe.Take hands out what has come and starts afresh, so
 * tests also use it to drop calls they don't care about. Input put into InputQueue takes effect
 * with the next Frame, while Tap and Drag can be followed by Take at once. Other tests check
 * raycasts against the rendered picture: the first hit must be the element whose colour is seen at
 * that point.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class EventSystemTests
{
    /// <summary>
    /// The list is static, and xUnit makes a new instance of the class for each test case, so this
    /// runs before each of them and no case sees the calls of another.
    /// </summary>
    public EventSystemTests() => EventProbe.Calls.Clear();

    /// <summary>
    /// Refuses each point, and so takes the rays from the object it sits on and from what lies
    /// below that in the tree.
    /// </summary>
    private sealed class Veto : Behaviour, IRaycastFilter
    {
        public bool Accepts(Vector2 screenPoint, Camera? camera) => false;
    }

    /// <summary>Two elements lie over each other, "upper" later in the tree. What happens between them decides who gets the click.</summary>
    public static readonly TheoryData<string, string> Arrangements = new()
    {
        { "nothing special", "upper" },
        { "upper takes no rays", "lower" },
        { "upper is inactive", "lower" },
        { "upper's group lets rays through", "lower" },
        { "upper's own group ignores the one above that lets rays through", "upper" },
        { "a filter above upper objects", "lower" },
        { "upper is clipped away there", "lower" },
        { "upper is clipped, but the point is inside", "upper" },
        { "lower has a nested canvas with a higher order", "lower" },
        { "lower has a nested canvas without an order of its own", "upper" },
        { "upper has a nested canvas without a raycaster", "lower" },
        { "lower has a nested canvas with the same order as the outer one", "lower" },
        { "lower lies on another screen canvas in front", "lower" },
        { "lower lies on a later screen canvas of the same order", "lower" },
    };

    /// <summary>
    /// Both elements cover the tapped point, and upper would win by its place in the tree. Each
    /// case changes one thing about that, then a tap and the enter key have to agree on who can be
    /// reached.
    /// </summary>
    [Theory, MemberData(nameof(Arrangements))]
    public void AClickReachesWhatIsSeenOnTop(string arrangement, string expected)
    {
        using var ui = new UiStage();
        var lowerHolder = UiStage.Add<RectTransform>(ui.Canvas, "lower holder", 0, 0, 400, 400);
        var upperHolder = UiStage.Add<RectTransform>(ui.Canvas, "upper holder", 0, 0, 400, 400);
        var lower = UiStage.Add<Image>(lowerHolder, "lower", 50, 50, 200, 200);
        var upper = UiStage.Add<Image>(upperHolder, "upper", 50, 50, 200, 200);
        lower.GameObject.AddComponent<EventProbe>();
        upper.GameObject.AddComponent<EventProbe>();
        switch (arrangement)
        {
            case "upper takes no rays":
                upper.RaycastTarget = false;
                break;
            case "upper is inactive":
                upperHolder.GameObject.SetActive(false);
                break;
            case "upper's group lets rays through":
                upperHolder.GameObject.AddComponent<CanvasGroup>().BlocksRaycasts = false;
                break;
            case "upper's own group ignores the one above that lets rays through":
                upperHolder.GameObject.AddComponent<CanvasGroup>().BlocksRaycasts = false;
                // The holder's group lets rays through, but the element's own group no longer
                // listens to it and blocks them again.
                upper.GameObject.AddComponent<CanvasGroup>().IgnoreParentGroups = true;
                break;
            case "a filter above upper objects":
                upperHolder.GameObject.AddComponent<Veto>();
                break;
            case "upper is clipped away there":
                upperHolder.GameObject.AddComponent<RectMask>();
                // Narrowed to 80, the mask no longer covers the tapped point at x = 100.
                upperHolder.SizeDelta = new Vector2(80, 400);
                break;
            case "upper is clipped, but the point is inside":
                upperHolder.GameObject.AddComponent<RectMask>();
                break;
            case "lower has a nested canvas with a higher order":
                // With an order of its own, 1 against the outer canvas's 0, the nested canvas
                // comes in front although it is earlier in the tree.
                MakeNested(lowerHolder, 1).OverrideSorting = true;
                break;
            case "lower has a nested canvas without an order of its own":
                // The number 1 is set here too, but without OverrideSorting it doesn't count, and
                // the tree decides.
                MakeNested(lowerHolder, 1);
                break;
            case "lower has a nested canvas with the same order as the outer one":
                MakeNested(lowerHolder, 0).OverrideSorting = true;
                break;
            case "upper has a nested canvas without a raycaster":
                // The elements below now belong to a canvas that nobody casts rays for, so they
                // are still drawn but can't be hit.
                upperHolder.GameObject.AddComponent<Canvas>();
                break;
            case "lower lies on another screen canvas in front":
            case "lower lies on a later screen canvas of the same order":
                var front = UiStage.MakeCanvas("front", null);
                // Serves both cases: 5 beats the outer canvas, while with an equal 0 the canvas
                // made later has to win.
                front.SortingOrder = arrangement.Contains("same") ? 0 : 5;
                ui.Frame();
                UiStage.Place(lower, front.Transform, 50, 50, 200, 200);
                break;
        }
        ui.Frame();
        // Drops what the frame before may have caused, so that the tap is compared alone.
        EventProbe.Take();
        ui.Tap(100, 100);
        Assert.Equal($"{expected} enter, {expected} down, {expected} up, {expected} click", EventProbe.Take());

        // The enter key presses only what the pointer could press.
        foreach (var element in (Image[])[lower, upper])
        {
            // Selecting causes calls of its own, which the following Take removes before the key
            // is pressed. The element that can't be reached may be selected, yet must not get a
            // submit.
            ui.Events.Select(element.GameObject);
            EventProbe.Take();
            ui.Press(KeyCode.Return);
            Assert.Equal(element.Name == expected ? $"{expected} submit" : "", EventProbe.Take());
        }
    }

    /// <summary>
    /// The order only counts if the caller also sets OverrideSorting. The raycaster is needed
    /// because a nested canvas without one gets no hits for its elements.
    /// </summary>
    private static Canvas MakeNested(RectTransform holder, int order)
    {
        var canvas = holder.GameObject.AddComponent<Canvas>();
        canvas.SortingOrder = order;
        holder.GameObject.AddComponent<GraphicRaycaster>();
        return canvas;
    }

    /// <summary>Screens, canvases before cameras and in the world, and others inside them lie over each other and change.</summary>
    [Fact]
    public void ATouchMeetsWhatThePictureShows()
    {
        using var ui = new UiStage(32, 32);
        // The scenes are random, but the fixed seed repeats them in each run.
        var random = new Random(5);
        var first = new GameObject("eye").AddComponent<Camera>();
        first.Transform.Position = new Vector3(30, -5, 7);
        first.Transform.EulerAngles = new Vector3(10, 40, 0);
        // The copy stands in the same place as the first camera, and because it clears only the
        // depth, it paints over the first one's colours instead of erasing them.
        var second = EngineObject.Copy(first);
        second.ClearMode = CameraClear.Depth;
        var hits = new List<PointerHit>();
        for (var round = 0; round < 100; round++)
        {
            // An element's name is its amount of red.
            var elements = new List<Image>();
            var canvases = new List<Canvas>();
            // Makes eight elements with red from 30 to 240, so the red in the picture names the
            // element that was painted last.
            for (var red = 30; red < 255; red += 30)
            {
                Image made;
                // The first element always needs a canvas of its own, later ones get one in a
                // quarter of the cases. The rest go into any earlier element, half of them with a
                // nested canvas.
                if (elements.Count == 0 || random.Next(4) == 0)
                {
                    var root = UiStage.MakeCanvas($"{red}", random.Next(2) == 0 ? first.Transform : null);
                    root.RenderMode = (CanvasMode)random.Next(3);
                    // Only 10 or 11, so that canvases often share a distance and other rules have
                    // to decide between them.
                    root.PlaneDistance = random.Next(10, 12);
                    // Both cameras see the world; the second one paints over what the first one has seen.
                    root.Camera = root.RenderMode == CanvasMode.World || random.Next(2) == 0 ? second : first;
                    // Puts the canvas straight before the cameras and facing them, which a canvas
                    // in the world needs to be seen at all.
                    root.Transform.Position = first.Transform.Position + first.Transform.Forward * root.PlaneDistance;
                    root.Transform.Rotation = first.Transform.Rotation;
                    made = root.GameObject.AddComponent<Image>();
                    canvases.Add(root);
                }
                else
                {
                    made = UiStage.Add<Image>(elements[random.Next(elements.Count)], $"{red}", 0, 0, 32, 32);
                    if (random.Next(2) == 0)
                        canvases.Add(MakeNested(made.RectTransform, 0));
                }
                made.Color = new Color32((byte)red, 0, 0);
                elements.Add(made);
            }
            for (var step = 0; step < 4; step++)
            {
                // Orders from -1 to 1 give many ties, and two in three canvases use theirs.
                foreach (var canvas in canvases)
                    (canvas.OverrideSorting, canvas.SortingOrder) = (random.Next(3) > 0, random.Next(-1, 2));
                // Switching an element off and on again registers it anew, which mustn't change
                // its place in the order.
                var shownAgain = elements[random.Next(elements.Count)].GameObject;
                shownAgain.SetActive(false);
                shownAgain.SetActive(true);
                ui.Frame();
                ui.Events.Raycast(new PointerEvent { Position = new Vector2(16, 16) }, hits);
                // Pointers count from the lower left and pictures from the upper left, so on a
                // stage 32 high the point (16, 16) is the pixel (16, 31 - 16 = 15).
                Assert.Equal($"{ui.Stage.Picture()[16, 15].r}", hits[0].GameObject!.Name);
            }
            // The canvases have to go before the next round, or they would lie over its elements.
            foreach (var canvas in canvases)
                EngineObject.DestroyNow(canvas.GameObject);
        }
    }

    /// <summary>An overlay camera belongs to the picture of the one below it, whatever has been switched on last.</summary>
    [Fact]
    public void ATouchMeetsTheCameraThatPaintsOverTheOther()
    {
        using var ui = new UiStage(32, 32);
        // Each camera gets a canvas of its own that fills the screen with one colour, so the
        // colour in the picture tells which camera has painted last.
        Camera Add(string name, CameraRole role, Color color, float depth = 0)
        {
            var camera = new GameObject(name).AddComponent<Camera>();
            (camera.Role, camera.Depth) = (role, depth);
            camera.Transform.Position = new Vector3(0, ui.Canvas.Transform.ChildCount, 0);
            var screen = UiStage.MakeCanvas(name, null);
            (screen.RenderMode, screen.Camera) = (CanvasMode.Camera, camera);
            screen.GameObject.AddComponent<Image>().Color = color;
            return camera;
        }
        // The usual number for the order among cameras doesn't count within a stack.
        Camera scene = Add("scene", CameraRole.Base, Color.Red), people = Add("people", CameraRole.Overlay, Color.Green, 5),
            screens = Add("screens", CameraRole.Overlay, Color.Blue), other = Add("other", CameraRole.Base, Color.White, -1);
        // Overlays are painted in the order of this list, so screens comes last and is on top,
        // although people has the higher Depth.
        scene.Stack.AddRange([people, screens]);
        var hits = new List<PointerHit>();
        var seen = new List<string>();
        // Compares the top hit with the pixel at the same point and notes its name, so that the
        // whole sequence can be checked at the end.
        void See()
        {
            ui.Frame();
            ui.Events.Raycast(new PointerEvent { Position = new Vector2(16, 16) }, hits);
            var color = ui.Stage.Picture()[16, 15];
            Assert.Equal((Color32)hits[0].GameObject!.GetComponent<Image>()!.Color, color);
            seen.Add(hits[0].GameObject!.Name);
        }
        See();
        // Off and on again makes scene the camera that was enabled last, and the result must stay
        // the same.
        scene.enabled = false;
        scene.enabled = true;
        See();
        // Now people is the last in the stack and comes to the top.
        scene.Stack.Reverse();
        See();
        // Between base cameras Depth does count: other goes from -1 to 1, above scene's 0, and
        // covers scene together with its whole stack.
        other.Depth = 1;
        See();
        // The overlay moves to the other base camera and is seen again, since that one is painted
        // last.
        other.Stack.Add(screens);
        scene.Stack.Remove(screens);
        See();
        Assert.Equal(["screens", "screens", "people", "other", "screens"], seen);
    }

    [Fact]
    public void ACanvasBeforeACameraGetsItsClicksBelowTheOverlays()
    {
        using var ui = new UiStage();
        var camera = new GameObject("eye").AddComponent<Camera>();
        camera.Transform.Position = new Vector3(30, -5, 7);
        camera.Transform.EulerAngles = new Vector3(10, 40, 0);
        var far = UiStage.MakeCanvas("far", null);
        far.RenderMode = CanvasMode.Camera;
        far.Camera = camera;
        // Even an order of 100 doesn't lift a canvas before a camera above the one that lies over
        // the whole screen.
        far.SortingOrder = 100;
        ui.Frame();
        UiStage.Add<Image>(far, "behind", 0, 0, 300, 300).GameObject.AddComponent<EventProbe>();
        UiStage.Add<Image>(ui.Canvas, "before", 0, 0, 100, 100).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        // The three taps hit both elements, the larger one alone, and a place 10 beyond its edge
        // at 300.
        ui.Tap(50, 50);
        Assert.Contains("before click", EventProbe.Take());
        ui.Tap(200, 200);
        Assert.Contains("behind click", EventProbe.Take());
        ui.Tap(310, 200);
        Assert.DoesNotContain("behind click", EventProbe.Take());
    }

    [Fact]
    public void AnObjectIsEnteredUntilThePointerHasLeftAllThatIsBelowIt()
    {
        using var ui = new UiStage();
        var outer = UiStage.Add<Image>(ui.Canvas, "outer", 0, 0, 300, 100).GameObject.AddComponent<EventProbe>();
        var inner = UiStage.Add<Image>(outer, "inner", 0, 0, 100, 100).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        InputQueue.PointerMoved(50, 50);
        ui.Frame();
        InputQueue.PointerMoved(150, 50);
        ui.Frame();
        // Entering the inner object enters the outer one too, as its parent. Moving on to x = 150
        // leaves only the inner one, so the outer one gets neither an exit nor a second enter.
        Assert.Equal("inner enter, outer enter, inner exit", EventProbe.Take());

        InputQueue.PointerMoved(50, 50);
        ui.Frame();
        // The object under the pointer disappears. It can't be told any more, and the outer one,
        // still under the pointer, must not notice anything.
        EngineObject.DestroyNow(inner.GameObject);
        ui.Frame(2);
        Assert.Equal("inner enter", EventProbe.Take());
        Assert.True(ui.Events.IsPointerOverUi());

        InputQueue.PointerMoved(400, 50);
        ui.Frame();
        Assert.Equal("outer exit", EventProbe.Take());
        Assert.False(ui.Events.IsPointerOverUi());
    }

    [Fact]
    public void ADragStartsBeyondTheThresholdAndTakesTheClickFromWhatLiesInside()
    {
        using var ui = new UiStage();
        // The list listens for drags and the row inside it for clicks, so one press concerns both.
        var list = UiStage.Add<Image>(ui.Canvas, "list", 0, 0, 300, 300).GameObject.AddComponent<DragProbe>();
        UiStage.Add<Image>(list, "row", 0, 0, 300, 100).GameObject.AddComponent<EventProbe>();
        UiStage.Add<Image>(ui.Canvas, "bin", 300, 0, 100, 300).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        InputQueue.PointerMoved(50, 50);
        ui.Frame();
        EventProbe.Take();

        // Eight units are below the threshold: the drag is prepared but never begins, and the row
        // keeps its click.
        ui.Drag(new(50, 50), new(58, 50), 2);
        Assert.Equal("row down, list prepare, row up, row click", EventProbe.Take());

        // Two steps of 150. The first begins the drag, and the row gets its up at that point and
        // no click later. The second brings the pointer over the bin, which gets the drop before
        // the list gets the end.
        ui.Drag(new(50, 50), new(350, 50), 2);
        Assert.Equal(
            "row down, list prepare, list begin, row up, list drag 150, "
            + "row exit, list exit, bin enter, list drag 150, bin drop, list end", EventProbe.Take());
    }

    [Fact]
    public void EachFingerPressesForItself()
    {
        using var ui = new UiStage();
        UiStage.Add<Image>(ui.Canvas, "left", 0, 0, 100, 100).GameObject.AddComponent<EventProbe>();
        UiStage.Add<Image>(ui.Canvas, "right", 100, 0, 100, 100).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        InputQueue.TouchBegan(1, 50, 50);
        InputQueue.TouchBegan(2, 150, 50);
        ui.Frame();
        Assert.True(ui.Events.IsPointerOverUi(2));
        // A cancelled touch ends with up and exit but without a click, while the other finger,
        // lifted in the same frame, does click.
        InputQueue.TouchCancelled(1, 50, 50);
        InputQueue.TouchEnded(2, 150, 50);
        ui.Frame(2);
        Assert.Equal("left enter, left down, right enter, right down, left up, left exit, right up, right click, right exit", EventProbe.Take());
        // A lifted finger is over nothing, unlike a mouse, which stays where it is.
        Assert.False(ui.Events.IsPointerOverUi(2));
    }

    /// <summary>Switches all events off for a moment, as a game does that waits for an answer.</summary>
    private sealed class Lock : Behaviour, IPointerDown, IPointerUp, IBeginDrag
    {
        /// <summary>
        /// Names the one call, "down", "up" or "begin", in which the lock strikes.
        /// </summary>
        public string At = "";

        public void OnPressed(PointerEvent e) => Turn("down");
        public void OnReleased(PointerEvent e) => Turn("up");
        public void OnDragBegan(PointerEvent e) => Turn("begin");

        private void Turn(string at)
        {
            if (at != At)
                return;
            // Disabling the system from within a handler cuts off the press or drag that it is
            // just sending, and it is enabled again before the handler returns.
            var events = EventSystem.Current!;
            events.enabled = false;
            events.enabled = true;
        }
    }

    /// <summary>
    /// What has begun gets its counterpart exactly once. Locked at "down", there is an up but no
    /// drag; locked at "begin", the drag ends without a step or a drop; locked at "up", the drop
    /// and the end still follow, once each.
    /// </summary>
    [Theory]
    [InlineData("down", "down, prepare, up")]
    [InlineData("begin", "down, prepare, begin, up, end")]
    [InlineData("up", "down, prepare, begin, drag, drag, up, drop, end")]
    public void WhatBeginsEndsOnceAlsoWhenAHandlerLocksTheInterface(string at, string expected)
    {
        using var ui = new UiStage();
        var box = UiStage.Add<Image>(ui.Canvas, "box", 0, 0, 300, 100).GameObject;
        box.AddComponent<DragProbe>();
        box.AddComponent<Lock>().At = at;
        ui.Frame();
        ui.Drag(new(50, 50), new(150, 50), 2);
        // The drag covers 100 in two steps, so the probe writes "drag 50" twice. The name and that
        // distance are taken out to leave the bare calls.
        var calls = EventProbe.Take().Replace("box ", "").Replace(" 50", "").Split(", ");
        Assert.Equal(expected, string.Join(", ", Array.FindAll(calls, call => call is not ("enter" or "exit"))));
    }

    [Fact]
    public void AMouseThatIsNudgedDoesNotTakeTheFingersPlace()
    {
        using var ui = new UiStage();
        UiStage.Add<Image>(ui.Canvas, "button", 0, 0, 100, 100).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        InputQueue.TouchBegan(1, 50, 50);
        ui.Frame();
        // The finger is still down, so the mouse's move must neither shift Input.Pointer nor make
        // the button see an exit.
        InputQueue.PointerMoved(300, 300);
        ui.Frame();
        Assert.Equal(new Vector2(50, 50), Input.Pointer);
        InputQueue.TouchEnded(1, 50, 50);
        ui.Frame(2);
        Assert.Equal("button enter, button down, button up, button click, button exit", EventProbe.Take());
    }

    [Fact]
    public void EventsGoToOneObjectOrToTheNearestHandler()
    {
        // A chain of three: the top has a handler, the middle has none and the bottom has one that
        // is disabled.
        using var ui = new UiStage();
        var top = new GameObject("top");
        top.AddComponent<EventProbe>();
        var middle = new GameObject("middle");
        middle.Transform.SetParent(top.Transform);
        var bottom = new GameObject("bottom");
        bottom.Transform.SetParent(middle.Transform);
        bottom.AddComponent<EventProbe>().enabled = false;
        var data = new PointerEvent();

        // Send addresses this one object and reports whether a handler took the event; it doesn't
        // look further up.
        Assert.False(EventKinds.Click.Send(middle, data));
        Assert.False(EventKinds.Click.Send(bottom, data));
        // SendUp skips the disabled handler and the object without one, and returns the object
        // that took the event.
        Assert.Same(top, EventKinds.Click.SendUp(bottom, data));
        // An inactive object still gets what is sent to it directly, which accounts for the second
        // "top click" below.
        top.SetActive(false);
        Assert.True(EventKinds.Click.Send(top, data));
        Assert.Equal("top click, top click", EventProbe.Take());
    }

    [Fact]
    public void OneObjectIsSelectedUntilAPressElsewhere()
    {
        using var ui = new UiStage();
        var chosen = UiStage.Add<Image>(ui.Canvas, "chosen", 0, 0, 100, 100).GameObject;
        chosen.AddComponent<EventProbe>();
        ui.Frame();
        ui.Events.Select(chosen);
        // Selecting the same object again must not send a second select.
        ui.Events.Select(chosen);
        ui.Tap(50, 50);
        Assert.Equal(chosen, ui.Events.Selected);
        // Nothing lies at this point, and a press on nothing clears the selection too. The
        // deselect comes after the exit.
        ui.Tap(300, 300);
        Assert.Null(ui.Events.Selected);
        Assert.Equal("chosen select, chosen enter, chosen down, chosen up, chosen click, chosen exit, chosen deselect", EventProbe.Take());
    }

    [Fact]
    public void GameCodeGetsAllHitsTopmostFirst()
    {
        using var ui = new UiStage();
        for (var i = 0; i < 3; i++)
            UiStage.Add<Image>(ui.Canvas, $"layer {i}", 0, 0, 100, 100);
        ui.Frame();
        // The list starts with an entry in it to show that Raycast empties it before filling it.
        var hits = new List<PointerHit> { default };
        ui.Events.Raycast(new PointerEvent { Position = new Vector2(50, 50) }, hits);
        Assert.Equal(["layer 2", "layer 1", "layer 0"], hits.ConvertAll(h => h.GameObject!.Name));
        Assert.Same(ui.Canvas.GetComponent<GraphicRaycaster>(), Assert.Single(Raycaster.Active));
    }

    [Fact]
    public void ThingsInTheSceneGetEventsBehindTheInterface()
    {
        using var ui = new UiStage();
        var camera = new GameObject("eye").AddComponent<Camera>();
        camera.GameObject.AddComponent<ColliderRaycaster>();
        // The far rock is made first, so the near one is hit for its distance and not for its
        // place in the order of creation.
        foreach (var (name, distance) in new[] { ("far rock", 20f), ("near rock", 10f) })
        {
            var rock = new GameObject(name);
            rock.Transform.Position = new Vector3(0, 0, distance);
            rock.AddComponent<BoxCollider>();
            rock.AddComponent<EventProbe>();
        }
        var centre = new Vector2(Screen.Width / 2f, Screen.Height / 2f);
        ui.Frame();
        ui.Tap(centre.x, centre.y);
        Assert.Contains("near rock click", EventProbe.Take());

        // The panel covers the whole screen, and from now on the same tap has to reach it instead
        // of the rock.
        UiStage.Add<Image>(ui.Canvas, "panel", 0, 0, Screen.Width, Screen.Height).GameObject.AddComponent<EventProbe>();
        ui.Frame();
        ui.Tap(centre.x, centre.y);
        Assert.Contains("panel click", EventProbe.Take());
    }

    [Fact]
    public void AScreenInUseCostsNoMemory()
    {
        using var ui = new UiStage();
        var list = WidgetFactory.ScrollView(ui.Canvas.Transform);
        UiStage.Place(list, ui.Canvas.Transform, 0, 100, 300, 500);
        for (var i = 0; i < 50; i++)
            WidgetFactory.Button(list.Content!, "row");
        var field = WidgetFactory.InputField(ui.Canvas.Transform);
        UiStage.Place(field, ui.Canvas.Transform, 0, 0, 300, 60);
        ui.Frame();
        // The field stays in editing, so its caret and text are at work during the measured frames
        // too.
        field.BeginEditing();
        ui.Type("abc");
        // A first run of the same length lets buffers grow and code be compiled, so that the
        // second, measured one shows the lasting cost alone.
        Use(200);
        Assert.Equal(0, Stage.Allocated(() => Use(200)));

        void Use(int frames)
        {
            // The speed is set anew for each run, so that the list is scrolling while it is
            // measured.
            list.Velocity = new Vector2(0, 500);
            for (var i = 0; i < frames; i++)
            {
                // The pointer wanders over 50 places inside the list, x from 100 to 149, so the
                // rays and the hover state are worked out again in each frame.
                InputQueue.PointerMoved(100 + i % 50, 300);
                ui.Frame();
            }
        }
    }
}
