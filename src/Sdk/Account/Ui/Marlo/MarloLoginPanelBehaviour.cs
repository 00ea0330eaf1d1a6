using System;
using System.Collections.Generic;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Account;

/// <summary>The SDK's own panels on which players log in: above all others, and without a way out but a login.</summary>
public abstract class MarloLoginPanelBehaviour<TPresenter> : ORNUIModuleBaseBehaviour, BaseLoginPanel where TPresenter : BaseLoginPanelPresenter
{
    private readonly AccountLoginPanelInitializer viewInitializer;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;

    protected MarloLoginPanelBehaviour()
    {
        viewInitializer = new AccountLoginPanelInitializer(this);
        viewInitializer.ContactUsClicked += () => Presenter?.OnContactCustomerServiceClick();
        viewInitializer.LoginButtonClicked += type => Presenter?.LoginButtonClicked(type);
    }

    protected TPresenter? Presenter { get; private set; }

    public override ORNUIPriority GetUIPriority() => ORNUIPriority.Critical;

    public override ORNBackKeyHandler? GetUIBackKeyHandler() => Presenter?.GetBackKeyHandler();

    public void SetBackKeyAction(ORNBackKeyHandler? handler) => Presenter?.SetBackKeyHandler(handler);

    public void SetPresenter(TPresenter presenter) => Presenter = presenter;

    /// <inheritdoc cref="BaseLoginPanelPresenter.SetContactCustomerServiceClickAction"/>
    public void SetContactUsAction(Action? action) => Presenter?.SetContactCustomerServiceClickAction(action);

    /// <param name="styles">In place of the theme's, for the ways to log in that are in it.</param>
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;

    public virtual void UpdateAccountInfo(List<ORNLoginType>? supportedLoginTypes, ORNLoginType lastLoginType) =>
        viewInitializer.UpdateView(lastLoginType, supportedLoginTypes, new MarloLoginButtonStyleSelector(loginButtonStyles));

    protected override void OnBindObject() => viewInitializer.InitView();

    protected override void OnBindData() => Presenter?.OnBindData();
}

/// <summary>The panel for players whose session has ended.</summary>
public class ORNMarloAccountExpiredLoginPanelBehaviour : MarloLoginPanelBehaviour<AccountExpiredUIPresenter>, IAccountExpiredView
{
    public const string TAG = "ORNMarloAccountExpiredLoginPanelBehaviour";

    /// <summary>The key must not reach the place that the panel hides.</summary>
    public override ORNBackKeyHandler? GetUIBackKeyHandler() => base.GetUIBackKeyHandler() ?? (static () => { });

    public void OnLoginSuccess() => CloseUIPanel();
}

/// <summary>The panel for games that let players choose how to log in. The game makes it, with its presenter.</summary>
public class ORNMarloAccountLoginPanelBehaviour : MarloLoginPanelBehaviour<AccountLoginUIPresenter>, IAccountLoginView
{
    public const string TAG = "ORNMarloAccountLoginPanelBehaviour";
}
