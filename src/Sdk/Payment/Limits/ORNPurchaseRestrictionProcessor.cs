/*
 * Decides whether a purchase meets a spending limit, and reports it through a callback. Process
 * first settles what the given restriction can answer alone: forbidden, or no limit at all.
 * Otherwise it asks the gateway, and Choose turns the publisher's three-part answer into the one
 * rule to report. Without a request the handler runs before Process returns.
 */
using System.Globalization;
using Brimhold.Sdk.Agreement;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <param name="ruleImposedOn">null when there is no limit, and after an error</param>
public delegate void PaymentPurchaseRestrictionProcessResultDelegate(ORNError error, ORNPurchaseRestrictionRuleImposedOn? ruleImposedOn);

/// <summary>Finds out whether a minor may make a purchase, with the publisher's help when he may spend something but not everything.</summary>
/// <param name="payMethod">The store's or wallet's name at the publisher.</param>
public class ORNPurchaseRestrictionProcessor(string gameId, string userId, string payMethod, ORNGameItem currentItem, ORNPurchaseRestriction restriction)
{
    private const string TAG = "ORNPurchaseRestrictionProcessor";
    /// <summary>
    /// Marker values among the restriction's amounts. Both are exact as floats, so comparing them
    /// with == and in patterns is reliable.
    /// </summary>
    private const float Unlimited = 0, Forbidden = -1;

    /// <summary>Calls back once.</summary>
    /// <param name="ssoToken">Tells the publisher who asks.</param>
    public void Process(string ssoToken, ORNCurrency.Currency currency, PaymentPurchaseRestrictionProcessResultDelegate? handler)
    {
        UniformLogger.Debug(TAG, $"Process restriction Monthly : {restriction.Monthly} for {userId} in {gameId}");
        if (restriction.Monthly == Forbidden)
        {
            UniformLogger.Debug(TAG, "not allowed Restriction");
            // RuleType stays at its default 0, which is NOT_ALLOWED, and the amounts stay 0.
            handler?.Invoke(ORNError.NoneError(), new ORNPurchaseRestrictionRuleImposedOn());
            return;
        }
        if (restriction is { Single: Unlimited, Daily: Unlimited, Monthly: Unlimited })
        {
            UniformLogger.Debug(TAG, "unlimited");
            handler?.Invoke(ORNError.NoneError(), null);
            return;
        }
        // The gateway takes the item as a number, so an id like "gem10" ends in an error. This
        // matters only when a limit has to be looked up: forbidden and unlimited are answered
        // above without the id.
        if (!int.TryParse(currentItem.GetId(), NumberStyles.Integer, CultureInfo.InvariantCulture, out var pcId))
        {
            handler?.Invoke(GeneralPaymentGatewayService.AntiAddictionFailed($"The item \"{currentItem.GetId()}\" has no number"), null);
            return;
        }
        UniformLogger.Debug(TAG, "payMethod : " + payMethod);
        GeneralPaymentGatewayService.AntiAddiction(ssoToken, pcId, payMethod, restriction, ORNCurrency.GetISO4217DisplayName(currency), (error, answer) =>
        {
            // An answer with a missing part is reported as an error; passed on as a null rule
            // without an error, it would read as no limit.
            if (error.IsOccurred())
                handler?.Invoke(error, null);
            else if (answer is { RestrictionValue: { } met, UsedQuotaValue: { } used, RemainingQuotaValue: { } remaining })
                handler?.Invoke(ORNError.NoneError(), Choose(met, used, remaining, currency));
            else
                handler?.Invoke(GeneralPaymentGatewayService.AntiAddictionFailed("The answer lacks a part"), null);
        });
    }

    /// <summary>
    /// Picks one rule even when several are met: single, then month, then day. With limits of 50,
    /// 100 and 400 for single, day and month, and both Daily and Monthly true, the result is MONTH
    /// with Quota 400 and the month's amounts. When none matches, the handler still gets an object
    /// and not null, with type NULL and the monthly limit, so callers have to look at RuleType.
    /// </summary>
    private ORNPurchaseRestrictionRuleImposedOn Choose(
        ORNAntiAddictionResult.Restriction met, ORNAntiAddictionResult.UsedQuota used, ORNAntiAddictionResult.RemainingQuota remaining, ORNCurrency.Currency currency)
    {
        (var type, var quota) = met switch
        {
            { Single: true } when restriction.Single != Unlimited => (ORNPurchaseRestrictionRuleType.SINGLE, restriction.Single),
            { Monthly: true } => (ORNPurchaseRestrictionRuleType.MONTH, restriction.Monthly),
            { Daily: true } => (ORNPurchaseRestrictionRuleType.DAILY, restriction.Daily),
            _ => (ORNPurchaseRestrictionRuleType.NULL, restriction.Monthly),
        };
        UniformLogger.Debug(TAG, $"Restriction : {type}");
        // The answer has amounts for day and month only, so SINGLE and NULL take the month's, as
        // MONTH does.
        var isDaily = type == ORNPurchaseRestrictionRuleType.DAILY;
        return new ORNPurchaseRestrictionRuleImposedOn
        {
            RuleType = type,
            Currency = currency,
            // By its digits: widened as it is, a limit of 9.9 would read 9.899999618530273.
            Quota = double.Parse(quota.ToString(CultureInfo.InvariantCulture), CultureInfo.InvariantCulture),
            UsedQuote = isDaily ? used.Daily : used.Monthly,
            RemainingQuota = isDaily ? remaining.Daily : remaining.Monthly,
        };
    }
}
