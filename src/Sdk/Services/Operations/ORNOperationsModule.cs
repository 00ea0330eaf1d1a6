/*
 * Connects the SDK's life cycle, its bridge commands and its notifications with the services for
 * operations, notices, storage and image cropping. OnInitialized subscribes to the notifications
 * and starts the operations; Destroy undoes the subscriptions and drops the services. In between,
 * commands and notifications reach the services through getters that create each one on first use.
 * The module itself is a single instance that outlives these rounds, so anything it hands out must
 * be fetched again after Destroy.
 */
using System.Collections.Generic;
using Brimhold.Sdk.Panels;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.NotificationCenter;
using ORN.Core.Components;

namespace Brimhold.Sdk.Services;

/// <summary>
/// Answers the commands of the scheme "ornoperations", and keeps the phone's side informed of the player, the time and refunded items. What it
/// hands out ends with the SDK; the next start gets new ones.
/// </summary>
public sealed class ORNOperationsModule : IORNSubModule, IORNSubComponent, IORNBridgeNotificationObserver
{
    private const string TAG = "ORNOperationsModule", Operations = "ornoperations://operations/";

    /// <summary>
    /// Adding and removing observers both run over this list, so a name added here is also
    /// unsubscribed; it needs a case in OnNotification as well.
    /// </summary>
    private static readonly string[] observed = [NotificationNames.SyncServerTime, NotificationNames.FraudItemsLoaded, NotificationNames.LoggedIn];

    /// <summary>
    /// These four are null until first asked for and again after Destroy.
    /// </summary>
    private ORNOperationsImpl? operations;
    private ORNNoticeHubImpl? noticeHub;
    private ORNResourceStorageImpl? storage;
    private ORNImageCropperImpl? cropper;

    private ORNOperationsModule()
    {
    }

    public delegate void ORNOnImageCropperPreparedCallback(ORNModuleError error);

    public static ORNOperationsModule Instance { get; } = new();

    public string Name => "com.orn.sub.operations";
    public string[] Schemas { get; } = ["ornoperations"];

    /// <summary>Items whose payment was taken back, as the shop has told them last.</summary>
    public List<Dictionary<string, string>> FraudItems { get; private set; } = [];

    /// <summary>
    /// Returns the same object until Destroy. A caller that keeps it longer holds one that the
    /// module no longer uses.
    /// </summary>
    public ORNOperations GetPreparedOperations() => operations ??= new ORNOperationsImpl();
    /// <summary>
    /// Creating the hub also subscribes it to the panels' close events, so panels closed before the
    /// first call here are not noticed by it.
    /// </summary>
    public ORNNoticeHub GetNoticeHub() => noticeHub ??= new ORNNoticeHubImpl();
    public ORNResourceStorage GetPreparedResourceStorage() => storage ??= new ORNResourceStorageImpl();
    public ORNImageCropperImpl GetPreparedImageCropper() => cropper ??= new ORNImageCropperImpl();

    /// <summary>For a game that has a cropper panel of its own.</summary>
    public void PrepareImageCropper(ORNImageCropperUIDelegate? uiDelegate, ORNOnImageCropperPreparedCallback? onPrepared)
    {
        // The cropper is created if need be and only remembers the delegate, so the callback can
        // be told of success at once.
        GetPreparedImageCropper().SetDelegate(uiDelegate);
        onPrepared?.Invoke(ORNModuleError.NoneError());
    }

    /// <summary>For the SDK's own cropper panel.</summary>
    public void PrepareMarloImageCropper(ORNOnImageCropperPreparedCallback? onPrepared, ORNDidSetupImageCropperUIListener? uiListener)
    {
        GetPreparedImageCropper().SetDidSetupUIListener(uiListener);
        onPrepared?.Invoke(ORNModuleError.NoneError());
    }

