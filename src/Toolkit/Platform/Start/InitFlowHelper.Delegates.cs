using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Core.VO;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;
using ORN.Framework.Listener;
using Quarn.Runtime;
using Quarn.Runtime.Util;
using Quillon;
using Script.Game.Helpers;

namespace Plateform;

// What the SDK asks of the game, or has to tell it: who plays, what he has signed, that his session has ended; and where players come from.
public partial class InitFlowHelper : ORNGameDelegate, ORNGlobalSessionErrorUIListener, ORNAdvertisingListener, ORNAgreementSigningCallbackV2
{
    /// <summary>The service's code for a player who may not come back.</summary>
    private const string Banned = "911";

    /// <summary>Whether the player has agreed to being counted, for a vendor that asks here. None does.</summary>
    public static bool appsflyerEnable { get; private set; }

    [HiddenFromScripts]
    public ORNGameCharacter? GetGameCharacter() => GameUserInfoHelper.ShareInstance().GetGameCharacter();

    [HiddenFromScripts]
    public ORNGameServer? GetGameServer()
    {
        var isReviewed = TivGameProperty.Instance.appConfigInfo?.IsOpenCheckServer() == true;
        var server = new ORNGameServer(isReviewed ? PlatformPaymentHelper.CheckServerIdForPay : GameUserInfoHelper.ShareInstance().Serverid);
        server.SetLineId("mock lineId");
        return server;
    }

    [HiddenFromScripts]
    public void OnSessionInvalidated(ORNError error, ORNSession previousSession, ORNUIGeneralAction showNotice) => showNotice(static () => { });

    /// <summary>A player who was about to change to a banned account stays who he is.</summary>
    [HiddenFromScripts]
    public void OnBanned(ORNSession previousSession, ORNUIGeneralAction showNotice, ScenarioOnBanned scenario, string bannedUserId)
    {
        Log.Info($"OnBanned: {scenario}");
        if (scenario != ScenarioOnBanned.General)
            return;
        showNotice(static () =>
        {
            Log.Info("login OnBanned exit game");
            ApplicationHelper.Quit();
        });
    }

    /// <summary>Tells a player why the game server has sent him back.</summary>
    /// <param name="type">0 his login has expired, 1 he has logged in elsewhere, 2 he is banned.</param>
    /// <returns>false for any other</returns>
    public bool GameServerNotifySessionExpired(int type)
    {
        switch (type)
        {
            case 0:
                MemberManagerUIHelper.ShowRelogin(ReloginType.Expire);
                return true;
            case 1:
                MemberManagerUIHelper.ShowRelogin(ReloginType.Kick);
                return true;
            case 2:
                var notice = new ORNSimpleErrorDialogProvider { Title = " ", HideCloseButton = true };
                notice.SetMessage(UserDataManager.GetString(TivGlobalMonoBehaviour.BanWordsKey), Banned);
                notice.SetButtonAction(ApplicationHelper.Quit);
                ORNErrorDialogUtils.SharedInstance().ShowErrorDialog(notice);
                return true;
            default:
                return false;
        }
    }

    [HiddenFromScripts]
    public void OnShowAgreementsToSign(ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        AgreementSigningHelper.Instance.IsAgreementSignShow = true;
        PassConsentOn("OnShowAgreementsToSign", status?.UserRegion, agree, disagree);
    }

    [HiddenFromScripts]
    public void OnSigningFinished(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        GoOnSigned("OnSigningFinished", status, agree, disagree);

    [HiddenFromScripts]
    public void OnSignedInThePast(ORNError error, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree) =>
        GoOnSigned("OnSignedInThePast", status, agree, disagree);

    /// <summary>Before the SDK's start, and again when the player has changed the language and with it the edition of the game.</summary>
    public void TrackAD(string gameId) => Try("preparing the vendors", () =>
    {
        QuillonSDK.UnInitialize();
        QuillonSDK.SetIsDebug(false);
        QuillonSDK.AttachVendor(new ORNADVendorFacebook());
        QuillonSDK.AttachVendor(new ORNADVendorFirebase());
        QuillonSDK.AttachVendor(new ORNADVendorAppsflyer(ClientSettings.Get("GAME_APPSFLYER_KEY"), ClientSettings.Get("GAME_APPSFLYER_APP_ID")));
        QuillonSDK.Initialize(gameId);
        Log.Info("ORNADSDK version:" + QuillonSDK.GetSDKVersion());
        QuillonSDK.ExposeFromAndroidVersion(6);
        QuillonSDK.ExposeFromiOSVersion(11);
        QuillonSDK.TrackUninstall();
    });

    /// <summary>After each login.</summary>
    public void SendGeneralEvents()
    {
        Log.Info("------------------------------>>  SendGeneralEvents");
        if (ORNAccountModule.SharedInstance()?.SessionManager.CurrentORNSession is not { } session)
            return;
        var user = GameUserInfoHelper.ShareInstance();
        Try("telling the vendors of a login", () => QuillonSDK.SendGeneralEvents(new ORNPlayer(session.GetUserId()), AccountUtil.GetLoginType(session), user.IsNewZevId));
        user.IsNewZevId = false;
    }

    public void StartSDKWithNonGDPR() => appsflyerEnable = true;

    public void StartWithGDPRUseWithConsent(string consentData) => appsflyerEnable = true;

    public Dictionary<string, string> GetCustomInfo() => [];

    void ORNAdvertisingListener.ShouldInitialize() => Log.Debug("AD-ShouldInitialize");

    void ORNAdvertisingListener.OnLaunch(ORNInternalStateContext context) => Log.Debug("AD-OnLaunch");

    bool ORNAdvertisingListener.OnInstall() => Note("AD-OnInstall");

    bool ORNAdvertisingListener.OnSignUp(ORNInternalStateContext context) => Note("AD-OnSignUp");

    bool ORNAdvertisingListener.OnDayTwoRetension(ORNInternalStateContext context) => Note("AD-OnDayTwoRetension");

    private static bool Note(string message)
    {
        Log.Debug(message);
        return true;
    }

    private void GoOnSigned(string what, ORNAgreementSigningStatus? status, List<string>? agree, List<string>? disagree)
    {
        AgreementSigningHelper.Instance.IsAgreementSignShow = false;
        PassConsentOn(what, status?.UserRegion, agree, disagree);
        KungfuInstance.Get().LoadAppConf(ConfigName, this);
    }

    internal static void PassConsentOn(string what, string? region, List<string>? agree, List<string>? disagree)
    {
        AgreementSigningHelper.LogConsent(what, region, agree, disagree);
        Try("telling the vendors what the player allows", () => QuillonSDK.SetORNUserConsent(region, agree, disagree));
    }

    /// <summary>For vendors, whose failures must not keep the player from the game.</summary>
    private static void Try(string what, Action step)
    {
        try
        {
            step();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, what);
        }
    }
}
