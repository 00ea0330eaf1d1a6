/*
 * Drives an animator through whole frames and checks what it leaves behind: local positions,
 * states, event calls and log lines. Each test opens a Stage, builds a figure of named objects,
 * gives it a controller and moves time with stage.Frame(count, delta), so the expected numbers
 * follow from frames times delta. Figure.Slide moves an object's local x from one value to
 * another, over 1 s unless a length is given. LateCaller lets a test act after the figure has been
 * posed but before the frame is over.
 */
using System;
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class AnimatorTests
{
    [Fact]
    public void APlayedStateShowsInTheSameFrameAndStandsAtSpeed0()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("Idle", true), Figure.Clip("Wave", false, Figure.Slide("Hand", 0, 10))));

        // A quarter of the slide from 0 to 10 is 2.5. The pose must show although Speed is 0
        // before any frame runs.
        animator.Play("Wave", 0, 0.25f);
        animator.Speed = 0;
        stage.Frame();
        Assert.Equal(2.5f, hand.LocalPosition.x, 4);

        // What other code sets stays, because nothing has moved since.
        hand.LocalPosition = new Vector3(7, 0);
        stage.Frame();
        Assert.Equal(7, hand.LocalPosition.x);

        animator.Play(Animator.HashOf("Wave"), -1, 1);
        animator.Advance(0);
        Assert.Equal(10, hand.LocalPosition.x, 4);
        Assert.True(animator.GetCurrentState().Is("Wave"));
        Assert.Equal(1, animator.GetCurrentState().NormalizedTime);

        // Time goes on after the end, which is how callers see that a state is over.
        animator.Speed = 1;
        stage.Frame(5, 0.1f);
        // The clip lasts 1 s, so five frames of 0.1 s lead from 1 to 1.5. Without a loop the hand
        // keeps its last value.
        Assert.Equal(1.5f, animator.GetCurrentState().NormalizedTime, 3);
        Assert.Equal(10, hand.LocalPosition.x, 4);
    }

    /// <summary>
    /// The pose must be ready before late updates and be renewed after them when one plays a state.
    /// Otherwise the values seen would lag a frame, or Rest would show only in the next one.
    /// </summary>
    [Fact]
    public void LateUpdatesReadTheNewPoseAndWhatTheyPlayStillShows()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("Wave", false, Figure.Slide("Hand", 0, 10)), Figure.Clip("Rest", false, Figure.Slide("Hand", -3, -3))));
        var seen = new List<float>();
        figure.AddComponent<LateCaller>().Call = () =>
        {
            seen.Add(hand.LocalPosition.x);
            if (seen.Count == 2)
                animator.Play("Rest");
        };
        stage.Frame(2, 0.1f);
        Assert.Equal([1, 2], seen.ConvertAll(x => MathF.Round(x, 3)));
        Assert.Equal(-3, hand.LocalPosition.x);
    }

    [Fact]
    public void WhatAStateDoesntAnimateGoesBackOnce()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand", "Foot");
        var (hand, foot) = (figure.Transform.Find("Hand")!, figure.Transform.Find("Foot")!);
        hand.LocalPosition = new Vector3(5, 6, 7);
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("Wave", true, Figure.Slide("Hand", 1, 1)), Figure.Clip("Kick", true, Figure.Slide("Foot", 2, 2))));
        stage.Frame();
        Assert.Equal(new Vector3(1, 6, 7), hand.LocalPosition);
        animator.Play("Kick");
        stage.Frame();
        Assert.Equal(new Vector3(5, 6, 7), hand.LocalPosition);
        Assert.Equal(2, foot.LocalPosition.x);
        // Kick has no track for the hand, so x went back to 5 on leaving Wave. Were that repeated
        // in every frame, this value wouldn't last.
        hand.LocalPosition = Vector3.One;
        stage.Frame(3);
        Assert.Equal(Vector3.One, hand.LocalPosition);
    }

    [Fact]
    public void FadesBlendAndGoOnSmoothlyWhenInterrupted()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("A", true, Figure.Slide("Hand", 0, 0)), Figure.Clip("B", true, Figure.Slide("Hand", 10, 10, 2)), Figure.Clip("C", true, Figure.Slide("Hand", -10, -10))));
        stage.Frame();
        // The length is a share of the target's: 0.5 of B's 2 s is 1 s. After 0.5 s, x is halfway
        // from 0 to 10.
        animator.CrossFade("B", 0.5f);
        stage.Frame(5, 0.1f);
        Assert.Equal(5, hand.LocalPosition.x, 3);
        Assert.True(animator.GetCurrentState().Is("A"));
        Assert.True(animator.GetNextState().Is("B"));

        // The new fade starts from the blended 5, so a tenth of the way to -10 takes off 1.5 and
        // nothing jumps.
        animator.CrossFadeSeconds("C", 1);
        stage.Frame(1, 0.1f);
        Assert.Equal(5 - 1.5f, hand.LocalPosition.x, 3);
        stage.Frame(10, 0.1f);
        Assert.Equal(-10, hand.LocalPosition.x, 3);
        Assert.True(animator.GetCurrentState().Is("C"));
        Assert.Equal(0, animator.GetNextState().Hash);
    }

    [Fact]
    public void AFadeThatIsShortenedLateInAFrameStopsAtItsEnd()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var animator = Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("A", true, Figure.Slide("Hand", 0, 0)), Figure.Clip("B", true, Figure.Slide("Hand", 10, 10)), Figure.Clip("C", true, Figure.Slide("Hand", 0, 0))));
        var late = figure.AddComponent<LateCaller>();
        stage.Frame();
        animator.CrossFadeSeconds("B", 1);
        stage.Frame(4, 0.1f);
        // The fade has already run longer than 0.1 s when it is cut to that, so it must be
        // complete in this same frame. A weight above 1 would carry x beyond 10.
        late.Call = () => animator.CrossFadeSeconds("B", 0.1f);
        stage.Frame(1, 0.1f);
        Assert.Equal(10, hand.LocalPosition.x, 3);
        // A fade that begins there starts from that pose, too.
        late.Call = null;
        animator.CrossFadeSeconds("C", 1);
        stage.Frame(1, 0.1f);
        Assert.Equal(9, hand.LocalPosition.x, 3);
    }

    [Fact]
    public void ParametersLeadFromStateToState()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        // An empty from leads out of any state, even the target itself. Without conditions and
        // with exitTime -1, the way opens at the clip's end, as from Hit to Still. With 0 seconds
        // there is no fade, so the target is current at once.
        AnimatorTransition Way(string from, string to, float exit = -1, params TransitionCondition[] conditions) => new() { from = from, to = to, exitTime = exit, seconds = 0, conditions = conditions };
        TransitionCondition When(string name, Comparison comparison, float value = 0) => new() { parameter = name, comparison = comparison, value = value };
        AnimatorParameter[] parameters =
        [
            new() { name = "speed", kind = ParameterKind.Float }, new() { name = "hit", kind = ParameterKind.Trigger }, new() { name = "dead", kind = ParameterKind.Bool },
        ];
        var still = Figure.Clip("Still", true, Figure.Slide("Hand", 0, 0));
        var hit = Figure.Clip("Hit", false, Figure.Slide("Hand", 1, 1, 0.5f));
        var animator = Figure.Animate(figure, Figure.Controller(
        [
            Way("", "Dead", -1, When("dead", Comparison.Set)),
            Way("", "Hit", -1, When("hit", Comparison.Set), When("dead", Comparison.Unset)),
            Way("Still", "Walk", -1, When("speed", Comparison.Greater, 0.1f)),
            Way("Walk", "Still", -1, When("speed", Comparison.Less, 0.1f)),
            Way("Hit", "Still"),
        ], parameters, still, Figure.Clip("Walk", true, Figure.Slide("Hand", 2, 2)), hit, Figure.Clip("Dead", false, Figure.Slide("Hand", 3, 3))));

        var states = new List<string>();
        void Frame(Action? change = null, float delta = 0.1f)
        {
            change?.Invoke();
            stage.Frame(1, delta);
            states.Add(Array.Find(["Still", "Walk", "Hit", "Dead"], s => animator.GetCurrentState().Is(s))!);
        }
        Frame();
        Frame(() => animator.SetFloat("speed", 1));
        Frame(() => animator.SetTrigger("hit"));
        Frame();
        // The frame that enters Hit leaves it at 0, and the next adds 0.1 s, or 0.2 of the clip.
        // Times its 0.5 s, that is seconds again.
        Assert.Equal(0.1f, animator.GetCurrentState().NormalizedTime * 0.5f, 3);
        // The trigger is used up, but a new one begins the state again.
        Frame(() => animator.SetTrigger(Animator.HashOf("hit")));
        // Without a restart Hit would have run on to 0.2 s, which is 0.4 of its length.
        Assert.Equal(0, animator.GetCurrentState().NormalizedTime);
        // Hit reaches 0.3 s and stays, then 0.6 s, past its 0.5 s, and gives way to Still. Speed
        // is still 1, yet Walk comes only a frame later, as a frame makes one change of state.
        Frame(delta: 0.3f);
        Frame(delta: 0.3f);
        Frame();
        Frame(() => animator.SetBool("dead", true));
        Frame(() => animator.SetTrigger("hit"));
        Assert.Equal(["Still", "Walk", "Hit", "Hit", "Hit", "Hit", "Still", "Walk", "Dead", "Dead"], states);

        // Objects out of a pool begin anew.
        figure.SetActive(false);
        // While inactive there are no parameters, and afterwards they have their defaults. A dead
        // left true would lead to Dead, a speed left at 1 to Walk.
        Assert.Empty(animator.Parameters);
        figure.SetActive(true);
        stage.Frame();
        Assert.True(animator.GetCurrentState().Is("Still"));
        Assert.False(animator.GetBool("dead"));
        Assert.Equal(3, animator.Parameters.Count);
    }

    [Fact]
    public void ALayerCoversOnlyWhatItsClipAndMaskSay()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hips", "Hips/Arm", "Hips/Arm/Hand", "Hips/Armour");
        float X(string path) => figure.Transform.Find(path)!.LocalPosition.x;
        var run = Figure.Clip("Run", true, Figure.Slide("Hips", 1, 1), Figure.Slide("Hips/Arm", 1, 1), Figure.Slide("Hips/Arm/Hand", 1, 1), Figure.Slide("Hips/Armour", 1, 1));
        var wave = Figure.Clip("Wave", true, Figure.Slide("Hips", 5, 5), Figure.Slide("Hips/Arm/Hand", 5, 5), Figure.Slide("Hips/Armour", 5, 5));
        var animator = Figure.Animate(figure, new AnimatorController("Layers",
        [
            new AnimatorLayer { states = [Figure.State("Run", run)] },
            new AnimatorLayer { states = [Figure.State("None", null), Figure.State("Wave", wave)], mask = ["Hips/Arm"] },
        ]));
        animator.Play("Wave");
        stage.Frame();
        // Only the hand takes 5. Hips lies outside the mask, and Wave has no track for Arm. Armour
        // merely begins with the same letters as Arm, so the mask must compare whole steps of the
        // path.
        Assert.Equal([1, 1, 5, 1], [X("Hips"), X("Hips/Arm"), X("Hips/Arm/Hand"), X("Hips/Armour")]);
        animator.SetLayerWeight(1, 0.5f);
        stage.Frame();
        // Half the weight gives 1 + 0.5 × (5 - 1) = 3.
        Assert.Equal(3, X("Hips/Arm/Hand"));
        Assert.True(animator.HasState(1, "Wave"));
        Assert.False(animator.HasState(0, "Wave"));
    }

    [Fact]
    public void EventsComeAtTheVeryStartAtTheEndAndInBetween()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hearer = figure.AddComponent<Hearer>();
        var once = Figure.Clip("Once", false, Figure.Slide("Hand", 0, 1));
        var round = Figure.Clip("Round", true, Figure.Slide("Hand", 0, 1));
        var animator = Figure.Animate(figure, Figure.Controller([], [], once, round));
        // Added at run time, as callers do that wait for a panel's animation.
        once.Events = [new(1, nameof(Hearer.Say), "end"), new(0, nameof(Hearer.Plain)), new(0.5f, nameof(Hearer.Count), number: 3), new(0.5f, nameof(Hearer.Grow), number: 0.5)];
        var endTime = 0f;
        hearer.OnCall = call => endTime = call == "Say end" ? animator.GetCurrentState().NormalizedTime : endTime;
        stage.Frame(15, 0.1f);
        Assert.Equal(["Plain", "Count 3", "Grow 0.5", "Say end"], hearer.Heard);
        Assert.True(endTime >= 1);

        hearer.Heard.Clear();
        round.AddEvent(new(0, nameof(Hearer.Say), "first"));
        round.AddEvent(new(1, nameof(Hearer.Say), "last"));
        animator.Play("Round");
        stage.Frame(3, 0.3f);
        Assert.Equal(["Say first"], hearer.Heard);
        // One long frame passes the end, the next start, and both again.
        Time.Scale = 5;
        // 0.3 s at scale 5 is 1.5 s, which passes the end of the 1 s loop twice.
        stage.Frame(1, 0.3f);
        Assert.Equal(["Say first", "Say last", "Say first", "Say last", "Say first"], hearer.Heard);
        Time.Scale = 1;

        // A caller may begin the state again from inside its event.
        hearer.Heard.Clear();
        hearer.OnCall = call => animator.Play("Once", 0, 0);
        // Starting at the end brings "Say end" in the first frame, and the handler goes back to 0.
        // It answers "Plain" too, so a restarted state must hold its events until the next frame,
        // or the calls would never stop.
        animator.Play("Once", 0, 1);
        stage.Frame(2, 0.1f);
        Assert.Equal(["Say end", "Plain"], hearer.Heard);
    }

    [Fact]
    public void MissingObjectsAndMethodsAreToldOnceForAllFigures()
    {
        using var stage = new Stage();
        using var log = new LogLines();
        var clip = Figure.Clip("Wave", true, Figure.Slide("Hand", 1, 1), Figure.Slide("Tail", 1, 1),
            new ClipTrack { component = "CanvasGroup", member = "alpha", x = Curve.Linear() }, new ClipTrack { path = "Hand", member = "colour", x = Curve.Linear() });
        clip.AddEvent(new(0, "Nobody"));
        var controller = Figure.Controller([], [], clip);
        var figures = new GameObject[3];
        for (var i = 0; i < figures.Length; i++)
        {
            var animator = Figure.Animate(figures[i] = Figure.Create("Hand"), controller);
            animator.Play("Dance");
            animator.SetTrigger("Dance");
            animator.SetTrigger(Animator.HashOf("Bow")); // what is set by its number may be missing
        }
        // In 2 s the loop starts over, so the event at 0 comes up again. Neither that nor the
        // three figures sharing one controller may repeat a message.
        stage.Frame(20, 0.1f);
        Assert.All(figures, f => Assert.Equal(1, f.Transform.Find("Hand")!.LocalPosition.x));
        // One line for each check below. The count also shows that nothing else was logged, such
        // as a line about "Bow".
        Assert.Equal(6, log.Lines.Count);
        Assert.Single(log.Lines, l => l.Contains("\"Tail\""));
        Assert.Single(log.Lines, l => l.Contains("a CanvasGroup on"));
        Assert.Single(log.Lines, l => l.Contains("Transform.colour"));
        Assert.Single(log.Lines, l => l.Contains("Nobody"));
        Assert.Single(log.Lines, l => l.Contains("no state \"Dance\""));
        Assert.Single(log.Lines, l => l.Contains("no parameter \"Dance\""));
    }

    private sealed class LateCaller : Behaviour
    {
        /// <summary>
        /// Null does nothing, so a test can set or clear it between frames.
        /// </summary>
        public Action? Call { get; set; }

        protected internal override void LateUpdate() => Call?.Invoke();
    }
}
