using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class UIAdapterTests
{
    [Fact]
    public void OnlyWhatTouchesThePanelsEdgeReachesOverTheNotch()
    {
        using var stage = new RootStage();
        var panel = RootStage.Add("Panel", stage.Root.Transform);
        panel.AnchorMin = new Vector2(0.2f, 0.2f);
        var adapter = panel.GameObject.AddComponent<UIAdapter>();
        Assert.Equal((Vector2.Zero, Vector2.One), (panel.AnchorMin, panel.AnchorMax)); // the whole window is safe

        // As if a tenth was cut off above.
        adapter.oldAnchorMin = adapter.anchorMin;
        panel.AnchorMax = adapter.anchorMax = new Vector2(1, 0.9f);
        var (full, inner) = (RootStage.Add("Full", panel), RootStage.Add("Inner", panel));
        (inner.AnchorMin, inner.AnchorMax) = (new Vector2(0.4f, 0.4f), new Vector2(0.6f, 0.6f));
        foreach (var element in new[] { full, inner })
            element.GameObject.AddComponent<IgnoreUIAdapter>();
        stage.Stage.Frame(2);
        Assert.Equal(Vector2.Zero, full.OffsetMin);
        Assert.Equal(192, full.OffsetMax.y, 0.01f); // a tenth of the 1920 units
        Assert.Equal(0, full.OffsetMax.x);
        Assert.Equal((Vector2.Zero, Vector2.Zero), (inner.OffsetMin, inner.OffsetMax));
    }
}
