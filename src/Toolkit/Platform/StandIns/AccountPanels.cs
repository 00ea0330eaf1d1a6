using Brimhold.Sdk.Account;
using Plateform;

namespace Script.Game.Helpers;

/// <summary>Opens the SDK's account panels. They don't know yet in which ways players of this game log in.</summary>
public static class MemberManagerUIHelper
{
    private static ORNAccountUI Panels => KungfuInstance.Get().GetPreparedAccountUI();

    public static void ShowManager() => Panels.ShowProfileManagementPanel();

    public static void ShowSwitchUI() => Panels.ShowAccountSwitchPanel();

    public static void ShowRelogin(ReloginType reloginType) => Panels.ShowReLoginPanel(reloginType);
}
