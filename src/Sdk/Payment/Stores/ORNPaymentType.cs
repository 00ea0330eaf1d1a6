namespace Brimhold.Sdk.Payment;

/// <summary>The store or the wallet that takes the money.</summary>
public enum ORNPaymentType
{
    GooglePlay = 0,
    Bazaar = 1,
    IOS = 2,
    Huawei = 3,
    Samsung = 4,
    Steam = 5,
    Xiaomi = 6,
    RuStore = 7,
    Ali = 8,
    WX = 9,
}

public static class ORNPaymentTypeExtensions
{
    /// <summary>As reports of a payment's steps name it. Other reports and the services have names of their own.</summary>
    public static string ToEventValueString(this ORNPaymentType type) => type switch
    {
        ORNPaymentType.GooglePlay => "google",
        ORNPaymentType.IOS => "apple",
        ORNPaymentType.Huawei => "huawei",
        ORNPaymentType.Samsung => "samsung",
        ORNPaymentType.Steam => "steam",
        ORNPaymentType.Xiaomi => "xiaomi",
        ORNPaymentType.RuStore => "rustore",
        ORNPaymentType.Ali => "ali_pay",
        ORNPaymentType.WX => "wx_pay",
        _ => "",
    };
}
