using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Web;
using ORN.Foundation.Wrappers.Helpers;
using ORN.Framework;

namespace Brimhold.Sdk.Native;

/// <summary>The phone's dialog for web pages: here the SDK's own window shows them.</summary>
[JavaName("com.orn.wrapper.sdk.utils.common.ORNWebviewDialog")]
public static class NativeWebviewDialog
{
    private static bool tellsOfPlainPages;

    /// <param name="texts">Those of the window are the same ones.</param>
    /// <param name="listener">Hears <c>onShow</c> once, and later <c>onClose</c> once.</param>
    public static void showDialog(string address, string texts, JavaProxy listener) => MainThread.Post(() =>
    {
        if (ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView() is not { } window)
        {
            // There is nothing to draw on yet.
            Application.OpenAddress(address);
            listener.InvokeLater("onShow");
            listener.InvokeLater("onClose");
            return;
        }
        window.SetOnOpened(_ => listener.InvokeLater("onShow"));
        window.SetOnClose(() => listener.InvokeLater("onClose"));
        if (tellsOfPlainPages)
            window.AddLoad(_ => WebviewDialogHelperWindows.TellOfPlainPage(window.GetCurrentLoadedUrl()));
        WebviewDialogHelperWindows.RegisterFunctions(window);
        window.Open(address);
    });

    public static void addHttpHeaders(string name, string value) => MainThread.Post(() => ORNBrowserView.Headers[name] = value);

    /// <summary>For the pages that are opened from now on: testers hear of those that come without encryption.</summary>
    public static void setLoadURLListener(bool isOn) => MainThread.Post(() => tellsOfPlainPages = isOn);
}
