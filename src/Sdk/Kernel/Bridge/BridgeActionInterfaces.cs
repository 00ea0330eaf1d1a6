using System;
using System.Collections.Generic;
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;
using ORN.Modules.EventCollection.Internal.VO;
using ORN.Modules.EventCollection.VO;

namespace ORN.Bridge;

/// <summary>Takes the modules' events.</summary>
public sealed class BridgeEventCollectionInterface : BaseBridgeInterface
{
    public const string Log = "ornsdk://event/log";

    private const string TAG = "VEXA.ECInterface";
    private const int Crucial = 7;

    public BridgeEventCollectionInterface() => RequestHandlers = new()
    {
        [Log] = (param, _) =>
        {
            var record = (JObject)param!;
            ComponentManager.EventCmpt().LogEvent((string?)record["logName"] ?? "", (string?)record["logText"] ?? "", Crucial);
            return null;
        },
        ["ornsdk://event/log_game"] = (param, _) => Try("EVENT_LOG_GAME", () => LogGame(param as JObject ?? [])),
        ["ornsdk://event/log_sdk"] = (param, _) =>
        {
            var record = (JObject)param!;
            ComponentManager.EventCmpt().LogSDKLogs((string?)record["logName"] ?? "", (string?)record["logText"] ?? "");
            return null;
        },
        ["ornsdk://event/log_internal"] = (param, _) => Try("EVENT_LOG_INTERNAL", () =>
            param is JObject record && ComponentManager.EventCmpt().LogEvent((string?)record["name"] ?? "", (JObject)record["object"]!, Crucial)),
        ["ornsdk://event/log_error"] = (param, _) => Try("EVENT_LOG_ERROR", () =>
        {
            if (param is not JObject record)
                return false;
            EventComponent.LogError(ORNError.Error((string?)record["code"], (string?)record["message"], (string?)record["baseCode"], (string?)record["baseMessage"]));
            return true;
        }),
    };

    private static bool LogGame(JObject record)
    {
        var package = new EventPackage(new ORNEvent((string?)record["name"], ORNJObjectSafe.Parse(record["object"] as JObject)));
        package.SetImportance((ORNEventImportance)((int?)record["importance"] ?? (int)ORNEventImportance.Important));
        package.SetEscalation((ORNEventEscalation)((int?)record["escalation"] ?? (int)ORNEventEscalation.None));
        var hub = ModulesManager.ShareInstance().GetEventCollection();
        if ((hub?.GameClient() ?? hub?.DefaultClient()) is not { } client)
        {
            UniformLogger.Warn(TAG, "ECClient is NULL!!");
            return false;
        }
        client.Send(package);
        return true;
    }

    private static object Try(string what, Func<bool> log)
    {
        try
        {
            return log();
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"{what} error:{e.Message}", e);
            return false;
        }
    }
}

/// <summary>Lets modules use the SDK's stored values.</summary>
public sealed class BridgeLocalStorageInterface : BaseBridgeInterface
{
    public const string Read = "ornsdk://local_storage/read", Write = "ornsdk://local_storage/write";
    public const string HasKey = "ornsdk://local_storage/has_key", Delete = "ornsdk://local_storage/delete";

    public BridgeLocalStorageInterface() => RequestHandlers = new()
    {
        [HasKey] = (param, _) => LocalStorageBridge.HasKey((JObject?)param),
        [Read] = (param, _) => LocalStorageBridge.Read((JObject?)param),
        [Write] = (param, _) =>
        {
            LocalStorageBridge.Write((JObject?)param);
            return null;
        },
        [Delete] = (param, _) =>
        {
            LocalStorageBridge.Delete((JObject?)param);
            return null;
        },
        ["ornsdk://cache_absolute_path"] = (_, _) => CacheHelper.GetCacheDirAbsolutePath(),
    };
}

