using ORN.Core.Components;

namespace Brimhold.Sdk.Payment;

public interface PaymentLocalize
{
    /// <summary>What stands in place of a price that nobody knows.</summary>
    /// <param name="type">An item's.</param>
    string? GetGameItemDefaultPriceTagText(int type);
}

/// <summary>The few settings of payment, and the item cache, which all parts of it share. Main thread only.</summary>
public sealed class PaymentConfiguration : PaymentLocalize
{
    private const int BoughtOnce = 1;

    private static PaymentConfiguration? instance;

    private IAPItemsCacheManager? cacheManager;

    private PaymentConfiguration()
    {
    }

    /// <summary>How the store charges for a subscription that takes the place of another one.</summary>
    public int ReplaceProrationMode { get; } = 6;

    /// <summary>The game prefers the publisher's price when the store has failed.</summary>
    public bool PreferStandardPriceWhenFailover { get; private set; }

    public static PaymentConfiguration SharedInstance() => instance ??= new PaymentConfiguration();

    /// <summary>The next use begins anew, with an empty cache.</summary>
    public static void Destory() => instance = null;

    public IAPItemsCacheManager GetIAPItemsCacheManager() => cacheManager ??= new IAPItemsCacheManager();

    public void SetPreferStandardPriceWhenFailover(bool isPreferStandard) => PreferStandardPriceWhenFailover = isPreferStandard;

    public string? GetGameItemDefaultPriceTagText(int type) => ComponentManager.I18NCmpt().GetString(type == BoughtOnce ? "Buy" : "Subscription");
}
