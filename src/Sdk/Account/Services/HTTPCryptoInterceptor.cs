using System.Collections.Generic;
using System.Globalization;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Foundation.Net.HTTP;
using ORN.Foundation.Net.HTTP.Request;

namespace Brimhold.Sdk.Account;

/// <summary>Signs the request that makes an account, against those who would make them by the thousand. For forms only.</summary>
public sealed class HTTPCryptoInterceptor(ORNConfiguration configuration) : HTTPInterceptor
{
    private const string TAG = "HTTPCryptoInterceptor", Scheme = "3.0";

    private readonly Dictionary<string, string> qDictionary = [];

    public int Priority() => 100;

    /// <summary>A field of the form that the signature covers.</summary>
    public void AddToSign(string key, string value) => qDictionary[key] = value;

    public void InterceptRequest(IHTTPRequest request)
    {
        var crypto = CryptoConfigManager.ShareInstance().CreateCrypto(configuration);
        var isEnabled = crypto.EnableAnticheat();
        UniformLogger.Debug(TAG, $"EnableAnticheat:{isEnabled}");
        var time = Now().ToString(CultureInfo.InvariantCulture);
        var version = crypto.VersionName ?? "";
        var nonce = RandomHelper.RandomUint();
        request.GetHeaders().AddHeader("x-orn-timestamp", time);
        request.GetHeaders().AddHeader("x-orn-config-ver", version);
        request.GetHeaders().AddHeader("x-orn-noncestr", nonce.ToString(CultureInfo.InvariantCulture));

        // The request may be sent again, and its form is shared: what is added there would be there already.
        var form = new Dictionary<string, string?>(request.GetBody()?.GetForm() ?? []);
        var sign = isEnabled ? crypto.Sign(time, QueryForSign(nonce, version)) : new DeRegisterSignInfo();
        form["z"] = sign.Sign ?? "";
        form["a"] = Flag(!sign.ParsingConfiguration);
        form["b"] = Flag(!sign.AES);
        form["c"] = Flag(!sign.RSA);
        form["d"] = Flag(isEnabled && crypto.IsErrorForConfigLen());
        request.SetBody(new HTTPFormDataRequestBody(form));
    }

    /// <summary>What the signature covers, in this order.</summary>
    public Dictionary<string, string> QueryForSign(uint nonce, string configVersionName)
    {
        var data = ComponentManager.DataCenterCmpt();
        return new(qDictionary)
        {
            ["x-orn-udid"] = data.GetUDID(),
            ["x-orn-uiid"] = new UIIDFactory().GetUIID(),
            ["x-orn-game-id"] = configuration.GameId,
            ["x-orn-noncestr"] = nonce.ToString(CultureInfo.InvariantCulture),
            ["x-orn-ver"] = Scheme,
            ["x-orn-config-ver"] = configVersionName,
        };
    }

    private static string Flag(bool hasFailed) => hasFailed ? "1" : "0";

    /// <summary>In Unix seconds, by the server's clock when it is known.</summary>
    private static long Now()
    {
        var server = ComponentManager.ServerTimeCmpt();
        if (!server.IsSynchronizedServerTime() || server.GetSeverTimestamp() is not (> 0 and var time))
            return ORNSDKContext.GetNowTimeStamp();
        UniformLogger.Info(TAG, $"serverTime:{time}");
        return time / 1000;
    }
}
