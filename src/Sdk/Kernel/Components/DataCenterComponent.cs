using ORN.Core.Components.VO;
using ORN.Core.Configuration;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace ORN.Core.Components;

/// <summary>Who plays what on which device. The guest id is known only once all components have been set up.</summary>
public class DataCenterComponent : IComponent
{
    private const string TAG = "DataCenterComponent";

    private readonly UDIDManager udidManager = new();
    private readonly GuestIDManager guestIdManager = new();
    private string udid = "", uiid = "", guestId = "";

    /// <summary>Empty until the SDK starts, and then kept until it starts again.</summary>
    public ORNConfiguration Configuration { get; set; } = new();

    public ORNPrimaryAppConf? Appconf { get; set; }

    /// <summary>The server's time that came with <see cref="Appconf"/>.</summary>
    public ORNEasternStandardTime? EasternStandardTime { get; set; }

    public string GameSessionId { get; private set; } = "";

    /// <summary>The device.</summary>
    public string GetUDID() => udid;

    /// <summary>The installation.</summary>
    public string GetUIID() => uiid;

    public string GetGuestID() => guestId;

    public void OnInit(ComponentManager manager, ComponentInitializationParameters parameters)
    {
        UniformLogger.Debug(TAG, "DataCenterComponent OnInit");
        Configuration = parameters.Configuration;
        udid = udidManager.Init(Configuration.GenerateUDIDFromUUID, Configuration.IsOAIDEnabled, Configuration.EnableAnonymousSDKId);
        GameSessionId = parameters.GameSessionId;
        uiid = new UIIDFactory().GetUIID();
    }

    public void OnInitialized()
    {
        UniformLogger.Debug(TAG, "OnInitialized--");
        guestId = guestIdManager.Init(
            HasLoginedOnCurrentDevice(), Configuration.GenerateUDIDFromUUID, Configuration.IsOAIDEnabled, Configuration.EnableAnonymousSDKId);
    }

    public void OnGameIdChanged(string oldOne, string newOne)
    {
        UniformLogger.Debug(TAG, $"OnGameIdChanged {oldOne} -> {newOne}");
        Configuration.GameId = newOne;
    }

    public bool HasLoginedOnCurrentDevice() => ComponentManager.SessionCmpt().CurrentSession?.IsValid() == true;

    /// <summary>For a device that the service refuses.</summary>
    public void ResetUDID() => udid = udidManager.ResetUDID();

    /// <summary>For a guest that the service refuses.</summary>
    public void ResetGuestID() => guestId = guestIdManager.ResetGuestID();

    public void GameSessionCreated(string gameSessionId)
    {
        if (gameSessionId == GameSessionId)
            return;
        GameSessionId = gameSessionId;
        UniformLogger.Debug("GameSessionCreated", "PostNotification : NOTIFY_CREATE_GAME_SESSION");
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.GameSessionCreated, null);
    }
}
