/*
 * Checks when the clips of a playing cutscene are entered, given frames and left. ProbeClips write
 * this into ProbeClip.Heard: enter and leave with the time of the cutscene, frame with the time
 * since the clip's start. A frame is 0.25 seconds long and the first one already leads to 0.25, so
 * a clip at 0 is entered at 0.25. A clip that is still held when its cutscene stops gets "leave
 * 0".
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

public sealed class PlayingTests : IDisposable
{
    private readonly CutsceneStage stage = new();

    public void Dispose() => stage.Dispose();

    /// <summary>
    /// The clip begins at 0.5, and the second track keeps the cutscene going until 1.75. None
    /// leaves at 1. Repeat with 2 plays twice, its time falling back to 0 at 1, and leaves at 1.5.
    /// KeepClamp goes on getting frames up to 1.75 - 0.5 = 1.25, while KeepState falls silent after
    /// 0.5. A clip of length 0 still gets an enter, and its leave one frame later.
    /// </summary>
    [Theory]
    [InlineData(EClipEdgeType.None, 0.5f, 0, "enter 0.5,frame 0.25,leave 1")]
    [InlineData(EClipEdgeType.Repeat, 0.5f, 2, "enter 0.5,frame 0.25,frame 0,frame 0.25,leave 1.5")]
    [InlineData(EClipEdgeType.KeepClamp, 0.5f, 0, "enter 0.5,frame 0.25,frame 0.5,frame 0.75,frame 1,frame 1.25,leave 0")]
    [InlineData(EClipEdgeType.KeepState, 0.5f, 0, "enter 0.5,frame 0.25,frame 0.5,leave 0")]
    [InlineData(EClipEdgeType.None, 0, 0, "enter 0.5,leave 0.75")]
    public void AClipEndsAsItsDataSays(EClipEdgeType end, float duration, ushort repeats, string expected)
    {
        stage.Write("dusk", [new ProbeClip("a", 0.5f, duration, end, repeats)], [new ProbeClip("long", 0, 1.75f)]);
        stage.Play("dusk");
        stage.Frame(8);
        Assert.Equal(expected, string.Join(',', ProbeClip.Heard.Where(line => line[0] == 'a').Select(line => line[2..])));
        Assert.Equal(["1 Start", "1 Stop", "1 Destroy"], stage.Heard);
        Assert.False(stage.Manager.IsCutscenePlaying(null));
    }

    [Fact]
    public void ANextClipTakesOverFromOneThatKeepsItsState()
    {
        // The later clip stands first in the list, so the order in the data mustn't matter.
        stage.Write("dusk", [new ProbeClip("b", 0.75f, 1), new ProbeClip("a", 0, 0.5f, EClipEdgeType.KeepClamp)]);
        stage.Play("dusk");
        stage.Frame(5);
        // The first clip gets one more frame after b has been entered, then falls silent without a
        // leave.
        Assert.Equal(
            ["a enter 0.25", "a frame 0.5", "a frame 0.75", "b enter 0.75", "a frame 1", "b frame 0.25", "b frame 0.5"],
            ProbeClip.Heard);
    }

    [Fact]
    public void OfTwoThatOverlapAndKeepTheirStateEachBeginsOnce()
    {
        stage.Write("dusk", [new ProbeClip("a", 0, 1, EClipEdgeType.KeepState), new ProbeClip("b", 0.5f, 1, EClipEdgeType.KeepState)], [new ProbeClip("rest", 0, 2)]);
        stage.Play("dusk");
        stage.Frame(10);
        // When a ends at 1, b has been running since 0.5 and mustn't be entered again. Only b,
        // which keeps its state to the end of the cutscene, gets a leave.
        Assert.Equal(
            ["a enter 0.25", "a frame 0.5", "b enter 0.5", "a frame 0.75", "b frame 0.25", "a frame 1", "b frame 0.5", "b frame 0.75", "b frame 1", "b leave 0"],
            ProbeClip.Heard.Where(line => line[0] != 'r'));
    }

    [Fact]
    public void ClipsThatMeetBlendIntoEachOther()
    {
        var (first, second) = (new ProbeClip("a", 0, 1), new ProbeClip("b", 1, 1));
        // A frame within a blend is heard as weight "of" time. The first clip fades from 0.5 to 1,
        // so at 0.75 it has (1 - 0.75) / 0.5 = 0.5; the second has 0.25 / 0.5 = 0.5 at 0.25 and is
        // past its blend at 0.5.
        first.baseProp.blendOut = second.baseProp.blendIn = 0.5f;
        stage.Write("dusk", [first, second]);
        stage.Play("dusk");
        stage.Frame(7);
        Assert.Equal(
            ["a enter 0.25", "a frame 1 of 0.5", "a frame 0.5 of 0.75", "a leave 1", "b enter 1", "b frame 0.5 of 0.25", "b frame 0.5", "b frame 0.75"],
            ProbeClip.Heard);
    }

    [Fact]
    public void APausedCutsceneStandsStillAndLeavesItsClipsAlone()
    {
        stage.Write("dusk", [new ProbeClip("a", 0, 0.5f), new ProbeClip("b", 1, 1)]);
        var playing = stage.Play("dusk");
        stage.Frame();
        playing.Pause();
        // As the player's skip does it.
        playing.SetTime(0.5f);
        stage.Frame(4);
        // The jump ends the first clip in spite of the pause, but the four frames add nothing and
        // don't move the time.
        Assert.Equal(["a enter 0.25", "a leave 0.5"], ProbeClip.Heard);
        playing.Resume();
        stage.Frame(2);
        Assert.Equal((1, "b enter 1"), (playing.GetTime(), ProbeClip.Heard[^1]));
    }

    [Fact]
    public void ASeekBackPlaysClipsAgain()
    {
        stage.Write("dusk", [new ProbeClip("a", 0.5f, 1), new ProbeClip("b", 0.25f, 0.25f)]);
        var playing = stage.Play("dusk");
        stage.Frame(4);
        playing.SetTime(0);
        stage.Frame(2);
        // The first five lines come from the way to 1, the other four from the two frames after
        // the jump. The clip a, still open from before, is left in the first of these and entered
        // again in the second.
        Assert.Equal(["b enter 0.25", "b leave 0.5", "a enter 0.5", "a frame 0.25", "a frame 0.5", "b enter 0.25", "a leave 0.25", "b leave 0.5", "a enter 0.5"], ProbeClip.Heard);
        playing.SetTime(100);
        stage.Frame();
        // 100 lies beyond the end at 1.5: the open clip gets its leave as the tenth line, and the
        // cutscene is destroyed.
        Assert.Equal((1, "1 Destroy"), (ProbeClip.Heard.Count - 9, stage.Heard[^1]));
    }

    [Fact]
    public void AClipThatFailsEndsItsCutsceneAndNoOther()
    {
        stage.Write("bad", [new ProbeClip("a", 0, 2), new ProbeClip("b", 0, 2) { fails = true }]);
        stage.Write("good", [new ProbeClip("c", 0, 2)]);
        stage.Play("bad");
        stage.Play("good");
        using var log = new LogLines();
        stage.Frame(3);
        Assert.Single(log.Errors);
        Assert.Equal(["1 Start", "2 Start", "1 Stop", "1 Destroy"], stage.Heard);
        // Both clips of the failed cutscene are left, also the one that didn't fail, and the other
        // cutscene gets its frames at 0.5 and 0.75 as usual.
        Assert.Equal(["a leave 0", "b leave 0", "c frame 0.5", "c frame 0.75"], ProbeClip.Heard.Where(line => !line.Contains("enter")).Skip(1));
        Assert.Equal(["good"], stage.Manager.GetPlayingCutsceneNameList());
    }

    /// <summary>As damaged data leaves them: without length, lists, names and actors, or with an actor who has nothing but himself.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void ClipsThatWantNothingDoNothing(bool hasActor)
    {
        var camera = new GameObject("View") { Tag = "MainCamera" }.AddComponent<Camera>();
        camera.Transform.Position = new Vector3(0, 5, 0);
        if (hasActor)
            CutsceneStage.Actor(5);
        // Tries the ids up to 1100 and keeps those for which a clip is made; OfType drops null and
        // other kinds. The count below guards against an empty list, with which the loop would
        // prove nothing.
        var clips = Enumerable.Range(1, 1100).Select(id => Game.Cutscene.Kinds.CutsceneUtil.CreateDataer(EDataType.eClip, (ushort)id)).OfType<IBaseClip>().ToArray();
        Assert.True(clips.Length > 20);
        foreach (var clip in clips)
        {
            stage.Write("empty", 5, [clip], [new ProbeClip("rest", 0, 1)]);
            using var log = new LogLines();
            stage.Play("empty");
            stage.Frame(6);
            Assert.False(stage.Manager.IsCutscenePlaying(null), clip.ToString());
            Assert.True(log.Errors.All(line => line.Contains("Group '0' not found")), clip + ": " + string.Join('\n', log.Errors));
            var place = camera.Transform.Position;
            // A length of 0 can turn into NaN by division. The sum is finite only if all four
            // parts are, so one check covers them.
            Assert.True(float.IsFinite(place.x + place.y + place.z + camera.Transform.Rotation.w), clip.ToString());
        }
        Assert.Equal((0, 1), (stage.Lent.Count, Time.Scale));
    }

    [Fact]
    public void GameTimeMayNearlyStopWithoutStoppingTheCutscene()
    {
        stage.Write("dusk", [new ProbeClip("a", 0, 2)]);
        var playing = stage.Play("dusk");
        playing.GetPlayable()!.LeastTimeScale = 0.5f;
        Time.Scale = 0;
        stage.Frame(4);
        // The game's scale is 0, but the cutscene runs at its least scale: 4 * 0.25 * 0.5 = 0.5.
        Assert.Equal(0.5f, playing.GetTime());
        playing.Stop();
        stage.Frame();
        playing = stage.Play("dusk");
        stage.Frame(4);
        // The least scale of the first playing doesn't pass to the next one, which stands still
        // with the game.
        Assert.Equal(0, playing.GetTime());
    }

    [Fact]
    public void ManyCutscenesInARowNeedNothingNew()
    {
        stage.Write("dusk", 5, [new ProbeClip("a", 0, 0.25f), new CutsceneSetCamera()], [new CutsceneCustomClip()]);
        PlayOnce();
        PlayOnce();
        // Measured only at the third run, as the first ones may create what later ones use again.
        var second = Stage.Allocated(PlayOnce);
        for (var i = 0; i < 100; i++)
            PlayOnce();
        // A few letters more for the larger numbers.
        Assert.InRange(Stage.Allocated(PlayOnce), 0, second + 100);

        void PlayOnce()
        {
            // Emptied for each run, as lists that grow would count as allocations, too.
            ProbeClip.Heard.Clear();
            stage.Heard.Clear();
            stage.Play("dusk");
            stage.Frame(3);
            Assert.Null(stage.Manager.GetPlayingCutsceneNameList());
        }
    }
}
