using Brimhold.Sdk.Panels;

namespace ORN.Framework;

public class ModulesManager
{
    private static readonly ModulesManager shareInstance = new();

    private readonly ORNWindowsWebView windowsWebView = new();

    public static ModulesManager ShareInstance() => shareInstance;

    public ORNWindowsWebView GetWindowsWebView() => windowsWebView;
}
