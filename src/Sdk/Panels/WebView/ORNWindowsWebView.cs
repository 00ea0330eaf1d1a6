using ORN.Core.Components.Module;
using ORN.Base.Foundation.UI;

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
    private WindowsWebViewUIBase? uiInstance = new MarloWindowsWebViewUI(null);

    public override ORNIWindowsWebViewUI? GetWindowsWebView() => uiInstance?.GetWindowsWebView();

    public override void Destroy() => uiInstance = null;
}
