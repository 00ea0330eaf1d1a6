using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Base.Foundation.UI;
using ORN.Core;
using ORN.Foundation.Log;
using ORN.Framework;

namespace ORN.Foundation.Wrappers.Helpers;

public interface IWebviewDialogStateListener
{
    void OnShow();
    void OnClose();
}

public class WebviewDialogStateListener(Action? onWebviewDialogShow, Action? onWebviewDialogClose) : IWebviewDialogStateListener
{
    public void OnShow() => onWebviewDialogShow?.Invoke();

    public void OnClose() => onWebviewDialogClose?.Invoke();
}

public interface IWebviewDialogHelper
{
    void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener, bool registerDefaultJavaScript);
    void AddHeader(string key, string value);

    /// <summary>In debug mode the player hears of pages that come without encryption.</summary>
    void AddLoadListener();
}

/// <summary>Opens a web page above the game and tells when it has been shown and when it was closed.</summary>
public static class WebviewDialogHelper
{
    private const string TAG = "WebviewDialogHelper";

    static WebviewDialogHelper() => ORNPlatformActivator.CreateInstance<IWebviewDialogHelper>(
        new WebviewDialogHelperAndroid(), new WebviewDialogHelperIOS(),
        new WebviewDialogHelperWindows(), new WebviewDialogHelperWindows(), new WebviewDialogHelperWindows());

    private static IWebviewDialogHelper? Helper => ORNPlatformActivator.GetInstance<IWebviewDialogHelper>(null);

    /// <param name="webViewUI">null takes the SDK's own, on platforms that show pages in one.</param>
    /// <param name="titleColor">Such as <c>#F5EDDB</c>, like <paramref name="navBarColor"/>.</param>
    /// <param name="width">0 leaves the window as large as it is.</param>
    public static void Show(string url, ORNIWindowsWebViewUI? webViewUI, IWebviewDialogStateListener? webViewDialogStateListener,
        string? title, string? titleColor, string? navBarColor, Sprite? closeButtonImageSprite, Sprite? backButtonImageSprite,
        int width, int height, bool registerDefaultJavaScript)
    {
        UniformLogger.Debug(TAG, "Show url : " + LogMask.Address(url));
        if (webViewUI == null && (ORNSDKContext.IsWindowsPlatform || ORNSDKContext.IsEditorPlatform))
            webViewUI = ModulesManager.ShareInstance().GetWindowsWebView().GetWindowsWebView();
        if (webViewUI != null)
        {
            if (!string.IsNullOrEmpty(title))
            {
                UniformLogger.Warn(TAG, "webViewUI.SetTitle");
                webViewUI.SetTitle(title);
            }
            if (titleColor?.Contains('#') == true)
                webViewUI.SetTitleColor(titleColor);
            if (navBarColor?.Contains('#') == true)
                webViewUI.SetNavBarBackGround(navBarColor);
            if (closeButtonImageSprite)
                webViewUI.SetCloseButtonImageSprite(closeButtonImageSprite);
            if (backButtonImageSprite)
                webViewUI.SetBackButtonImageSprite(backButtonImageSprite);
            if (width > 0)
                webViewUI.SetWidth(width);
            if (height > 0)
                webViewUI.SetHeight(height);
        }
        Helper?.Show(url, webViewUI, webViewDialogStateListener, registerDefaultJavaScript);
    }

    /// <summary>For the pages that are opened from now on.</summary>
    public static void AddHeader(string key, string value) => Helper?.AddHeader(key, value);

    public static void AddLoadListener() => Helper?.AddLoadListener();
}
