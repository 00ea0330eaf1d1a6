/*
 * Drives the click, long press and drag listeners with queued pointer input and frames of known
 * length. Handlers write what they get into one list, the click sound does so through a Lua
 * function, and Take returns the list and empties it. As a result the checks cover the order of
 * sounds and handlers as well as their number. Each test begins with a new stage and script host,
 * but the event manager is shared and has to be emptied afterwards.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Ui;

public sealed class ClickListenerTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly LuaHost host = new();
    private readonly List<string> heard = [];

    public ClickListenerTests()
    {
        host.Set("hear", (Action<string>)heard.Add);
        // The assertion inside makes sure that the sound event passes no arguments to its
        // function.
        var sound = (LuaFunction)host.Run("return function(...) assert(select('#', ...) == 0) hear('sound') end", "test")[0]!;
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.CommonButtonClick, sound);
        // The first moments after the start are too close to a last click at time 0.
        stage.Frame(2, 0.2f);
    }

    public void Dispose()
    {
        // The manager still holds a function of the host, so it lets go of it before the host is
        // disposed.
        LuaEventMgr.Instance.Destroy();
        host.Dispose();
        stage.Dispose();
    }

    private GameObject AddImage(string name, Component? parent = null, float width = 50)
    {
        var image = UiStage.Add<Image>(parent ?? stage.Canvas, name, 100, 100, width, 50);
        // A frame of no length, so that adding elements doesn't shift the times between clicks.
        stage.Frame(1, 0); // lays it out
        return image.GameObject;
    }

    private BaseEventDelegate Hear(string what) => (transform, _) => heard.Add($"{transform.Name} {what}");

    private string Take()
    {
        var text = string.Join(", ", heard);
        heard.Clear();
        return text;
    }

    /// <summary>Takes 30 ms, of which the click comes at the end.</summary>
    private void Tap(float x = 110)
    {
        InputQueue.ButtonDown(0, x, 110);
        stage.Frame(1, 0.01f);
        InputQueue.ButtonUp(0, x, 110);
        stage.Frame(2, 0.01f);
    }

    [Fact]
    public void ClicksInQuickSuccessionAreDoubleClicks()
    {
        var button = AddImage("button");
        ClickListenerHelper.AddClick(button, Hear("click"), false, 0.1f);
        ClickListenerHelper.AddDoubleClick(button, Hear("double"), false);

        Tap();
        Tap();
        Tap(); // 60 ms after the single click: that one counts, not the double one
        Assert.Equal("sound, button click, button double, button double", Take());
        // The next click comes 60 + 50 + 30 = 140 ms after the single one, beyond the limit of 0.1
        // s, but only 80 ms after the last double one. It is single because time counts from the
        // single click.
        stage.Frame(1, 0.05f);
        Tap();
        Assert.Equal("sound, button click", Take());

        // The tag silences the sound only; the handler is still called.
        button.Tag = "MuteClickSound";
        stage.Frame(1, 0.1f);
        Tap();
        Assert.Equal("button click", Take());
    }

    [Fact]
    public void ALongPressIsReportedWhileItLasts()
    {
        var button = AddImage("button");
        LongPressDelegate Time(string what) => (_, time) => heard.Add($"{what} {time.ToString("0.0", CultureInfo.InvariantCulture)}");
        ClickListenerHelper.AddPointerDown(button, Hear("down"), false, true);
        ClickListenerHelper.AddPointerUp(button, Hear("up"));
        ClickListenerHelper.AddLongPressDown(button, Time("long"));
        ClickListenerHelper.AddLongPressHold(button, Time("hold"));
        ClickListenerHelper.AddLongPressUp(button, Time("end"));

        InputQueue.ButtonDown(0, 110, 110);
        stage.Frame();
        Assert.Equal("sound, button down", Take());
        // Nine frames make 0.5625 s, which isn't long enough yet. Steps of 1/16 s add up without
        // rounding errors.
        stage.Frame(9, 0.0625f);
        Assert.Equal("", Take());
        stage.Frame(5, 0.0625f);
        // The tenth frame reaches 0.625 s and starts the long press. A hold reports the time since
        // the last one: first the whole 0.625, then 0.125 for every two frames.
        Assert.Equal("long 0.6, hold 0.6, hold 0.1, hold 0.1", Take());
        InputQueue.ButtonUp(0, 110, 110);
        stage.Frame(1, 0.0625f);
        // Fifteen frames are 0.9375 s in total, and the end of the long press is told before the
        // release.
        Assert.Equal("end 0.9, button up", Take());

        // A short press afterwards isn't a long one any more.
        Tap();
        Assert.Equal("sound, button down, button up", Take());
    }

    [Fact]
    public void AClickIsPassedToTheElementBelow()
    {
        var lowest = AddImage("lowest");
        var below = AddImage("below", width: 120);
        // All three start at x 100, and the later ones lie on top. The veil reaches to 300 and the
        // one below to 220, so at 250 only the veil is hit.
        var veil = AddImage("veil", width: 200);
        ClickListenerHelper.AddClick(lowest, Hear("click"), false, 0);
        ClickListenerHelper.AddClick(below, Hear("click"), false, 0);
        var onVeil = Hear("click");
        ClickListenerHelper.AddClick(veil, onVeil, true, 0);

        Tap();
        // The veil passes the click on, but the element below doesn't, so the lowest one hears
        // nothing.
        Assert.Equal("sound, veil click, sound, below click", Take());
        Tap(250); // nothing below
        Assert.Equal("sound, veil click", Take());
        // The middle of the veil is at x 200, which still lies over the element below.
        EventSystem.Current!.Submit(veil); // a key presses its middle
        Assert.Equal("sound, veil click, sound, below click", Take());

        ClickListenerHelper.RemoveClick(veil, onVeil, true);
        Tap();
        // The veil has no handler left but still covers the others, so nothing is passed down.
        Assert.Equal("", Take());
    }

    [Fact]
    public void AClickDoesNotComeBackToTheListenerThatPassesItOn()
    {
        // The listener's object draws nothing itself: its child is hit, and the way up from there leads to the listener again.
        var panel = UiStage.Add<RectTransform>(stage.Canvas, "panel", 0, 0, 10, 10).GameObject;
        AddImage("picture", panel.Transform);
        ClickListenerHelper.AddClick(panel, Hear("click"), true, 0);

        Tap();

        Assert.Equal("sound, panel click", Take());
    }

    [Fact]
    public void ScriptsAddAndRemoveTheirHandlers()
    {
        host.AddAssembly(typeof(ClickListener).Assembly);
        host.AddAssembly(typeof(GameObject).Assembly);
        host.Set("button", AddImage("button"));
        host.Run("""
            function onClick(node, event) hear(node.Name .. ' ' .. event.Position.x) end
            cs.ClickListenerHelper.AddClick(button, onClick, false, 0)
            cs.DragListenerHelper.AddDrag(button, function(node, event) hear('drag') end)
            """, "test");

        Tap();
        Assert.Equal("sound, button 110.0", Take());
        // The script hands over the same function again, and it has to match the handler made from
        // it when it was added.
        host.Run("cs.ClickListenerHelper.RemoveClick(button, onClick, false)", "test");
        Tap();
        Assert.Equal("", Take());
        stage.Drag(new Vector2(110, 110), new Vector2(140, 110), 2);
        // The drag may be reported in several frames, so repeats are dropped; Single fails if
        // anything else was heard.
        Assert.Equal("drag", heard.Distinct().Single());
    }
}
