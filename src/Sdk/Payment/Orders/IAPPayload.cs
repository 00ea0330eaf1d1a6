using System;
using System.Collections.Generic;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Who pays, for which character and server, with the game's own values: a JSON text that the store and the gateway get.</summary>
public class IAPPayload
{
    /// <summary>How the gateway books a purchase.</summary>
    public enum OrderType
    {
        Normal = 0,

        /// <summary>Pays for an item whose first payment was taken back.</summary>
        FraudRepay = 1,
    }

    private const string TAG = "IAPPayload";

    public int serverId;
    public string? characterId;
    public string? userId;

    /// <summary>The gateway knows the item by its order.</summary>
    public string? itemId;
    public string? orderType;

    /// <summary>What is paid for again.</summary>
    public string? rmId;
    public Dictionary<string, string>? customInfos;

    public static string GenerateInAppItemPayload(ORNConfiguration configuration, string? userId, ORNPaymentPayload? customPayload) =>
        GenerateInAppItemPayload(configuration, userId, OrderType.Normal, "", customPayload);

    /// <param name="customPayload">null asks the game who plays where.</param>
    public static string GenerateInAppItemPayload(ORNConfiguration configuration, string? userId, OrderType payType, string? rmId, ORNPaymentPayload? customPayload)
    {
        var isRepay = payType == OrderType.FraudRepay;
        var payload = new IAPPayload { userId = userId, orderType = isRepay ? "5" : "1", rmId = isRepay ? rmId : null };
        if (customPayload != null)
        {
            (payload.characterId, payload.serverId) = (customPayload.GetCharId(), customPayload.GetServerId());
            payload.customInfos = customPayload.GetVaules();
        }
        else if (configuration.GameDelegate is { } game)
        {
            payload.characterId = game.GetGameCharacter()?.charId;
            payload.serverId = game.GetGameServer()?.serverId ?? 0;
        }
        return payload.ToJson();
    }

    /// <summary>The payload of what is bought lies in it as a text.</summary>
    public static string GenerateSubItemPayload(ORNConfiguration configuration, string? userId, string gameId, ORNPaymentPayload? customPayload) => new JObject
    {
        ["u_id"] = userId,
        ["game_id"] = gameId,
        ["payload"] = GenerateInAppItemPayload(configuration, userId, customPayload),
    }.ToSimpleString();

    /// <summary>A value of the game under one of the payload's own names ends the list: what came before it counts.</summary>
    public JObject ToJsonObject()
    {
        var json = new JObject
        {
            ["u_id"] = userId,
            ["server_id"] = serverId,
            ["cha_id"] = characterId,
            ["game_item_id"] = itemId,
            ["pm_type"] = orderType,
            ["rmid"] = rmId,
        };
        try
        {
            foreach (var (key, value) in customInfos ?? [])
                json.Add(key, value);
        }
        catch (ArgumentException e)
        {
            UniformLogger.Warn(TAG, e.Message, e);
            LogFields();
        }
        return json;
    }

    public string ToJson() => ToJsonObject().ToSimpleString();

    private void LogFields()
    {
        UniformLogger.Error(TAG, "failed to toJson:");
        UniformLogger.Error(TAG, "userId: " + userId);
        UniformLogger.Error(TAG, "serverId: " + serverId.ToString(CultureInfo.InvariantCulture));
        UniformLogger.Error(TAG, "characterId: " + characterId);
        UniformLogger.Error(TAG, "itemId: " + itemId);
        UniformLogger.Error(TAG, "orderType: " + orderType);
        UniformLogger.Error(TAG, "rmid: " + rmId);
        foreach (var (key, value) in customInfos ?? [])
            UniformLogger.Warn(TAG, $"{key}:{value}");
    }
}
