using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;
using Brimhold.Game.Tests.Startup;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>The window is minimised, and the player comes back to what he has left.</summary>
public sealed class AbsenceTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void FilmsAndFightsWaitForThePlayer()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        stage.Type("Elira");
        stage.Press(KeyCode.Return);
        stage.Touch("Ashford");
        Minimise(true);
        stage.WaitFor(() => StartStage.Find("CusSceneSkipPanel"), "the film");
        stage.Frame(600);
        Assert.InRange(FilmTime(1), 0, 0.2f);
        Minimise(false);
        const string Caption = "Box/Words";
        stage.WaitFor(() => StartStage.Find(Caption), "the film's first words");
        for (var times = 0; times < 2; times++)
        {
            var left = FilmTime(1);
            Assert.True(GoAway(stage, 600));
            Assert.InRange(FilmTime(1), left, left + 0.1f);
            Assert.True(StartStage.Find(Caption));
            stage.Frame(60);
            Assert.InRange(FilmTime(1), left + 0.9f, left + 1.2f);
            Assert.False(StartStage.Find("Away"));
        }
        stage.WaitFor(() => !StartStage.Find(Caption), "the end of the words");
        stage.ComeHome();

        stage.Visit("The bandits' camp");
        var whole = Lives();
        stage.WaitFor(() => Lives() != whole, "the first blow");
        GoAway(stage, 5);
        var lives = Lives();
        Assert.True(GoAway(stage, 600));
        Assert.Equal(lives, Lives());
        stage.WaitFor(() => Lives() != lives, "the next blow");
        Assert.False(StartStage.Find("Away"));
        StartStage.Click("Back");
        stage.WaitForCity();

        // What waits for the player anyhow still does when he is back.
        stage.Visit("Hours of light");
        GameObject.FindAll<UIDynamicImage>().Single(i => i.CurrentSprite == "SignBook").GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Find("TalkPanel"), "the watchman's words");
        var told = FilmTime(2);
        Assert.False(GoAway(stage, 5));
        stage.Frame(30);
        Assert.Equal(told, FilmTime(2));
        StartStage.Click("Touch");
        stage.Frame(30);
        Assert.True(FilmTime(2) > told);
    }

    /// <returns>Whether the window says that it waits for him.</returns>
    private static bool GoAway(StartStage stage, int frames)
    {
        Minimise(true);
        stage.Frame(frames);
        var isTold = (bool)StartStage.Find("Away")!;
        Minimise(false);
        return isTold;
    }

    private static void Minimise(bool isMinimised) => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.APPLICATION_PAUSE, isMinimised);

    private static float FilmTime(int number) => CutsceneModule.GetCutscenePlayTime(number);

    private static string Lives() =>
        string.Join(' ', GameObject.FindAll<Image>().Where(i => i.Name == "Bar" && i.Transform.Parent!.Name == "Life").Select(i => MathF.Round(i.FillAmount, 3)));
}
