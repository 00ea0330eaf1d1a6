using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace Plateform;

/// <summary>What the scripts and the start screens ask of the platform.</summary>
public static class PlateformInterface
{
    private static AppConfigInfo? Config => TivGameProperty.Instance.appConfigInfo;

    public static bool IsForceUpdate() => Config?.IsForceUpdate() ?? false;

    public static bool IsUpdate() => Config?.IsUpdate() ?? false;

    public static string GetForceUpdateContent() => Config?.Messages?.content.forceUpdate ?? "";

    public static string GetUpdateContent() => Config?.Messages?.content.update ?? "";

    /// <summary>The page from which a newer client comes.</summary>
    public static string GetShopUrl() => Config?.Url?.storeGoogle ?? "";

    public static string GetServerListStr() => Config?.GetServerListStr() ?? "1:Server:1";

    /// <summary>Whether that server is closed for the player.</summary>
    public static bool CheckIsMaintin(int serverId) => GameMaintenanceHelper.CheckIsMaintinServer(serverId);

    /// <summary>Whether all servers are closed for the player.</summary>
    public static bool CheckIsAllMaintin() => GameMaintenanceHelper.CheckIsAllMaintin();

    /// <summary>Opens a web page in the player's browser.</summary>
    public static void OpenUrl(string url)
    {
        if (!string.IsNullOrEmpty(url))
            Application.OpenAddress(url);
    }

    /// <summary>Tells the scripts where to log in.</summary>
    public static void StartConnectLoginServer() => TivGameProperty.Instance.ConnectLogin();

    public static void ShowSwitchUI() => Log.Info("There is no panel to switch accounts yet");

    public static void ShowTSH() => Log.Info("There is no customer service panel yet");

    /// <inheritdoc cref="AnalyticsLogEvent"/>
    public static void FirebaseLogEvent(string eventName, string userId) => AnalyticsLogEvent(eventName, userId);

    /// <summary>Counts an event of the start, in the log.</summary>
    public static void AnalyticsLogEvent(string eventName, string userId) => EngineLog.Write($"Analytics: {eventName} {userId}".TrimEnd());
}
