using System;
using System.Collections.Generic;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;

namespace Brimhold.Sdk.Agreement;

/// <summary>Asks the service who a player is.</summary>
public static class RealNameVerificationService
{
    private const string TAG = "RealNameVerificationService";
    private const string Failed = "290101", NoAnswer = "290102", Unreadable = "290103";
    private const int Patience = 10000;

    private static readonly BaseErrorCodeAdaptor errors = new(Failed, NoAnswer, Failed, NoAnswer, Unreadable, Unreadable, Failed);

    public static void RequestState(HTTPInterceptor? interceptor, string? ssoToken, string mID, string gID, VerificationStateDelegate verificationStateDelegate)
    {
        foreach ((var value, var name) in new[] { (ssoToken, "ssoToken"), (mID, "GetUserId"), (gID, "gameId") })
        {
            if (string.IsNullOrEmpty(value))
                UniformLogger.Warn(TAG, name + " is empty!");
        }
        var builder = ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.Compliance)
            .SetMethod("GET").SetPath("/ums/verify/client/get_state").SetConnectTimeOut(Patience)
            .SetQuery(new Dictionary<string, string?> { ["sso_token"] = ssoToken, ["user_id"] = mID, ["game_id"] = gID });
        if (interceptor != null)
            builder.AddInterceptor(interceptor);
        builder.Build().Request(response => new LinkResponseDataFormatListener<ORNRealNameVerificationResult>(response, errors).Callback(
            (ORNJObject data) => ProcessRealNameResult(data),
            result => verificationStateDelegate(ORNError.NoneError(), new() { RealNameVerificationResult = result, RawString = response.Result }),
            error => verificationStateDelegate(error, null),
            null));
    }

    /// <exception cref="FormatException">The answer doesn't say how far the verification is.</exception>
    public static ORNRealNameVerificationResult ProcessRealNameResult(ORNJObject data)
    {
        var result = new ORNRealNameVerificationResult { State = ParseState(data) };
        if (!data.IsNull("is_adult") && !ParseIntAsBool(data, "is_adult"))
            (result.IsMinor, result.JuvenilesLevel) = (true, ParseLevel(data));
        result.PI = data.IsNull("pi") ? null : (string?)data.JObject!["pi"];
        if (data.JObject!["cache"] is JObject cache)
            (result.Duration, result.ExpiresAt) = (TryParseAs(Wrap(cache), "duration", 0L), TryParseAs(Wrap(cache), "expires_at", 0L));
        (result.Name, result.IDCard) = (TryParseAs(data, "name", "")!, TryParseAs(data, "idcard", "")!);
        if (data.JObject["extra"] is JObject extra)
            result.IsLegalHoliday = TryParseAs(Wrap(extra), "today_is_legal_holiday", 0) != 0;
        else
            UniformLogger.Warn(TAG, "The answer doesn't say whether today is a holiday");
        return result;
    }

    /// <returns>the default for what is missing or can't be read</returns>
    public static T? TryParseAs<T>(ORNJObject data, string key, T? defaultValue)
    {
        try
        {
            return data.GetValue(key, defaultValue);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"{key} can't be read", e);
            return defaultValue;
        }
    }

    public static ORNRealNameVerificationState ParseState(ORNJObject data)
    {
        var state = data.IsNull("state") ? throw new FormatException("The state is missing") : (int)data.JObject!["state"]!;
        return state is >= -2 and <= 2 ? (ORNRealNameVerificationState)state : ORNRealNameVerificationState.Unknown;
    }

    public static bool ParseIntAsBool(ORNJObject data, string key) => (int)data.JObject![key]! != 0;

    public static ORNJuvenilesLevel ParseLevel(ORNJObject data) => (ORNJuvenilesLevel)TryParseAs(data, "juveniles_level", 0);

    private static ORNJObjectSafe Wrap(JObject part) => ORNJObjectSafe.Parse(part);
}
