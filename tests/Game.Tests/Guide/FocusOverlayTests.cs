using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Guide;
using Quarn.Modular.UI;
using Xunit;

namespace Brimhold.Game.Tests.Guide;

public sealed class FocusOverlayTests : IDisposable
{
    private readonly UiStage ui = new(400, 400);
    private readonly List<string> heard = [];
    private readonly Image target;

    public FocusOverlayTests()
    {
        new GameObject("Root", typeof(RectTransform)).AddComponent<UIRoot>();
        target = Button("Target", 100);
        Button("Other", 300);
        // Clicks within a tenth of a second are one, also after the start.
        ui.Frame(10);
    }

    public void Dispose() => ui.Dispose();

    [Fact]
    public void OnlyTheTargetOfAForcedFocusIsTouched()
    {
        var mask = Mask(1);
        ui.Tap(320, 110);
        ui.Tap(120, 110);
        ui.Frame();
        Assert.Equal(["dark", "Target", "hole 0 True"], heard);
        // Until there is another target, nothing is.
        ui.Tap(320, 110);
        Assert.Equal(["dark"], heard[3..]);
        mask.FocusOn(target.RectTransform, 2, 1);
        ui.Drag(new Vector2(120, 110), new Vector2(200, 300), 3);
        Assert.Equal(4, heard.Count);
    }

    [Theory]
    [InlineData(false, "hole 1 True")]
    [InlineData(true, "hole 1 False")]
    public void AnyTouchEndsAWeakFocus(bool isGone, string told)
    {
        Mask(0);
        if (isGone)
            EngineObject.DestroyNow(target.GameObject);
        ui.Tap(120, 110);
        ui.Frame();
        Assert.Equal(told, heard[^1]);
        ui.Tap(320, 110);
        Assert.Contains("Other", heard);
    }

    [Fact]
    public void SeveralTargetsCanBeTouched()
    {
        var focus = Cover<MultiUIFocus>();
        var second = Button("Second", 200);
        focus.Transform.SetAsLastSibling();
        focus.HoleClick = name => heard.Add("hole " + name);
        focus.FocusOn([target.RectTransform, second.RectTransform], 1, 300, null, true);
        ui.Frame();
        ui.Tap(320, 110);
        ui.Tap(120, 110);
        ui.Tap(220, 110);
        Assert.Equal(["Target", "hole Target", "Second", "hole Second"], heard);
        EngineObject.DestroyNow(target.GameObject);
        EngineObject.DestroyNow(second.GameObject);
        ui.Tap(320, 110);
        Assert.Equal("Other", heard[^1]);
    }

    private GuideMask Mask(int type)
    {
        var mask = Cover<GuideMask>();
        mask.FocusOn(target.RectTransform, 2, type);
        mask.HoleClick = (kind, onTarget) => heard.Add($"hole {kind} {onTarget}");
        mask.BlackAreaClick = () => heard.Add("dark");
        ui.Frame();
        return mask;
    }

    private T Cover<T>() where T : UINode => UiStage.Add<Image>(ui.Canvas, "Cover", 0, 0, 400, 400).GameObject.AddComponent<T>();

    private Image Button(string name, float x)
    {
        var button = UiStage.Add<Image>(ui.Canvas, name, x, 90, 40, 40);
        button.GameObject.AddComponent<Button>().Clicked.Add(() => heard.Add(name));
        return button;
    }
}
