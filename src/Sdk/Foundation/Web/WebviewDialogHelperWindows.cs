using System;
using System.Collections.Generic;
using ORN.Base.Foundation.ORNObject;
using ORN.Base.Foundation.UI;
using ORN.Core.Configuration;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public delegate void OnWebViewLoadedURLDelegate(string url);

/// <summary>Opens pages in the SDK's own window and lets them change its bar.</summary>
public sealed class WebviewDialogHelperWindows : IWebviewDialogHelper
{
    private const string TAG = "WebviewDialogHelperWindows";

    private static readonly Dictionary<string, string> headers = [];

    private OnWebViewLoadedURLDelegate? onWebViewLoadedURLDelegate;

    public void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener, bool registerDefaultJavaScript)
    {
        UniformLogger.Debug(TAG, " Show ");
        if (webViewUI != null && webViewDialogStateListener != null)
        {
            UniformLogger.Debug(TAG, "webViewUI set listener");
            webViewUI.SetOnOpened(_ => webViewDialogStateListener.OnShow());
            webViewUI.SetOnClose(webViewDialogStateListener.OnClose);
        }
        webViewUI?.AddLoad(_ => onWebViewLoadedURLDelegate?.Invoke(webViewUI.GetCurrentLoadedUrl()));
        if (registerDefaultJavaScript)
            RegisterFunctions(webViewUI);
        UniformLogger.Info(TAG, "Open FinalUrl : " + LogMask.Address(url));
        webViewUI?.Open(url);
    }

    /// <summary>They are kept, but the window sends none.</summary>
    public void AddHeader(string key, string value) => headers[key] = value;

    public void AddLoadListener() => onWebViewLoadedURLDelegate = TellOfPlainPage;

    /// <summary>Tells testers of a page that comes without encryption.</summary>
    internal static void TellOfPlainPage(string url)
    {
        try
        {
            if (ORNDebuggerConfigManager.ShareInstance().DebugModeEnable && url.Contains("http://"))
                ToastHelper.ShowToast("请求 HTTP 地址：" + url);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "AddLoadListener", e);
        }
    }

    internal static void RegisterFunctions(ORNIWindowsWebViewUI? webViewUI)
    {
        UniformLogger.Debug(TAG, "RegisterFunctions ---");
        if (webViewUI == null)
        {
            UniformLogger.Warn(TAG, "WebviewUI is null");
            return;
        }
        webViewUI.RegisterFunction("closeView", args =>
        {
            UniformLogger.Debug(TAG, "CommonBrowserIntercept closeView :" + LogMask.Body(args));
            webViewUI.Close();
        });
        Register("setTitle", webViewUI.SetTitle);
        Register("setTitleColor", webViewUI.SetTitleColor);
        Register("setNavBarBackGround", color =>
        {
            webViewUI.SetNavBarBackGround(color);
            webViewUI.SetBackButtonImageSprite(webViewUI.GetDefaultWhiteBackSprite());
            webViewUI.SetCloseButtonImageSprite(webViewUI.GetDefaultWhiteCloseSprite());
        });
        Register("setNavBarButtonStyle", style =>
        {
            if (style.Length > 0)
                webViewUI.SetNavBarButtonStyle(style);
        });

        void Register(string name, Action<string> call) => webViewUI.RegisterFunction(name, args =>
        {
            UniformLogger.Debug(TAG, $"CommonBrowserIntercept {name} :{LogMask.Body(args)}");
            try
            {
                var array = ORNJArraySafe.Parse(args);
                if (array.Count > 0)
                    call(array.GetString(0));
            }
            catch (Exception e)
            {
                // A page may send anything.
                UniformLogger.Error(TAG, $"{name} got arguments that are no JSON", e);
            }
        });
    }
}
