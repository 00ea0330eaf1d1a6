/*
 * Checks the tween functions offered to scripts: which value their end callbacks get, how tweens
 * are killed by number, and what a wrapper does for parts its element lacks. The tests share one
 * stage and one target, which are made anew for each test. Tweens move only while the stage runs
 * frames, so the frame counts decide how far each has come when it is checked. One test runs a Lua
 * script to go the way scripts do.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Media;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class TweenHelperTests : IDisposable
{
    private readonly UiStage stage = new();
    private readonly Transform target;

    public TweenHelperTests()
    {
        target = UiStage.Add<RectTransform>(stage.Canvas, "target", 0, 0, 10, 10);
    }

    public void Dispose() => stage.Dispose();

    [Fact]
    public void ScriptsHearTheEndThatWasReached()
    {
        // The curve reaches 1 after a hundredth of its time and stays there, so the target has its
        // full scale long before the tween is over.
        GameConfig.Instance.animationCurves = [new Curve(new CurveKey(0, 0), new CurveKey(0.01f, 1), new CurveKey(1, 1))];
        var ends = new List<object>();
        var end = new Vector3(2, 3, 4);
        TweenHelper.TweenScaleCurve(target, end, 1, v => ends.Add(v), 0);
        stage.Frame(6);
        Assert.True(end == target.LocalScale);
        // There is no such curve, so it goes the usual way.
        TweenHelper.TweenScaleZCurve(target, 9, 1, v => ends.Add(v), 5);
        stage.Frame(6);
        // The scale starts from 4 and goes to 9, so a value well between them shows that the
        // missing curve didn't make it jump.
        Assert.InRange(target.LocalScale.z, 4.1f, 8.9f);
        stage.Frame(60);
        TweenHelper.TweenLocalMove(target, end, 0.1f, v => ends.Add(v), (int)Ease.Linear);
        TweenHelper.TweenPath(target, [end, Vector3.Zero], 0.5f, 0, 1, () => ends.Add("path"));
        stage.Frame(40);
        // The callbacks stand in the order in which the tweens ended. Each gets the value reached,
        // a vector or a single number, while the one for the path gets none.
        Assert.Equal([end, 9f, end, "path"], ends);

        var label = UiStage.Add<Text>(stage.Canvas, "label", 0, 0, 100, 20);
        TweenHelper.TweenTextNumber(label, 99.7f, 0.1f);
        stage.Frame(20);
        // The fraction is cut off, not rounded, as 99.7 would otherwise show 100.
        Assert.Equal("99", label.text);
    }

    [Fact]
    public void ScriptsKillTweensByTheirOwnNumbers()
    {
        using var host = new LuaHost();
        // The script uses types of both assemblies: the target's from the engine and TweenHelper
        // from the toolkit.
        host.AddAssembly(typeof(GameObject).Assembly);
        host.AddAssembly(typeof(TweenHelper).Assembly);
        host.Set("target", target);
        var results = host.Run("""
            local ended = 0
            cs.TweenHelper.TweenScaleZ(target, 5, 10, function() ended = ended + 1 end, 1):SetId(42)
            cs.TweenHelper.TweenTo(function(v) end, 0, 1, 10, -1):SetId(42)
            local other = cs.TweenHelper.TweenTo(function(v) end, 0, 1, 10, 1)
            return cs.TweenHelper.KillTweenerByID(42), cs.TweenHelper.KillTweener(other), ended
            """, "test")!;
        // Two tweens carry the number 42 and the third is killed by its handle. Lua's whole
        // numbers arrive as long, and the zero shows that killing didn't call the end function.
        Assert.Equal([2L, 1L, 0L], results);
        // No frame has run, so the kill itself has put the scale to the tween's end value.
        Assert.Equal(5, target.LocalScale.z);
    }

    [Fact]
    public void AWrapperMovesOnlyWhatItsElementHas()
    {
        var wrapper = UiStage.Add<UIDynamicImage>(stage.Canvas, "image", 0, 0, 10, 10).GameObject.AddComponent<OpenUIWrapper>();
        Assert.NotNull(wrapper.TweenFade_Image(0, 0.1f));
        // For a part that the element doesn't have the wrapper returns null instead of throwing,
        // so callers must check before chaining.
        Assert.Null(wrapper.TweenFade_RawImage(0, 0.1f));
        Assert.Null(wrapper.TweenText_Text("text", 0.1f, true, Scramble.None, null));
        var rich = UiStage.Add<RichText>(stage.Canvas, "label", 0, 0, 100, 20);
        Assert.NotNull(rich.GameObject.AddComponent<OpenUIWrapper>().TweenText_Text("Welcome", 0.1f, true, Scramble.None, null));
        stage.Frame(10);
        Assert.Equal(("Welcome", 0f), (rich.text, wrapper.Image!.Color.a));
    }

    /// <summary>
    /// Half of 301 is 150.5 and gives 150. The whole of a film gives its count itself, 300, not the
    /// index of its last frame.
    /// </summary>
    [Theory]
    [InlineData(0.5f, 301, 150)]
    [InlineData(1, 300, 300)]
    public void APartOfAFilmIsAPicture(float part, long count, long frame) => Assert.Equal(frame, PlayVideoOnEditor.FrameAt(part, count));
}
