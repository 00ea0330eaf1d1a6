using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.ORNObject;
using ORN.Bridge.Common;
using ORN.Bridge.NotificationCenter;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;
using ORN.Modules.AppConf.Internal;
using ORN.Modules.AppConf.Internal.Wrapper;

namespace ORN.Bridge;

/// <summary>
/// Carries the kernel's notifications to the modules that know only the bridge: to its own centre as small JSON objects, and to
/// callbacks that have subscribed to one notification. One that fails doesn't keep it from the others.
/// </summary>
public sealed class NotificationObserverImpl : INotificationObserver
{
    private const string TAG = "NotificationObserverImpl";

    /// <summary>Counts for all of them, beginning with 1.</summary>
    private static int seqId;

    private static readonly Dictionary<string, Func<ORNNotification, object?>> notifyProcessMap = new()
    {
        [NotificationNames.StartUp] = _ => null,
        [NotificationNames.PrimaryAppConfLoaded] = notification => new JObject
        {
            ["meta"] = notification.GetObject() is PrimaryAppConfigLoadedEvent loaded ? loaded.AppConfInternal?.metaData : "",
        },
        [NotificationNames.MetaLoaded] = notification => new JObject { ["meta"] = (string?)notification.GetObject() ?? "" },
        [NotificationNames.LoggedIn] = notification => notification.GetObject() is ISession session ? new JObject
        {
            ["user_id"] = session.GetUserId(),
            ["sso_token"] = session.GetSSOToken(),
            ["login_type"] = session.GetLoginType()?.Name,
            ["is_account_newly_created"] = session.IsAccountNewlyCreated(),
        } : [],
        [NotificationNames.LoginFailed] = notification => notification.GetObject() is ORNError error ? new JObject
        {
            ["code"] = error.GetCode(),
            ["base_code"] = error.GetBaseErrorCode(),
            ["message"] = error.GetMessage(),
            ["readable_code"] = error.GetReadableUniqueCode(),
        } : [],
        [NotificationNames.SessionExpired] = User,
        [NotificationNames.SessionInvalidated] = User,
        [NotificationNames.AccountBanned] = notification => notification.GetObject() is ISession ? new JObject
        {
            ["banned_scenario"] = ((ScenarioOnBanned)notification.GetUserInfo()!).ToString(),
            ["banned_user_id"] = (string?)notification.GetExtraInfo(),
        } : [],
        [NotificationNames.AgreementPresigned] = notification => notification.GetObject(),
        [NotificationNames.AgreementSigned] = _ => null,
        [NotificationNames.AgreementChanged] = notification => notification.GetObject(),
        [NotificationNames.GameIdChanged] = notification =>
            notification.GetObject() is ORNGameIdChangedNotificationData change ? Change(change.OldGameId, change.NewGameId) : [],
        [NotificationNames.UserIdChanged] = notification =>
            notification.GetObject() is ORNUserIdChangedNotificationData change ? Change(change.OldUserId, change.NewUserId) : [],
        [NotificationNames.GameSessionCreated] = _ => null,
        [NotificationNames.RealNameState] = notification =>
            notification.GetObject() is { } state ? new JObject { ["state"] = ((ORNRealNameVerificationState)state).ToString() } : [],
        [NotificationNames.SyncServerTime] = notification => notification.GetObject() is ServerTimeNotifyModel time ? new JObject
        {
            ["server_timestamp"] = time.ServerTimestamp,
            ["meta_config"] = time.MetaConfigJSONString,
        } : [],
        [NotificationNames.FraudItemsLoaded] = notification => notification.GetObject() ?? new JObject(),
    };

    /// <summary>What subscribed callbacks get; null when there is nothing to tell.</summary>
    private static readonly Dictionary<string, Func<ORNNotification, object?>> notifyArguments = new()
    {
        [NotificationNames.LoggedIn] = notification =>
        {
            var session = (ISession)notification.GetObject()!;
            return new JObject { ["userid"] = session.GetUserId(), ["ssotoken"] = session.GetSSOToken() };
        },
        [NotificationNames.LoginFailed] = notification => ((ORNError)notification.GetObject()!).GetReadableUniqueCode(),
        [NotificationNames.PrimaryAppConfLoaded] = notification => WholeConfiguration(notification.GetObject() as PrimaryAppConfigLoadedEvent),
        [NotificationNames.SessionExpired] = notification => (notification.GetObject() as ISession)?.GetUserId() ?? "",
        [NotificationNames.SessionInvalidated] = notification => (notification.GetObject() as ISession)?.GetUserId() ?? "",
        [NotificationNames.GameIdChanged] = _ => null,
        [NotificationNames.AccountBanned] = notification => (string?)notification.GetExtraInfo() ?? "",
    };

    private readonly Dictionary<string, List<(ORNBridgeCallback Callback, int Id)>> notifyMap = notifyArguments.Keys.ToDictionary(name => name, _ => new List<(ORNBridgeCallback, int)>());

    /// <summary>Again after each start of the SDK, whose end has forgotten all observers.</summary>
    public void AddObserver()
    {
        UniformLogger.Debug(TAG, "AddObserver");
        foreach (var name in notifyProcessMap.Keys)
            ComponentManager.NotificationCenterCmpt().AddObserver(name, this);
    }

    public void OnNotification(ORNNotification notification)
    {
        var name = notification.GetName();
        UniformLogger.Debug(TAG, "OnNotification: " + name);
        Try(() => Deliver(name, notification));
        Try(() => ORNBridge.NotificationCenter.Post(new ORNBridgeNotification(name, notifyProcessMap[name](notification), null, null)));
    }

    /// <returns>the number by which to take it out; a callback that is there already keeps its number</returns>
    public int AddNotify(string notifyName, ORNBridgeCallback callback)
    {
        var callbacks = notifyMap[notifyName];
        var known = callbacks.FindIndex(entry => entry.Callback == callback);
        if (known >= 0)
            return callbacks[known].Id;
        callbacks.Add((callback, ++seqId));
        return seqId;
    }

    public void RemoveNotify(string notifyName, int id) => notifyMap[notifyName].RemoveAll(entry => entry.Id == id);

    private void Deliver(string name, ORNNotification notification)
    {
        if (!notifyMap.TryGetValue(name, out var callbacks) || callbacks.Count == 0)
            return;
        if (notifyArguments[name](notification) is not { } argument)
            return;
        foreach ((var callback, _) in callbacks.ToArray())
            Try(() => callback(argument));
    }

    /// <summary>The document with its meta data put back in; without them when they can't be read.</summary>
    private static string? WholeConfiguration(PrimaryAppConfigLoadedEvent? loaded)
    {
        if (loaded?.AppConfInternal is not { } configuration)
            return null;
        try
        {
            var document = JsonText.ParseObject(configuration.rawString ?? "");
            document["_"] = JsonText.ParseObject(configuration.metaData ?? "");
            return document.ToSimpleString();
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, $"OnAppConfLoaded error : {e.Message} ", e);
            return configuration.rawString;
        }
    }

    private static JObject User(ORNNotification notification) => notification.GetObject() is ISession session ? new JObject { ["user_id"] = session.GetUserId() } : [];

    private static JObject Change(string before, string now) => new() { ["old"] = before, ["new"] = now };

    private static void Try(Action tell)
    {
        try
        {
            tell();
        }
        catch (Exception e)
        {
            UniformLogger.Exception(TAG, "OnNotification", e);
        }
    }
}
