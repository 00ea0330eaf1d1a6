using Xunit;

namespace Brimhold.Engine.Tests;

/// <summary>What the widgets look like, where it matters.</summary>
public class WidgetPictureTests
{
    [Fact]
    public void ABarThatWasHiddenAtFirstIsSeenOnceTheListIsLong()
    {
        using var ui = new UiStage(320, 320);
        var list = WidgetFactory.ScrollView(ui.Canvas.Transform);
        UiStage.Place(list, ui.Canvas.Transform, 0, 0, 320, 320);
        ui.Frame(2);
        Assert.False(list.VerticalBar!.GameObject.ActiveSelf);
        for (var i = 0; i < 9; i++)
            WidgetFactory.Button(list.Content!, $"Troop {i}");
        ui.Frame(3);
        var picture = ui.Stage.Picture();
        Assert.Equal((Color32)WidgetFactory.Raised, picture[305, 40]);
        Assert.Equal((Color32)WidgetFactory.Accent, picture[20, 40]);
        // The last rows are cut off at the viewport's edge.
        Assert.Equal((Color32)WidgetFactory.Sunken, picture[40, 315]);
    }

    [Fact]
    public void CursorAndSelectionLieOnTheText()
    {
        using var ui = new UiStage(320, 100);
        var field = WidgetFactory.InputField(ui.Canvas.Transform);
        UiStage.Place(field, ui.Canvas.Transform, 0, 0, 320, 100);
        field.SelectionColor = Color.Blue;
        field.CursorColor = Color.Red;
        ui.Frame();
        ui.Tap(200, 50);
        ui.Type("MMMM");
        field.SelectionStart = 2;
        ui.Frame();
        var picture = ui.Stage.Picture();

        int firstBlue = 320, lastBlue = 0, red = 0;
        for (var x = 0; x < 320; x++)
        {
            if (picture[x, 50] == new Color32(0, 0, 255, 255))
                (firstBlue, lastBlue) = (System.Math.Min(firstBlue, x), x);
            if (picture[x, 50] == new Color32(255, 0, 0, 255))
                red = x;
        }
        // Two of four equal letters are selected, from the middle of the text to the cursor at its end.
        var end = red - 18;
        Assert.InRange(firstBlue - 18, end / 2 - 2, end / 2 + 2);
        Assert.InRange(red - lastBlue, 1, 4);
        Assert.InRange(end, 60, 140);
    }
}
