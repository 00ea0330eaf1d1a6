/*
 * Turns the purchases of the mobile stores' native layers into ORNIAPPurchase objects, and on
 * Android back again. Callers use the static IAPPurchaseHelper, which passes each call to the one
 * helper chosen for the platform. Android purchases come as Java objects and are read through
 * their getters; iOS transactions come as native handles in a long, together with a receipt. Each
 * helper implements only the overloads for its own kind of input, and the interface's default
 * bodies answer the others with null.
 */
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Helpers;
using ORN.Foundation.Wrappers.Helpers;

namespace Brimhold.Sdk.Payment;

/// <summary>Reads a platform's own purchases, and makes them. What belongs to another platform gives null.</summary>
public interface IIAPPurchaseHelper
{
    /// <summary>
    /// These bodies are reachable only through the interface type, not through a class that leaves
    /// them out, so the chosen helper has to be held as IIAPPurchaseHelper.
    /// </summary>
    ORNIAPPurchase? Map(JavaObject? purchase) => null;
    ORNIAPPurchase? Map(long transaction, string? transactionReceipt) => null;
    List<ORNIAPPurchase>? MapToList(JavaObject? purchases) => null;
    List<ORNIAPPurchase>? MapToList(long transactions, string? transactionReceipt) => null;
    JavaObject? Reflect(ORNIAPPurchase purchase) => null;
}

/// <inheritdoc cref="IIAPPurchaseHelper"/>
public static class IAPPurchaseHelper
{
    /// <summary>
    /// Chosen once, when the class is first used, and kept from then on. If the choice gives null,
    /// the calls below return null as well.
    /// </summary>
    private static readonly IIAPPurchaseHelper? helper = ORNPlatformActivator.SelectInstance<IIAPPurchaseHelper>(
        new IAPPurchaseHelperAndroid(), new IAPPurchaseHelperIOS(), new IAPPurchaseHelperOther(), new IAPPurchaseHelperOther(), new IAPPurchaseHelperOther());

    public static ORNIAPPurchase? Map(JavaObject? purchase) => helper?.Map(purchase);
    public static ORNIAPPurchase? Map(long transaction, string? transactionReceipt) => helper?.Map(transaction, transactionReceipt);
    public static List<ORNIAPPurchase>? MapToList(JavaObject? purchases) => helper?.MapToList(purchases);
    public static List<ORNIAPPurchase>? MapToList(long transactions, string? transactionReceipt) => helper?.MapToList(transactions, transactionReceipt);
    public static JavaObject? Reflect(ORNIAPPurchase purchase) => helper?.Reflect(purchase);
}

public sealed class IAPPurchaseHelperAndroid : IIAPPurchaseHelper
{
    /// <summary>
    /// The full Java name, needed only to create an object in Reflect. Map doesn't check the class
    /// of what it gets, only calls its getters.
    /// </summary>
    private const string PurchaseClass = "com.orn.wrapper.sdk.payment.bean.ORNPaymentClientPurchase";

    /// <summary>
    /// The caller keeps ownership of purchase, which isn't disposed here.
    /// </summary>
    public ORNIAPPurchase? Map(JavaObject? purchase)
    {
        if (purchase == null)
            return null;
        // Disposed when the method ends, so the Java list has to be read before that.
        using var skus = purchase.Call<JavaObject?>("getSkus");
        // The getters are found by name at run time: a name or return type that doesn't match the
        // Java class shows up only when this runs. A null order id or sku is replaced, while the
        // other texts may stay null.
        return new ORNIAPPurchase
        {
            itemType = purchase.Call<string?>("getItemType"),
            orderId = purchase.Call<string?>("getOrderId") ?? "",
            packageName = purchase.Call<string?>("getPackageName"),
            sku = purchase.Call<string?>("getSku") ?? "",
            skus = skus == null ? null : PlatformStringHelper.ToUnityList(skus),
            purchaseTime = purchase.Call<long>("getPurchaseTime"),
            developerPayload = purchase.Call<string?>("getDeveloperPayload"),
            token = purchase.Call<string?>("getToken"),
            originalJson = purchase.Call<string?>("getOriginalJson"),
            signature = purchase.Call<string?>("getSignature"),
            isAutoRenewing = purchase.Call<bool>("isAutoRenewing"),
            state = purchase.Call<int>("getState"),
            isAcknowledged = purchase.Call<bool>("isAcknowledged"),
            isConsumable = purchase.Call<bool>("isConsumable"),
            purchaseId = purchase.Call<string?>("getPurchaseId"),
            purchaseDate = purchase.Call<string?>("getPurchaseDate"),
            purchaseToken = purchase.Call<string?>("getPurchaseToken"),
        };
    }

