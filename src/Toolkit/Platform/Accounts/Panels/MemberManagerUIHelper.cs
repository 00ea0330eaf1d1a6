using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Account;
using ORN.Core.Components.Session;
using Plateform;
using Quarn.Runtime;

namespace Script.Game.Helpers;

/// <summary>Opens the SDK's account panels: the player's account, another account, and the login after his session has ended.</summary>
public static class MemberManagerUIHelper
{
    private static bool isInited;

    private static ORNAccountUI Panels => KungfuInstance.Get().GetPreparedAccountUI();

    /// <summary>
    /// Before each login: should the player's session have ended, he logs in again on a panel that the SDK opens by itself. Prepares the panels
    /// in any case, for whoever has opened one since the SDK's start has prepared those of the start before.
    /// </summary>
    public static void Init()
    {
        Destory();
        InitIfNeed();
    }

    public static void InitIfNeed()
    {
        if (isInited)
            return;
        KungfuInstance.Get().PrepareMarloAccountUI(GetThirdAccountLoginDelegates(), null);
        var results = new ORNMemberManagerUISwitchAccountResultListenerImpl();
        var panels = Panels;
        panels.SetDidSetupUIListener(new ORNDidSetupAccountUIListenerImpl());
        panels.SetAccountManagerUIListener(results);
        panels.SetAccountOptionalListener(results);
        isInited = true;
    }

    /// <summary>The next use prepares the panels again.</summary>
    public static void Destory() => isInited = false;

    public static void ShowManager()
    {
        InitIfNeed();
        Panels.ShowProfileManagementPanel();
    }

    public static void ShowSwitchUI()
    {
        InitIfNeed();
        Panels.ShowAccountSwitchPanel();
    }

    public static void ShowRelogin(ReloginType reloginType)
    {
        InitIfNeed();
        Panels.ShowReLoginPanel(reloginType);
    }

    /// <summary>Who signs players in, for each way to log in that the game offers.</summary>
    public static Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate> GetThirdAccountLoginDelegates()
    {
        Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate> providers = [];
        foreach (var type in DemoConfig.loginTypeList ?? [])
        {
            if (ProviderOf(type) is { } provider)
                providers[type] = provider;
        }
        return providers;
    }

    /// <summary>The list of an account's characters, above all that the scene shows.</summary>
    public static PassportRolePanelBehaviour? GetRoleManagerPanel()
    {
        if (GameObject.Find(Constants.UIRootPath)?.Transform.Find("PassportRoleListPanel") is not { } panel)
        {
            Log.Error("Can't find RoleManagerPanel");
            return null;
        }
        panel.SetAsLastSibling();
        return panel.GetComponent<PassportRolePanelBehaviour>() ?? panel.GameObject.AddComponent<PassportRolePanelBehaviour>();
    }

    private static ORNThirdAccountProfileDelegate? ProviderOf(ORNLoginType type)
    {
        if (type == ORNLoginType.Guest || type == ORNLoginType.Wechat)
            return new ORNDeviceAccountProfileDelegateImpl();
        if (type == ORNLoginType.ORNAccount)
            return new ORNAccountProfileDelegateImpl();
        if (type == ORNLoginType.GameCenter)
            return new ORNGameCenterAccountProfileDelegateImpl();
        if (type == ORNLoginType.Apple)
            return new ORNAppleIDAccountProfileDelegateImpl();
        if (type == ORNLoginType.GooglePGS)
            return new ORNGooglePGSAccountProfileDelegateImpl();
        if (type == ORNLoginType.GooglePlus)
            return new GoogleProfileMobile();
        if (type == ORNLoginType.Facebook)
            return new FacebookProfileMobile();
        if (type == ORNLoginType.Huawei)
            return new HuaweiProfileMobile();
        return type == ORNLoginType.VK ? new VKProfileMobile() : null;
    }
}
