using System;
using System.Collections.Generic;
using System.Linq;
using System.Runtime.CompilerServices;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Kernel;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Framework;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.AppConf.VO;
using ORN.Modules.EventCollection.Extended;
using ORN.Modules.EventCollection.Internal.Client;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>What the statistics hear of a purchase, in the game's events and in the SDK's.</summary>
public sealed class FlowReportTests : IDisposable, IEventCollectionCompatProxy, IEventHubClient
{
    private readonly KernelStage kernel = new();
    private readonly List<JObject> game = [], sdk = [];

    public FlowReportTests()
    {
        kernel.Initialize();
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        Collection(ModulesManager.ShareInstance().GetEventCollection()!) = new ORNEventCollectionImpl(this);
    }

    public void Dispose() => kernel.Dispose();

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        if (eventName == "sdk.payment.flow.stage")
            sdk.Add(JObject.Parse(eventValue));
        return true;
    }

    bool IEventHubClient.Send(RawEvent rawEvent, ORNEventEscalation eventEscalation, ORNEventImportance importance) => false;

    void IEventHubClient.Send(EventPackage eventPackage)
    {
        var sent = eventPackage.GetEvent();
        if (sent.name == "game.payment.flow.stage")
            game.Add(sent.value!.JObject!);
    }

    [Fact]
    public void APurchaseIsOneRowOfReportsWithoutItsSignedOrder()
    {
        Configure("{}");
        var flow = new ORNPaymentFlowStagesForIAPPayCreator(ORNPaymentType.GooglePlay, null, false)
            .Create(new ORNPaymentFlowStagesParmas.Builder().SetItemID("1002").Build());
        Report(flow);
        Report(new ORNPaymentFlowStagesForIAPResumeCreator(ORNPaymentType.GooglePlay).Create(new ORNPaymentFlowStagesParmas.Builder().SetItemID(null).SetPurchaseID("o 1").Build()));

        Assert.Equal("start in 0,pay in 0,pay out 1,end out 1", Show(game.Take(4)));
        Assert.Equal("start in 0,end out 1", Show(sdk.Take(2)));
        Assert.Equal(2, game.Select(report => (string?)report["flow_id"]).Distinct().Count());
        var end = sdk[1];
        Assert.Equal("google pay normal_consume_pay_flow 1.0 1002", string.Join(' ', end.Properties().Take(5).Select(member => member.Value)));
        Assert.Equal("no such thing", end["sdk_error_message"]);
        Assert.Equal(10, sdk[0].Count);
        Assert.Equal((JTokenType.Null, "o 1"), (sdk[2]["item_id"]!.Type, (string?)sdk[2]["purchase_id"]));
        Assert.Equal(["order_info"], new ORNPayInContext().ToDictionary().Keys.TakeLast(1));
    }

    [Theory]
    [InlineData("""{"game":{"steam":["EC","ec","QLN"]},"sdk":{"enable":false}}""", 8, 0)]
    [InlineData("""{"game":{"steam":["QLN"]},"sdk":{"ignore_fliter_regex":""}}""", 0, 4)]
    [InlineData("""{"game":{"ignore_fliter_regex":"flow_stage=^pay$&result_state=1"}}""", 3, 2)]
    [InlineData("""{"game":{"ignore_fliter_regex":"flow_stage=pay#flow_stage=start&flow_stage=never"}}""", 1, 2)]
    [InlineData("""{"game":{"ignore_fliter_regex":"flow_stage=pay#"}}""", 0, 2)]
    [InlineData("""{"game":{"ignore_fliter_regex":"sdk_error_message=thing"}}""", 0, 2)]
    [InlineData("""{"game":{"ignore_fliter_regex":"flow_stage=("}}""", 0, 0)]
    public void TheServerSaysWhichReportsItWants(string channels, int toGame, int toSdk)
    {
        Configure("""{"payment":{"flow_log":""" + channels + "}}");
        Report(new ORNPaymentFlowStagesForIAPPayCreator(ORNPaymentType.GooglePlay, null, false).Create(new()));
        Assert.Equal((toGame, toSdk), (game.Count, sdk.Count));
    }

    [Theory]
    [InlineData(ORNPaymentType.GooglePlay, true, "")]
    [InlineData(ORNPaymentType.Bazaar, false, "")]
    [InlineData(ORNPaymentType.IOS, true, "consume_pay_for_equal_sub_on_restriction_flow")]
    [InlineData(ORNPaymentType.IOS, false, "nonsume_pay_for_equal_sub_flow")]
    public void SomePurchasesAreNotReported(ORNPaymentType store, bool isRestricted, string type)
    {
        Configure("{}");
        Report(new ORNPaymentFlowStagesForIAPPayCreator(store, isRestricted ? new ORNPurchaseRestriction() : null, true).Create(new()));
        Assert.Equal(type, (string?)game.FirstOrDefault()?["flow_type"] ?? "");
    }

    private static void Configure(string meta) => ComponentManager.DataCenterCmpt().Appconf =
        new AppConfInternal { paymentConfig = ORNPaymentConfig.Read(ORNJObjectSafe.Parse(meta)) }.ToPrimaryAppConf();

    private static void Report(ORNPaymentFlowStages flow)
    {
        flow.OnStart(true, new ORNStartContext.Builder().Build());
        flow.OnStageIn(ORNPaymentFlowStage.Pay, true, new ORNPayInContext.Builder().SetQuantity("1").Build());
        flow.OnStageOut(ORNPaymentFlowStage.Pay, false, new ORNPayOutContext.Builder().SetSDKErrorCode("7").SetOrderID("o").Build());
        flow.OnEnd(false, new ORNEndContext.Builder().SetSDKErrorMessage("no such thing").Build());
    }

    private static string Show(IEnumerable<JObject> reports) =>
        string.Join(',', reports.Select(report => $"{report["flow_stage"]} {report["flow_stage_io"]} {report["result_state"]}"));

    [UnsafeAccessor(UnsafeAccessorKind.Field, Name = "eventCollectionImpl")]
    private static extern ref ORNEventCollectionImpl? Collection(EventHub hub);
}
