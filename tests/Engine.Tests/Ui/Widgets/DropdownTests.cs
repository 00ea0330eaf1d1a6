/*
 * Drives a drop-down with taps, drags and keys on a UiStage and checks its list: where it opens,
 * what closes it, and which clicks and keys it keeps from the rest of the UI. Taps aim at fixed
 * canvas places worked out from the drop-down's rectangle and the row height of 64. A frame
 * follows a tap that opens the list, so that its rows are laid out before they are touched.
 */
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class DropdownTests
{
    [Fact]
    public void TheListOpensOverEverythingAndClosesWithAChoiceOrAClickElsewhere()
    {
        using var ui = new UiStage();
        var dropdown = WidgetFactory.Dropdown(ui.Canvas.Transform, "Axe", "Bow", "Club");
        UiStage.Place(dropdown, ui.Canvas.Transform, 100, 600, 300, 64);
        // Lies under the place where the list opens and under the later click elsewhere, so any
        // touch that passes through the list is counted.
        var below = UiStage.Add<Image>(ui.Canvas, "below", 0, 0, 700, 590).GameObject.AddComponent<Button>();
        var clicks = 0;
        below.Clicked.Add(() => clicks++);
        var chosen = new List<int>();
        dropdown.ValueChanged.Add(chosen.Add);
        ui.Frame();

        ui.Tap(200, 630);
        ui.Frame();
        Assert.True(dropdown.IsOpen);
        // The second of three rows, each 64 high, under the drop-down.
        ui.Tap(200, 600 - 4 - 10 - 64 - 32);
        ui.Frame();
        Assert.Equal([1], chosen);
        Assert.Equal("Bow", dropdown.CaptionLabel!.text);
        Assert.False(dropdown.IsOpen);

        ui.Tap(200, 630);
        ui.Frame();
        // This tap closes the list and is used up by that, although it lands on the button. The
        // same tap with the list closed reaches the button.
        ui.Tap(50, 50);
        ui.Frame();
        Assert.False(dropdown.IsOpen);
        Assert.Equal(0, clicks);
        ui.Tap(50, 50);
        Assert.Equal(1, clicks);

        // Neither a silent change nor clearing the options reports a value, so the one choice from
        // before stays alone in the list.
        dropdown.SetSilently(2);
        dropdown.ClearOptions();
        Assert.Equal("", dropdown.CaptionLabel.text);
        Assert.Single(chosen);
    }

    [Theory]
    [InlineData("nothing")]
    [InlineData("drag a row")]
    [InlineData("drag a row, then the edge")]
    [InlineData("press a row with the right button")]
    public void EscapeClosesTheOpenListOnly(string before)
    {
        using var ui = new UiStage();
        var dropdown = WidgetFactory.Dropdown(ui.Canvas.Transform);
        UiStage.Place(dropdown, ui.Canvas.Transform, 100, 600, 300, 64);
        for (var i = 0; i < 30; i++)
            dropdown.AddOptions([$"{i}"]);
        ui.Frame();
        // Done twice, because the first closing must leave the drop-down in a state from which it
        // opens and closes again.
        for (var time = 0; time < 2; time++)
        {
            ui.Tap(200, 630);
            ui.Frame();
            if (before.StartsWith("drag"))
                ui.Drag(new(200, 400), new(200, 500), 3);
            // Two units inside the left edge of the list, beside the place where the rows are
            // dragged.
            if (before.EndsWith("edge"))
                ui.Drag(new(102, 400), new(102, 450), 3);
            if (before.EndsWith("right button"))
            {
                InputQueue.ButtonDown(1, 200, 400);
                ui.Frame();
                InputQueue.ButtonUp(1, 200, 400);
                ui.Frame();
            }
            Assert.True(dropdown.IsOpen);
            // The list takes the key as it closes. The last press below finds no list open, and
            // there the key is visible to others.
            ui.Press(KeyCode.Escape);
            // Whoever asks later in the frame takes the key for the way back.
            Assert.Equal((false, false), (dropdown.IsOpen, Input.KeyPressed(KeyCode.Escape)));
            ui.Frame();
        }
        ui.Press(KeyCode.Escape);
        Assert.True(Input.KeyPressed(KeyCode.Escape));
    }

    [Fact]
    public void NearTheLowerEdgeTheListOpensUpwardsAtTheChosenOption()
    {
        using var ui = new UiStage();
        var dropdown = WidgetFactory.Dropdown(ui.Canvas.Transform);
        UiStage.Place(dropdown, ui.Canvas.Transform, 100, 100, 300, 64);
        for (var i = 0; i < 30; i++)
            dropdown.AddOptions([$"{i}"]);
        // Set before opening, since the list scrolls to the chosen option when it opens. There are
        // just 100 units below the drop-down, so it opens upwards.
        dropdown.Value = 29;
        ui.Frame();
        ui.Tap(200, 130);
        ui.Frame();
        // The last row stands at the lower edge of the list, right above the drop-down.
        dropdown.Value = 0;
        ui.Tap(200, 164 + 10 + 32);
        Assert.Equal(29, dropdown.Value);
    }
}
