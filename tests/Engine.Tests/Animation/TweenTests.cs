/*
 * Checks tweens by stepping a Stage in frames of known length, mostly 0.1 seconds, and comparing
 * each value they write. A tween is begun by a call on Tweens, shaped by chained setters, and
 * moved on only by the frames that follow. It can be ended by id, by target or with the object it
 * is bound to. The remaining tests cover the easing functions by themselves and tweens that are
 * written into content.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine.Tests.Assets;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class TweenTests
{
    /// <summary>
    /// Walks each ease in a thousand steps. An even course would advance 0.001 a step, so the limit
    /// of 0.05 allows stretches fifty times as steep and still catches a break in the curve.
    /// </summary>
    [Fact]
    public void EveryEaseLeadsFromStartToEndWithoutLeaps()
    {
        foreach (var ease in Enum.GetValues<Ease>())
        {
            Assert.Equal(0, Easing.Apply(ease, 0));
            Assert.Equal(1, Easing.Apply(ease, 1));
            var last = 0f;
            for (var i = 1; i <= 1000; i++)
            {
                var next = Easing.Apply(ease, i / 1000f);
                Assert.True(MathF.Abs(next - last) < 0.05f, $"{ease} leaps at {i / 1000f}");
                last = next;
            }
            // An ease that both begins and ends softly has to cross the middle at half time, here
            // to two decimals.
            if (ease.ToString().StartsWith("InOut"))
                Assert.Equal(0.5f, Easing.Apply(ease, 0.5f), 2);
        }
        // Eases may also be given as numbers: 1 runs evenly, and 0 behaves as OutQuad. SetEase(1)
        // and the "ease": 1 in content further down rely on the first.
        Assert.Equal(0.25f, Easing.Apply((Ease)1, 0.25f));
        Assert.Equal(Easing.Apply(Ease.OutQuad, 0.3f), Easing.Apply((Ease)0, 0.3f));
    }

    [Fact]
    public void ATweenCanBePausedRewoundRestartedAndKilled()
    {
        using var stage = new Stage();
        var values = new List<float>();
        var calls = new List<string>();
        // Returns only what was written during these frames, since it empties the list first.
        // Rounding takes away the small errors of adding 0.1 as a float.
        float[] Run(int frames)
        {
            values.Clear();
            stage.Frame(frames, 0.1f);
            return [.. values.Select(v => MathF.Round(v, 3))];
        }
        // Keep lets the tween be started again after it has completed, which Restart below depends
        // on.
        var tween = Tweens.Value(values.Add, 2, 4, 0.2f).SetEase(1).SetDelay(0.1f).SetId(7).Keep()
            .OnUpdate(() => calls.Add("update")).OnComplete(() => calls.Add("complete"));
        // The first frame uses up the delay of 0.1 and writes the start value 2. The next two
        // write 3 and 4, and the last two of the five find nothing to do.
        Assert.Equal([2, 3, 4], Run(5));
        Assert.Equal(["update", "update", "update", "complete"], calls);
        Assert.False(tween.IsPlaying);

        tween.Restart();
        Assert.Equal([2, 3], Run(2));
        tween.Pause();
        Assert.Empty(Run(3));
        tween.Rewind();
        // Rewind writes the start value at once, without waiting for a frame, and leaves the tween
        // standing still.
        Assert.Equal([2], values);
        Assert.False(tween.IsPlaying);
        tween.Play();
        // The delay counts again after a rewind. Without it this frame would already give 3.
        Assert.Equal([2], Run(1));

        // Killed by its id it jumps to its end, but tells nobody.
        calls.Clear();
        values.Clear();
        Assert.Equal(1, Tweens.Kill(7, complete: true));
        Assert.Equal([4], values);
        Assert.Empty(calls);
        Assert.Equal(0, Tweens.Kill(7));
        // A killed tween stays dead even though it was kept: starting it again writes nothing.
        tween.Restart();
        Assert.Empty(Run(2));

        // Rounds of -1 go on without end, and every second round runs backwards. A plain list
        // serves as the target here, so the target need not be an object of the engine.
        Tweens.Value(values.Add, 0, 1, 0.2f).SetEase(Ease.Linear).SetRounds(-1, thereAndBack: true).SetTarget(calls);
        Assert.Equal([0.5f, 1, 0.5f, 0, 0.5f], Run(5));
        Assert.Equal(1, Tweens.Kill(calls, complete: true));
        Assert.Empty(Run(2));
    }

    /// <summary>
    /// Three tweens have to end early, two with their object and one by its own exception, while a
    /// fourth runs to its end beside them.
    /// </summary>
    [Fact]
    public void ATweenEndsWithItsObjectAndAFailingOneEndsAlone()
    {
        using var stage = new Stage();
        var count = 0;
        var owner = new GameObject("Owner");
        var scaled = Tweens.Scale(owner.Transform, Vector3.One * 3, 1);
        var bound = Tweens.Value(_ => count++, 0, 1, 1).BindTo(owner);
        // Throws in the first frame. It is begun before the move of the other object, which must
        // go on all the same.
        var failing = Tweens.Value(_ => throw new InvalidOperationException("broken"), 0, 1, 1);
        var other = new GameObject("Other");
        Tweens.LocalMove(other.Transform, new Vector3(4, 0), 0.2f).SetEase(Curve.Linear(0, 0, 1, 0.5f));
        stage.Frame(1, 0.1f);
        EngineObject.DestroyNow(owner);
        stage.Frame(3, 0.1f);
        // The one call comes from the frame before the owner was destroyed.
        Assert.Equal(1, count);
        Assert.False(scaled.IsAlive || bound.IsAlive || failing.IsAlive);
        // The curve ends at 0.5 and not at 1, so the move halts halfway to 4, at 2. The ease
        // decides where a tween ends, not only how it gets there.
        Assert.Equal(2, other.Transform.LocalPosition.x, 4);
    }

    /// <summary>
    /// Destroyed objects compare equal to null, so a search for tweens by target could mistake nil,
    /// a dead object and a missing target for one another. The calls go through Lua, where nil is
    /// passed as the target.
    /// </summary>
    [Fact]
    public void WhoeverEndsTheTweensOfNothingEndsNone()
    {
        using var stage = new Stage();
        using var scripts = new LuaHost();
        scripts.AddAssembly(typeof(GameObject).Assembly);
        var (panel, other) = (new GameObject("Panel"), new GameObject("Other"));
        scripts.Set("panel", panel);
        scripts.Set("other", other);
        var ended = 0;
        Tweens.Value(_ => { }, 0, 1, 0.2f).OnComplete(() => ended++);
        Tweens.Value(_ => { }, 0, 1, 0.2f).SetTarget(panel).OnComplete(() => ended++);
        EngineObject.DestroyNow(panel);
        EngineObject.DestroyNow(other);
        // Of two objects that are gone each still has its own.
        Assert.Equal([0L, 0L, 0L], scripts.Run("return cs.Tweens.Kill(nil), cs.Tweens.Kill(nil, true), cs.Tweens.Kill(other)", "test")!);
        stage.Frame(3, 0.1f);
        // SetTarget only marks a tween for finding it again. Unlike one with BindTo, it completes
        // although its target is gone.
        Assert.Equal(2, ended);
        Tweens.Value(_ => { }, 0, 1, 0.2f).SetTarget(panel);
        // A destroyed panel is still found as itself, so its one tween can be ended.
        Assert.Equal([1L], scripts.Run("return cs.Tweens.Kill(panel)", "test")!);
    }

    [Fact]
    public void EachKindChangesWhatItSays()
    {
        using var stage = new Stage();
        var item = new GameObject("Item", typeof(RectTransform), typeof(CanvasGroup), typeof(Image));
        var label = new GameObject("Label", typeof(RectTransform), typeof(Text)).GetComponent<Text>()!;
        var place = (RectTransform)item.Transform;
        var image = item.GetComponent<Image>()!;
        image.Color = new Color(0, 0, 0, 1);
        label.Color = new Color(0, 0, 0, 1);
        Tweens.Scale(place, new Vector3(1, 1, 5), 0.2f);
        Tweens.Fade(item.GetComponent<CanvasGroup>()!, 0, 0.2f);
        Tweens.Fill(image, 0.25f, 0.2f);
        Tweens.Gradient(image, new Gradient([new(Color.Red, 0), new(Color.Blue, 1)], []), 0.2f);
        // The two blends run on one label at the same time, and each adds only its own change.
        // From black they sum to 0.5 red and 0.5 green, where plain colour tweens would overwrite
        // each other.
        Tweens.BlendColor(label, new Color(0.5f, 0, 0, 1), 0.2f);
        Tweens.BlendColor(label, new Color(0, 0.5f, 0, 1), 0.1f);
        Tweens.LocalRotate(place, new Vector3(0, 0, 90), 0.2f);
        stage.Frame(1, 0.1f);
        // Halfway through its 0.2 seconds the gradient stands in the middle between red and blue.
        Assert.Equal(new Color(0.5f, 0, 0.5f, 1), image.Color);
        // This makes 0.3 seconds in all, past the end of every tween here, so the values below are
        // end values.
        stage.Frame(2, 0.1f);
        Assert.Equal(5, place.LocalScale.z);
        Assert.Equal(0, item.GetComponent<CanvasGroup>()!.Alpha);
        Assert.Equal(0.25f, image.FillAmount);
        Assert.Equal(Color.Blue, image.Color);
        Assert.True(label.Color == new Color(0.5f, 0.5f, 0, 1));
        Assert.Equal(90, place.LocalEulerAngles.z, 3);
    }

    [Fact]
    public void TextsAreTypedAndNumbersCounted()
    {
        using var stage = new Stage();
        var label = new GameObject("Label", typeof(RectTransform), typeof(Text)).GetComponent<Text>()!;
        string[] Run()
        {
            var seen = new string[4];
            for (var i = 0; i < 4; i++)
            {
                stage.Frame(1, 0.1f);
                seen[i] = label.text;
            }
            return seen;
        }
        Tweens.Type(label, "ab<b>cd</b>", 0.4f);
        // Tags are there whole from the start and do not count as letters. Four letters in 0.4
        // seconds make one for each frame.
        Assert.Equal(["a<b></b>", "ab<b></b>", "ab<b>c</b>", "ab<b>cd</b>"], Run());
        Tweens.Type(label, "1 < 2", 0.4f, tags: false, Scramble.Custom, "x");
        // With tags off "<" is a letter like any other. Five signs in 0.4 seconds make 1.25 a
        // frame, rounded down to 1, 2, 3 and 5. The rest is filled with "x", but spaces stay
        // spaces.
        Assert.Equal(["1 x x", "1 x x", "1 < x", "1 < 2"], Run());
        // The invariant culture is read-only, so a copy takes the other separator.
        var dotted = (CultureInfo)CultureInfo.InvariantCulture.Clone();
        dotted.NumberFormat.NumberGroupSeparator = ".";
        Tweens.Count(label, 1000, 1400, 0.4f, separators: true, dotted).SetEase(Ease.Linear);
        Assert.Equal(["1.100", "1.200", "1.300", "1.400"], Run());
    }

    /// <summary>
    /// The way has a leg of 1 and a leg of 9. With equal time for each, the steps would be 0.02 and
    /// then 0.18. At one pace the straight way of 10 makes steps of 0.1.
    /// </summary>
    [Theory]
    [InlineData(PathKind.Straight)]
    [InlineData(PathKind.Smooth)]
    public void APathIsWalkedAtOnePace(PathKind kind)
    {
        using var stage = new Stage();
        var walker = new GameObject("Walker").Transform;
        Tweens.LocalPath(walker, [new(1, 0), new(1, 9)], 1, kind).SetEase(Ease.Linear);
        var last = walker.LocalPosition;
        var steps = new List<float>();
        for (var i = 0; i < 100; i++)
        {
            stage.Frame(1, 0.01f);
            steps.Add((walker.LocalPosition - last).Length);
            last = walker.LocalPosition;
        }
        // A hundred floats of 0.01 may add up to slightly less than 1, so one more frame makes
        // sure of the end.
        stage.Frame(1, 0.01f);
        Assert.Equal(new Vector3(1, 9), walker.LocalPosition);
        // The smooth way is a curve and may be longer than 10, hence steps up to 0.12. A step
        // across the corner is measured in a straight line and comes out shorter, hence the lower
        // bound of 0.06.
        Assert.InRange(steps.Max(), 0.1f, 0.12f);
        Assert.InRange(steps.Min(), 0.06f, 0.12f);
    }

    [Fact]
    public void AuthoredTweensAreFoundByTheirId()
    {
        using var stage = new Stage();
        using var content = new ContentFolder();
        // Two tweens share the id "open" on different objects and wait to be started. The third,
        // "idle", starts by itself and turns without end.
        content.Write("a/Panel.template.json", """
            { "objects": [
              { "id": 1, "name": "Panel", "components": [ { "type": "Transform" },
                { "type": "AuthoredTween", "fields": { "id": "open", "kind": "Scale", "to": { "x": 2, "y": 2, "z": 2 }, "seconds": 0.2, "ease": "Linear", "playAutomatically": false } } ] },
              { "id": 2, "parent": 1, "name": "Icon", "components": [ { "type": "Transform" },
                { "type": "AuthoredTween", "fields": { "id": "open", "kind": "LocalPosition", "to": { "x": 4 }, "seconds": 0.2, "ease": 1, "playAutomatically": false } },
                { "type": "AuthoredTween", "fields": { "id": "idle", "kind": "LocalRotation", "to": { "y": 90 }, "rounds": -1, "thereAndBack": true } } ] } ] }
            """);
        var panel = EngineObject.Copy(Brimhold.Engine.Assets.OpenLoose(content.Path).Load<GameObject>("Panel")!);
        var icon = panel.Transform.Find("Icon")!;
        stage.Frame(2, 0.1f);
        Assert.Equal(0, icon.LocalPosition.x);
        Assert.NotEqual(0, icon.LocalEulerAngles.y);

        // The search covers the children as well: one tween is on the panel, the other on its
        // icon.
        var found = AuthoredTween.Find(panel, "open");
        Assert.Equal(2, found.Length);
        Array.ForEach(found, t => t.Restart());
        stage.Frame(1, 0.1f);
        Assert.Equal((1.5f, 2), (panel.Transform.LocalScale.x, icon.LocalPosition.x));
        Array.ForEach(found, t => t.Rewind());
        stage.Frame(1, 0.1f);
        Assert.Equal((1, 0), (panel.Transform.LocalScale.x, icon.LocalPosition.x));

        // Whoever ends all tweens of the objects ends those that run now. They begin from where they did at first.
        for (var i = 0; i < 2; i++)
        {
            Array.ForEach(found, t => t.Restart());
            stage.Frame(1, 0.1f);
            // Authored tweens have the transform they change as their target. Killing those of the
            // icon therefore ends "idle" too.
            Assert.True(Tweens.Kill(panel.Transform) > 0 && Tweens.Kill(icon) > 0);
            stage.Frame(1, 0.1f);
            // Half of 1 to 2 and of 0 to 4, in both turns. Had the second turn begun from where
            // the first was killed, it would show 1.75 and 3.
            Assert.Equal((1.5f, 2), (panel.Transform.LocalScale.x, icon.LocalPosition.x));
        }
        Array.ForEach(found, t => t.Rewind());
        Assert.Equal((1, 0), (panel.Transform.LocalScale.x, icon.LocalPosition.x));
        panel.SetActive(false);
        // Showing the panel again starts "idle" anew, as it plays automatically. The two "open"
        // ones stay at their start values.
        panel.SetActive(true);
        var before = icon.LocalEulerAngles.y;
        stage.Frame(2, 0.1f);
        Assert.NotEqual(before, icon.LocalEulerAngles.y);
        Assert.Equal((1, 0), (panel.Transform.LocalScale.x, icon.LocalPosition.x));
    }
}
