using System;
using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Foundation.Helpers;
using ORN.Modules.AppConf.VO;

namespace Brimhold.Sdk.Payment;

/// <summary>Makes the reports of one purchase, which share an id, and sends each where the configuration says.</summary>
public sealed class ORNPaymentAnalyticsImpl(ORNPaymentType paymentType, ORNPaymentFlowType flowType, ORNPaymentFlowStagesParmas parameters)
{
    private const string Version = "1.0";
    private const int Level = 7;

    private static readonly ORNPaymentAnalyticsGameECSender gameSender = new();
    private static readonly ORNPaymentAnalyticsSDKECSender sdkSender = new();

    private readonly string flowID = IDsHelper.GetUUID();

    /// <summary>One that is loaded later doesn't change a running purchase.</summary>
    private readonly ORNPaymentConfig paymentConfig = ComponentManager.DataCenterCmpt().Appconf?.GetPaymentConfig() ?? new ORNPaymentConfig();

    public void Report(ORNPaymentFlowStage stage, ORNPaymentFlowStageIO io, ORNPaymentFlowStageResult result, ORNPaymentStageContext? context)
    {
        Dictionary<string, string?> members = new()
        {
            ["payment_type"] = paymentType.ToEventValueString(),
            ["flow_action"] = (flowType == ORNPaymentFlowType.NormalPurchaseResumeFlow ? ORNPaymentFlowAction.Resume : ORNPaymentFlowAction.Pay).ToEventValueString(),
            ["flow_type"] = flowType.ToEventValueString(),
            ["flow_version"] = Version,
            ["item_id"] = parameters.ItemID,
            ["purchase_id"] = parameters.PurchaseID,
            ["flow_id"] = flowID,
            ["flow_stage_io"] = io.ToEventValueString(),
            ["flow_stage"] = stage.ToEventValueString(),
            ["result_state"] = result.ToEventValueString(),
        };
        members.AddAll(context?.ToDictionary());
        var value = new ORNJObjectSafe();
        foreach ((var name, var text) in members)
            value.Add(name, text == null ? JValue.CreateNull() : text);
        var channels = paymentConfig.PaymentFlowLogConfig;
        // Both are asked before either sends: a rule that can't be read stops the whole report.
        int game = CountReceivers(channels.Game, value), sdk = CountReceivers(channels.SDK, value);
        for (var i = 0; i < game; i++)
            gameSender.Send("game.payment.flow.stage", value, Level);
        for (var i = 0; i < sdk; i++)
            sdkSender.Send("sdk.payment.flow.stage", value, Level);
    }

    /// <summary>
    /// A channel gets a report once for each time that its list names the event collection. Lists may also name the advertisers' service,
    /// which isn't served here.
    /// </summary>
    private static int CountReceivers(ORNPaymentFlowLogConfig.FlowLogConfig channel, ORNJObjectSafe value)
    {
        var count = channel.Enable ? channel.Steams.Count(name => name.Equals("EC", StringComparison.OrdinalIgnoreCase)) : 0;
        return count > 0 && new ORNEventIgnoreFliterImpl(channel.IgnoreFliterRegex).Ignore(value) ? 0 : count;
    }
}
