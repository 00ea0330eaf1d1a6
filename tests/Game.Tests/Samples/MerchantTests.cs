using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Native;
using Brimhold.Toolkit.Script;
using ORN.Modules.I18N.Extended;
using Plateform;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What a player buys from the merchant in his city.</summary>
public sealed class MerchantTests(PackedSample sample) : IClassFixture<PackedSample>
{
    private static string Gold => StartStage.Find("Bar/Goods/Coin/Count")!.GetComponent<Text>()!.text;

    [Fact]
    public void ASubscriberIsToldBeforehandWhatHeCantHaveBesides()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Find("Controls")!.Transform.GetChild(1).GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Label("Treasurer's favour") != null, "the goods");
        StartStage.Label("Treasurer's favour")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Find("Sheet/Buttons/Buy"), "the store");
        StartStage.Click("Sheet/Buttons/Buy");
        stage.WaitFor(() => StartStage.Label("Comes with the favour") != null, "the merchant's word");
        stage.WaitFor(() => !ViewUtil.IsLoading && !StartStage.Find("Sheet/Buttons"), "the end of the purchase");
        StartStage.Label("A month's wages")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.Frame(30);
        Assert.False(StartStage.Find("Sheet/Buttons"));
        stage.WaitFor(() => Gold == "2,000", "what the favour brings");
    }

    /// <summary>The platform says the same of a subscriber and of one about whom its service can't tell.</summary>
    [Fact]
    public void WhoseSubscriptionsNobodyCouldLookUpCanStillBuy()
    {
        using var stage = new StartStage(sample);
        stage.Enter();
        StartStage.Find("Controls")!.Transform.GetChild(1).GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Label("A month's wages") != null, "the goods");
        stage.Server.Services.SetNext("/pay/gateway/trade/app/is_subscription_available", ServiceAnswer.Refusal(7, "No"));
        StartStage.Label("A month's wages")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => ViewUtil.IsLoading, "the beginning of the purchase");
        stage.WaitFor(() => !ViewUtil.IsLoading, "its end");
        StartStage.Label("A month's wages")!.GetComponentInParent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Find("Sheet/Buttons/Buy"), "the store");
    }

    [Fact]
    public void WhatIsPaidComesAlsoWhenTheStoreIsSilentAndANoIsNoTrouble()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.Enter();
        StartStage.Find("Controls")!.Transform.GetChild(1).GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => StartStage.Label("$0.99") != null, "the goods");
        Assert.Equal("500", Gold);
        // The platform speaks the player's language at once, also where it has no edition for it.
        ScriptLuaModule.LuaModule!.Env!.Run("require('texts').choose(cs.LangType.TH)", "test");
        Assert.Equal("บัญชี", KungfuInstance.Get().GetPreparedI18N() is ORNI18NImpl texts ? texts.GetString("Account_Manager_Title_Lable") : null);

        Buy("Cancel");
        Assert.Equal("500", Gold);
        Buy("Buy");
        stage.WaitFor(() => Gold == "1,000", "the gold");
        // The goods are found by the question for purchases that the store hasn't told of.
        Buy("Buy", SampleStoreAnswer.Never);
        stage.WaitFor(() => Gold == "1,500", "the gold that the store is silent about");
        // The game's patience ends, and so does that purchase: the next one begins.
        Buy("Cancel", SampleStoreAnswer.Never);
        Buy("Buy");
        stage.WaitFor(() => Gold == "2,000", "the gold of a new purchase");
        // What has come is told when the merchant is left.
        StartStage.Find("ShopPanel")!.Transform.Find("Panel/Close")!.GetComponent<Button>()!.Clicked.Raise();
        stage.WaitFor(() => GameObject.FindAll<Text>().Any(t => t.text == "เกวียนของพ่อค้ามาถึงแล้ว: ถุงทอง ×3"), "word of three pouches");
        Assert.Empty(log.Errors);

        void Buy(string answer, SampleStoreAnswer how = SampleStoreAnswer.AtOnce)
        {
            StartStage.Label("$0.99")!.GetComponentInParent<Button>()!.Clicked.Raise();
            stage.WaitFor(() => StartStage.Find("Sheet/Buttons/" + answer), "the store");
            for (var i = 0; i < (int)how; i++)
                StartStage.Click("Sheet/Answer");
            Assert.NotNull(StartStage.Label("ซื้อ"));
            StartStage.Click("Sheet/Buttons/" + answer);
            if (how == SampleStoreAnswer.Never)
            {
                // The sign to wait lies over the merchant.
                stage.Frame(2);
                InputQueue.KeyDown(KeyCode.Escape);
                InputQueue.KeyUp(KeyCode.Escape);
                stage.Frame(30);
                Assert.True(StartStage.Find("ShopPanel"));
            }
            stage.WaitFor(() => !ViewUtil.IsLoading && !StartStage.Find("Sheet/Buttons"), "the end of the purchase");
        }
    }
}
