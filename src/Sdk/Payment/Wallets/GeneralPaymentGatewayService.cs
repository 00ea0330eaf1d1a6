using System.Collections.Generic;
using System.Globalization;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Asks the publisher what a minor may spend, and tells it of payments that are only played while the game is being reviewed.</summary>
public static class GeneralPaymentGatewayService
{
    private const string TAG = "GeneralPaymentGatewayService";

    private static readonly BaseErrorCodeAdaptor antiAddictionErrors = BaseErrorCodeAdaptor.Of("1213");

    public delegate void AntiAddictionResultDelegate(ORNError error, ORNAntiAddictionResult? results);

    public delegate void ApprovalAppNotifyDelegate(ORNError error);

    /// <param name="pcId">The item; less than 0 for none.</param>
    /// <param name="currency">By its ISO 4217 code.</param>
    public static void AntiAddiction(
        string ssoToken, int pcId, string? payMethod, ORNPurchaseRestriction purchaseRestriction, string? currency, AntiAddictionResultDelegate? handler)
    {
        Dictionary<string, string?> query = new() { ["sso_token"] = ssoToken };
        if (pcId >= 0)
            query["pc_id"] = pcId.ToString(CultureInfo.InvariantCulture);
        if (!string.IsNullOrEmpty(payMethod))
            query["pay_method"] = payMethod;
        AddQuota("daily_quota", purchaseRestriction.Daily);
        AddQuota("single_quota", purchaseRestriction.Single);
        AddQuota("monthly_quota", purchaseRestriction.Monthly);
        if (!string.IsNullOrEmpty(currency))
            query["currency"] = currency;
        UniformLogger.Debug(TAG, $"AntiAddiction {LogMask.Pairs(query)} has token: {!string.IsNullOrEmpty(ssoToken)}");
        PaymentRequest.Build("GET", "/pay/hub/anti_addiction", query).WithDevice().Build()
            .Request(response => new LinkResponseDataFormatListener<ORNAntiAddictionResult>(response, antiAddictionErrors).Callback(
                (ORNJObject data) => ORNAntiAddictionResult.ParseFromJson(data),
                result => handler?.Invoke(ORNError.NoneError(), result),
                error => handler?.Invoke(error, null),
                null));

        void AddQuota(string name, float quota)
        {
            if (quota > 0)
                query[name] = quota.ToString("0.####", CultureInfo.InvariantCulture);
        }
    }

    /// <param name="code">Whose wallet it is that takes the money which isn't there.</param>
    public static void GetApprovalAppNotify(string code, string userId, string gameId, string itemId, string quantity, string currency, string? payload,
        ApprovalAppNotifyDelegate? handler) =>
        PaymentRequest.Build("POST", "/pay/gateway/approval/app/notify", new()
            {
                ["code"] = code,
                ["user_id"] = userId,
                ["game_id"] = gameId,
                ["item_id"] = itemId,
                ["currency"] = currency,
                ["quantity"] = quantity,
            }, new() { ["payload"] = payload })
            .WithDevice().Build().Request(response => new LinkResponseListener(response, BaseErrorCodeAdaptor.Of("1211")).Callback(
                () => handler?.Invoke(ORNError.NoneError()), error => handler?.Invoke(error), null));

    /// <summary>For what can't be asked, or gives no clear answer: callers take it as a failed request.</summary>
    internal static ORNError AntiAddictionFailed(string reason)
    {
        UniformLogger.Error(TAG, reason);
        return ORNError.Error(antiAddictionErrors.RemoteDataFormatError, reason);
    }
}
