/*
 * Carries the limit that a purchase has met from ORNPurchaseRestrictionProcessor to the panel that
 * PaymentHelper shows.
 */
using System.Globalization;

namespace Brimhold.Sdk.Payment;

public enum ORNPurchaseRestrictionRuleType
{
    /// <summary>
    /// Has to stay 0: the processor reports a forbidden purchase with a rule object on which
    /// nothing is set.
    /// </summary>
    NOT_ALLOWED = 0,
    SINGLE = 1,
    DAILY = 2,
    MONTH = 3,
    /// <summary>
    /// None of the limits was picked; Quota then holds the monthly one.
    /// </summary>
    NULL = 4,
}

/// <summary>The limit for minors that a purchase has met. Amounts are in <see cref="Currency"/>.</summary>
public class ORNPurchaseRestrictionRuleImposedOn
{
    public ORNPurchaseRestrictionRuleType RuleType { get; set; }
    public ORNCurrency.Currency Currency { get; set; }
    public double Quota { get; set; }
    public double RemainingQuota { get; set; }
    public double UsedQuote { get; set; }

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"ORNPurchaseRestrictionRuleImposedOn{{RuleType={RuleType}, Currency={Currency}, Quota={Quota}, RemainingQuota={RemainingQuota}, UsedQuote={UsedQuote}}}");
}
