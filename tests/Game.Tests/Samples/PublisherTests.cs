using System.Linq;
using Brimhold.Engine;
using Brimhold.Engine.Tests.Assets;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What the publisher's services do for players of the sample.</summary>
public sealed class PublisherTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static bool Sees(string text) => GameObject.FindAll<Text>().Any(t => t.text == text);

    private static void Write(string field, string text) => StartStage.Find(field)!.GetComponent<InputField>()!.text = text;

    [Fact]
    public void A_foreign_word_is_translated_and_turned_back_and_complained_about()
    {
        using var stage = new StartStage(sample);
        stage.Enter("Toren");
        StartStage.Click("Chat");
        Write("Panel/Words", "你好");
        stage.Touch("Send");
        stage.WaitFor(() => StartStage.Find("Translate"), "the word");
        Assert.False(StartStage.Find("Complain"));
        GameHelper._ReturnLoginScene();
        stage.Enter("Elira");
        StartStage.Click("Chat");
        StartStage.Click("Translate");
        stage.WaitFor(() => Sees("Hello") && Sees("Toren · translated"), "the translation");
        StartStage.Click("Translate");
        Assert.True(Sees("你好") && Sees("Toren"));
        StartStage.Click("Complain");
        stage.WaitFor(() => Sees("The gatekeepers will look into it. Thank you."), "the gatekeepers");
        var complaint = Assert.Single(stage.Server.Services.Reports.Complaints);
        Assert.Equal(("Elira", "Toren", "你好"), (complaint.Reporter, complaint.Reported, complaint.Content));
    }

    [Fact]
    public void A_gift_code_pays_out_once()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Click("Bar/Portrait");
        foreach (var answer in new[] { "The gift is in your stores.", "You have had this gift already." })
        {
            stage.WaitFor(() => StartStage.Find("Panel/Gift"), "the player's page");
            Write("Panel/Gift", "FirstLight");
            StartStage.Click("Redeem");
            stage.WaitFor(() => Sees(answer), answer);
        }
        stage.WaitFor(() => StartStage.Find("Coin/Count")!.GetComponent<Text>()!.text == "1,000", "the gold");
    }
}
