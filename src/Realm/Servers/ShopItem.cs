using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Realm.Servers;

/// <summary>Something that is sold for real money, or in the sample as if, and what a character gets for it.</summary>
/// <param name="Dollars">The store's own price may differ.</param>
/// <param name="Subscription">What this item stands for when the store sells a player no subscription; empty for all others.</param>
public sealed record ShopItem(string Id, string Name, decimal Dollars, int Gold, int Wood = 0, int Food = 0, bool IsSubscription = false, string Subscription = "")
{
    /// <summary>Not the day's, but good enough to see that they differ.</summary>
    private static readonly Dictionary<string, decimal> rates = new() { ["USD"] = 1, ["EUR"] = 0.9m, ["CNY"] = 7, ["RMB"] = 7 };

    /// <summary>The sample store sells the same.</summary>
    public static readonly IReadOnlyList<ShopItem> All =
    [
        new("1001", "A pouch of gold", 0.99m, 500),
        new("1002", "A chest of gold", 4.99m, 3000),
        new("1003", "Beams and boards", 1.99m, 0, Wood: 2000),
        new("1004", "A full granary", 1.99m, 0, Food: 2000),
        new("1005", "A month's wages", 2.99m, 1500, Subscription: "2001"),
        new("2001", "The treasurer's favour", 2.99m, 1500, IsSubscription: true),
    ];

    public Dictionary<string, decimal> Prices => rates.ToDictionary(rate => rate.Key, rate => decimal.Round(Dollars * rate.Value, 2));

    public static ShopItem? Find(string id) => All.FirstOrDefault(item => item.Id == id);
}
