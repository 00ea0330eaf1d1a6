/*
 * Names the steps, directions, results, actions and kinds of a purchase flow, and turns each into
 * the text that the reports carry. The creators choose a flow type, ORNPaymentFlowStagesImpl
 * decides by it whether the purchase is reported, and ORNPaymentAnalyticsImpl calls the
 * ToEventValueString methods when it fills a report. These conversions share no state, and they
 * answer a value without a name with empty text instead of throwing.
 */
namespace Brimhold.Sdk.Payment;

/// <summary>The steps of a purchase, in their order. Most purchases take only some of them.</summary>
public enum ORNPaymentFlowStage
{
    Start = 0,
    CheckRestriction = 1,
    CheckAvailable = 2,
    FetchOrderId = 3,
    CreateOrder = 4,
    Pay = 5,
    Resume = 6,
    Acknowledge = 7,
    Pending = 8,
    CommitGateway = 9,
    Consume = 10,
    End = 11,
}

/// <summary>Whether a step begins or has ended.</summary>
public enum ORNPaymentFlowStageIO
{
    In = 0,
    Out = 1,
}

/// <summary>
/// The event text is written out separately below and happens to equal the number: "0" is success
/// and "1" is failure. A rule that ignores failed steps therefore has to match result_state against
/// 1.
/// </summary>
public enum ORNPaymentFlowStageResult
{
    Suceess = 0,
    Fail = 1,
}

/// <summary>
/// Derived from the flow type when a report is made: NormalPurchaseResumeFlow gives Resume, and the
/// other types give Pay.
/// </summary>
public enum ORNPaymentFlowAction
{
    Pay = 0,

    /// <summary>Takes up a purchase that was left unfinished.</summary>
    Resume = 1,
}

/// <summary>
/// A restriction and an equivalent subscription pick the type for an item: with both it is
/// ConsumePayForEqualSubOnRestrictionFlow, with neither NormalConsumePayFlow. A payment outside the
/// store takes NormalConsumePayOnRestrictionFlow without looking at a restriction. A type added
/// here is at once reported for iOS, whose list takes in the whole enum, but for another store only
/// when its list names it.
/// </summary>
public enum ORNPaymentFlowType
{
    NormalConsumePayFlow = 0,
    NormalConsumePayOnRestrictionFlow = 1,
    NormalConsumePayForEqualSubFlow = 2,
    ConsumePayForEqualSubOnRestrictionFlow = 3,
    NormalSubPayFlow = 4,
    NormalSubPayOnRestrictionFlow = 5,
    NormalPurchaseResumeFlow = 6,
}

public static class ORNPaymentFlowStageExtensions
{
    /// <summary>
    /// A new stage needs its own arm here; without one its reports still go out, but with an empty
    /// flow_stage. The patterns that ignore reports are matched against these texts too, so
    /// changing one also changes which rules fit.
    /// </summary>
    public static string ToEventValueString(this ORNPaymentFlowStage stage) => stage switch
    {
        ORNPaymentFlowStage.Start => "start",
        ORNPaymentFlowStage.CheckRestriction => "check_restriction",
        ORNPaymentFlowStage.CheckAvailable => "check_available",
        ORNPaymentFlowStage.FetchOrderId => "fetch_order_id",
        ORNPaymentFlowStage.CreateOrder => "create_order",
        ORNPaymentFlowStage.Pay => "pay",
        ORNPaymentFlowStage.Resume => "resume",
        ORNPaymentFlowStage.Acknowledge => "acknowledge",
        ORNPaymentFlowStage.Pending => "pending",
        ORNPaymentFlowStage.CommitGateway => "commit_gateway",
        ORNPaymentFlowStage.Consume => "consume",
        ORNPaymentFlowStage.End => "end",
        _ => "",
    };
}

public static class ORNPaymentFlowStageIOExtensions
{
    public static string ToEventValueString(this ORNPaymentFlowStageIO io) => io switch
    {
        ORNPaymentFlowStageIO.In => "in",
        ORNPaymentFlowStageIO.Out => "out",
        _ => "",
    };
}

public static class ORNPaymentFlowStageResultExtensions
{
    public static string ToEventValueString(this ORNPaymentFlowStageResult result) => result switch
    {
        ORNPaymentFlowStageResult.Suceess => "0",
        ORNPaymentFlowStageResult.Fail => "1",
        _ => "",
    };
}

public static class ORNPaymentFlowActionExtensions
{
    public static string ToEventValueString(this ORNPaymentFlowAction action) => action switch
    {
        ORNPaymentFlowAction.Pay => "pay",
        ORNPaymentFlowAction.Resume => "resume",
        _ => "",
    };
}

public static class ORNPaymentFlowTypeExtensions
{
    public static string ToEventValueString(this ORNPaymentFlowType type) => type switch
    {
        ORNPaymentFlowType.NormalConsumePayFlow => "normal_consume_pay_flow",
        ORNPaymentFlowType.NormalConsumePayOnRestrictionFlow => "normal_consume_pay_on_restriction_flow",
        // The statistics know it by this spelling.
        ORNPaymentFlowType.NormalConsumePayForEqualSubFlow => "nonsume_pay_for_equal_sub_flow",
        ORNPaymentFlowType.ConsumePayForEqualSubOnRestrictionFlow => "consume_pay_for_equal_sub_on_restriction_flow",
        ORNPaymentFlowType.NormalSubPayFlow => "normal_sub_pay_flow",
        ORNPaymentFlowType.NormalSubPayOnRestrictionFlow => "normal_sub_pay_on_restriction_flow",
        ORNPaymentFlowType.NormalPurchaseResumeFlow => "normal_purchase_resume_flow",
        _ => "",
    };
}
