using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What a player types goes where he looks, without a click before.</summary>
public sealed class KeyboardTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void APlayerLogsInAndTalksWithTheKeysAlone()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        stage.Type("Elira");
        stage.Press(KeyCode.Return);
        stage.ChooseLand();

        stage.Touch("Chat");
        for (var times = 0; times < 2; times++)
        {
            stage.Type($"Hello {times}");
            stage.Press(KeyCode.Return);
            stage.WaitFor(() => StartStage.Find("ChatPanel")!.GetComponentsInChildren<Text>().Any(t => t.text == $"Hello {times}"), "the line");
        }
        stage.Press(KeyCode.Escape);
        stage.Frame(2);
        Assert.Null(StartStage.Find("Panel/Words"));
        // What has opened it lies bare again, but was clicked long ago.
        stage.Press(KeyCode.Return);
        stage.Frame(2);
        Assert.Null(StartStage.Find("Panel/Words"));
    }
}
