using System;
using System.Collections.Generic;
using System.Globalization;
using ORN.Base.Foundation.Helper;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Framework;
using ORN.Modules.GameActivities.CDKey;

namespace Brimhold.Sdk.Services;

/// <summary>The gate to the publisher's gifts.</summary>
public sealed class GameActivitiesGatewayService
{
    private const string TAG = "GameActivitiesGatewayService";
    private const string Network = "410102", Refused = "410103";
    private const string NoCharacter = "0";
    private const int EmptyBody = 1003, InvalidAddress = 3000;

    public void RedeemCDKey(string code, string secret, ORNGameDelegate? gameDelegate, ORNOnCDKeyRedeemCallback? callback)
    {
        if (gameDelegate?.GetGameCharacter() is not { charId: not (null or "" or NoCharacter) } character || gameDelegate.GetGameServer() is not { } server)
        {
            UniformLogger.Warn(TAG, "Nobody plays yet who could get a gift");
            callback?.OnFailure(ORNError.Error(Refused));
            return;
        }
        var parameters = new Dictionary<string, string?>
        {
            ["code"] = code,
            ["game_id"] = ComponentManager.DataCenterCmpt().Configuration.GameId,
            ["timestamp"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
            ["user_id"] = ComponentManager.SessionCmpt().CurrentSession?.GetUserId(),
            ["server_id"] = server.serverId.ToString(CultureInfo.InvariantCulture),
            ["char_id"] = character.charId,
        };
        parameters["sign"] = new RedeemSignWithMD5Helper(secret).SignByOrderAsc(parameters, false);
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.GameActivity).SetPath("/event/cdkey/exchange").SetMethod("POST")
            .SetBody(parameters).Build().Request(response => HandleResult(response, callback));
    }

    private static void HandleResult(LinkResponse response, ORNOnCDKeyRedeemCallback? callback)
    {
        if (response.HttpError is { } http)
        {
            UniformLogger.Error(TAG, $"Error: {http.BaseErrorCode}");
            var isUnreached = http.BaseErrorCode is LinkError.NoConnection or InvalidAddress;
            Fail(isUnreached ? Network : Refused, isUnreached ? http.IndexErrorCode : http.BaseErrorCode);
            return;
        }
        if (string.IsNullOrEmpty(response.Result))
        {
            UniformLogger.Error(TAG, "Empty Response!");
            Fail("410101", EmptyBody);
            return;
        }
        ORNRedeemedResult result;
        try
        {
            result = ORNRedeemedResult.FromJson(response.Result);
        }
        catch (FormatException e)
        {
            UniformLogger.Warn(TAG, "The answer can't be read", e);
            Fail(Refused, LinkError.DataFormat);
            return;
        }
        // The code is used up: whatever the game makes of it, that is no failure of the code.
        GameCallback.Run(TAG, () => callback?.OnRedeemed(result));

        void Fail(string code, int cause) => callback?.OnFailure(ORNError.Error(code, ORNError.Error(cause.ToString(CultureInfo.InvariantCulture))));
    }
}

/// <summary>Proves that the request comes from the client.</summary>
public sealed class RedeemSignWithMD5Helper(string secret) : HTTPParamsSignWithMD5Helper
{
    protected override string Sign(string raw) => MD5Helper.GetMd5String(raw + secret);
}
