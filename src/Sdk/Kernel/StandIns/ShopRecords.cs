namespace Brimhold.Sdk.Payment;

/// <summary>What a player may spend: 0 for as much as he likes, -1 for nothing.</summary>
public class ORNPurchaseRestriction
{
    public float Single { get; set; }
    public float Daily { get; set; }
    public float Monthly { get; set; }
}
