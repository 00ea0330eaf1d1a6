using System.Linq;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.Service;
using ORN.Core.Components;

namespace Brimhold.Sdk.Services;

internal delegate void PushServiceCallback(ORNModuleError error);

/// <summary>Tells the publisher's push service about this device.</summary>
internal static class PushService
{
    /// <summary>A device's members in a task file, and their names for the service.</summary>
    private static readonly (string Task, string Request)[] registration =
    [
        ("push_message_type", "d_type"), ("user_id", "user_id"), ("gameid", "g_id"), ("reg_id", "d_regid"), ("last_reg_id", "d_old_regid"),
        ("timezone", "tz_timezone"), ("country", "d_country"), ("language", "d_language"), ("nickname", "nickname"), ("adid", "d_adid"),
        ("serial_id", "d_serial_id"), ("model", "d_model"), ("manufacturer", "d_manufacturer"), ("os_version", "d_os_version"),
        ("operator_code", "d_operator_code"), ("operator_name", "d_operator_name"),
    ];

    /// <summary>The service needs the first four.</summary>
    public static bool IsComplete(JObject device) => registration.Take(4).All(member => !string.IsNullOrEmpty((string?)device[member.Task]));

    public static void RegisterDevice(JObject device, PushServiceCallback callback)
    {
        var request = Request("register_device");
        foreach ((var member, var name) in registration)
        {
            if ((string?)device[member] is { Length: > 0 } value)
                request.Body[name] = value;
        }
        request.Body["d_push_disabled"] = ORNBridge.ExecuteCommonBridge("ornsdk://device/is_notification_enabled", null, null) is true ? "0" : "1";
        Send(request, "2101", error =>
        {
            if (error.IsSuccess())
                ORNBridge.NotificationCenter.Post(NotificationNames.PushRegistered, new JObject { ["device_token"] = device["reg_id"] });
            callback(error);
        });
    }

    public static void SetMessageOpened(string? messageId, string? messageState, PushServiceCallback callback)
    {
        var request = Request("set_msg_opened");
        request.Body["qid"] = messageId ?? "";
        request.Body["q_status"] = messageState ?? "";
        Send(request, "2102", callback);
    }

    private static ORNBridgeRequest Request(string operation) => new()
    {
        Method = "POST",
        Path = "/common/push/" + operation,
        ApiVersion = "1.0",
        CPDSceneMetric = "sdk.push",
    };

    private static void Send(ORNBridgeRequest request, string errorPrefix, PushServiceCallback callback)
    {
        string network = errorPrefix + "03", data = errorPrefix + "04";
        ORNBridge.SendRequestV2(request, response => callback(ORNBridgeLinkResponseProcess.Generator(
            response, new(errorPrefix + "01", network, network, network, data, data, errorPrefix + "05")).Error), null);
    }
}
