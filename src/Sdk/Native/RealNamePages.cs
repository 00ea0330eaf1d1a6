using System;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.UI;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's page on which a player proves who he is: here the SDK's own window shows it.</summary>
[JavaName("com.orn.wrapper.sdk.realname.ORNRealNameVerificationPanelHelper")]
public static class NativeRealNamePanel
{
    private static ORNIWindowsWebViewUI? window;

    /// <summary>Counts the pages: one that was closed before its token came isn't opened any more.</summary>
    private static int latest;

    /// <param name="tokens">Is asked for the player's token, and answers to an object.</param>
    /// <param name="closing">Hears <c>onClose</c> once.</param>
    public static void showPanel(string accessKey, string userId, string gameId, string webDomain, string texts, string userAgent, JavaProxy tokens, JavaProxy closing) =>
        MainThread.Post(() =>
        {
            var page = ++latest;
            tokens.InvokeLater("getSSOToken", new TokenListener(token => MainThread.Post(() =>
            {
                window = page == latest ? ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView() : null;
                if (window == null)
                {
                    closing.InvokeLater("onClose");
                    return;
                }
                window.SetOnClose(() => closing.InvokeLater("onClose"));
                WebviewDialogHelperWindows.RegisterFunctions(window);
                window.Open(RealNameVerificationPanel.Address(webDomain, token, userId, gameId));
            })));
        });

    public static void closePanel() => MainThread.Post(() =>
    {
        latest++;
        window?.Close();
        window = null;
    });

    /// <summary>Takes the token.</summary>
    public sealed class TokenListener(Action<string> gotten)
    {
        public void onGotten(string token) => gotten(token);
    }
}
