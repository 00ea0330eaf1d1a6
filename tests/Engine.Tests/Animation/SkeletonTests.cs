/*
 * Checks that a SkeletonGraphic plays, blends, freezes and hides a two-boned arm, judged by the
 * pixels it draws. The arm is loaded from JSON with a small sprite as its hand, and three points
 * of the picture tell where the hand is. The steps build on each other: every pose starts from
 * what the frames before it left.
 */
using System.Linq;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Engine.Tests.Ui;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class SkeletonTests
{
    /// <summary>An arm of two bones that points right; "Wave" turns the upper one up, and with it the lower.</summary>
    private const string Arm = """
        { "type": "SkeletonData", "fields": {
          "bones": [{ "name": "Upper" }, { "name": "Lower", "parent": "Upper", "position": { "x": 30, "y": 0 } }],
          "parts": [{ "name": "Hand", "bone": "Lower", "sprite": { "asset": "Spot" }, "scale": { "x": 2, "y": 2 }, "color": "#00FF00" }],
          "animations": [
            { "name": "Wave", "length": 2, "tracks": [{ "bone": "Upper", "rotation": { "keys": [{ "time": 0, "value": 90 }] } }] },
            { "name": "Hide", "length": 1, "tracks": [{ "part": "Hand", "alpha": { "keys": [{ "time": 0, "value": 0 }] } }] } ] } }
        """;

    [Fact]
    public void AFigureMovesMixesAndStands()
    {
        using var stage = new Stage(100, 100);
        using var content = new ContentFolder();
        content.Write("a/Spot.png", ContentFolder.Png(5, 5));
        content.Write("a/Arm.data.json", Arm);
        var data = Brimhold.Engine.Assets.OpenLoose(content.Path).Load<SkeletonData>("Arm")!;
        Assert.Equal([("Wave", 2f), ("Hide", 1f)], data.Animations.Select(a => (a.name, a.length)));

        var graphic = UiBuilder.Add<SkeletonGraphic>(UiBuilder.Canvas());
        graphic.Data = data;
        // The upper bone sits in the middle, at (50, 50), and the hand 30 away from it: at (80,
        // 50) at rest, at (50, 20) turned up by 90 degrees, and halfway at 45 degrees near (71,
        // 29), as 30 * 0.707 is about 21. Rows count downwards.
        bool[] Seen()
        {
            var picture = stage.Picture();
            return [picture[80, 50].g > 100, picture[71, 29].g > 100, picture[50, 20].g > 100];
        }
        stage.Frame();
        Assert.Equal([true, false, false], Seen());

        Assert.True(graphic.Play("Wave"));
        // An unknown name is refused and leaves "Wave" playing, as the next picture shows.
        Assert.False(graphic.Play("Dance"));
        stage.Frame();
        Assert.Equal([false, false, true], Seen());

        graphic.PlayNothing(1);
        // Half of the 1 s fade back to the rest pose.
        stage.Frame(2, 0.25f);
        Assert.Equal([false, true, false], Seen());
        graphic.Frozen = true;
        // 2 s would be more than enough to finish the fade, so the hand stays put only if freezing
        // halts it too.
        stage.Frame(8, 0.25f);
        Assert.Equal([false, true, false], Seen());
        graphic.Frozen = false;
        stage.Frame(2, 0.25f);
        Assert.Equal([true, false, false], Seen());

        graphic.Play("Hide");
        stage.Frame();
        Assert.Equal([false, false, false], Seen());
    }
}
