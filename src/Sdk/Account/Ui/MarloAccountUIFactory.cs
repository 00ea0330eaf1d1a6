using System;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Makes the panels from the theme's templates.</summary>
/// <param name="uiListener">Sees each panel before it is shown.</param>
public class MarloAccountUIFactory(ORNDidSetupAccountUIListener? uiListener) : IAccountUIFactory
{
    private const string TAG = "MarloAccountUIFactory";

    public virtual IAccountExpiredView? GetReLoginView(AccountExpiredUIModel model)
    {
        var panel = Make<ORNMarloAccountExpiredLoginPanelBehaviour>("ShowReLoginNew", theme => theme.AccountExpiredLoginPanelPath);
        if (panel == null)
            return null;
        panel.SetPresenter(new AccountExpiredUIPresenter(panel, model));
        uiListener?.DidSetupUI(panel);
        return panel;
    }

    public virtual IAccountSwitchingView? GetSwitchingView(AccountSwitchingUIModel model)
    {
        var panel = Make<ORNMarloAccountSwitchingPanelBehaviour>("ShowSwitchNew", theme => theme.AccountSwitchingPanelPath);
        if (panel == null)
            return null;
        panel.SetPresenter(new AccountSwitchingUIPresenter(panel, model));
        uiListener?.DidSetupUI(panel);
        return panel;
    }

    public virtual IProfileManagerView? GetProfileManagerView(ProfileManagerUIModel model)
    {
        var panel = Make<ORNMarloProfileManagerPanelBehaviour>("ShowManagerNew", theme => theme.AccountManagermentPanelPath);
        if (panel == null)
            return null;
        panel.SetPresenter(new ProfileManagerUIPresenter(panel, model));
        uiListener?.DidSetupUI(panel);
        return panel;
    }

    private static T? Make<T>(string what, Func<IORNAccountThemeProvider, string> pathIn) where T : Component
    {
        UniformLogger.Debug(TAG, what);
        var theme = ORNUIModuleManager.Instance.GetThemeProvider()?.AccountThemeProvider();
        var panel = theme == null ? null : ORNUILoader.InstantiateUIPrefab<T>(pathIn(theme));
        if (panel == null)
            UniformLogger.Error(TAG, "InstantiateUIPrefab Failed.");
        return panel;
    }
}
