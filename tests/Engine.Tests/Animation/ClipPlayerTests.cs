/*
 * Checks how clips move a figure while a stage steps frames of a chosen length, mostly through a
 * ClipPlayer. Each test opens its own Stage, builds its figures anew and adds the component that
 * plays, so no state passes between tests. The clips slide a hand evenly along x, which makes x
 * tell the clip's time and, during a fade, its weight as well. Times, speeds and fades must be set
 * before the frame that should show them. The last test measures allocated memory instead of
 * poses.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class ClipPlayerTests
{
    [Fact]
    public void ClipsPlayByNameForwardsBackwardsAndIntoEachOther()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var player = figure.AddComponent<ClipPlayer>();
        player.Clip = Figure.Clip("Open", false, Figure.Slide("Hand", 0, 10));
        player.AddClip(Figure.Clip("Rest", true, Figure.Slide("Hand", -2, -2, 0.5f)));
        // The clip set through Clip gets a state just like one from AddClip and comes first.
        // Lengths follow from the last key, hence 0.5 for "Rest".
        Assert.Equal([("Open", 1f), ("Rest", 0.5f)], player.Select(s => (s.Name, s.Length)));
        float[] Run(int frames)
        {
            var seen = new List<float>();
            for (var i = 0; i < frames; i++)
            {
                stage.Frame(1, 0.25f);
                seen.Add(MathF.Round(hand.LocalPosition.x, 3));
            }
            return [.. seen];
        }

        Assert.False(player.Play("Close"));
        Assert.True(player.Play("Open"));
        // The first frame moves on from here: 0.25 + 0.25 gives time 0.5 and x = 5, the third
        // reaches the end at 10.
        player["Open"]!.Time = 0.25f;
        Assert.Equal([5, 7.5f, 10, 10], Run(4));
        // Over: the pose stays, the clip is rewound.
        Assert.False(player.IsPlaying);
        Assert.Equal(0, player["Open"]!.Time);

        player["Open"]!.Speed = -1;
        player["Open"]!.Time = 1;
        // Play without a name takes the player's Clip and keeps the time just set; a rewind to 0
        // would leave nothing to play backwards.
        player.Play();
        Assert.Equal([7.5f, 5], Run(2));
        player.CrossFade("Rest", 0.5f);
        // After 0.25 s "Open" has run back to 0.25, which is x = 2.5, and the fade is half done:
        // (2.5 - 2) / 2 = 0.25. Then "Rest" stands alone.
        Assert.Equal([0.25f, -2, -2], Run(3));
        player.Stop();
        // A stopped player must not write to the hand any more, so a value set from outside
        // outlasts the frame.
        hand.LocalPosition = Vector3.One;
        Assert.Equal([1], Run(1));
    }

    [Fact]
    public void AFigureThatBeginsToStopAndWalksOnKeepsItsPace()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var hearer = figure.AddComponent<Hearer>();
        var player = figure.AddComponent<ClipPlayer>();
        var walk = Figure.Clip("Walk", true, Figure.Slide("Hand", 0, 8, 2));
        // Events at 0, 0.5, 1 and 1.5 s carry their own number, so a skipped or doubled one shows
        // up in the list of calls.
        for (var step = 0; step < 4; step++)
            walk.AddEvent(new(step * 0.5f, nameof(Hearer.Count), number: step));
        var rest = Figure.Clip("Rest", false, Figure.Slide("Hand", 4, 4, 2));
        rest.AddEvent(new(0, nameof(Hearer.Say), "rest"));
        player.Clip = walk;
        player.AddClip(rest);
        player.Play();
        // The second time it changes its mind twice, and the third time it turns back at once.
        foreach (var fades in new[] { "Rest Walk", "Rest Walk Rest Walk", "Rest Walk!" })
        {
            foreach (var name in fades.Split(' '))
            {
                // A trailing "!" asks for a fade of 0, that is, a switch at once.
                player.CrossFade(name.TrimEnd('!'), name.EndsWith('!') ? 0 : 0.5f);
                stage.Frame(1, 0.125f);
            }
            // Fills each round up to 16 frames of 0.125 s, exactly one walk of 2 s. The walk is
            // back at its start only if it kept running while it was fading out.
            stage.Frame(16 - fades.Split(' ').Length, 0.125f);
            Assert.Equal((0, 0), (player["Walk"]!.NormalizedTime % 1, hand.LocalPosition.x));
            Assert.Equal(0, player["Rest"]!.Time);
        }
        // What follows the space is the argument of each call. "rest" comes once a round, even
        // where it is faded to twice: a clip still on its way out carries on instead of starting
        // over.
        Assert.Equal("0 rest 1 2 3 0 rest 1 2 3 0 rest 1 2 3 0", string.Join(" ", hearer.Heard.Select(h => h[(h.IndexOf(' ') + 1)..])));
    }

    [Theory]
    [InlineData(0)]
    [InlineData(0.25f)]
    public void AClipThatEndsOnItsWayOutCanBeStruckAnew(float fade)
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var player = figure.AddComponent<ClipPlayer>();
        player.Clip = Figure.Clip("Strike", false, Figure.Slide("Hand", 0, 10));
        player.AddClip(Figure.Clip("Rest", true, Figure.Slide("Hand", -2, -2)));
        player.Play();
        stage.Frame(3, 0.25f);
        player.CrossFade("Rest", 1);
        // "Strike" is at 0.75 s when the fade begins and passes its end at 1 s while "Rest" is
        // still coming in.
        stage.Frame(2, 0.25f);
        player.CrossFade("Strike", fade);
        stage.Frame(2, 0.25f);
        // Started from 0 again, two frames make 0.5 s and x = 5, and the longer fade of 0.25 s is
        // over by then.
        Assert.Equal((true, 5), (player.IsPlaying, hand.LocalPosition.x));
    }

    [Fact]
    public void AStandingClipIsLedByHand()
    {
        using var stage = new Stage();
        var gauge = Figure.Create("Hand");
        var hand = gauge.Transform.Find("Hand")!;
        var player = gauge.AddComponent<ClipPlayer>();
        player.Clip = Figure.Clip("Fill", false, Figure.Slide("Hand", 0, 10));
        player.Play();
        var fill = player["Fill"]!;
        fill.Speed = 0;
        stage.Frame();
        // Tweens move on after the clips, and all the same it shows in this frame.
        Tweens.Value(part => fill.NormalizedTime = part, 0, 1, 0.5f).SetEase(Ease.Linear).SetRounds(2, thereAndBack: true);
        var seen = new List<float>();
        for (var i = 0; i < 4; i++)
        {
            stage.Frame(1, 0.25f);
            seen.Add(hand.LocalPosition.x);
        }
        Assert.Equal([5, 10, 5, 0], seen);
        fill.Time = 1;
        stage.Frame();
        // With a speed of 0 a clip doesn't end even when its time stands at the end; it takes a
        // frame with a speed that runs forwards.
        Assert.True(player.IsPlaying);
        fill.Speed = 1;
        stage.Frame();
        Assert.False(player.IsPlaying);
    }

    [Fact]
    public void APlayerBeginsWheneverItsObjectBecomesActive()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        figure.SetActive(false);
        figure.AddComponent<ClipPlayer>().Clip = Figure.Clip("Open", false, Figure.Slide("Hand", 3, 10));
        var hand = figure.Transform.Find("Hand")!;
        for (var i = 0; i < 2; i++)
        {
            figure.SetActive(true);
            // A frame of no length shows the first pose without moving the time. In the second
            // round it proves that the clip starts over after its object was inactive.
            stage.Frame(1, 0);
            Assert.Equal(3, hand.LocalPosition.x);
            stage.Frame(2, 0.25f);
            Assert.Equal(6.5f, hand.LocalPosition.x, 3);
            figure.SetActive(false);
        }
    }

    [Fact]
    public void AnAnimatorPlaysAClipOfItsOwnUntilTheGraphIsDestroyed()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("Idle", true, Figure.Slide("Hand", 4, 4))));
        stage.Frame();
        var graph = ClipGraph.Play(animator, Figure.Clip("Open", false, Figure.Slide("Hand", 0, 10)));
        animator.Speed = 2;
        graph.Speed = -1;
        stage.Frame(1, 0.1f);
        // 0.1 s at the animator's speed of 2 and the graph's of -1 is 0.2 s backwards, counted
        // from the clip's end: time 0.8, x = 8.
        Assert.Equal(8, hand.LocalPosition.x, 3);
        graph.Destroy();
        Assert.False(graph.IsValid);
        stage.Frame();
        Assert.Equal(4, hand.LocalPosition.x);
    }

    [Fact]
    public void MovingThingsLeaveNoGarbage()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var controller = Figure.Controller([new AnimatorTransition { from = "Wave", to = "Idle", exitTime = 1, seconds = 0.3f }, new AnimatorTransition { from = "Idle", to = "Wave", exitTime = 0.5f }], [],
            Figure.Clip("Wave", true, Figure.Slide("Hand", 0, 1)), Figure.Clip("Idle", true, Figure.Slide("Hand", 4, 4)));
        Figure.Animate(figure, controller);
        var other = Figure.Create("Hand");
        other.AddComponent<ClipPlayer>().Clip = Figure.Clip("Open", true, Figure.Slide("Hand", 3, 10));
        var timeline = new Timeline("Plot", 1, new AnimationTrack { name = "Hero", clips = [new() { clip = controller.Clips[0], fadeIn = 1 }] }, new ActivationTrack { name = "Nobody" },
            new ControlTrack { name = "Fire", clips = [new() { source = "fire" }, new() { source = "nothing" }] }, new SignalTrack { name = "Signals" });
        var director = new GameObject("Director").AddComponent<Director>();
        director.AtEnd = TimelineEnd.Repeat;
        // Just the first track and "fire" get a target. The other tracks and the source "nothing"
        // stay without one, and looking for them must not allocate either.
        director.SetBinding(timeline.Tracks[0], figure);
        director.SetReference("fire", new GameObject("Fire"));
        director.Play(timeline);
        Tweens.Scale(other.Transform, Vector3.One * 2, 0.5f).SetRounds(-1, true);
        // These 4 s take the animator through both transitions and the timeline through several
        // repeats, so what is allocated once is not counted below.
        stage.Frame(200, 0.02f);
        Assert.Equal(0, Stage.Allocated(() => stage.Frame(200, 0.02f)));
    }
}
