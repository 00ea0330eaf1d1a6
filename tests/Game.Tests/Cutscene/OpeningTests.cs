/*
 * Logs in, lets the opening film run untouched and checks that it ends, greets the player by the
 * name typed in and doesn't come a second time. The skip panel serves as the sign that the film is
 * playing. GoToTheLand goes the same way from the login screen twice, the second time after
 * ReturnLoginScene.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Xunit;

namespace Brimhold.Game.Tests.Cutscene;

/// <summary>The film with which the evening begins, as a new player sees it.</summary>
public sealed class OpeningTests(PackedSample sample) : IClassFixture<PackedSample>
{
    /// <summary>
    /// Bounds the loop at 3960 frames, so that an endless film fails the test instead of hanging
    /// it.
    /// </summary>
    private const int MostFrames = 66 * 60;

    [Fact]
    public void ItPlaysByItselfAndComesOnlyOnce()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        GoToTheLand();
        Assert.True(IsPlaying());
        var said = new HashSet<string>();
        for (var frame = 0; IsPlaying(); frame++)
        {
            Assert.True(frame < MostFrames, "The film doesn't end");
            stage.Frame();
            // The words change during the film, so they are gathered frame by frame; the set drops
            // repeats.
            if (StartStage.Find("OpeningScreen")?.Transform.Find("Box/Words") is { } words)
                said.Add(words.GetComponent<Text>()!.text);
        }
        Assert.Contains("Then welcome home, Elira!", said);
        stage.WaitForCity();

        GameHelper.ReturnLoginScene();
        stage.Frame(2);
        GoToTheLand();
        Assert.False(IsPlaying());
        Assert.Empty(log.Errors);

        static bool IsPlaying() => StartStage.Find("CusSceneSkipPanel");

        void GoToTheLand()
        {
            stage.WaitForLoginScreen();
            StartStage.Find("Panel/Name/Field")!.GetComponent<InputField>()!.text = "Elira";
            stage.Touch("Log in");
            stage.Touch("Ashford");
            // Either may come: the film the first time, the city the second.
            stage.WaitFor(() => IsPlaying() || StartStage.Find("CityScreen"), "the game");
        }
    }
}
