using ORN.Base.Foundation.UI.Framework;

namespace Brimhold.Sdk.Panels;

public interface IORNThemeProviders
{
    ORNThemeStyle GetThemeStyle();
    IORNCommonDialogThemeProvider CommonDialogThemeProvider();
}

/// <summary>The templates of the common dialogs.</summary>
public interface IORNCommonDialogThemeProvider
{
    string ErrorTipDialogPath { get; }
    string LoadingDialogPath { get; }
}

/// <summary>The templates that come with the program. Upright screens have their own.</summary>
public class ORNDefaultThemeProviderFromResource(ORNThemeStyle style, bool portrait) : IORNThemeProviders, IORNCommonDialogThemeProvider
{
    private const string Folder = "ORNSDK/Prefabs/Tools/";

    public string ErrorTipDialogPath => $"{Folder}ErrorTipDialog{(portrait ? "Portrait" : "")}{style}";

    public string LoadingDialogPath => $"{Folder}LoadingDialog{style}";

    public ORNThemeStyle GetThemeStyle() => style;

    public IORNCommonDialogThemeProvider CommonDialogThemeProvider() => this;
}
