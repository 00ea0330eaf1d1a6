/*
 * Supplies the amounts and texts from which the pricing of an item is built, each in a publisher's
 * and a store's version. The publisher's versions look the chosen currency up through PriceList
 * each time they are read, so a change of currency shows at once. The store's versions return what
 * their constructor got and are replaced as a whole when new details come. PriceList.None, -1,
 * stands for a missing price throughout, since 0 can be a real one.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using ORN.Core;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// The number to compare or reckon with; IORNGameItemPriceTag is its counterpart for display.
/// </summary>
public interface IORNGameItemRawPrice
{
    string? GetCurrency();
    void SetCurrency(string? currency);

    /// <returns>-1 without a price</returns>
    double GetAmount();
}

/// <summary>A price as the player reads it.</summary>
public interface IORNGameItemPriceTag
{
    string? GetText();
    void SetCurrency(string? currency);
}

/// <summary>
/// Has no currency to choose: a promotion comes from the store alone, and its terms are in the
/// contract.
/// </summary>
public interface IORNGameItemPromotionPrice
{
    double GetAmount();
    ORNGameItemPricingContract? GetPriceContract();
}

public interface IORNPromotionPriceTag
{
    string? GetText();
}

/// <summary>Reads the publisher's price list, whose amounts are texts.</summary>
internal static class PriceList
{
    /// <summary>
    /// Assigned as it is and never calculated, so comparing with == is exact.
    /// </summary>
    public const double None = -1;

    private const string TAG = "ORNGameItemPrice";

    /// <summary>Texts such as <c>1,299.50</c>.</summary>
    public static double Parse(string text) => double.Parse(text, NumberStyles.Number, CultureInfo.InvariantCulture);

    /// <returns>false when the list has no price in this currency; <see cref="None"/> is one that can't be read</returns>
    public static bool TryGet(Dictionary<string, string?> prices, string currency, out double amount)
    {
        amount = None;
        // A currency listed with null counts as missing. "4.99" gives true and 4.99, "abc" gives
        // true and -1, and a missing entry gives false and -1.
        if (prices.GetValueOrDefault(currency) is not { } text)
            return false;
        // A failed TryParse leaves 0 in the amount, which would pass for a free item, so None is
        // put back.
        if (!double.TryParse(text, NumberStyles.Number, CultureInfo.InvariantCulture, out amount))
            amount = None;
        return true;
    }

    /// <summary>
    /// Takes an interpolated string, from which the LogLine is built; a plain string doesn't fit.
    /// </summary>
    public static void Log(ref LogLine line) => Log(TAG, ref line);

    /// <summary>These lines are many, and have a switch of their own.</summary>
    public static void Log(string tag, ref LogLine line)
    {
        // The text is put together only when both conditions hold, so a line that isn't wanted
        // costs little.
        if (ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG && line.IsWanted)
            UniformLogger.Debug(tag, "[loadFlow]" + line.ToText());
    }

    /// <summary>
    /// Divides as decimal, so the result is exact before it is rounded to two places: 4,990,000
    /// gives 4.99. A half goes to the even digit, so 1,225,000 gives 1.22.
    /// </summary>
    public static double FromMicros(long micros) => (double)Math.Round(micros / 1_000_000m, 2);
}

/// <summary>The publisher's usual price in a currency of choice.</summary>
public class ORNStandardPrice(Dictionary<string, string?> priceRawConfig, ORNGameItemPricingContract? pricingContract) : IORNGameItemRawPrice
{
    private const string TAG = "ORNStandardPrice";

    private string? currency;

    public string? GetCurrency() => currency;

    /// <summary>
    /// Accepts null or empty, after which the next GetAmount goes back to USD.
    /// </summary>
    public void SetCurrency(string? currency)
    {
        UniformLogger.Debug(TAG, "SetCurrency " + currency);
        this.currency = currency;
    }

    public double GetAmount()
    {
        // The fallback is stored, so GetCurrency can return null before the first GetAmount and
        // "USD" after it.
        if (string.IsNullOrEmpty(currency))
        {
            UniformLogger.Debug(TAG, "currency is empty, use USD");
            currency = "USD";
        }
        // The result is -1 both for a missing and for an unreadable price; only the missing one is
        // logged. The $ has to stay although nothing is filled in, because Log takes no plain
        // string.
        if (!PriceList.TryGet(priceRawConfig, currency, out var amount))
            PriceList.Log($" not find price for this currency");
        return amount;
    }

    /// <summary>Its amount is looked up for each currency, and there is none before a discount.</summary>
    public override string ToString() => $"\nORNStandardPrice\n(currency:{currency}\namount:0\noriginalAmount:0\npricingContract:{pricingContract})\n";
}

/// <summary>The publisher's usual price, for players whose store tells none.</summary>
/// <param name="type">Chooses the words in place of a price that is missing.</param>
public class ORNStandardPriceTag(Dictionary<string, string?> priceRawConfig, PaymentLocalize paymentLocalize, int type) : IORNGameItemPriceTag
{
    private const string TAG = "ORNStandardPriceTag";

    /// <summary>
    /// Starts with the device's currency, so the right text can appear before anyone chooses one.
    /// </summary>
    private string currency = DeviceInfoHelper.GetCurrency();
    /// <summary>
    /// Kept for ToString only. GetText makes the text anew at each call and leaves this as it was
    /// when the list has no readable price.
    /// </summary>
    private string? text;

    public string? GetText()
    {
        if (string.IsNullOrEmpty(currency))
            currency = "USD";
        if (!PriceList.TryGet(priceRawConfig, currency, out var amount))
        {
            PriceList.Log($" not find price for this currency : {currency}");
            return paymentLocalize.GetGameItemDefaultPriceTagText(type);
        }
        // The currency is listed but its text can't be read. The player sees the same words as for
        // a missing price; only the log differs.
        if (amount == PriceList.None)
        {
            UniformLogger.Debug(TAG, "parse string of amount fail");
            return paymentLocalize.GetGameItemDefaultPriceTagText(type);
        }
        return text = GetStandardPriceText(currency, amount);
    }

    public void SetCurrency(string? currency)
    {
        // An empty currency is ignored, so the one chosen before stays.
        if (string.IsNullOrEmpty(currency))
            return;
        PriceList.Log($"SetCurrency {currency}");
        this.currency = currency;
    }

    public override string ToString() => $"\nORNStandardPriceTag(currency:{currency}\ntext:{text})\n";

    private string? GetStandardPriceText(string currency, double amount)
    {
        // The unit follows the number, which gets no fixed count of decimals: 6 becomes "6 元" and
        // 6.50 becomes "6.5 元", with the decimal sign of the current culture.
        if (currency is "CNY" or "RMB")
            return amount.ToString(CultureInfo.CurrentCulture) + " 元";
        // An empty result is taken as a failure, and the default words then stand in for the
        // price.
        var price = NumberFormatHelper.Format(currency, amount, null, 0);
        if (price.Length > 0)
        {
            PriceList.Log($"GetStandardPriceText ret : {price}");
            return price;
        }
        UniformLogger.Debug(TAG, "format amount fail");
        return paymentLocalize.GetGameItemDefaultPriceTagText(type);
    }
}

/// <summary>What the player's store charges, in its own currency.</summary>
public class ORNInStorePrice(string? currency, double amount, double originalAmount, ORNGameItemPricingContract? pricingContract) : IORNGameItemRawPrice
{
    public string? GetCurrency() => currency;

    /// <summary>The store alone decides it.</summary>
    public void SetCurrency(string? currency)
    {
    }

    public double GetAmount() => amount;

    public override string ToString() => string.Create(CultureInfo.InvariantCulture,
        $"\nORNInStorePrice(currency:{currency}\namount:{amount}\noriginalAmount:{originalAmount}\npricingContract:{pricingContract})\n");
}

/// <summary>A price in the store's own words.</summary>
public class ORNInStorePriceTag(string? originalPriceText, string? priceText, IORNGameItemPriceTag? standardPriceTag) : IORNGameItemPriceTag
{
    /// <summary>
    /// Appears in the log only; the store's text stays the same whatever is chosen.
    /// </summary>
    private string currency = DeviceInfoHelper.GetCurrency();

    /// <summary>Before a discount.</summary>
    public string? OriginalPriceText => originalPriceText;

    public string? GetText() => priceText;

    /// <summary>Only the usual price follows.</summary>
    public void SetCurrency(string? currency)
    {
        UniformLogger.Debug("ORNInStorePriceTag", "currency : " + currency);
        if (string.IsNullOrEmpty(currency))
            return;
        this.currency = currency;
        // Passed on so that the usual price is in the chosen currency when it has to stand in for
        // the store's. ORNStandardPrice isn't reached from here.
        standardPriceTag?.SetCurrency(currency);
    }

    public override string ToString() => $"\n ORNInStorePriceTag(currency:{currency}\ntext:{priceText})\n";
}

/// <summary>
/// Fixed once made, with the contract that tells how long the amount holds. The currency shows in
/// the log only; callers read it from the contract.
/// </summary>
public class ORNInStorePromotionPrice(string? currency, double amount, ORNGameItemPricingContract? pricingContract) : IORNGameItemPromotionPrice
{
    public double GetAmount() => amount;

    public ORNGameItemPricingContract? GetPriceContract() => pricingContract;

    public override string ToString() =>
        string.Create(CultureInfo.InvariantCulture, $"ORNInStorePromotionPrice(currency:{currency}, amount:{amount}, pricingContract:{pricingContract})");
}

/// <summary>
/// A null or empty text makes the whole promotion count as not available, whatever its amount.
/// </summary>
public class ORNInStorePromotionPriceTag(string? priceText) : IORNPromotionPriceTag
{
    public string? GetText() => priceText;

    public override string ToString() => $"ORNInStorePromotionPriceTag.text:{priceText} ";
}