    /// <summary>
    /// null in gives null out, but an empty Java list gives an empty list. Null entries are left
    /// out, so the result can be shorter: three entries with one null give two purchases.
    /// </summary>
    public List<ORNIAPPurchase>? MapToList(JavaObject? purchases)
    {
        if (purchases == null)
            return null;
        var list = new List<ORNIAPPurchase>();
        var size = purchases.Call<int>("size");
        for (var i = 0; i < size; i++)
        {
            // Each element's wrapper is released at the end of its round; the list keeps only the
            // purchase that Map built from it.
            using var purchase = purchases.Call<JavaObject?>("get", i);
            if (Map(purchase) is { } known)
                list.Add(known);
        }
        return list;
    }

    /// <summary>
    /// The reverse of Map: it writes each field that Map reads, so a new field has to be added in
    /// both or it is lost on the way back. The returned Java object is the caller's to dispose.
    /// </summary>
    public JavaObject Reflect(ORNIAPPurchase purchase)
    {
        var made = new JavaObject(PurchaseClass);
        using var skus = PlatformStringHelper.ToAndroidList(purchase.skus);
        made.Call("setItemType", purchase.itemType);
        made.Call("setOrderId", purchase.orderId);
        made.Call("setPackageName", purchase.packageName);
        made.Call("setSku", purchase.sku);
        made.Call("setSkus", skus);
        made.Call("setPurchaseTime", purchase.purchaseTime);
        made.Call("setDeveloperPayload", purchase.developerPayload);
        made.Call("setToken", purchase.token);
        made.Call("setOriginalJson", purchase.originalJson);
        made.Call("setSignature", purchase.signature);
        made.Call("setIsAutoRenewing", purchase.isAutoRenewing);
        made.Call("setState", purchase.state);
        made.Call("setIsAcknowledged", purchase.isAcknowledged);
        // The setters aren't named alike: this one has no "Is", unlike setIsAcknowledged and
        // setIsAutoRenewing.
        made.Call("setConsumable", purchase.isConsumable);
        made.Call("setPurchaseId", purchase.purchaseId);
        made.Call("setPurchaseDate", purchase.purchaseDate);
        made.Call("setPurchaseToken", purchase.purchaseToken);
        return made;
    }
}

public sealed class IAPPurchaseHelperIOS : IIAPPurchaseHelper
{
    /// <summary>
    /// Product ids that begin with this count as subscriptions: "99001" is one, "1099" is an in-app
    /// item. A product whose id breaks this rule gets the wrong item type.
    /// </summary>
    private const string SubscriptionPrefix = "99";

    /// <summary>
    /// A transaction without an id or a product id can't be matched to an order or item, and gives
    /// null. The receipt goes into originalJson; fields that aren't set here, such as token and
    /// purchaseTime, keep the values of a new ORNIAPPurchase.
    /// </summary>
    public ORNIAPPurchase? Map(long transaction, string? transactionReceipt)
    {
        string id = IOSPaymentTransaction.GetSKPaymentTransactionID(transaction), product = IOSPaymentTransaction.GetSKPaymentTransactionProductId(transaction);
        if (id.Length == 0 || product.Length == 0)
            return null;
        return new ORNIAPPurchase
        {
            sku = product,
            originalJson = transactionReceipt,
            itemType = ItemType(product),
            orderId = id,
        };
    }

    /// <summary>
    /// transactions is the handle of a native array, and 0 means there is none. The one receipt is
    /// given to each purchase in the list.
    /// </summary>
    public List<ORNIAPPurchase>? MapToList(long transactions, string? transactionReceipt)
    {
        if (transactions == 0)
            return null;
        var list = new List<ORNIAPPurchase>();
        for (var i = 0; i < NSArrayHelper.GetSize(transactions); i++)
        {
            // Skips an empty handle before Map would ask the native side about it, and then what
            // Map can't identify, so the list may be shorter than the array.
            if (NSArrayHelper.GetItem(transactions, i) is not 0 and var transaction && Map(transaction, transactionReceipt) is { } purchase)
                list.Add(purchase);
        }
        return list;
    }

    internal static string ItemType(string product) =>
        product.StartsWith(SubscriptionPrefix, System.StringComparison.Ordinal) ? ORNIAPPurchase.Subscription : ORNIAPPurchase.InApp;
}

/// <summary>
/// Has no body because the interface's defaults are all it needs: each call gives null.
/// </summary>
public sealed class IAPPurchaseHelperOther : IIAPPurchaseHelper;
