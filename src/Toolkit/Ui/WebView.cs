using Brimhold.Sdk.Foundation.Web;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shows a page inside a screen of the game.</summary>
public class WebView : PageView;
