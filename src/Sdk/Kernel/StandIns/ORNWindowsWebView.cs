using Brimhold.Engine;
using ORN.Base.Foundation.UI;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Components.Module;
using ORN.Core.UI;

namespace Brimhold.Sdk.Panels;

/// <summary>Hands out windows for web pages, all made from one panel.</summary>
public abstract class ORNWindowsWebView : AbstractModuleBase
{
    /// <returns>a new window at each call; null while there is no root for panels or no template</returns>
    public abstract ORNIWindowsWebViewUI? GetWindowsWebView();
}

/// <inheritdoc/>
public class ORNWindowsWebViewImpl : ORNWindowsWebView
{
    private ORNMarloWindowsWebViewPanel? browser;

    public override ORNIWindowsWebViewUI? GetWindowsWebView()
    {
        var template = "ORNSDK/Prefabs/Tools/WindowsWebView" + (Screen.Width > Screen.Height ? "Landscape" : "");
        if (!browser)
            browser = ORNUILoader.InstantiateUIPrefab<ORNMarloWindowsWebViewPanel>(template);
        if (!browser)
            return null;
        var window = new ORNWindowsWebViewUIImpl(browser);
        window.SetErrorTip(ComponentManager.I18NCmpt().GetString("Webview_Load_Fail"));
        window.SetErrorReloadTip(ComponentManager.I18NCmpt().GetString("Webview_Reload"));
        return window;
    }

    public override void Destroy() => browser = null;
}
