using System;
using System.Collections.Concurrent;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Threading;
using System.Threading.Tasks;
using Brimhold.Engine;
using Brimhold.Formats;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Payment;
using Newtonsoft.Json.Linq;

namespace Brimhold.Sdk.Native;

/// <summary>How the sample store answers a request: as it should, or with one of the faults that real stores have.</summary>
public enum SampleStoreAnswer
{
    AtOnce,
    Late,
    Twice,

    /// <summary>It has done what it was asked, and never says so.</summary>
    Never,
    Refused,

    /// <summary>With a purchase that another player has made on this device. The player's own is found by the next query.</summary>
    AnothersPurchase,

    /// <summary>The player pays elsewhere, which takes a while.</summary>
    PaidLater,

    /// <summary>Without the products that were asked for.</summary>
    ProductMissing,
}

/// <summary>
/// A store without money, for a desktop on which a real one is missing. It sells what its file lists, and keeps all that it has sold in
/// the device's data, where a killed client finds it again. Open to all threads.
/// </summary>
public sealed class SampleStore
{
    private const int Paid = 1, Waiting = 2;

    private static readonly Lock gate = new();
    private static readonly ConcurrentDictionary<string, SampleStoreAnswer> nextAnswers = new();

    private readonly Task<NativeProduct[]> products;

    /// <summary>The list is read on another thread: the store opens while the player logs in.</summary>
    private SampleStore(string list) => products = Task.Run(() => JsonSerializer.Deserialize<NativeProduct[]>(list, JsonSerializerOptions.Web) ?? []);

    /// <summary>Shows the player what he is about to buy and calls back once. Gives back what takes the question away, which counts as a no.</summary>
    public static Func<NativeProduct, Action<bool, SampleStoreAnswer>, Action> AskPlayer { get; set; } = SampleStoreSheet.Show;

    /// <summary>How long <see cref="SampleStoreAnswer.Late"/> and <see cref="SampleStoreAnswer.PaidLater"/> take.</summary>
    public static TimeSpan Delay { get; set; } = TimeSpan.FromSeconds(8);

    /// <summary>All that was ever sold on this device.</summary>
    public static List<SampleSale> Sales
    {
        get
        {
            lock (gate)
                return Read();
        }
    }

    private static string SalesFile => Folders.PersistentData + "/store/sales.json";

    /// <summary>Main thread only.</summary>
    /// <returns>null when the settings name none</returns>
    public static SampleStore? Open() => ClientSettings.Get("SDK_SAMPLE_STORE") is { Length: > 0 } name && BuiltIn.Load<TextAsset>(name) is { } list
        ? new SampleStore(list.Text)
        : null;

    /// <summary>For the next request of that kind, named as the client calls it.</summary>
    public static void SetNextAnswer(string request, SampleStoreAnswer how) => nextAnswers[request] = how;

    internal static SampleStoreAnswer TakeNextAnswer(string request) => nextAnswers.TryRemove(request, out var how) ? how : SampleStoreAnswer.AtOnce;

    internal static void Send(SampleStoreAnswer how, Action send)
    {
        switch (how)
        {
            case SampleStoreAnswer.Never:
                break;
            case SampleStoreAnswer.Late:
                _ = Task.Delay(Delay).ContinueWith(_ => send(), TaskScheduler.Default);
                break;
            case SampleStoreAnswer.Twice:
                send();
                send();
                break;
            default:
                send();
                break;
        }
    }

    internal IEnumerable<NativeProduct> FindProducts(IEnumerable<string> ids) => ids.Select(FindProduct).OfType<NativeProduct>();

    internal NativeProduct? FindProduct(string id) => Array.Find(products.GetAwaiter().GetResult(), product => product.Id == id);

    /// <summary>What the player has paid for, or is about to, and not used up.</summary>
    internal IEnumerable<NativePurchase> FindOpen()
    {
        lock (gate)
            return Read().Where(sale => sale.IsOpen).Select(sale => sale.Purchase);
    }

    /// <summary>The moment at which the player pays.</summary>
    internal NativePurchase Sell(NativeProduct product, string? account, string? payload, string? orderNumber, SampleStoreAnswer how)
    {
        lock (gate)
        {
            var sales = Read();
            if (sales.Exists(sale => sale.IsOpen && sale.Purchase.Sku == product.Id))
                throw new StoreException(StoreException.OwnedAlready);
            var sale = Sign(product, account, payload, orderNumber);
            sales.Add(sale);
            if (how == SampleStoreAnswer.PaidLater)
            {
                sale.Purchase.State = Waiting;
                sale.PaidAt += (long)Delay.TotalMilliseconds;
            }
            if (how == SampleStoreAnswer.AnothersPurchase)
            {
                var another = sales.FindLast(other => other.Account != account)?.Account ?? "1";
                sales.Add(sale = Sign(product, another, PayloadOf(another, payload), null));
            }
            Write(sales);
            return sale.Purchase;
        }
    }

