using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Xunit;

namespace Brimhold.Game.Tests.Effects;

public sealed class EffectFadeTests
{
    private static EffectFade Make(Action<EffectFade> author, params Type[] components)
    {
        var made = new GameObject("effect", components);
        made.SetActive(false);
        var fade = made.AddComponent<EffectFade>();
        author(fade);
        return fade;
    }

    [Fact]
    public void EachPartFollowsItsCurveAndTheEndIsToldOnce()
    {
        using var stage = new Stage();
        var fade = Make(f =>
        {
            f._targetType = TargetType.UI;
            f._alphaFadeInCurve = Curve.Linear(0, 0, 0.5f, 2);
            f._isScaleFadeInSeparateAxes = true;
            f._scaleFadeInXCurve = Curve.Linear(0, 1, 1, 3);
            f._scaleFadeInYCurve = Curve.Linear(0, 1, 0.25f, 2);
            f._alphaFadeOutCurve = Curve.Linear(0, 1, 0.25f, -1);
            f._scaleFadeInZCurve = new Curve(new CurveKey(0, 9));
        }, typeof(RectTransform));
        var (ins, outs) = (0, 0);
        fade.SetFadeInCallback(() => ins++);
        fade.SetFadeOutCallback(() => outs++);
        fade.GameObject.SetActive(true);
        var group = fade.GetComponent<CanvasGroup>()!;
        Assert.Equal(0, group.Alpha);
        stage.Frame(1, 0.125f);
        Assert.Equal((0.5f, new Vector3(1.25f, 1.5f, 1)), (group.Alpha, fade.Transform.LocalScale));
        stage.Frame(5, 0.125f);
        Assert.Equal((1f, new Vector3(2.5f, 2, 1), 0), (group.Alpha, fade.Transform.LocalScale, ins));
        stage.Frame(4, 0.125f);
        Assert.Equal((new Vector3(3, 2, 1), 1), (fade.Transform.LocalScale, ins));
        fade.PlayFadeOut();
        stage.Frame(4, 0.125f);
        Assert.Equal((0f, 1, 1), (group.Alpha, ins, outs));

        // Shown again, it begins as it was made.
        fade.GameObject.SetActive(false);
        fade.GameObject.SetActive(true);
        stage.Frame(10, 0.125f);
        Assert.Equal((1f, new Vector3(3, 2, 1), 2), (group.Alpha, fade.Transform.LocalScale, ins));
    }

    [Fact]
    public void AnEffectFromThePoolStaysWhereItIsPutEachTime()
    {
        using var stage = new Stage();
        var still = Make(f => f._alphaFadeInCurve = Curve.Linear(0, 0, 1, 1));
        var rising = Make(f => f._moveFadeInYCurve = Curve.Linear(0, -1, 0.5f, 0));
        foreach (var fade in new[] { still, rising })
        {
            foreach (var place in new[] { Vector3.Zero, new Vector3(7, 0, 0), new Vector3(7, 0, 9) })
            {
                fade.Transform.LocalPosition = place;
                // The same borrower may hide it and show it again.
                for (var shown = 0; shown < 2; shown++)
                {
                    fade.GameObject.SetActive(true);
                    stage.Frame(2, 0.3f);
                    Assert.Equal(place, fade.Transform.LocalPosition);
                    fade.GameObject.SetActive(false);
                }
            }
        }
    }

    [Theory]
    [InlineData(TargetType.UI)]
    [InlineData(TargetType.ParticleAndUI)]
    public void AnElementThatSlidOutIsBackWhenItIsShownAgain(TargetType target)
    {
        using var stage = new Stage();
        var fade = Make(f =>
        {
            f._targetType = target;
            f._offsetMinFadeOutXCurve = f._offsetMaxFadeOutXCurve = Curve.Linear(0, 0, 0.5f, 900);
            f._moveFadeOutYCurve = Curve.Linear(0, 0, 0.5f, -300);
        }, typeof(RectTransform));
        var rect = (RectTransform)fade.Transform;
        foreach (var own in new[] { new Vector2(10, 20), new Vector2(-30, 40) })
        {
            rect.AnchoredPosition = own;
            for (var time = 0; time < 2; time++)
            {
                // Out of sight it gets other words, and is as wide as they are.
                var size = rect.SizeDelta = new Vector2(100 + 50 * time, 40);
                fade.GameObject.SetActive(true);
                Assert.Equal((own, size), (rect.AnchoredPosition, rect.SizeDelta));
                fade.PlayFadeOut();
                stage.Frame(3 + 3 * time, 0.1f);
                Assert.NotEqual(own.x, rect.AnchoredPosition.x);
                fade.GameObject.SetActive(false);
            }
        }
    }

    [Fact]
    public void ParticlesOfAPanelMoveAlsoWhenThePanelItselfDoesNot()
    {
        using var stage = new Stage();
        var fade = Make(f =>
        {
            f._targetType = TargetType.ParticleAndUI;
            f._moveFadeInYCurve = Curve.Linear(0, 10, 1, 0);
        }, typeof(RectTransform));
        fade.GameObject.SetActive(true);
        Assert.Equal(10, fade.Transform.LocalPosition.y);
        stage.Frame(2, 0.25f);
        Assert.Equal(5, fade.Transform.LocalPosition.y, 4);
    }
}
