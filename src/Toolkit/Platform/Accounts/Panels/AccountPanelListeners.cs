using System;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

/// <summary>Shows on the player's account only what this game supports.</summary>
internal sealed class ORNDidSetupAccountUIListenerImpl : ORNDidSetupAccountUIListener
{
    public override void DidSetupUI(ORNMarloProfileManagerPanelBehaviour panel)
    {
        if (TivGlobalMonoBehaviour.ShareInstance() is not { } host)
            return;
        panel.SetIsShowClosingAccount(host.IsShowDelUser());
        panel.SetHideBindingTypeIcon(host.IsHideBindingTypeIcon());
        panel.SetIsShowLoggedInDevice(host.IsShowLoggedInDevice());
    }
}

/// <summary>
/// What comes of the account panels: after a login the game starts anew for whoever plays now, and a player who has said who he is may play
/// by other rules.
/// </summary>
internal sealed class ORNMemberManagerUISwitchAccountResultListenerImpl : ORNAccountUIListener, ORNAccountManagerUIListener, ORNAccountUIOptionalListener
{
    private static ORNComplianceVerificationConfig Compliance => ORNComplianceVerificationConfig.SharedInstance();

    public void OnLoggedIn(ORNSession session, ScenarioOnLogin scenario)
    {
        Log.Info("{0} OnLoggedIn", scenario);
        Log.Info("UI OnLoggedIn isAccountNewlyCreated:{0}", session.IsAccountNewlyCreated());
        GameUserInfoHelper.ShareInstance().IsNewZevId = session.IsAccountNewlyCreated();
        TivGlobalMonoBehaviour.ForgetExpiredLogin();
        TivGlobalMonoBehaviour.ShareInstance()?.ReloadGameScene();
    }

    public void OnLoginFailed(ORNError error, ScenarioOnLogin scenario) => Log.Info("{0} OnLoginFailed", scenario);

    public void OnBinded() => Log.Info("OnBind");

    public void OnBindingFailed() => Log.Info("OnBindingFailed");

    public void OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state)
    {
        Log.Info("realNameVerificationState:{0}", state);
        if (Compliance.GetComplianceStatus()?.RealNameVerificationResult?.State == state)
            return;
        KungfuInstance.Get().GetPreparedCompliance().Check(new TivLoginBehaviour.DemoComplianceCheckResultListener(
            OnPostponing, OnGuest, OnAdult, OnMinor, OnFail, DidFailBack, OnVerifying));
    }

    private static void OnPostponing(ORNComplianceStatus? status)
    {
        Log.Info("OnPostponing");
        Compliance.SetPostponingData(status);
    }

    private static void OnGuest(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Log.Info("OnGuest");
        TivLoginBehaviour.PrintComplianceRestrictionsInfo(restrictions);
        Compliance.SetGuestData(status, restrictions);
    }

    private static void OnAdult(ORNComplianceStatus? status)
    {
        Log.Info("OnAdult");
        Compliance.SetAdultData(status);
    }

    private static void OnMinor(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Log.Info("OnMinor");
        TivLoginBehaviour.PrintComplianceRestrictionsInfo(restrictions);
        Compliance.SetMinorData(status, restrictions);
    }

    private static void OnFail(ORNError error, ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        ViewUtil.ShowToast("实名认证/反沉迷检查失败：" + error.GetCode());
        Compliance.SetGuestData(status, restrictions);
        Compliance.ComplianceBackupTime = "";
    }

    /// <summary>When the rules by which the player plays were kept.</summary>
    private static void DidFailBack(string log)
    {
        try
        {
            Compliance.ComplianceBackupTime = (string?)JObject.Parse(log)["config"];
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            EngineLog.Exception(e, "reading when the rules for minors were kept");
        }
    }

    private static void OnVerifying(ORNComplianceStatus? status, ORNComplianceRestrictions? restrictions)
    {
        Log.Info("OnVerifying");
        if (restrictions != null)
            Compliance.SetGuestData(status, restrictions);
        else
            Compliance.SetAdultData(status);
    }
}
