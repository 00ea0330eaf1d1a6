using System.Collections.Generic;
using System.Globalization;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.Service;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Error;
using ORN.Foundation.Helpers;
using ORN.Modules.InGameReporting.VO;

namespace Brimhold.Sdk.Services;

/// <summary>The publisher's report centre.</summary>
public sealed class InGameReportingService
{
    private static readonly BaseErrorCodeAdaptor codes = new("330101", "330102", "330102", "330103", "330103", "330103", "330104");

    /// <param name="nickname">Of the player who reports, as are the two before.</param>
    /// <param name="serverId">0 when he is on none.</param>
    public void Report(string gameId, string userId, string? nickname, int serverId, ORNRuleViolation violation, ORNInGameReportingDelegate resultDelegate)
    {
        if (string.IsNullOrEmpty(nickname))
        {
            resultDelegate(ORNError.Error("330105", "Character name cannot be empty!"));
            return;
        }
        if (string.IsNullOrEmpty(violation.userId) || string.IsNullOrEmpty(violation.content) || string.IsNullOrEmpty(violation.nickname))
        {
            resultDelegate(ORNError.Error("330106", "Necessary parameters cannot be empty!"));
            return;
        }
        var parameters = new Dictionary<string, string?>
        {
            ["game_id"] = gameId,
            ["user_id"] = userId,
            ["nickname"] = nickname,
            ["target_user_id"] = violation.userId,
            ["target_nickname"] = violation.nickname,
            ["content"] = violation.content,
            ["timestamp"] = ORNSDKContext.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture),
            ["type_id"] = violation.type,
            ["scene_type"] = violation.sceneType,
        };
        AddParameterIfNotEmpty(parameters, "resource_id", violation.resourceID);
        AddParameterIfNotEmpty(parameters, "target_server_id", violation.serverId);
        AddParameterIfNotEmpty(parameters, "remark", violation.remark);
        AddParameterIfNotEmpty(parameters, "payload", violation.payload);
        AddParameterIfNotEmpty(parameters, "server_id", serverId == 0 ? "" : serverId.ToString(CultureInfo.InvariantCulture));
        parameters["sign"] = new HTTPParamsSignWithMD5Helper().SignByOrderAsc(parameters, false);
        ComponentManager.ServiceCmpt().CreateServiceBuilder(ServiceModuleType.InGameReporting).SetPath("/report_center/report_info/complain/do").SetMethod("POST")
            .SetBody(parameters).Build().Request(response => ProcessResult(response, resultDelegate));
    }

    private static void AddParameterIfNotEmpty(Dictionary<string, string?> parameters, string name, string? value)
    {
        if (!string.IsNullOrEmpty(value))
            parameters[name] = value;
    }

    private static void ProcessResult(LinkResponse response, ORNInGameReportingDelegate resultDelegate) =>
        new LinkResponseListener(response, codes).Callback(() => resultDelegate(ORNError.NoneError()), resultDelegate.Invoke, null);
}