    /// <returns>null: all answers go to the callback</returns>
    public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback)
    {
        // An unknown command does nothing. The commands for closing an account, live chat,
        // membership and community only open their panel and leave the callback uncalled, so a
        // caller must not wait for it.
        switch (uri)
        {
            case Operations + "version":
                callback?.Invoke(new JObject { ["version"] = ORNOperationsKit.OPSSDKVersion() });
                break;
            case Operations + "show_closing_account":
                GetPreparedOperations().TicketService().ShowClosingAccount();
                break;
            // The answer is a plain bool and comes later, when the phone's side reports the end of
            // the contact.
            case Operations + "contact_customer_service":
                GetPreparedOperations().ContactCustomerService(success =>
                {
                    ORNBridgeLog.Info(TAG, $"contact customer service success: {success}");
                    callback?.Invoke(success);
                });
                break;
            // The callback runs once the player's identity has been refreshed, just before the
            // phone's side is told to show the panel. It says nothing about whether the panel
            // appeared.
            case Operations + "show_ticket_service_panel":
                GetPreparedOperations().TicketService().ShowPanel(error =>
                {
                    ORNBridgeLog.Info(TAG, "show ticket service panel success: " + error.GetReadableUniqueCode());
                    callback?.Invoke(ORNModuleError.NoneError());
                });
                break;
            case Operations + "show_live_chat_panel":
                GetPreparedOperations().LiveChat().ShowPanel();
                break;
            case Operations + "show_prime_membership_panel":
                GetPreparedOperations().PrimeMembership().ShowPanel();
                break;
            // The empty address opens the community's first page.
            case Operations + "show_game_community_panel":
                GetPreparedOperations().GameCommunity().ShowPanel("");
                break;
        }
        return null;
    }

    public bool Destroy()
    {
        foreach (var name in observed)
            ORNBridge.NotificationCenter.RemoveObserver(name, this);
        // The hub must be closed before its reference goes: the notification center would
        // otherwise still know it, and it would react to closed panels beside its successor.
        // Closing also drops its listener, so a late response reaches nobody.
        noticeHub?.Close();
        (operations, noticeHub, storage, cropper) = (null, null, null, null);
        return true;
    }

    public void OnInitialized()
    {
        foreach (var name in observed)
            ORNBridge.NotificationCenter.AddObserver(name, this);
        // Initialize has to precede the two calls after it, since it hands the phone's side the
        // proxy and the configuration.
        var started = GetPreparedOperations();
        started.Initialize(null);
        OperationsHelperForAndroid.RegisterRepayment();
        started.SetIntentModel(true);
    }

    public void OnGameIdChanged(string oldOne, string newOne) => GetPreparedOperations().OnGameIdChanged(oldOne, newOne);

    public void OnUserIdChanged(string oldOne, string newOne) => GetPreparedOperations().OnUserIdChanged(oldOne, newOne);

    public void OnMetaLoaded(string meta)
    {
    }

    public void OnNotification(ORNBridgeNotification notification)
    {
        // Only the name is logged, as the object of the time notification carries the
        // configuration with its secrets.
        ORNBridgeLog.Debug(TAG, "onNotification: " + notification.GetName());
        switch (notification.GetName())
        {
            // Without a JObject or without meta_config the case does not match and the
            // notification is passed over. A missing server_timestamp does not stop it; 0 is
            // handed on then.
            case NotificationNames.SyncServerTime when notification.GetObject() is JObject time && time.GetValueSafe<string>("meta_config", null) is { } meta:
                OperationsHelperForAndroid.PostTimeSyncEventOnGetAppConfig(time.GetValueSafe<long>("server_timestamp", 0), meta);
                break;
            case NotificationNames.FraudItemsLoaded:
                ORNBridgeLog.Debug(TAG, "Fraud items loaded");
                if (notification.GetObject() is not List<Dictionary<string, string>> items)
                    break;
                ORNBridgeLog.Debug(TAG, "Fraud items set");
                // An empty list leaves the former items in place. A filled one is taken over as
                // the same object, not copied, so later changes by the sender would show here.
                if (items.Count > 0)
                    FraudItems = items;
                break;
            // Goes on to a refresh of the player's identity, and tells the phone's side of the
            // login after that.
            case NotificationNames.LoggedIn:
                ORNBridgeLog.Debug(TAG, "User logined");
                GetPreparedOperations().DidUserLogin();
                break;
        }
    }
}
