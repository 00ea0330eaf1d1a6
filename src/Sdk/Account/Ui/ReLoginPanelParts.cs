using System;
using System.Collections.Generic;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <summary>What both looks of the panel share that offers the last way to log in first, and the others behind a button.</summary>
internal static class ReLoginPanelParts
{
    public const string Names = "ORNAccountUI.ReLogin.", Selector = Names + "OtherLoginType.Selector.";

    /// <summary>The player has turned back, on one of the platforms.</summary>
    public static bool IsCancelled(ORNError error) => AccountPanels.IsSignInCancelled(error) || error.GetCode() == ORNGoogleAuth.CancelCode;

    public static bool IsGameCenterLoginCancelled(ORNError error) => error.GetCode() is SceneErrors.GameCenterCancelled or SceneErrors.GameCenterGivenUp;

    public static ORNLoginType LastLoginType(ORNUserProfile? profile)
    {
        var last = profile?.GetLoginType() ?? ORNLoginType.None;
        return last == ORNLoginType.None || last == ORNLoginType.Apple && ORNAccountUIImpl.IsBelowiOS13() ? ORNLoginType.Guest : last;
    }

    /// <returns>all but the last used, in the game's order</returns>
    public static List<ORNLoginType> OtherLoginTypes(ORNUserProfile? profile, List<ORNLoginType>? supported)
    {
        var last = profile?.GetLoginType() ?? ORNLoginType.None;
        return supported?.FindAll(type => type != last && !(type == ORNLoginType.Guest && last == ORNLoginType.None)) ?? [];
    }

    public static ORNSimpleErrorDialogProvider FailureNotice(ORNError error)
    {
        var notice = AccountPanels.Notice("Common_Error_Label", ORNAccountUIImpl.GetString("Account_Fail_Login"), error.GetReadableUniqueCode());
        notice.HideCloseButton = true;
        return notice;
    }

    /// <returns>null when Game Center wasn't cancelled</returns>
    public static ORNSimpleErrorDialogProvider? GameCenterNotice(ORNLoginType loginType, ORNThirdPartyAccountProfileResult state)
    {
        if (state != ORNThirdPartyAccountProfileResult.Canceled || loginType != ORNLoginType.GameCenter)
            return null;
        var notice = AccountPanels.Notice("Common_TIp_Lable", ORNAccountUIImpl.GetString("Account_GameCenter_Canceled"));
        notice.HideCloseButton = true;
        return notice;
    }

    /// <param name="listener">null for none</param>
    public static PassportRoleLoginFlow? MakeFlow(ORNSelfManagedLoginListener? listener, Action closePanel, ORNAccountLoginDelegate completed) =>
        listener == null ? null : new PassportRoleLoginFlow(ScenarioOnLogin.ReLogin, listener) { CloseScenarioAction = _ => closePanel(), LoginCompleted = completed };

    /// <summary>The game's own way to the people behind it, or the usual one.</summary>
    public static void ContactUs(Action? own, ORNIAccountTicketService? service)
    {
        if (own != null)
        {
            own();
            return;
        }
        if (service == null)
            return;
        ORNCommonLoadingDialog.ShowDialog();
        service.ShowTicketServicePanel(_ => ORNCommonLoadingDialog.HideDialog());
    }
}
