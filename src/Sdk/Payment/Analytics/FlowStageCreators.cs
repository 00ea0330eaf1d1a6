using Brimhold.Sdk.Agreement;

namespace Brimhold.Sdk.Payment;

/// <summary>Chooses how a purchase is reported.</summary>
public abstract class ORNPaymentFlowStagesCreator(ORNPaymentType paymentType, ORNPaymentFlowType flowType)
{
    public ORNPaymentFlowStages Create(ORNPaymentFlowStagesParmas parameters) => new ORNPaymentFlowStagesImpl(paymentType, flowType, parameters);
}

/// <summary>For an item that is bought in the store.</summary>
/// <param name="isEquivalentItems">The item stands for a subscription.</param>
public sealed class ORNPaymentFlowStagesForIAPPayCreator(ORNPaymentType paymentType, ORNPurchaseRestriction? restriction, bool isEquivalentItems)
    : ORNPaymentFlowStagesCreator(paymentType, (restriction != null, isEquivalentItems) switch
    {
        (true, true) => ORNPaymentFlowType.ConsumePayForEqualSubOnRestrictionFlow,
        (true, false) => ORNPaymentFlowType.NormalConsumePayOnRestrictionFlow,
        (false, true) => ORNPaymentFlowType.NormalConsumePayForEqualSubFlow,
        (false, false) => ORNPaymentFlowType.NormalConsumePayFlow,
    });

/// <summary>For a subscription in the store.</summary>
public sealed class ORNPaymentFlowStagesForIAPSubCreator(ORNPaymentType paymentType, ORNPurchaseRestriction? restriction)
    : ORNPaymentFlowStagesCreator(paymentType, restriction != null ? ORNPaymentFlowType.NormalSubPayOnRestrictionFlow : ORNPaymentFlowType.NormalSubPayFlow);

/// <summary>For a purchase that was left unfinished.</summary>
public sealed class ORNPaymentFlowStagesForIAPResumeCreator(ORNPaymentType paymentType)
    : ORNPaymentFlowStagesCreator(paymentType, ORNPaymentFlowType.NormalPurchaseResumeFlow);

/// <summary>For a payment with a wallet outside the store.</summary>
public sealed class ORNPaymentFlowStagesForOOAPCreator(ORNPaymentType paymentType)
    : ORNPaymentFlowStagesCreator(paymentType, ORNPaymentFlowType.NormalConsumePayOnRestrictionFlow);
