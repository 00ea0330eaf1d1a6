using System;
using System.Collections.Generic;
using System.Linq;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Threading.Tasks;
using Brimhold.Realm.Servers;

namespace Brimhold.Realm.Services;

/// <summary>
/// Takes the proofs of purchases and sees to it that the goods come, once for each purchase. Its faults go by its paths; the usual ones strike
/// before it has heard of the purchase. Open to all threads.
/// </summary>
/// <param name="games">Where the goods can go. Purchases that name none of them go to the first.</param>
public sealed class PaymentGateway(Deliveries deliveries, Characters characters, RealmFaults faults, IReadOnlyList<GameServer> games)
{
    private const int Processing = 1, Delivered = 2, Unproved = 3, ProcessingForApple = -98;
    private const int SubscriptionBooked = 120413, Subscribed = 120416;
    private const int MostCreated = 1000;

    private static readonly TimeSpan subscriptionLife = TimeSpan.FromDays(30);

    internal static readonly (string Method, string Path, Func<PaymentGateway, ServiceRequest, ServiceAnswer> Answer)[] Routes =
    [
        ("POST", "/pay/gateway/android/app/notify", (gateway, request) => gateway.Take(request, OrderOfStore(request))),
        ("POST", "/cafebazaar/callback.php", (gateway, request) => gateway.Take(request, OrderOfStore(request))),
        ("POST", "/pay/gateway/samsung/app/notify", (gateway, request) => gateway.Take(request, gateway.Trust(OrderOf(request, request["purchase_id"])))),
        ("POST", "/pay/gateway/xiaomi/app/notify", (gateway, request) => gateway.Take(request, gateway.Trust(OrderOf(request, request["purchase_token"], request["product_id"])))),
        ("POST", "/pay/gateway/rustore/app/notify", (gateway, request) => gateway.Take(request, gateway.Trust(OrderOf(request, request["purchase_token"])))),
        ("POST", "/pay/gateway/apple/app/notify", (gateway, request) => gateway.Take(request, gateway.Trust(OrderOf(request, request["transaction_id"])), ProcessingForApple, 0)),
        ("POST", "/pay/gateway/approval/app/notify", (gateway, request) => gateway.Take(request, gateway.Trust(OrderOf(request, NewNumber(), request["item_id"])))),
        ("POST", "/pay/gateway/android/sub/notify", (gateway, request) => gateway.Subscribe(request, OrderOfStore(request))),
        ("POST", "/pay/gateway/apple/sub/notify", (gateway, request) => gateway.Subscribe(request, gateway.Trust(OrderOf(request, request["transaction_id"])))),
        ("POST", "/pay/gateway/trade/app/is_subscription_available",
            (gateway, request) => ServiceAnswer.Data(new { is_available = gateway.FindSubscription(request["user_id"], request["item_id"]) != null })),
        ("POST", "/pay/gateway/android/sub/check_subscription", (gateway, request) => gateway.CheckSubscription(request)),
        ("POST", "/pay/gateway/apple/sub/check_subscription", (gateway, request) => gateway.CheckSubscription(request)),
        ("POST", "/pay/gateway/wechat/app/create",
            (gateway, request) => ServiceAnswer.Data(new { prepayid = gateway.Create(request, request["item_id"]), package = "Sign=WXPay", sign = NewNumber() })),
        ("POST", "/pay/gateway/alipay/app/create", (gateway, request) => ServiceAnswer.Data(new
        {
            sign = NewNumber(),
            orderNo = gateway.Create(request, request["item_id"]),
            notifyUrl = "https://wallet.brimhold.example/paid",
            orderInfo = request["orderInfo"],
        })),
        ("POST", "/pay/gateway/samsung/app/create", (gateway, request) => ServiceAnswer.Data(new { sn = gateway.Create(request, request["item_id"]) })),
        ("POST", "/pay/gateway/rustore/app/create", (gateway, request) => ServiceAnswer.Data(new { order_id = gateway.Create(request, request["product_id"]) })),
    ];

    /// <summary>Made before the player pays, and not booked yet.</summary>
    private readonly Dictionary<string, Order> created = [];

    /// <summary>
    /// Takes the word of clients for what they have bought at stores that aren't there to confirm it. For tests: whoever may say so gets
    /// goods for nothing.
    /// </summary>
    public bool TrustsClients { get; set; }

    /// <summary>How long the goods take after <see cref="RealmFault.Processing"/>.</summary>
    public TimeSpan ProcessingTime { get; set; } = TimeSpan.FromMinutes(1);

    /// <summary>All that the gateway has heard of.</summary>
    public List<Order> Orders => deliveries.Orders;

    /// <summary>How many of each item the player has paid for, as far as the gateway has heard, and how many have come.</summary>
    public Dictionary<string, (int Paid, int Delivered)> Count(string userId) => Orders.Where(order => order.User == userId).GroupBy(order => order.Item).ToDictionary(
        orders => orders.Key,
        orders => (orders.Sum(order => order.Quantity), orders.Where(order => order.Delivery > 0).Sum(order => order.Quantity)));

    /// <summary>A wallet reports that the player has paid an order that was created for it. It may report that again.</summary>
    /// <returns>whether there is such an order</returns>
    public bool ReportPaid(string number)
    {
        Order? order;
        lock (created)
        {
            if (!created.TryGetValue(number, out order))
                return false;
        }
        Book(order.Clone());
        return true;
    }

