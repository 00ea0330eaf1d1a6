using System;
using Brimhold.Framework.Util;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>
/// Remembers for whom a purchase was made until its goods have come, which may be after a restart and a change of players. Purchases
/// without an order id can't be told apart, so nothing is kept or found for them. Main thread only.
/// </summary>
public class IAPStorage
{
    /// <summary>An order's id follows. The first holds for whom it is, the second whether the gateway has booked it.</summary>
    public const string PayloadKeyPrefix = "orn.sdk.payment.payload.", CommittedKeyPrefix = "orn.sdk.payment.orderid.";

    private const string TAG = "IAPStorage";
    private const int SecretLength = 64, KeyLength = 16;

    /// <summary>null stores the records as they are.</summary>
    private readonly string? realSecretKey = MakeKey();

    public bool ReadFlag(string key) => key != CommittedKeyPrefix && LocalStorage.ReadBoolean(key);

    public void SetFlag(string key, bool flag)
    {
        if (key != CommittedKeyPrefix)
            LocalStorage.WriteBoolean(key, flag);
    }

    public void CachePurchaseInfo(PurchaseInfoCache purchaseInfoCache)
    {
        if (string.IsNullOrEmpty(purchaseInfoCache.orderId))
            return;
        var record = new JObject();
        JsonObjectSafePutString(record, "user_id", purchaseInfoCache.userId);
        JsonObjectSafePutString(record, "game_id", purchaseInfoCache.gameId);
        JsonObjectSafePutString(record, "payload", purchaseInfoCache.payload);
        if (EncodePurchaseInfo(record.ToSimpleString()) is { Length: > 0 } text)
            KeychainHelper.Add(PayloadKeyPrefix + purchaseInfoCache.orderId, text);
    }

    public string EncodePurchaseInfo(string purchaseInfo)
    {
        if (realSecretKey == null)
            return purchaseInfo;
        try
        {
            return AESHelper.AESEncrypt(purchaseInfo, realSecretKey);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "EncodePurchaseInfo exception", e);
            return purchaseInfo;
        }
    }

    /// <summary>Gives back what isn't enciphered: records were kept that way, too.</summary>
    public string DecodePurchaseInfo(string purchaseInfo)
    {
        if (string.IsNullOrEmpty(purchaseInfo))
        {
            UniformLogger.Warn(TAG, "DecodePurchaseInfo decrypt is null");
            return purchaseInfo;
        }
        if (realSecretKey == null)
            return purchaseInfo;
        try
        {
            return AESHelper.AESDecrypt(purchaseInfo, realSecretKey);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "DecodePurchaseInfo exception", e);
            return purchaseInfo;
        }
    }

    /// <returns>null when nothing is known of the order</returns>
    public PurchaseInfoCache? GetUserIdOfPurchaseInfo(string? orderId)
    {
        if (string.IsNullOrEmpty(orderId))
            return null;
        try
        {
            var text = DecodePurchaseInfo(KeychainHelper.Read(PayloadKeyPrefix + orderId));
            if (string.IsNullOrEmpty(text))
            {
                UniformLogger.Warn(TAG, "GetUserIdOfPurchaseInfo purchaseInfoCache is IsNullOrEmpty");
                return null;
            }
            var record = ORNJObjectUnsafe.Parse(text);
            return new PurchaseInfoCache(orderId, record.GetValue("user_id", "")!, record.GetValue("game_id", "")!, record.GetValue("payload", "")!);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "GetUserIdOfPurchaseInfo exception", e);
            return null;
        }
    }

    public void JsonObjectSafePutString(JObject jsonObject, string key, string? value)
    {
        try
        {
            jsonObject.Add(key, value);
        }
        catch (ArgumentException e)
        {
            UniformLogger.Warn(TAG, "JsonObjectSafePutString " + key, e);
        }
    }

    private static string? MakeKey()
    {
        try
        {
            var secret = new SecretKeyHelper().Mix(ClientSettings.Get("SDK_PAYMENT_SEED"));
            return secret.Length == 0 ? null : secret.Length == SecretLength ? secret[..KeyLength] : secret;
        }
        catch (Exception e) when (e is FormatException or ArgumentException)
        {
            UniformLogger.Warn(TAG, "The seed for purchases can't be used", e);
            return null;
        }
    }
}

/// <summary>For whom an order was made.</summary>
public class PurchaseInfoCache
{
    private const string TAG = "PurchaseInfoCache";

    public string orderId, userId, gameId;

    /// <summary>The gateway's, a JSON text.</summary>
    public string payload;

    /// <summary>0 when the payload doesn't tell.</summary>
    public int serverId;
    public string? chaId;

    public PurchaseInfoCache(string orderId, string userId, string gameId, string payload)
    {
        (this.orderId, this.userId, this.gameId, this.payload) = (orderId, userId, gameId, payload);
        try
        {
            var members = JsonText.ParseObject(payload);
            (serverId, chaId) = ((int)members["server_id"]!, (string?)members["cha_id"]);
        }
        catch (Exception first)
        {
            ReadNested(first);
        }
    }

    /// <summary>Reads what the store got when the purchase was begun, and has handed back with it.</summary>
    /// <returns>null when that names no player</returns>
    public static PurchaseInfoCache? FromStore(ORNIAPPurchase purchase, string gameId)
    {
        if (string.IsNullOrEmpty(purchase.developerPayload))
            return null;
        try
        {
            var begun = JsonText.ParseObject(purchase.developerPayload);
            if ((string?)begun["u_id"] is not { Length: > 0 } user)
                return null;
            return purchase.itemType == ORNIAPPurchase.Subscription
                ? new(purchase.orderId, user, (string?)begun["game_id"] ?? gameId, (string?)begun["payload"] ?? "")
                : new(purchase.orderId, user, gameId, purchase.developerPayload);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The store has handed back something else than it got", e);
            return null;
        }
    }

    public override string ToString() => $"orderId:{orderId}, userId:{userId}, gameId:{gameId}, serverId:{serverId}, chaId:{chaId}, payload:{payload}";

    private void ReadNested(Exception first)
    {
        try
        {
            var members = ORNJObjectUnsafe.Parse(payload);
            (serverId, chaId) = (members.GetFiled("payload.server_id", 0), members.GetFiled<string>("payload.cha_id", null));
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "PurchaseInfoCache 1", e);
        }
        UniformLogger.Warn(TAG, "PurchaseInfoCache 2", first);
    }
}
