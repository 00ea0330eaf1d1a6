using System;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public sealed class WebviewDialogHelperAndroid : IWebviewDialogHelper
{
    private const string TAG = "WebviewDialogHelperAndroid";
    private const string Dialog = "com.orn.wrapper.sdk.utils.common.ORNWebviewDialog";

    private readonly JavaClass webviewDialog = new(Dialog);

    public void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener, bool registerDefaultJavaScript)
    {
        var texts = WebviewTexts.Make();
        UniformLogger.Debug(TAG, texts);
        webviewDialog.CallStatic("showDialog", url, texts, new OnWebviewDialogStateListener(webViewDialogStateListener));
    }

    public void AddHeader(string key, string value) => webviewDialog.CallStatic("addHttpHeaders", key, value);

    public void AddLoadListener()
    {
        if (ORNDebuggerConfigManager.ShareInstance().DebugModeEnable)
            webviewDialog.CallStatic("setLoadURLListener", true);
    }

    private sealed class OnWebviewDialogStateListener(IWebviewDialogStateListener? listener) : JavaProxy(Dialog + "$IWebviewDialogStateListener")
    {
        public void onShow() => Post("onShow", listener == null ? null : listener.OnShow);

        public void onClose() => Post("onClose", listener == null ? null : listener.OnClose);

        /// <summary>The phone calls on a thread of its own.</summary>
        private static void Post(string what, Action? tell)
        {
            UniformLogger.Debug(TAG, what);
            if (tell != null)
                MainThread.Post(() => ComponentManager.EngineCmpt().TaskManager.AddRunnable(tell.Invoke));
        }
    }
}

public sealed class WebviewDialogHelperIOS : IWebviewDialogHelper
{
    private const string TAG = "WebviewDialogHelperIOS";

    public void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener, bool registerDefaultJavaScript)
    {
        UniformLogger.Debug(TAG, "Show:" + LogMask.Address(url));
        UniformLogger.Debug(TAG, WebviewTexts.Make());
    }

    public void AddHeader(string key, string value)
    {
    }

    public void AddLoadListener()
    {
    }
}

internal static class WebviewTexts
{
    /// <summary>The texts that the phone's dialog shows when a page doesn't come.</summary>
    public static string Make() => ORNJsonConvert.SerializeObject(new Dictionary<string, string?>
    {
        ["web_reload"] = ComponentManager.I18NCmpt().GetString("Webview_Reload"),
        ["web_load_failed"] = ComponentManager.I18NCmpt().GetString("Webview_Load_Fail"),
    });
}
