using ORN.Bridge.Common;
using ORN.Bridge.NotificationCenter;
using ORN.Core.Components;
using ORN.Core.Configuration;

namespace Brimhold.Sdk.Services;

/// <summary>Brings notices of the game to the phone.</summary>
public static class ORNPushNotificationKit
{
    public static void Prepare() => ORNBridge.RegisterModuleBridgeImp(new ORNPushNotificationModule());
}

/// <summary>Starts the phone's push client at each start-up of the SDK, and lets it register anew once the player's session has ended.</summary>
public sealed class ORNPushNotificationModule : IORNSubModule, IORNSubComponent, IORNBridgeNotificationObserver
{
    private const string TAG = "ORNPusNotificationImpl";

    private ORNPushNotificationProvider? provider;
    private ORNPushTaskImpl? pushTask;

    public string Name => "com.orn.sub.push";
    public string[] Schemas { get; } = ["ornpush"];

    private ORNPushNotificationProvider Provider => provider ??= ORNPushNotificationProvider.Choose(
        (ORNRemoteNotificationServicePlanEnumeration)(ORNBridge.ExecuteCommonBridge("ornsdk://config/remote_notification_service", null, null) as int? ?? 0));

    public object? ExecuteBridgeCommand(string uri, object? param, ORNBridgeCallback? callback)
    {
        if (uri == "ornpush://initialize")
            Initialize();
        return null;
    }

    public bool Destroy()
    {
        ORNBridgeLog.Debug(TAG, "Destroy");
        ORNBridge.NotificationCenter.RemoveObserver(NotificationNames.SessionExpired, this);
        ORNBridge.NotificationCenter.RemoveObserver(NotificationNames.SessionInvalidated, this);
        provider?.Destroy();
        pushTask?.Stop();
        return true;
    }

    public void OnInitialized() => Provider.PreRegisterLifeCycle();

    public void OnGameIdChanged(string oldOne, string newOne) => provider?.SDKValueChanged("gameId", newOne);

    public void OnUserIdChanged(string oldOne, string newOne)
    {
    }

    public void OnMetaLoaded(string meta)
    {
    }

    public void OnNotification(ORNBridgeNotification notification)
    {
        ORNBridgeLog.Debug(TAG, "OnNotification : " + notification.GetName());
        provider?.OnForciblyRegisterForNextTime();
    }

    private void Initialize()
    {
        ORNBridgeLog.Debug(TAG, "Initialize");
        Provider.Initialize(PlayerIdentity.Ask("config/game_id"), PlayerIdentity.Ask("user/user_id"), PlayerIdentity.Ask("device/udid"), PlayerIdentity.Ask("config/uiid"));
        ORNBridge.NotificationCenter.AddObserver(NotificationNames.SessionExpired, this);
        ORNBridge.NotificationCenter.AddObserver(NotificationNames.SessionInvalidated, this);
        if (pushTask != null)
        {
            // A second processor would send each file again.
            pushTask.Do();
            return;
        }
        pushTask = new ORNPushTaskImpl();
        pushTask.StartTask();
    }
}