    /// <summary>Has no effect on a purchase that the player has yet to pay.</summary>
    internal void Acknowledge(string? orderId) => Change(orderId, sale => sale.Purchase.Acknowledged = sale.Purchase.State == Paid);

    internal NativePurchase Consume(string? orderId) => Change(orderId, sale =>
        sale.IsUsedUp = sale.Purchase.State == Paid ? true : throw new StoreException(StoreException.NotOwned));

    /// <summary>The client may bring a copy that lacks all but the order's id.</summary>
    private static NativePurchase Change(string? orderId, Action<SampleSale> change)
    {
        lock (gate)
        {
            var sales = Read();
            var sale = sales.Find(sale => sale.IsOpen && sale.Purchase.OrderId == orderId)
                ?? throw new StoreException(StoreException.NotOwned);
            change(sale);
            Write(sales);
            return sale.Purchase;
        }
    }

    /// <param name="orderNumber">Stores that sell an order of the publisher's hand back its number.</param>
    private static SampleSale Sign(NativeProduct product, string? account, string? payload, string? orderNumber)
    {
        var now = DateTimeOffset.UtcNow;
        var token = string.IsNullOrEmpty(orderNumber) ? Convert.ToHexStringLower(RandomNumberGenerator.GetBytes(16)) : orderNumber;
        var purchase = new NativePurchase
        {
            ItemType = product.getItemType(),
            OrderId = "SAMPLE-" + Convert.ToHexString(RandomNumberGenerator.GetBytes(6)),
            PackageName = Application.Id,
            Sku = product.Id,
            PurchaseTime = now.ToUnixTimeMilliseconds(),
            PurchaseDate = now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture),
            DeveloperPayload = payload,
            Token = token,
            PurchaseToken = token,
            PurchaseId = token,
            State = Paid,
            Consumable = !product.IsSubscription,
            AutoRenewing = product.IsSubscription,
        };
        purchase.OriginalJson = new JObject
        {
            ["orderId"] = purchase.OrderId,
            ["packageName"] = purchase.PackageName,
            ["productId"] = purchase.Sku,
            ["quantity"] = 1,
            ["purchaseTime"] = purchase.PurchaseTime,
        }.ToString(Newtonsoft.Json.Formatting.None);
        var key = Encoding.UTF8.GetBytes(ClientSettings.Get("SDK_SAMPLE_STORE_KEY"));
        purchase.Signature = Convert.ToBase64String(HMACSHA256.HashData(key, Encoding.UTF8.GetBytes(purchase.OriginalJson)));
        return new SampleSale { Purchase = purchase, Account = account, PaidAt = purchase.PurchaseTime };
    }

    /// <summary>Names the player in it, also in the payload that lies in a subscription's.</summary>
    private static string? PayloadOf(string player, string? payload)
    {
        if (string.IsNullOrEmpty(payload))
            return payload;
        var members = JObject.Parse(payload);
        members["u_id"] = player;
        if (members["payload"] is { } inner)
            members["payload"] = PayloadOf(player, (string?)inner);
        return members.ToString(Newtonsoft.Json.Formatting.None);
    }

    private static List<SampleSale> Read()
    {
        if (!File.Exists(SalesFile))
            return [];
        List<SampleSale> sales;
        try
        {
            sales = JsonSerializer.Deserialize<List<SampleSale>>(File.ReadAllBytes(SalesFile)) ?? [];
            if (sales.Exists(sale => sale is not { Purchase: not null }))
                throw new JsonException("It lists a sale without a purchase");
        }
        catch (JsonException e)
        {
            EngineLog.Error($"{SalesFile} is damaged and put aside, so the store begins anew: {e.Message}");
            File.Move(SalesFile, SalesFile + ".damaged", true);
            return [];
        }
        foreach (var sale in sales.Where(sale => sale.Purchase.State == Waiting && sale.PaidAt <= DateTimeOffset.UtcNow.ToUnixTimeMilliseconds()))
            sale.Purchase.State = Paid;
        return sales;
    }

    private static void Write(List<SampleSale> sales)
    {
        Directory.CreateDirectory(Path.GetDirectoryName(SalesFile)!);
        var bytes = JsonSerializer.SerializeToUtf8Bytes(sales);
        WholeFile.Write(SalesFile, bytes, bytes.Length);
    }
}

/// <summary>What the sample store keeps of a purchase.</summary>
public sealed class SampleSale
{
    private static readonly TimeSpan subscriptionLife = TimeSpan.FromDays(30);

    public NativePurchase Purchase { get; set; } = new();

    /// <summary>The player who has paid.</summary>
    public string? Account { get; set; }

    /// <summary>In Unix milliseconds.</summary>
    public long PaidAt { get; set; }
    public bool IsUsedUp { get; set; }

    internal bool IsOpen => !IsUsedUp
        && (Purchase.ItemType == ORNIAPPurchase.InApp || DateTimeOffset.UtcNow - DateTimeOffset.FromUnixTimeMilliseconds(PaidAt) < subscriptionLife);
}
