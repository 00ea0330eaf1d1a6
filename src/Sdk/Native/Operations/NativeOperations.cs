using System;
using Brimhold.Engine;
using ORN.Base.Foundation.UI;
using ORN.Core.Components;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's side of the operations: here the SDK's own window shows the publisher's pages.</summary>
[JavaName("com.orn.wrapper.sdk.module.operations.OperationsHelper")]
public static class NativeOperations
{
    /// <param name="proxy">Tells who is playing.</param>
    public static void setProxy(JavaProxy proxy) => ServiceWindow.Player = proxy;

    /// <param name="familyConfigCypher">A desktop reads the SDK's own configuration.</param>
    public static void initWithConfig(string? familyConfigCypher, JavaProxy listener) => listener.InvokeLater("onPrepared", 0, "");

    /// <summary>A desktop has no other way to show panels than over the game.</summary>
    public static void setIntentModel(bool set)
    {
    }

    public static void contactCustomerService(JavaProxy listener) => ServiceWindow.Show("hub", ServiceWindow.Hub, isShown => listener.InvokeLater("onComplete", isShown));

    /// <summary>Something may have come for the player while he was away.</summary>
    public static void onUserLoginSuccessful() => ServiceWindow.NoticeHub?.InvokeLater("onTrigger");
}

[JavaName("com.orn.wrapper.sdk.module.operations.ORNNoticeHubHelper")]
public static class NativeNoticeHub
{
    public static void setINoticeHub(JavaProxy listener) => ServiceWindow.NoticeHub = listener;
}

/// <summary>The desktop's side takes the time from the system.</summary>
[JavaName("com.orn.wrapper.sdk.module.operations.ORNServerTimeSync")]
public static class NativeServerTimeSync
{
    public static void syncTimeFromPrimaryConfig(long serverTimestamp, string metaConfig)
    {
    }
}

[JavaName("com.orn.wrapper.sdk.module.operations.TSHHelper")]
public static class NativeServiceHub
{
    public static void showPanel() => ServiceWindow.Show("hub", ServiceWindow.Hub);
    public static void showClosingAccount() => ServiceWindow.Show("farewell", ServiceWindow.Hub);

    /// <summary>The page offers it by itself.</summary>
    public static void registerRepayment(bool isOn)
    {
    }
}

[JavaName("com.orn.wrapper.sdk.module.operations.LiveChatHelper")]
public static class NativeLiveChat
{
    public static void showPanel() => ServiceWindow.Show("chat", ServiceWindow.LiveChat);
}

[JavaName("com.orn.wrapper.sdk.module.operations.PrimeMembershipHelper")]
public static class NativePrimeMembership
{
    public static void showPanel() => ServiceWindow.Show("membership", ServiceWindow.Membership);
}

[JavaName("com.orn.wrapper.sdk.module.operations.GameCommunityHelper")]
public static class NativeGameCommunity
{
    /// <param name="url">A page of the community; empty for its first one.</param>
    public static void showPanel(string url) => ServiceWindow.Show("community", ServiceWindow.Community, null, url);
}

/// <summary>The one window for the publisher's pages.</summary>
internal static class ServiceWindow
{
    /// <summary>As the notice hub hears of their closing.</summary>
    public const int Hub = 0, LiveChat = 1, Community = 2, Membership = 3;

    private static ORNIWindowsWebViewUI? window;

    public static JavaProxy? Player { get; set; }

    public static JavaProxy? NoticeHub { get; set; }

    /// <param name="shown">Hears at once whether there is a window.</param>
    public static void Show(string page, int module, Action<bool>? shown = null, string target = "") => MainThread.Post(() =>
    {
        window?.Close();
        window = ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView();
        shown?.Invoke(window != null);
        if (window == null)
            return;
        var isClosed = false;
        window.SetOnClose(() =>
        {
            if (!isClosed)
                NoticeHub?.InvokeLater("modulePreClose", module);
            isClosed = true;
        });
        WebviewDialogHelperWindows.RegisterFunctions(window);
        window.Open(Address(page, target));
    });

    /// <returns>the text with which web services know the player; empty for nobody</returns>
    public static string Token()
    {
        var token = "";
        Player?.Invoke("getSSOTokenForWeb", [new TokenListener(gotten => token = gotten)]);
        return token;
    }

    private static string Address(string page, string target)
    {
        var domain = ComponentManager.DataCenterCmpt().Configuration.Family!.Entity!.Domain.Web;
        return $"https://service.{domain}/service/{page}?game_id={Ask("getGameId")}&user_id={Ask("getUserId")}&sso_token={Uri.EscapeDataString(Token())}"
            + (target.Length == 0 ? "" : "&target=" + Uri.EscapeDataString(target));
    }

    private static string Ask(string name) => Uri.EscapeDataString(Player?.Invoke(name, []) as string ?? "");

    /// <summary>Takes the player's token; the error is always empty.</summary>
    public sealed class TokenListener(Action<string> gotten)
    {
        public void onComplete(string error, string token) => gotten(token);
    }
}
