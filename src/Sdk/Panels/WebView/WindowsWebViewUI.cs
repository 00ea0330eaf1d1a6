using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Extensions.Components;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.UI;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Panels;

/// <summary>Where the panel for web pages comes from.</summary>
public abstract class WindowsWebViewUIBase
{
    /// <inheritdoc cref="ORNWindowsWebView.GetWindowsWebView"/>
    public abstract ORNIWindowsWebViewUI? GetWindowsWebView();

    private protected static ORNWindowsWebViewUIImpl Speak(ORNWindowsWebViewUIImpl window)
    {
        window.SetErrorTip(ComponentManager.I18NCmpt().GetString("Webview_Load_Fail"));
        window.SetErrorReloadTip(ComponentManager.I18NCmpt().GetString("Webview_Reload"));
        return window;
    }
}

/// <summary>Lets a game adjust the panel each time a page opens.</summary>
public class ORNDidSetupWindowsWebViewUIListener
{
    public virtual void DidSetupUI(ORNMarloWindowsWebViewPanel? panel)
    {
    }
}

/// <summary>Makes the panel once, from the template of the SDK's configuration.</summary>
public class MarloWindowsWebViewUI(ORNDidSetupWindowsWebViewUIListener? webViewUIListener) : WindowsWebViewUIBase
{
    private const string TAG = "MarloWindowsWebViewUI";

    private static ORNMarloWindowsWebViewPanel? browser;

    /// <summary>For games without a template of their own.</summary>
    public static GameObject? PackagedTemplate => BuiltIn.Load<GameObject>("ORNSDK/Prefabs/Tools/WindowsWebView");

    public override ORNIWindowsWebViewUI? GetWindowsWebView()
    {
        UniformLogger.Debug(TAG, "GetWindowsWebView");
        if (!browser)
        {
            if (ComponentManager.DataCenterCmpt().Configuration.WindowsWebViewPanelGameObject is { IsDestroyed: false } template)
            {
                UniformLogger.Debug(TAG, "create browser");
                browser = ORNUILoader.InstantiateUIPrefab<ORNMarloWindowsWebViewPanel>(template);
            }
            else
            {
                UniformLogger.Warn(TAG, "Marlo UI Module not inited! or WindowsWebViewThemeProvider() == null");
            }
        }
        if (!browser)
            return null;
        var window = Speak(new ORNWindowsWebViewUIImpl(browser));
        window.SetOnOpened(behaviour =>
        {
            var panel = behaviour as ORNMarloWindowsWebViewPanel;
            UniformLogger.Debug(TAG, $"OnOpened ORNMarloWindowsWebViewPanel : {panel != null}");
            try
            {
                webViewUIListener?.DidSetupUI(panel);
            }
            catch (Exception e)
            {
                UniformLogger.Warn(TAG, "Exception on DidSetupUI.", e);
            }
        });
        return window;
    }
}

/// <param name="WebView">Carries the panel, or gets it.</param>
public record struct ORNWindowsWebViewUIGameObjects(GameObject? WebView);

/// <summary>Brings in a panel for web pages that the game has placed in its own interface.</summary>
public abstract class ORNWindowsWebViewUIDelegate
{
    public abstract ORNWindowsWebViewUIGameObjects WillSetupUIGameObjects();

    public virtual void DidSetUpWindowsWebViewObject(ORNWindowsWebViewPanel? panel)
    {
    }
}

/// <summary>Takes the panel from the game, which may change it at each call.</summary>
public class CorlaWindowsWebViewUI(ORNWindowsWebViewUIDelegate? windowsWebViewUiDelegate) : WindowsWebViewUIBase
{
    private const string TAG = "CorlaWindowsWebViewUI";

    private static ORNWindowsWebViewPanel? browser;

    public override ORNIWindowsWebViewUI? GetWindowsWebView()
    {
        UniformLogger.Debug(TAG, "GetWindowsWebView");
        if (windowsWebViewUiDelegate?.WillSetupUIGameObjects().WebView is { IsDestroyed: false } holder)
            browser = holder.GetAttachedScript<ORNWindowsWebViewPanel>() ?? holder.AddComponent<ORNWindowsWebViewPanel>();
        else
            UniformLogger.Error(TAG, "WindowsWebView UI not ready.");
        if (!browser)
            return null;
        var window = Speak(new ORNWindowsWebViewUIImpl(browser));
        window.SetOnOpened(behaviour =>
        {
            var panel = behaviour as ORNWindowsWebViewPanel;
            UniformLogger.Debug(TAG, $"OnOpened ORNWindowsWebViewPanel : {panel != null}");
            windowsWebViewUiDelegate?.DidSetUpWindowsWebViewObject(panel);
        });
        return window;
    }
}
