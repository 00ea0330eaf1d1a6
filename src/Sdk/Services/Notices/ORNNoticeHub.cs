using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Bridge.NotificationCenter;

namespace Brimhold.Sdk.Services;

/// <param name="isCache">The result is a former one: the service has nothing newer, or has just been read.</param>
/// <param name="userNoticeResult">null after an error</param>
public delegate void ORNUserNoticeRefreshListener(ORNModuleError error, bool isCache, ORNUserNoticeResult? userNoticeResult);

/// <summary>Knows what the publisher's services have new for the player, and forgets what he has read.</summary>
public interface ORNNoticeHub
{
    void InitUserNoticeRefreshListener(ORNUserNoticeRefreshListener? userNoticeRefreshListener);

    /// <summary>The listener hears the outcome.</summary>
    void TriggerUserNoticeRefresh();
}

/// <inheritdoc cref="ORNNoticeHub"/>
public sealed class ORNNoticeHubImpl : ORNNoticeHub, IORNBridgeNotificationObserver
{
    /// <summary>By the phone's numbers of the panels.</summary>
    internal static readonly string[] CloseEvents =
        ["ORNNoticeHubImplTSHCloseEvent", "ORNNoticeHubImplLiveChatCloseEvent", "ORNNoticeHubImplGameCommunityCloseEvent"];

    private readonly ORNNoticeHubDataProcessor processor = new(PlayerIdentity.Ask("config/game_id"), PlayerIdentity.Ask("user/user_id"));
    private ORNUserNoticeRefreshListener? listener;

    public ORNNoticeHubImpl()
    {
        foreach (var name in CloseEvents)
            ORNBridge.NotificationCenter.AddObserver(name, this);
    }

    public void InitUserNoticeRefreshListener(ORNUserNoticeRefreshListener? userNoticeRefreshListener) => listener = userNoticeRefreshListener;

    public void TriggerUserNoticeRefresh()
    {
        string? userId = PlayerIdentity.Ask("user/user_id"), gameId = PlayerIdentity.Ask("config/game_id");
        PlayerIdentity.RequestToken("ORNNoticeHubImpl", token =>
            processor.Query(gameId ?? "", userId ?? "", token, (error, isCache, result) => listener?.Invoke(error, isCache, result)));
    }

    /// <summary>The player has closed one of the panels, and has read what was new there.</summary>
    public void OnNotification(ORNBridgeNotification notification)
    {
        if (processor.Current is not { } current)
            return;
        if (notification.GetName() == CloseEvents[0])
            (current.TshNotice ??= new()).Notice = 0;
        else if (notification.GetName() == CloseEvents[1])
            (current.LivechatNotice ??= new()).Notice = 0;
        else
            (current.GameCommunityNotice ??= new()).Notice = 0;
        listener?.Invoke(ORNModuleError.NoneError(), true, current);
    }

    /// <summary>The player leaves: his notices are nobody else's affair.</summary>
    internal void Close()
    {
        foreach (var name in CloseEvents)
            ORNBridge.NotificationCenter.RemoveObserver(name, this);
        listener = null;
    }
}