/// <summary>Tells who is logged in.</summary>
public sealed class BridgeLoginInfoInterface : BaseBridgeInterface
{
    private const string TAG = "BridgeLoginInfoInterface";

    public BridgeLoginInfoInterface() => RequestHandlers = new()
    {
        ["ornsdk://user/user_id"] = (_, _) => ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "",
        ["ornsdk://user/user_ssotoken"] = (param, callback) =>
        {
            var tag = (string?)(param as JObject)?["tag"];
            if (string.IsNullOrEmpty(tag))
                UniformLogger.Warn(TAG, "get ssoToken eventTag is empty");
            ComponentManager.SessionCmpt().RequestSSOTokenForWeb(string.IsNullOrEmpty(tag) ? "unknown" : tag, (_, token) => callback?.Invoke(token));
            return null;
        },
    };
}

/// <summary>Sells again what was paid for and taken back.</summary>
public sealed class BridgePaymentInterface : BaseBridgeInterface
{
    private const string TAG = "VEXA.PaymentInterface";

    public BridgePaymentInterface() => RequestHandlers = new()
    {
        ["ornsdk://payment/item/notify_fraud_items"] = (_, _) =>
        {
            ComponentManager.PaymentCmpt().SendFraudGameItemsNotice();
            return null;
        },
        ["ornsdk://payment/item/fraud_pay"] = (param, callback) =>
        {
            var order = (Dictionary<string, string>)param!;
            ComponentManager.PaymentCmpt().PayItem(order["productId"], ReadNumber(order), (error, id) => callback?.Invoke(new Dictionary<string, Dictionary<string, string>>
            {
                ["error"] = new() { ["code"] = error.GetCode(), ["message"] = $"{error.GetReadableUniqueCode()} {error.GetMessage()}" },
                ["data"] = new() { ["productId"] = id },
            }));
            return null;
        },
    };

    private static int ReadNumber(Dictionary<string, string> order)
    {
        if (!order.TryGetValue("number", out var text))
            return 1;
        if (int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out var number))
            return number;
        UniformLogger.Error(TAG, "PAY number parse error");
        return 1;
    }
}

/// <summary>
/// Subscribes callbacks to the kernel's notifications, and takes them out again by the number that they were given. It also takes the
/// commands that nobody knows, and answers nothing to them.
/// </summary>
public sealed class BridgeNotificationInterface : BaseBridgeInterface
{
    private const string TAG = "BridgeNotificationInterface";

    private static readonly Dictionary<string, string> mapUrlToNotifyName = new()
    {
        ["ornsdk://notifiy/logined"] = NotificationNames.LoggedIn,
        ["ornsdk://notifiy/login_error"] = NotificationNames.LoginFailed,
        ["ornsdk://notifiy/appconf_loaded"] = NotificationNames.PrimaryAppConfLoaded,
        ["ornsdk://notifiy/game_id_changed"] = NotificationNames.GameIdChanged,
        ["ornsdk://notifiy/session_expired"] = NotificationNames.SessionExpired,
        ["ornsdk://notifiy/session_invalided"] = NotificationNames.SessionInvalidated,
        ["ornsdk://notifiy/accout_op_denied"] = NotificationNames.AccountBanned,
    };

    private readonly NotificationObserverImpl notificationObserver = new();

    public void AddObserver() => notificationObserver.AddObserver();

    public override BridgeRequestHandler GetRequestHandler(string url) => (param, callback) =>
        mapUrlToNotifyName.TryGetValue(url, out var name) ? Change(name, param, callback) : null;

    private object? Change(string name, object? param, ORNBridgeCallback? callback)
    {
        try
        {
            var order = (JObject)param!;
            if ((string?)order["action"] == "add")
                return callback == null ? 0 : notificationObserver.AddNotify(name, callback);
            if ((int?)order["id"] is { } id)
                notificationObserver.RemoveNotify(name, id);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"Handler error : {e.Message} ", e);
        }
        return null;
    }
}