    /// <summary>Delivers what an earlier run of the realm still owes.</summary>
    internal void Resume()
    {
        foreach (var order in Orders.Where(order => order.Delivery == 0))
            _ = Deliver(order);
    }

    private static string NewNumber() => Guid.NewGuid().ToString("N");

    private static long Now() => DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    private static JsonNode? Parse(string text)
    {
        try
        {
            return JsonNode.Parse(text);
        }
        catch (JsonException)
        {
            return null;
        }
    }

    private static string Text(JsonNode? node, string name) => (node as JsonObject)?[name]?.ToString() ?? "";

    /// <summary>Stores that sign what they have sold name the item there.</summary>
    /// <returns>null for what no store has signed, or sells</returns>
    private static Order? OrderOfStore(ServiceRequest request)
    {
        if (!StoreSignature.Check(request["signed_data"], request["signature"]) || Parse(request["signed_data"]) is not { } sold)
            return null;
        var quantity = 1;
        if (Text(sold, "quantity") is { Length: > 0 } pieces && !(int.TryParse(pieces, out quantity) && quantity is >= 1 and <= Deliveries.MostPieces))
            return null;
        return OrderOf(request, Text(sold, "orderId"), Text(sold, "productId"), quantity);
    }

    /// <param name="item">Empty when only the payload names it.</param>
    private static Order? OrderOf(ServiceRequest request, string number, string item = "", int quantity = 1)
    {
        if (number.Length == 0)
            return null;
        var payload = Parse(request["payload"]);
        var user = request["user_id"].Length > 0 ? request["user_id"] : Text(payload, "u_id");
        return new Order
        {
            Number = number,
            User = user,
            Item = item.Length > 0 ? item : Text(payload, "game_item_id"),
            Quantity = quantity,
            Paid = Now(),
            Server = int.TryParse(Text(payload, "server_id"), out var server) ? server : 0,
            Character = Text(payload, "cha_id") is { Length: > 0 } character ? character : user,
            Payload = request["payload"],
        };
    }

    private string Create(ServiceRequest request, string item)
    {
        var order = OrderOf(request, NewNumber(), item)!;
        lock (created)
        {
            // Nobody pays that many.
            if (created.Count >= MostCreated)
                created.Clear();
            created.Add(order.Number, order);
        }
        return order.Number;
    }

    private (Order Order, bool IsNew) Book(Order order)
    {
        if (Find(order) == null && games.Count > 0)
            order.Server = games[0].Id;
        order.Character = characters.FindReceiver(order.Character, order.User);
        var booked = deliveries.Book(order);
        if (booked.IsNew)
            _ = Deliver(order);
        return booked;
    }

    private Order? Trust(Order? order) => TrustsClients ? order : null;

    private GameServer? Find(Order order) => games.FirstOrDefault(game => game.Id == order.Server);

    private async Task Deliver(Order order)
    {
        // Timers and the clock don't run quite alike.
        while (order.Due - Now() is > 0 and var wait)
            await Task.Delay(TimeSpan.FromMilliseconds(wait + 1)).ConfigureAwait(false);
        Find(order)?.Deliver(order.Character);
    }

    private ServiceAnswer Take(ServiceRequest request, Order? order, int processing = Processing, int delivered = Delivered)
    {
        // Some stores sell an order that was created here, and bring back its number alone.
        lock (created)
        {
            if (order is { Item: "" } && created.TryGetValue(order.Number, out var earlier))
                order = earlier.Clone();
        }
        if (order == null)
            return ServiceAnswer.Refusal(Unproved, "No store has sold this");
        var fault = faults.TakeOrderFault(request.Path);
        if (fault == RealmFault.Processing)
            order.Due = Now() + (long)ProcessingTime.TotalMilliseconds;
        (order, var isNew) = Book(order);
        if (fault == RealmFault.Unheard)
            return ServiceAnswer.Break;
        var answer = order.Due > Now() ? ServiceAnswer.Refusal(processing, "The goods are on their way")
            : isNew || delivered == 0 ? ServiceAnswer.Data(new { id = order.Number })
            : ServiceAnswer.Refusal(delivered, "The goods have come already");
        return fault == RealmFault.Twice ? answer with { Text = answer.Text + answer.Text } : answer;
    }

    private ServiceAnswer Subscribe(ServiceRequest request, Order? order)
    {
        if (order == null)
            return ServiceAnswer.Refusal(Unproved, "No store has sold this");
        order.End = Now() + (long)subscriptionLife.TotalMilliseconds;
        var fault = faults.TakeOrderFault(request.Path);
        (order, var isNew) = Book(order);
        if (fault == RealmFault.Unheard)
            return ServiceAnswer.Break;
        var answer = isNew ? ServiceAnswer.Data(new { user_id = order.User }) : ServiceAnswer.Refusal(SubscriptionBooked, "The subscription has begun already");
        return fault == RealmFault.Twice ? answer with { Text = answer.Text + answer.Text } : answer;
    }

    private Order? FindSubscription(string user, string item) => Orders.FindLast(order => order.User == user && order.Item == item && order.End > Now());

    private ServiceAnswer CheckSubscription(ServiceRequest request)
    {
        if (FindSubscription(request["user_id"], request["product_id"]) is not { } running)
            return ServiceAnswer.Data(new { changeable = false, promotion_tag = "", promotion_token = "", linked_product_id = "", expires_at = 0, payload = "" });
        return ServiceAnswer.Refusal(Subscribed, "The player has subscribed to this", new { expires_at = running.End / 1000, payload = running.Payload });
    }
}
