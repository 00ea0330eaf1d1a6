namespace Brimhold.Sdk.Payment;

// What another platform's store tells of its objects, by their handles. Without that platform it is nothing.

public static class IOSPaymentTransaction
{
    public static string GetSKPaymentTransactionID(long transaction) => "";
    public static string GetSKPaymentTransactionProductId(long transaction) => "";
}

/// <summary>Those with an offer's tag tell of that offer.</summary>
public static class IOSProduct
{
    public static string GetSKProductPrice(long product) => "";
    public static string GetSKProductPriceLocaleSymbol(long product) => "";
    public static string GetSKProductCurrencyCode(long product) => "";
    public static string GetSKProductProductIdentifier(long product) => "";
    public static string GetSKProductLocalizedTitle(long product) => "";
    public static string GetSKProductLocalizedDescription(long product) => "";

    public static string GetSKProductIntroductoryPrice(long product) => "";
    public static string GetSKProductIntroductoryPricePeriod(long product) => "";
    public static long GetSKProductIntroductoryPriceAmountMicros(long product) => 0;
    public static int GetSKProductIntroductoryPriceCycles(long product) => 0;

    public static int GetSKProductOrignalNumberOfPeriods(long product) => 0;
    public static int GetSKProductOrignalNumberOfUnits(long product) => 0;
    public static int GetSKProductOrignalPeriodUnit(long product) => 0;
    public static int GetSKProductOrignalContractMode(long product) => 0;

    public static string GetSKProductDiscountPrice(long product) => "";
    public static string GetSKProductDiscountCurrencyCode(long product) => "";
    public static long GetSKProductDiscountPriceAmountMicros(long product) => 0;
    public static int GetSKProductDiscountNumberOfPeriods(long product) => 0;
    public static int GetSKProductDiscountNumberOfUnits(long product) => 0;
    public static int GetSKProductDiscountPeriodUnit(long product) => 0;
    public static int GetSKProductDiscountContractMode(long product) => 0;

    /// <returns>the tags of all offers, with commas between them</returns>
    public static string GetSKProductAllPromotionOfferToken(long product) => "";

    public static string GetSKProductDiscountPrice(long product, string offerTag) => "";
    public static string GetSKProductDiscountCurrencyCode(long product, string offerTag) => "";
    public static long GetSKProductDiscountPriceAmountMicros(long product, string offerTag) => 0;
    public static int GetSKProductDiscountNumberOfPeriods(long product, string offerTag) => 0;
    public static int GetSKProductDiscountNumberOfUnits(long product, string offerTag) => 0;
    public static int GetSKProductDiscountPeriodUnit(long product, string offerTag) => 0;
    public static int GetSKProductDiscountContractMode(long product, string offerTag) => 0;
}
