using System.Collections.Generic;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Agreement;
using ORN.Core.Components.Session;
using Plateform;

namespace Script.Game.Helpers;

/// <summary>Opens the SDK's account panels. So far they know only the ways to log in that this client has.</summary>
public static class MemberManagerUIHelper
{
    /// <summary>Before each login: should the player's session have ended, he logs in again on a panel that the SDK opens by itself.</summary>
    public static void Init() => Prepare();

    public static void ShowManager() => Prepare().ShowProfileManagementPanel();

    public static void ShowSwitchUI() => Prepare().ShowAccountSwitchPanel();

    public static void ShowRelogin(ReloginType reloginType) => Prepare().ShowReLoginPanel(reloginType);

    private static ORNAccountUI Prepare()
    {
        var ways = new Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>();
        foreach (var type in DemoConfig.loginTypeList ?? [])
        {
            if (type == ORNLoginType.Guest)
                ways[type] = new ORNDeviceAccountProfileDelegateImpl();
            else if (type == ORNLoginType.ORNAccount)
                ways[type] = new ORNAccountProfileDelegateImpl();
            else if (type == ORNLoginType.GooglePlus)
                ways[type] = new GoogleProfile();
        }
        KungfuInstance.Get().PrepareMarloAccountUI(ways, null);
        var panels = KungfuInstance.Get().GetPreparedAccountUI();
        panels.SetAccountManagerUIListener(new AnotherPlayer());
        return panels;
    }

    private sealed class GoogleProfile : ORNThirdAccountProfileDelegate
    {
        public void Get(ORNThirdAccountProfileResultDelegate? resultDelegate) =>
            new ThirdPlatformAccountProfileHelper().GetGooglePlayProfile((result, profile) => resultDelegate?.Invoke(result, profile));
    }

    /// <summary>The game starts anew for whoever has logged in.</summary>
    private sealed class AnotherPlayer : ORNAccountManagerUIListener
    {
        public void OnLoggedIn(ORNSession session, ScenarioOnLogin scenario) => TivGlobalMonoBehaviour.ShareInstance()?.ReloadGameScene();

        public void OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state)
        {
        }
    }
}
