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

    /// <summary>Only who steers with keys needs to see what the enter key would press.</summary>
    [Fact]
    public void ARingShowsWhatTheArrowKeysHaveSelected()
    {
        using var ui = new UiStage(300, 200);
        var list = UiStage.Add<RectMask>(ui.Canvas, "list", 0, 0, 300, 100);
        Button Add(string name, float x) => UiStage.Add<Image>(list, name, x, 40, 100, 80).GameObject.AddComponent<Button>();
        Button left = Add("left", 20), right = Add("right", 260);
        right.Transform.LocalScale = new Vector3(-1, 1, 1); // as an arrow back may be a mirrored one
        left.TargetGraphic!.Color = right.TargetGraphic!.Color = Color.Blue;

        left.Select(); // as a script does
        Assert.Equal("", Marked());
        ui.Press(KeyCode.Right);
        Assert.Equal("right", Marked());
        var copy = EngineObject.Copy(right.GameObject, list.Transform);
        right.GameObject.SetActive(false);
        Assert.Equal("", Marked());
        EngineObject.DestroyNow(copy);
        right.GameObject.SetActive(true);

        left.Select();
        ui.Press(KeyCode.Left); // where there is nothing else
        Assert.Equal("left", Marked());
        right.Select();
        Assert.Equal("right", Marked());
        var panel = UiStage.Add<Image>(ui.Canvas, "panel", 180, 0, 100, 200);
        panel.Color = Color.Blue;
        Assert.Equal("", Marked());
        EngineObject.DestroyNow(panel.GameObject);
        Assert.Equal("right", Marked());
        InputQueue.PointerMoved(5, 5);
        Assert.Equal("", Marked());
        ui.Press(KeyCode.Left);
        Assert.Equal("left", Marked());
        ui.Tap(5, 5);
        Assert.Equal("", Marked());

        string Marked()
        {
            ui.Frame();
            var picture = ui.Stage.Picture();
            bool IsWhite(int x, int y) => picture[x, 199 - y] == new Color32(255, 255, 255);
            // The upper line lies where the list ends, not where the buttons would.
            return (IsWhite(18, 70) && IsWhite(70, 98) ? "left" : "") + (IsWhite(158, 70) && IsWhite(210, 98) ? "right" : "");
        }
    }
}
