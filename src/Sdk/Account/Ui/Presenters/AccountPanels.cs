using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>What the account panels' presenters have in common: their notices, and where they find the ways to log in.</summary>
internal static class AccountPanels
{
    public static List<ORNLoginType> SupportedLoginTypes => ORNAccountModule.SharedInstance()?.DataCenter.ClientSupportLoginTypes ?? [];

    /// <summary>Before the login or during it. <see cref="ReLoginPanelParts.IsGameCenterLoginCancelled"/> knows only the second.</summary>
    public static bool IsGameCenterCancelledAnywhere(ORNError error) =>
        error.GetCode() == SceneErrors.GameCenterCheckCancelled || ReLoginPanelParts.IsGameCenterLoginCancelled(error);

    /// <summary>The player has turned back on the publisher's page or on Apple's.</summary>
    public static bool IsSignInCancelled(ORNError error) => error.GetCode() is PassportErrors.Cancelled or AppleErrors.Cancelled;

    /// <summary>Writes a text of the account panels in the player's language. Not every template has all labels.</summary>
    public static void Write(Text? label, string key)
    {
        if (label)
            label.text = ORNAccountUIImpl.GetString(key);
    }

    /// <summary>A question or notice with one button, and another one that only closes it.</summary>
    /// <param name="code">Shown below the message, if there is one.</param>
    public static ORNSimpleErrorDialogProvider Notice(string titleKey, string message, string? code = null, Action? ok = null)
    {
        var notice = new ORNSimpleErrorDialogProvider { Title = ORNAccountUIImpl.GetString(titleKey) };
        notice.SetMessage(message, code);
        notice.SetButtonAction(ok);
        return notice;
    }

    public static ORNSimpleErrorDialogProvider GameCenterNotice() => Notice("Common_Error_Label", ORNAccountUIImpl.GetString("Account_GameCenter_Canceled"));

    /// <summary>A text that names a user.</summary>
    public static string TextFor(string key, string? userId) => ORNAccountUIImpl.GetString(key).Replace("{0}", userId, StringComparison.Ordinal);

    /// <summary>Asks whether a new user is to be made for an account that has none.</summary>
    public static string NotBoundKey(ORNLoginType loginType) =>
        loginType == ORNLoginType.None || loginType == ORNLoginType.Guest ? "Account_Device_Has_Not_Bind"
        : loginType == ORNLoginType.ORNAccount ? "Account_Account_Has_Not_Bind"
        : "Account_Third_Has_Not_Bind";

    /// <returns>null when the game has nobody who signs players in there</returns>
    public static IORNLoginScene? FindLoginScene(
        string tag, ORNAccountManagementGuideline guideline, Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates, ORNLoginType loginType)
    {
        var scenes = guideline.GetAccountLoginScene();
        if (loginType == ORNLoginType.None || loginType == ORNLoginType.Guest)
            return scenes.GetGuestLoginSceneV2();
        if (loginType == ORNLoginType.ORNAccount)
            return scenes.GetORNAccountLoginSceneV2();
        if (loginType == ORNLoginType.GameCenter)
            return scenes.GetGameCenterLoginSceneV2();
        if (loginType == ORNLoginType.Apple)
            return scenes.GetAppleLoginSceneV2();
        if (loginType == ORNLoginType.GooglePGS)
            return scenes.GetGooglePGSLoginSceneV2();
        if (delegates?.GetValueOrDefault(loginType) is { } profileDelegate)
            return scenes.GetThirdPartyAccountLoginSceneV2(profileDelegate, true);
        UniformLogger.Error(tag, $"Please Set ${loginType.Name} ThirdAccountProfileDelegates");
        return null;
    }

    /// <summary>Makes the players of the publisher's own account choose a character first.</summary>
    public static void Start(PassportRoleLoginFlow flow, ORNAccountLoginDelegate completed, Action closePanel)
    {
        flow.LoginCompleted = completed;
        flow.CloseScenarioAction = _ => closePanel();
        flow.Start();
    }

    /// <summary>Calls the game. What fails there is in the log, and changes nothing here.</summary>
    /// <returns>false when it has failed</returns>
    public static bool Tell(string tag, string what, Action tell)
    {
        try
        {
            tell();
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Exception(tag, what, e);
            return false;
        }
    }
}
