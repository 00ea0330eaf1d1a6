using ORN.Foundation.Log;
using ORN.Framework;

namespace Brimhold.Sdk.Payment;

public static class PaymentHelper
{
    /// <summary>Shows the player which limit he has met.</summary>
    /// <returns>whether there is a panel for it</returns>
    public static bool ShowRestrictionAction(ORNPurchaseRestrictionRuleImposedOn ruleImposedOn)
    {
        if (ModulesManager.ShareInstance().GetComplianceUI() is not { } panels)
        {
            UniformLogger.Warn("Payment", "compliance UI is not ready for purchase restriction");
            return false;
        }
        panels.ShowPurchaseRestrictionPanel(ruleImposedOn);
        return true;
    }
}
