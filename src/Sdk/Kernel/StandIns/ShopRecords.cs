using System.Collections.Generic;

namespace Brimhold.Sdk.Payment;

/// <summary>Something that the shop sells.</summary>
public class ORNGameItem
{
    private readonly ORNGameItemPricing pricing = new();

    public string ID = "", title = "";

    public ORNGameItemPricing GetPricing() => pricing;
}

public class ORNGameItemPricing
{
    public IORNGameItemPriceTag? standardPriceTag, inStorePriceTag;

    /// <summary>That of the player's store, if it has one.</summary>
    public IORNGameItemPriceTag? GetPriceTag() => inStorePriceTag ?? standardPriceTag;
}

public interface IORNGameItemPriceTag
{
    string GetText();
}

/// <summary>What the game wants to hear again about a purchase.</summary>
public class ORNPaymentPayload(string charId, int serverId)
{
    public string charId = charId;
    public int serverId = serverId;
    public Dictionary<string, string> customVaules = [];

    public void SetValue(string key, string value) => customVaules[key] = value;
}

/// <summary>What a player may spend: 0 for as much as he likes, -1 for nothing.</summary>
public class ORNPurchaseRestriction
{
    public float Single { get; set; }
    public float Daily { get; set; }
    public float Monthly { get; set; }
}
