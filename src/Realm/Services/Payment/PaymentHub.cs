using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>Who may not buy for now.</summary>
public enum PurchaseLimit
{
    User = 10,
    Quota = 11,
    Device = 20,
}

/// <summary>Tells what is for sale and to whom.</summary>
public sealed class PaymentHub(Deliveries deliveries)
{
    internal static readonly (string Method, string Path, Func<PaymentHub, ServiceRequest, ServiceAnswer> Answer)[] Routes =
    [
        ("GET", "/pay/hub/get_card_list", (hub, request) => Cached(request, new
        {
            card_list = ShopItem.All.Where(item => !item.IsSubscription).Select(Show),
            sub_card_list = ShopItem.All.Where(item => item.IsSubscription).Select(Show),
        })),
        ("GET", "/pay/hub/get_user_limit", (hub, request) =>
            Cached(request, Enum.GetValues<PurchaseLimit>().Select(limit => new { type = (int)limit, limit = hub.Limits.Contains(limit), message = "" }))),
        ("GET", "/pay/hub/anti_addiction", (hub, request) => hub.CheckMinor(request)),
    ];

    /// <summary>From now on, for everybody.</summary>
    public IReadOnlyCollection<PurchaseLimit> Limits { get; set; } = [];

    private static object Show(ShopItem item) => new
    {
        id = item.Id,
        name = item.Name,
        point = item.Gold,
        related_sc_id = item.Subscription,
        promotion_tag = "",
        category = item.IsSubscription ? 2 : 1,
        type = item.Subscription.Length > 0 ? 99 : 1,
        price_usd = item.Dollars,
        present_list = Array.Empty<object>(),
        price_cfg = item.Prices.ToDictionary(price => price.Key, price => price.Value.ToString(CultureInfo.InvariantCulture)),
        flag = 0,
        credit_rate = 0,
    };

    /// <summary>Says only that nothing has changed when the client knows the answer.</summary>
    private static ServiceAnswer Cached(ServiceRequest request, object data)
    {
        var answer = ServiceAnswer.Data(data);
        var tag = $"\"{Convert.ToHexStringLower(SHA256.HashData(Encoding.UTF8.GetBytes(answer.Text)))}\"";
        if (request.Headers.IfNoneMatch == tag)
            answer = ServiceAnswer.OfStatus(304);
        return answer with { Headers = new Dictionary<string, string> { ["ETag"] = tag } };
    }

    private static double Quota(ServiceRequest request, string name) =>
        double.TryParse(request[name], CultureInfo.InvariantCulture, out var quota) ? quota : double.PositiveInfinity;

    /// <summary>Adds up what the player has spent, and says which limits this purchase would pass.</summary>
    private ServiceAnswer CheckMinor(ServiceRequest request)
    {
        if (request.User is not { } user)
            return ServiceAnswer.NotLoggedIn;
        var today = DateTimeOffset.UtcNow.Date;
        var orders = deliveries.Orders.FindAll(order => order.User == user);
        double price = Price(request["pc_id"]), daily = Spent(today), monthly = Spent(today.AddDays(1 - today.Day));
        double dailyQuota = Quota(request, "daily_quota"), monthlyQuota = Quota(request, "monthly_quota");
        return ServiceAnswer.Data(new
        {
            restriction = new { daily = daily + price > dailyQuota, single = price > Quota(request, "single_quota"), monthly = monthly + price > monthlyQuota },
            used_quota = new { daily, monthly },
            remaining_quota = new { daily = Left(dailyQuota, daily), monthly = Left(monthlyQuota, monthly) },
        });

        double Spent(DateTime since) => orders.Where(order => DateTimeOffset.FromUnixTimeMilliseconds(order.Paid).UtcDateTime >= since)
            .Sum(order => Price(order.Item) * order.Quantity);
        double Price(string item) => (double)(ShopItem.Find(item)?.Prices.GetValueOrDefault(request["currency"]) ?? 0);
        static double Left(double quota, double spent) => double.IsInfinity(quota) ? 0 : Math.Max(0, quota - spent);
    }
}
