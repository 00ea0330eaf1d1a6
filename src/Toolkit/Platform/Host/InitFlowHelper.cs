using System;
using Brimhold.Engine;
using ORN.Core.Configuration;
using ORN.Framework.Listener;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Stand-in for the platform's start-up: starts the SDK and loads its configuration. Nobody counts yet where players come from.</summary>
public class InitFlowHelper : ORNAppConfListener
{
    private static InitFlowHelper? instance;

    private Action? configured;

    public static InitFlowHelper SharedInstance() => instance ??= new InitFlowHelper();

    /// <param name="configured">Called when the configuration is in use, or isn't to be had.</param>
    internal void InitORNSDK(string gameId, Action configured)
    {
        this.configured = configured;
        KungfuInstance.SetConfigurationProvider(new ORNConfigurationProvider(gameId, null));
        KungfuInstance.Get().SwitchGameId(gameId);
        KungfuInstance.Get().Initialize(_ => KungfuInstance.Get().LoadAppConf("server_config", this));
    }

    public void TrackAD(string gameId) => Log.Debug("Advertising is not tracked, game id: {0}", gameId);

    public void SendGeneralEvents()
    {
    }

    /// <summary>Nothing can be shown yet.</summary>
    public bool GameServerNotifySessionExpired(int type) => false;

    [HiddenFromScripts]
    public void OnInitialized(ORNPrimaryAppConf appConf, ORNEasternStandardTime? easternStandardTime) => Take(appConf, easternStandardTime);

    [HiddenFromScripts]
    public void OnFailback(ORNPrimaryAppConfBackup? appConfBackup, ORNEasternStandardTime? easternStandardTime) => Take(appConfBackup?.appconf, easternStandardTime);

    private void Take(ORNPrimaryAppConf? appConf, ORNEasternStandardTime? time)
    {
        if (appConf != null)
            GameAnnouncementsHelper.primaryAppConf = appConf;
        GameAnnouncementsHelper.standardTime = time;
        TivGameProperty.Instance.InitAppConfigInfo(appConf?.GetRawString() ?? "");
        configured?.Invoke();
    }
}
