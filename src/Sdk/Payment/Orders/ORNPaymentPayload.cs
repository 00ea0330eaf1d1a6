using System;
using System.Collections.Generic;
using System.Globalization;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>What the game wants to hear again about a purchase: who gets the goods and where, and values of its own.</summary>
public class ORNPaymentPayload(string charId, int serverId)
{
    private const string TAG = "ORNPaymentPayload";
    private const string CharIdKey = "cha_id", ServerIdKey = "server_id", ExtraIdKey = "extra_id", IpKey = "ip";

    private readonly Dictionary<string, string> customVaules = [];

    public string? ExtraId { get; private set; }
    public string? IP { get; private set; }

    /// <returns>null for a text that can't be read</returns>
    public static ORNPaymentPayload? ToObject(string jsonData)
    {
        ORNPaymentPayload? payload = null;
        try
        {
            var data = ORNJObjectUnsafe.Parse(jsonData);
            payload = new ORNPaymentPayload(data.GetValue(CharIdKey, "")!, data.GetValue(ServerIdKey, 0));
            payload.SetExtraId(data.GetValue(ExtraIdKey, ""));
            payload.SetIP(data.GetValue(IpKey, ""));
            foreach (var member in data.Properties())
            {
                if (member.Name is not (ServerIdKey or CharIdKey))
                    payload.customVaules[member.Name] = ToText(member.Value);
            }
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "parse payload", e);
        }
        return payload;
    }

    public string GetCharId() => charId;
    public int GetServerId() => serverId;

    /// <summary>The game's own values.</summary>
    public Dictionary<string, string> GetVaules() => customVaules;

    /// <summary>Ignores empty ones, and the names that the payload itself needs.</summary>
    public void SetValue(string? key, string? value)
    {
        if (!string.IsNullOrEmpty(key) && !string.IsNullOrEmpty(value) && key is not (CharIdKey or ServerIdKey or ExtraIdKey or IpKey))
            customVaules[key] = value;
    }

    public void SetExtraId(string? extraId) => ExtraId = extraId;
    public void SetIP(string? ip) => IP = ip;

    private static string ToText(JToken value) =>
        value is JValue plain ? Convert.ToString(plain.Value, CultureInfo.InvariantCulture) ?? "" : value.ToString(Formatting.None);
}

/// <summary>What a game hears of a subscription that the player has already.</summary>
public class ORNSubscriptionPayload
{
    public long expiredAt;

    /// <summary>That of the purchase with which it began.</summary>
    public ORNPaymentPayload? associatedPaymentPayload;
}
