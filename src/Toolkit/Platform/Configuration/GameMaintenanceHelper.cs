using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using ORN.Core.Components.Session;
using ORN.Framework.VO;
using ORN.Modules.AppConf.VO;

namespace Plateform;

/// <summary>Whether the servers are closed for this player, by the platform's configuration as it was last loaded.</summary>
public static class GameMaintenanceHelper
{
    private const string ConfigName = "server_config";

    /// <summary>Called after each configuration that <see cref="ReloadAppConfig"/> has brought.</summary>
    public static Action? OnLoadAppConf;

    public static int MaintinServerId;

    /// <summary>Loads the configuration anew. When nobody answers, the kept one counts.</summary>
    public static void ReloadAppConfig()
    {
        if (KungfuInstance.IsNull() || KungfuInstance.Get().GetPreparedAppConfLoader() is not { } loader)
        {
            OnUpdateAppConfig(null, null);
            return;
        }
        loader.LoadPrimaryConfig(ConfigName, OnUpdateAppConfig, (backup, time, _) =>
            IGameRoot.Running?.RunInMainThread(() => OnUpdateAppConfig(backup?.appconf, time)));
    }

    /// <summary>Whether that server is closed.</summary>
    public static bool CheckIsMaintinServer(int serverId) => !IsInWhiteId()
        && (CheckIsAllMaintin() || (IsUnderMaintenance() && Announcement()?.CheckIsMaintinServer(serverId) == true));

    /// <summary>Whether all servers are closed.</summary>
    public static bool CheckIsAllMaintin() => IsUnderMaintenance() && !IsInWhiteId() && string.IsNullOrEmpty(Announcement()?.serverIds);

    /// <summary>Whether the player may enter all the same.</summary>
    public static bool IsInWhiteId() => ORNAccountModule.SharedInstance()?.SessionManager.CurrentORNSession.GetUserId() is { Length: > 0 } player
        && (Parsed?.UpdateIsMaintainWhiteUid ?? "").Split(';').Contains(player);

    /// <summary>Goes on in any case.</summary>
    [HiddenFromScripts]
    public static void UnderMaintenance(ORNPrimaryAppConf? primaryAppConf, MaintainTipDialog? maintainTipDialog, Action? onContinue)
    {
        EngineLog.Write("UnderMaintenance");
        onContinue?.Invoke();
    }

    public static void Reset() => (OnLoadAppConf, MaintinServerId) = (null, 0);

    private static ORNPrimaryAppConfParsedDataV2? Parsed => GameAnnouncementsHelper.primaryAppConf?.GetPrimaryAppConfParsedDataV2();

    private static IsMaintainInfo? Announcement() => TivGameProperty.Instance.appConfigInfo?.Update?.isMaintain;

    private static bool IsUnderMaintenance() => Parsed?.UnderMaintenance() == true;

    private static void OnUpdateAppConfig(ORNPrimaryAppConf? primaryAppConf, ORNEasternStandardTime? time)
    {
        if (primaryAppConf == null)
        {
            ViewUtil.HideLoading();
            return;
        }
        (GameAnnouncementsHelper.primaryAppConf, GameAnnouncementsHelper.standardTime) = (primaryAppConf, time);
        TivGameProperty.Instance.InitAppConfigInfo(primaryAppConf.GetRawString());
        OnLoadAppConf?.Invoke();
    }
}
