using System;
using System.Globalization;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Core.Components.Session;
using Quarn.Runtime;
using Quarn.Runtime.Util;
using Script.Game.Helpers;

namespace Plateform;

/// <summary>
/// What the scripts and the start screens ask of the platform. What takes longer is answered through <see cref="LuaEventMgr"/> or the
/// callback that came with the question. Main thread only.
/// </summary>
public static partial class PlateformInterface
{
    private const int Kicked = 1;

    private static AppConfigInfo? Config => TivGameProperty.Instance.appConfigInfo;

    /// <inheritdoc cref="AppConfigInfo.GetServerListStr"/>
    public static string GetServerListStr() => Config?.GetServerListStr() ?? "1:Server:1";

    public static string GetAppUpdateVer() => TivGameProperty.Instance.AppUpdateVer;
    public static string GetAppForceUpdateVer() => TivGameProperty.Instance.AppForceUpdateVer;
    public static bool IsUpdate() => Config?.IsUpdate() ?? false;
    public static bool IsForceUpdate() => Config?.IsForceUpdate() ?? false;
    public static string GetUpdateContent() => Config?.Messages?.content.update ?? "";
    public static string GetForceUpdateContent() => Config?.Messages?.content.forceUpdate ?? "";
    public static bool CheckIsShowLogin() => Config?.isShowLogin() ?? false;
    public static string GetLoginContent() => GameAnnouncementsHelper.GetLoginContent();
    public static bool IsAgreementKindlyMode() => Config?.IsAgreementKindlyMode ?? false;
    public static bool IsOpenCdKey() => Config?.isOpenCdKey() ?? false;
    public static bool IsOpenRate() => Config?.isOpenRate() ?? false;

    /// <returns>1 while there is no configuration, 0 when it says nothing about it</returns>
    public static int GetRateMode() => Config?.GetRateMode() ?? 1;

    /// <summary>Host and port of the servers for the seasons; empty without any.</summary>
    public static string GetUserSeasonUrl() => Config?.SeasonServerConf is { } server ? $"{server.host}:{server.port}" : "";

    /// <summary>Whether that server is closed for the player.</summary>
    public static bool CheckIsMaintin(int serverId) => GameMaintenanceHelper.CheckIsMaintinServer(serverId);

    /// <summary>Whether all servers are closed for the player.</summary>
    public static bool CheckIsAllMaintin() => GameMaintenanceHelper.CheckIsAllMaintin();

    /// <summary>The page from which a newer client comes.</summary>
    public static string GetShopUrl() => GetConfigUrl(6);

    /// <param name="type">1 news, 3 the community, 4 its picture, 5 gift codes, 6 and 7 the stores, any other the guide.</param>
    public static string GetConfigUrl(int type)
    {
        if (Config == null || GameAnnouncementsHelper.primaryAppConf?.GetPrimaryAppConfParsedDataV2() is not { } pages)
            return "";
        return type switch
        {
            1 => pages.URLNewsUrl,
            3 => pages.URLSocialUrl,
            4 => pages.URLSocialLogo,
            5 => pages.URLCdkeyUrl,
            6 => pages.URLStoreGoogle is { Length: > 0 } store ? store : TivGameProperty.URL_GoogleShopUrl,
            7 => pages.URLStoreApple is { Length: > 0 } store ? store : TivGameProperty.URL_AppleShopUrl,
            _ => pages.URLGuideUrl,
        } ?? "";
    }

    /// <summary>Lets the player whom the platform knows into the game; the scripts hear of it as event 6.</summary>
    public static void EnterGame()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is { } host)
            host.EnterGame();
        else
            Log.Error("严重错误 SDK未初始化!");
    }

    /// <summary>The same, unless the scripts say (event 29) that they are no longer at the login: then the game starts anew.</summary>
    public static void StartSdkAutoLogin()
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is not { } host)
            return;
        var answer = LuaEventMgr.Instance.InvokeFunc((int)LuaEventDefine.LUA_CheckIsInLoginScene);
        if (answer == null || Convert.ToString(answer.Length > 0 ? answer[0] : null, CultureInfo.InvariantCulture) == "1")
            host.EnterGame();
        else
            host.ReloadGameScene();
    }

    /// <summary>Tells the scripts where to log in.</summary>
    public static void StartConnectLoginServer() => TivGameProperty.Instance.ConnectLogin();

    /// <summary>A game server has refused the player.</summary>
    /// <param name="type">0 tells him at once that he has logged in elsewhere; 1 tells him at the next login that he is banned, 2 that his login has expired.</param>
    public static void OnSdkLoginSessionExpire(int type)
    {
        switch (type)
        {
            case 0:
                InitFlowHelper.SharedInstance().GameServerNotifySessionExpired(Kicked);
                break;
            case 1:
                // At the next login no scripts run yet that could give the words.
                UserDataManager.SetString(TivGlobalMonoBehaviour.BanWordsKey, PlatformPaymentHelper.GetPurshceMsg(LanguageCode.Purchase_23));
                UserDataManager.SetInt(TivGlobalMonoBehaviour.TivLoginSessionNullKey, 2);
                break;
            case 2:
                UserDataManager.SetInt(TivGlobalMonoBehaviour.TivLoginSessionNullKey, 0);
                break;
        }
    }

    /// <summary>Sends the player back to the login, where he is told that his has expired.</summary>
    public static void GameServerNotifySessionExpired()
    {
        OnSdkLoginSessionExpire(2);
        IGameRoot.Running?.ReturnLoginScene();
    }

    /// <summary>A token by which the publisher's pages know the player.</summary>
    /// <param name="key">Who wants it, for the statistics.</param>
    /// <param name="action">Gets an empty text when there is none.</param>
    public static void GetSsoToken(string key, Action<string>? action)
    {
        if (action == null)
            return;
        if (ORNAccountModule.SharedInstance()?.SessionManager.CurrentORNSession is not { } session || !session.IsValid())
        {
            action("");
            return;
        }
        session.RequestSSOTokenForWeb(key, (error, token) => action(error.IsNone() ? token ?? "" : ""));
    }

    public static void ShowMemberUI() => MemberManagerUIHelper.ShowManager();
    public static void ShowSwitchUI() => MemberManagerUIHelper.ShowSwitchUI();
}
