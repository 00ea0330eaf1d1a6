/*
 * Stands between the purchase and its statistics. The constructor looks up whether this pair of
 * store and flow type is reported and creates the analytics only then. The four public methods
 * turn a step into a stage, a direction and a result and pass them to the private Report, which
 * swallows and logs exceptions. One instance belongs to one purchase, because the analytics object
 * it holds gives the reports their common flow id.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Reports the steps of one purchase to the statistics. Nothing that goes wrong with a report reaches the purchase.</summary>
public interface ORNPaymentFlowStages
{
    /// <param name="result">true for success, here and below</param>
    void OnStart(bool result, ORNPaymentStageContext context);
    /// <summary>
    /// Reports the stage End with the direction Out. Nothing here checks that it comes last or
    /// comes once: the caller keeps the order of the steps.
    /// </summary>
    void OnEnd(bool result, ORNPaymentStageContext context);
    void OnStageIn(ORNPaymentFlowStage stage, bool result, ORNPaymentStageContext context);
    void OnStageOut(ORNPaymentFlowStage stage, bool result, ORNPaymentStageContext context);
}

/// <summary>What is bought. A null goes into the reports as it is.</summary>
public sealed record ORNPaymentFlowStagesParmas
{
    public string? ItemID = "", PurchaseID = "";

    public sealed class Builder
    {
        /// <summary>
        /// The setters change this one object, so a builder that is used again keeps what was set
        /// before.
        /// </summary>
        private readonly ORNPaymentFlowStagesParmas made = new();

        public Builder SetItemID(string? value)
        {
            made.ItemID = value;
            return this;
        }

        public Builder SetPurchaseID(string? value)
        {
            made.PurchaseID = value;
            return this;
        }

        /// <summary>
        /// The copy detaches the result from the builder: a later SetItemID doesn't reach
        /// parameters that a running purchase reads for its reports.
        /// </summary>
        public ORNPaymentFlowStagesParmas Build() => made with { };
    }
}

/// <inheritdoc cref="ORNPaymentFlowStages"/>
public sealed class ORNPaymentFlowStagesImpl : ORNPaymentFlowStages
{
    private const string TAG = "ORNPaymentFlowStagesImpl";

    /// <summary>
    /// Shared by several stores below, so a type added here is reported for all of them, Google
    /// Play included.
    /// </summary>
    private static readonly ORNPaymentFlowType[] consumeAndResume = [ORNPaymentFlowType.NormalConsumePayFlow, ORNPaymentFlowType.NormalPurchaseResumeFlow];

    /// <summary>The purchases that are reported. All others are silent, such as those of minors in some stores.</summary>
    private static readonly Dictionary<ORNPaymentType, ORNPaymentFlowType[]> reported = new()
    {
        [ORNPaymentType.GooglePlay] = [.. consumeAndResume, ORNPaymentFlowType.NormalConsumePayForEqualSubFlow, ORNPaymentFlowType.NormalSubPayFlow],
        [ORNPaymentType.IOS] = Enum.GetValues<ORNPaymentFlowType>(),
        [ORNPaymentType.Huawei] = consumeAndResume,
        [ORNPaymentType.Samsung] = consumeAndResume,
        [ORNPaymentType.Xiaomi] = consumeAndResume,
        [ORNPaymentType.RuStore] = consumeAndResume,
        [ORNPaymentType.Steam] = consumeAndResume,
        [ORNPaymentType.Ali] = [ORNPaymentFlowType.NormalConsumePayOnRestrictionFlow],
        [ORNPaymentType.WX] = [ORNPaymentFlowType.NormalConsumePayOnRestrictionFlow],
    };

    /// <summary>
    /// Null for a purchase that isn't reported; the calls then do nothing, and callers needn't ask
    /// first.
    /// </summary>
    private readonly ORNPaymentAnalyticsImpl? paymentAnalytics;

    public ORNPaymentFlowStagesImpl(ORNPaymentType paymentType, ORNPaymentFlowType flowType, ORNPaymentFlowStagesParmas parameters)
    {
        // Both the store and the flow type must be listed. Huawei with NormalConsumePayFlow is
        // reported, Huawei with NormalSubPayFlow is silent, and so is a store without an entry.
        if (reported.TryGetValue(paymentType, out var flowTypes) && flowTypes.Contains(flowType))
            paymentAnalytics = new ORNPaymentAnalyticsImpl(paymentType, flowType, parameters);
    }

    /// <summary>
    /// The context is dropped on purpose of the null: a start report holds just the members that
    /// all reports share.
    /// </summary>
    public void OnStart(bool result, ORNPaymentStageContext context) => Report(ORNPaymentFlowStage.Start, ORNPaymentFlowStageIO.In, result, null);

    public void OnEnd(bool result, ORNPaymentStageContext context) => Report(ORNPaymentFlowStage.End, ORNPaymentFlowStageIO.Out, result, context);

    public void OnStageIn(ORNPaymentFlowStage stage, bool result, ORNPaymentStageContext context) => Report(stage, ORNPaymentFlowStageIO.In, result, context);

    public void OnStageOut(ORNPaymentFlowStage stage, bool result, ORNPaymentStageContext context) => Report(stage, ORNPaymentFlowStageIO.Out, result, context);

    private void Report(ORNPaymentFlowStage stage, ORNPaymentFlowStageIO io, bool isSuccess, ORNPaymentStageContext? context)
    {
        // The context is turned into members inside this call, so a repeated key, an invalid
        // ignore pattern or a sender that throws ends up in the log. The rest of that report is
        // lost, and the purchase goes on.
        try
        {
            paymentAnalytics?.Report(stage, io, isSuccess ? ORNPaymentFlowStageResult.Suceess : ORNPaymentFlowStageResult.Fail, context);
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "A step of a purchase can't be reported", e);
        }
    }
}
