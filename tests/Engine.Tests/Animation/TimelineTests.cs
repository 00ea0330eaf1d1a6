/*
 * Plays timelines through a Director and compares what listeners hear and where objects stand with
 * values worked out by hand. Each test opens a Stage before it makes its objects, then moves time
 * on itself: Frame(n, seconds) runs n frames of that length, so 0.25 lands exactly on the moments
 * in the assertions. Direct hooks a director's events to the list heard. Note, Writer and Receiver
 * write to the same list in the test of custom clips, so that the order of their calls can be
 * compared as one sequence.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine.Tests.Assets;
using Xunit;

namespace Brimhold.Engine.Tests.Animation;

public sealed class TimelineTests
{
    /// <summary>
    /// xunit makes a new instance of the class for every test case, so this begins empty each time.
    /// Tests with several stages clear it between them.
    /// </summary>
    private readonly List<string> heard = [];

    private Director Direct(Timeline timeline)
    {
        var director = new GameObject("Director").AddComponent<Director>();
        director.Timeline = timeline;
        director.Played += d => heard.Add("played");
        director.Paused += d => heard.Add("paused");
        // The name is read at the moment of the event. When a playing director is given another
        // timeline, "stopped Plot" therefore proves that the event comes while the old timeline is
        // still in place.
        director.Stopped += d => heard.Add($"stopped {d.Timeline!.Name}");
        return director;
    }

    [Fact]
    public void EachPlayingIsStoppedOnce()
    {
        using var stage = new Stage();
        var director = Direct(new Timeline("Plot", 1));
        director.Play();
        // Four frames of 0.25 reach the length of 1 exactly, so the director stops by itself in
        // the last of them.
        stage.Frame(4, 0.25f);
        Assert.Equal(DirectorState.Stopped, director.State);
        Assert.Equal(["played", "stopped Plot"], heard);

        // Skipped while it is paused.
        heard.Clear();
        director.Play();
        stage.Frame(1, 0.25f);
        director.Pause();
        // Nine frames would pass the end twice over, yet a paused director stays at the 0.25 it
        // had reached.
        stage.Frame(9, 0.25f);
        Assert.Equal(0.25, director.Time);
        director.Time = director.Duration;
        director.Evaluate();
        // Both the jump to the end and this call could end the playing. The list accepts one
        // "stopped Plot" for the two together, and the frames after it must add none.
        director.Stop();
        stage.Frame(2, 0.25f);
        Assert.Equal(["played", "paused", "stopped Plot"], heard);
        Assert.Equal(0, director.Time);

        heard.Clear();
        director.Play();
        director.Pause();
        // Resuming is told as "played" again, which is why the expected list has three of those
        // for two calls of Play.
        director.Resume();
        // Changing the timeline ends the one in progress, and hiding the object further down ends
        // the next. Neither needs a call of Stop.
        director.Timeline = new Timeline("Next", 1);
        director.Play();
        director.GameObject.SetActive(false);
        Assert.Equal(["played", "paused", "played", "stopped Plot", "played", "stopped Next"], heard);
    }

    /// <summary>
    /// Runs the same story twice: time either flows into the last signal by a frame or is set onto
    /// it and evaluated. A signal at the very end may restart or replace its timeline, and the
    /// ending must not then stop what it has just begun.
    /// </summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatTheLastSignalBeginsIsPlayed(bool skipped)
    {
        using var stage = new Stage();
        var hearer = new GameObject("Hearer").AddComponent<Hearer>();
        // The length of 0 leaves the end to the content. "first" and "last" end at their signal at
        // 1, while "only" has its signal at 0 and is over as soon as it begins.
        Timeline Say(string word, float at) => new(word, 0, new SignalTrack { name = "Calls", signals = [new(at, nameof(Hearer.Say), word)] });
        var (first, only, last) = (Say("first", 1), Say("only", 0), Say("last", 1));
        var director = Direct(first);
        foreach (var timeline in new[] { first, only, last })
            director.SetBinding(timeline.Tracks[0], hearer.GameObject);
        hearer.OnCall = _ =>
        {
            // The first one begins anew once, and the next one is over in the moment in which it begins.
            if (hearer.Heard.Count == 1)
                director.Time = 0;
            else if (hearer.Heard.Count < 4)
                director.Play(hearer.Heard.Count == 2 ? only : last);
        };
        director.Play();
        // Each turn brings the first timeline to its end at 1. The signal there sets the time back
        // to 0 in the first turn and plays "only" in the second.
        for (var i = 0; i < 2; i++)
        {
            stage.Frame(3, 0.25f);
            if (skipped)
                director.Time = 1;
            if (skipped)
                director.Evaluate();
            else
                stage.Frame(1, 0.25f);
        }
        // By the end of this frame "only" has made its call, and that call has begun "last", which
        // still stands at 0.
        stage.Frame(1, 0.25f);
        Assert.Equal(["Say first", "Say first", "Say only"], hearer.Heard);
        stage.Frame(3, 0.25f);
        // Three frames after its beginning "last" is at 0.75 and still playing. Had the end of
        // "only" stopped it, or had it been moved on in the frame that began it, this pair would
        // differ.
        Assert.Equal((DirectorState.Playing, 0.75), (director.State, director.Time));
        stage.Frame(1, 0.25f);
        Assert.Equal("Say last", hearer.Heard[^1]);
        // "first" has one "played" and one "stopped" although it ran twice, because setting the
        // time back continues the same playing.
        Assert.Equal(["played", "stopped first", "played", "stopped only", "played", "stopped last"], heard);
    }

    /// <summary>A slow frame passes several signals, of which a fast one would have reached only the first.</summary>
    [Theory]
    [InlineData("stop")]
    [InlineData("next")]
    [InlineData("back")]
    public void WhatFollowsASignalThatLeadsElsewhereIsNotCalled(string way)
    {
        using var stage = new Stage();
        var hearer = new GameObject("Hearer").AddComponent<Hearer>();
        // Two tracks are used so that both the rest of the calling track, at 0.2, and a track
        // after it, at 0.25, are passed in the same frame.
        SignalTrack Say(string name, params float[] times) => new() { name = name, signals = [.. times.Select(at => new ClipEvent(at, nameof(Hearer.Say), $"{at}"))] };
        var director = Direct(new Timeline("Plot", 2, Say("One", 0.1f, 0.2f), Say("Two", 0.25f)));
        foreach (var track in director.Timeline!.Tracks)
            director.SetBinding(track, hearer.GameObject);
        hearer.OnCall = _ =>
        {
            // Only the first call leads elsewhere. If the one at 0.2 set the time back to 0.15
            // again, the signal at 0.25 would be held up once more and missing from the last list.
            hearer.OnCall = null;
            if (way == "stop")
                director.Stop();
            else if (way == "next")
                director.Play(new Timeline("Next", 1));
            else
                director.Time = 0.15;
        };
        director.Play();
        stage.Frame(1, 0.3f);
        Assert.Equal(["Say 0.1"], hearer.Heard);
        // Going back to 0.15 and on by 0.3 gives 0.45, which passes 0.2 and 0.25 but not 0.1.
        // After a stop nothing runs, and "Next" has no signals.
        stage.Frame(1, 0.3f);
        Assert.Equal(way == "back" ? ["Say 0.1", "Say 0.2", "Say 0.25"] : ["Say 0.1"], hearer.Heard);
    }

    [Fact]
    public void ATimelineThatIsAskedForOutOfSightBeginsWhenItIsShown()
    {
        using var stage = new Stage();
        var director = Direct(new Timeline("Plot", 1));
        director.PlayOnEnable = false;
        // Shows the object for one frame and hides it again before it returns the state seen in
        // between. Every Play after the first Show is therefore asked of a hidden object.
        DirectorState Show()
        {
            director.GameObject.SetActive(true);
            stage.Frame();
            var state = director.State;
            director.GameObject.SetActive(false);
            return state;
        }
        // With PlayOnEnable off, being shown starts nothing by itself, so a later Playing can come
        // only from the request.
        Assert.Equal(DirectorState.Stopped, Show());
        for (var i = 0; i < 2; i++)
        {
            director.Play();
            Assert.Equal(DirectorState.Playing, Show());
            // One request is good for one showing. Hiding the object ends that playing, and the
            // next showing finds nothing left to begin.
            Assert.Equal(DirectorState.Stopped, Show());
        }
        director.Play();
        // Stop takes back a request that is still waiting.
        director.Stop();
        Assert.Equal(DirectorState.Stopped, Show());
    }

    /// <summary>
    /// Puts one track of each built-in kind into a timeline and samples the objects every half
    /// second. The length of 0 again leaves the end to the content: the second lamp clip and the
    /// last signal both end at 4.
    /// </summary>
    [Fact]
    public void TracksMoveShowAndCallTheirObjects()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        var lamp = new GameObject("Lamp");
        var effect = new GameObject("Effect");
        effect.SetActive(false);
        var hearer = new GameObject("Hearer").AddComponent<Hearer>();
        var near = Figure.Clip("Near", false, Figure.Slide("Hand", 0, 1));
        // An event inside an animation clip goes to the animated figure, which has a Hearer of its
        // own called talker. Signals go to the object bound to their track, so the two lists must
        // stay apart.
        near.AddEvent(new(0.5f, nameof(Hearer.Say), "half"));
        var talker = figure.AddComponent<Hearer>();
        var timeline = new Timeline("Plot", 0,
            new AnimationTrack { name = "Hero", clips = [new() { clip = near, duration = 2 }, new() { clip = Figure.Clip("Far", false, Figure.Slide("Hand", 9, 9)), start = 1, duration = 2 }] },
            new ActivationTrack { name = "Lamp", clips = [new() { start = 1, duration = 1 }, new() { start = 3, duration = 1 }] },
            new ControlTrack { name = "Effect", clips = [new() { name = "Effect", start = 1, duration = 1, source = "fire" }] },
            new SignalTrack { name = "Signals", signals = [new(0, nameof(Hearer.Plain)), new(2, nameof(Hearer.Count), number: 7), new(4, nameof(Hearer.Say), "end")] });
        var director = Direct(timeline);
        Assert.Equal(["Hero", "Lamp", "Effect", "Signals"], timeline.Outputs.Select(o => o.Name));
        director.SetBinding(timeline.Tracks[0], figure);
        // A binding may name the object itself or a component of it: the lamp is bound by its
        // Transform, the figure and the hearer by their objects.
        director.SetBinding(timeline.Tracks[1], lamp.Transform);
        director.SetBinding(timeline.Tracks[3], hearer.GameObject);
        // The control track gets no binding. Its clip names its source "fire", and the director
        // looks the object up under that name.
        director.SetReference("fire", effect);
        director.Play();

        var seen = new List<string>();
        for (var i = 0; i < 8; i++)
        {
            stage.Frame(2, 0.25f);
            seen.Add($"{hand.LocalPosition.x:0.#} {lamp.ActiveSelf} {effect.ActiveSelf}");
        }
        // Where the two clips overlap, one fades into the other.
        Assert.Equal(
        [
            "0.5 False False", "1 True True", "5 True True", "9 False False", "9 False False", "9 True False", "9 True False", "9 True False",
        ], seen);
        Assert.Equal(["Plain", "Count 7", "Say end"], hearer.Heard);
        Assert.Equal(["Say half"], talker.Heard);
        Assert.Equal(["played", "stopped Plot"], heard);

        // Whoever sets the time hears only what stands at that very moment.
        hearer.Heard.Clear();
        director.Time = 1.5;
        director.Evaluate();
        Assert.Equal(5, hand.LocalPosition.x, 3);
        Assert.True(effect.ActiveSelf);
        director.Time = 4;
        // The jump from 1.5 to 4 leaps over the signal at 2, and "Count 7" is not heard.
        director.Evaluate();
        Assert.Equal(["Say end"], hearer.Heard);
        Assert.False(effect.ActiveSelf);
    }

    /// <summary>
    /// Animator and timeline both want to move the hand. The timeline wins by the weight of its
    /// clip, and the animator has the hand again as soon as the timeline ends.
    /// </summary>
    [Fact]
    public void ATimelineWinsOverTheAnimatorAndGivesTheFigureBack()
    {
        using var stage = new Stage();
        var figure = Figure.Create("Hand");
        var hand = figure.Transform.Find("Hand")!;
        // The idle clip keeps the hand at 4, so every other value has to come from the timeline.
        Figure.Animate(figure, Figure.Controller([], [], Figure.Clip("Idle", false, Figure.Slide("Hand", 4, 4))));
        var timeline = new Timeline("Plot", 2, new AnimationTrack { clips = [new() { clip = Figure.Clip("Wave", false, Figure.Slide("Hand", 8, 8)), duration = 2, fadeIn = 1 }] });
        var director = Direct(timeline);
        director.SetBinding(timeline.Tracks[0], figure);
        director.Play();
        var seen = new List<float>();
        for (var i = 0; i < 4; i++)
        {
            stage.Frame(2, 0.25f);
            seen.Add(hand.LocalPosition.x);
        }
        // At 0.5 the fade of one second is half done, and 4 and 8 mix to 6. It is complete at 1,
        // and at 2 the timeline is over and the idle 4 returns.
        Assert.Equal([6, 8, 8, 4], seen);
    }

    /// <summary>
    /// A control clip drives the Director on its object by the outer clock: inner time is outer
    /// time less the start of the clip, 0.5 here. Pausing, resuming and jumping must reach the
    /// inner timeline too.
    /// </summary>
    [Fact]
    public void ADirectorInsideATimelineFollowsIt()
    {
        using var stage = new Stage();
        var effect = Figure.Create("Spark");
        var spark = effect.Transform.Find("Spark")!;
        var hearer = effect.AddComponent<Hearer>();
        var inner = effect.AddComponent<Director>();
        var burst = new Timeline("Burst", 1, new AnimationTrack { name = "Spark", clips = [new() { clip = Figure.Clip("Fly", false, Figure.Slide("Spark", 0, 10)) }] },
            new SignalTrack { name = "Calls", signals = [new(0, nameof(Hearer.Say), "go"), new(0.5f, nameof(Hearer.Say), "half")] });
        inner.SetBinding(burst.Tracks[0], effect);
        inner.Timeline = burst;
        // The effect is hidden before the outer timeline plays, so it is the control clip that has
        // to show it and begin its director.
        effect.SetActive(false);
        var director = Direct(new Timeline("Plot", 2, new ControlTrack { name = "Burst", clips = [new() { start = 0.5f, source = "burst" }] }));
        director.SetReference("burst", effect);
        director.Play();
        stage.Frame(3, 0.25f);
        // The outer time 0.75 is 0.25 within the clip, and a slide from 0 to 10 in one second
        // stands at 2.5 there.
        Assert.Equal(2.5f, spark.LocalPosition.x, 3);
        director.Pause();
        stage.Frame(4, 0.25f);
        Assert.Equal(2.5f, spark.LocalPosition.x, 3);
        director.Resume();
        stage.Frame(2, 0.25f);
        // Two more frames lead to 1.25 outside and 0.75 inside, past the inner signal at 0.5.
        Assert.Equal(7.5f, spark.LocalPosition.x, 3);
        Assert.Equal(["Say go", "Say half"], hearer.Heard);
        director.Time = 0.6;
        director.Evaluate();
        // At 0.6 the inner time is 0.1, so the slide goes back to 1. The count of two calls at the
        // end shows that the jump repeats no signal.
        Assert.Equal(1, spark.LocalPosition.x, 3);
        director.Stop();
        Assert.False(effect.ActiveSelf);
        Assert.Equal(2, hearer.Heard.Count);
    }

    /// <summary>
    /// Two clips of one control track use the same object. The one that began last leads, whatever
    /// their order in the list, and when it ends an older one that is still running takes over at
    /// its own time.
    /// </summary>
    [Theory]
    [InlineData(0, 1, 1, 2, "1 2 1 2 off")] // one after the other
    [InlineData(1, 2, 0, 1, "1 2 1 2 off")] // the later one stands first
    [InlineData(0, 2, 1, 3, "1 2 1 2 3 4 off")] // they overlap
    [InlineData(0, 3, 1, 2, "1 2 1 2 5 6 off")] // one lies within the other
    public void ClipsOfOneTrackShareAnObject(float start, float end, float otherStart, float otherEnd, string expected)
    {
        using var stage = new Stage();
        var effect = new GameObject("Effect");
        effect.SetActive(false);
        var hearer = effect.AddComponent<Hearer>();
        var inner = effect.AddComponent<Director>();
        // The signals stand at 0.25, 0.75, 1.25 and so on, one in the middle of each half second.
        // The number heard therefore tells which half second of the inner timeline has just run.
        inner.Timeline = new Timeline("Burst", 9, new SignalTrack { name = "Calls", signals = [.. Enumerable.Range(1, 8).Select(i => new ClipEvent(i * 0.5f - 0.25f, nameof(Hearer.Count), number: i))] });
        var director = Direct(new Timeline("Plot", 5, new ControlTrack { clips = [new() { start = start, duration = end - start, source = "burst" }, new() { start = otherStart, duration = otherEnd - otherStart, source = "burst" }] }));
        director.SetReference("burst", effect);
        director.Play();
        var seen = new List<string>();
        // The object is still hidden before the first step, hence the exception for i == 0.
        // Afterwards the loop ends with the step in which the object goes off.
        for (var i = 0; i < 8 && (i == 0 || effect.ActiveSelf); i++)
        {
            hearer.Heard.Clear();
            stage.Frame(4, 0.125f);
            // In the last case the inner clip ends at 2. The outer one has then run for 2 seconds,
            // so the next signal is number 5 at 2.25, not 3.
            seen.Add(string.Join("+", hearer.Heard.Select(h => h["Count ".Length..])) + (effect.ActiveSelf ? "" : " off"));
        }
        Assert.Equal(expected, string.Join(" ", seen));
    }

    [Fact]
    public void CustomBehavioursHearOfTheirClipAndPushNotices()
    {
        using var stage = new Stage();
        var target = new GameObject("Target");
        target.AddComponent<Receiver>().Heard = heard;
        var note = new Note { name = "Note", start = 0.5f, duration = 0.5f, Heard = heard };
        var timeline = new Timeline("Plot", 1.5f, new CustomTrack { name = "Notes", clips = [note] });
        // This director is made without Direct, so that its own events do not mix with the calls
        // of the behaviour in the same list.
        var director = new GameObject("Director").AddComponent<Director>();
        director.SetBinding(timeline.Tracks[0], target);
        director.SetReference("who", target);
        director.Play(timeline);
        stage.Frame(3, 0.25f);
        director.Pause();
        director.Resume();
        stage.Frame(3, 0.25f);
        // The clip covers 0.5 to 1, and its frames count from its own start. Pausing the director
        // and leaving the clip are both heard as "pause", going on as "play", and "stop" comes
        // when the whole timeline ends at 1.5.
        Assert.Equal(["start Target", "play", "frame 0", "frame 0.25", "notice", "pause", "play", "pause", "stop"], heard);
    }

    /// <summary>
    /// Loads a timeline and its director from written content. The binding finds its track by name
    /// and its target by object id, and atEnd makes the director begin again at the end.
    /// </summary>
    [Fact]
    public void AuthoredTimelinesFindTheirObjectsAndMissingOnesAreToldOnce()
    {
        using var stage = new Stage();
        using var content = new ContentFolder();
        content.Write("a/Plot.data.json", """
            { "type": "Timeline", "fields": { "tracks": [
              { "$type": "ActivationTrack", "name": "Lamp", "clips": [{ "start": 0.5, "duration": 0.5 }] },
              { "$type": "AnimationTrack", "name": "Nobody", "clips": [{ "clip": { "asset": "Wave" }, "duration": 1 }] },
              { "$type": "ControlTrack", "name": "Fire", "clips": [{ "name": "Fire", "source": "fire", "duration": 1 }] } ] } }
            """);
        content.Write("a/Wave.data.json", """{ "type": "AnimationClip", "fields": { "length": 1 } }""");
        content.Write("a/Stage.template.json", """
            { "objects": [
              { "id": 1, "name": "Stage", "components": [ { "type": "Transform" },
                { "type": "Director", "fields": { "timeline": { "asset": "Plot" }, "atEnd": "Repeat", "bindings": [{ "name": "Lamp", "target": { "ref": 2 } }] } } ] },
              { "id": 2, "parent": 1, "name": "Lamp", "components": [ { "type": "Transform" } ] } ] }
            """);
        // Opened before anything is loaded, so the count of two lines at the end covers loading as
        // well as playing.
        using var log = new LogLines();
        var stageObject = EngineObject.Copy(Brimhold.Engine.Assets.OpenLoose(content.Path).Load<GameObject>("Stage")!);
        var lamp = stageObject.Transform.Find("Lamp")!.GameObject;
        var seen = new List<bool>();
        for (var i = 0; i < 8; i++)
        {
            stage.Frame(1, 0.3f);
            seen.Add(lamp.ActiveSelf);
        }
        // Frames of 0.3 in a timeline of length 1 stand at 0.3, 0.6, 0.9, 0.2, 0.5, 0.8, 0.1 and
        // 0.4. The lamp is on from 0.5 up to 1.
        Assert.Equal([false, true, true, false, true, true, false, false], seen);
        // The timeline is begun three times in these frames, yet each missing object is told once.
        Assert.Equal(2, log.Lines.Count);
        Assert.Single(log.Lines, l => l.Contains("\"Plot\" has nothing bound to its track \"Nobody\""));
        Assert.Single(log.Lines, l => l.Contains("wants \"fire\""));
    }

    [Serializable]
    private sealed class Note : CustomClip
    {
        /// <summary>
        /// Has to be replaced by the list of the test before the timeline plays, since
        /// CreateBehaviour passes on whatever list stands here.
        /// </summary>
        [NotStored] public List<string> Heard = [];

        public override TimelineBehaviour CreateBehaviour() => new Writer(Heard);
    }

    private sealed class Writer(List<string> heard) : TimelineBehaviour
    {
        /// <summary>
        /// Resolve looks up what the director was given by SetReference. Without such an object the
        /// entry would be "start " with no name.
        /// </summary>
        protected internal override void OnGraphStart(TimelineContext context) => heard.Add($"start {context.Resolve<GameObject>("who")?.Name}");

        protected internal override void OnGraphStop(TimelineContext context) => heard.Add("stop");

        protected internal override void OnPlay(TimelineContext context) => heard.Add("play");

        protected internal override void OnPause(TimelineContext context) => heard.Add("pause");

        protected internal override void OnFrame(TimelineContext context)
        {
            heard.Add($"frame {context.Time}");
            // The clip gets two frames, at 0 and 0.25, so this condition leads to exactly one
            // notice. It reaches the Receiver on the object bound to the track.
            if (context.Time > 0)
                context.Push(new TimelineNotice());
        }
    }

    private sealed class Receiver : Behaviour, INoticeReceiver
    {
        public List<string> Heard { get; set; } = [];

        public void OnNotice(TimelineNotice notice, Director director) => Heard.Add("notice");
    }
}
