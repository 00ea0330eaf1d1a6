using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The looks that come with the program, in the theme of a panel that the game has placed in its scene.</summary>
public class CorlaLoginButtonStyleSelector(Dictionary<ORNLoginType, ORNButtonStyle>? customStyles, ORNThemeStyle themeStyle)
    : LoginButtonStyleSelector(customStyles, new DefaultLoginTypeButtonsStyleFromResource(themeStyle))
{
    protected override Sprite? LoadSprite(string path) => BuiltIn.Load<Sprite>(path);
}

/// <summary>The panels on which players log in, where the game has placed its own in its scene. They are shown and hidden in place.</summary>
public abstract class CorlaLoginPanelBehaviour<TPresenter> : ORNBaseMonoBehaviour, BaseLoginPanel where TPresenter : BaseLoginPanelPresenter
{
    private readonly AccountLoginPanelInitializer viewInitializer;
    private ORNBehaviourLifeCycleInterface? behaviourLifeCycle;
    private Dictionary<ORNLoginType, ORNButtonStyle>? loginButtonStyles;

    protected CorlaLoginPanelBehaviour()
    {
        viewInitializer = new AccountLoginPanelInitializer(this);
        viewInitializer.ContactUsClicked += () => Presenter?.OnContactCustomerServiceClick();
        viewInitializer.LoginButtonClicked += type => Presenter?.LoginButtonClicked(type);
    }

    protected TPresenter? Presenter { get; private set; }

    public override bool CanClose() => false;
    public override bool HasChildDialog() => false;
    public override void SetLifeCycle(ORNBehaviourLifeCycleInterface? lifeCycle) => behaviourLifeCycle = lifeCycle;

    public override void Close()
    {
        UniformLogger.Debug(GetType().Name, "Close");
        GameObject.SetActive(false);
        behaviourLifeCycle?.OnDismiss();
    }

    public virtual void ShowUIPanel()
    {
        UniformLogger.Debug(GetType().Name, "ShowLogin");
        PanelParts.Activate(this);
        behaviourLifeCycle?.OnPrepared();
        viewInitializer.InitView();
        Presenter?.OnBindData();
        ORNUIFramework.Instance.ConvertTexts(GameObject);
        behaviourLifeCycle?.OnShow();
    }

    public virtual void SetPresenter(TPresenter presenter) => Presenter = presenter;
    public virtual void CloseUIPanel() => Close();

    public virtual void UpdateAccountInfo(List<ORNLoginType>? supportedLoginTypes, ORNLoginType lastLoginType) =>
        viewInitializer.UpdateView(lastLoginType, supportedLoginTypes, new CorlaLoginButtonStyleSelector(loginButtonStyles, viewInitializer.ThemeStyle));

    /// <inheritdoc cref="BaseLoginPanelPresenter.SetContactCustomerServiceClickAction"/>
    public void SetContactUsAction(Action? action) => Presenter?.SetContactCustomerServiceClickAction(action);

    /// <inheritdoc cref="MarloLoginPanelBehaviour{TPresenter}.SetCustomLoginButtonStyles"/>
    public void SetCustomLoginButtonStyles(Dictionary<ORNLoginType, ORNButtonStyle>? styles) => loginButtonStyles = styles;
}

/// <summary>For games that let players choose how to log in.</summary>
public class ORNAccountLoginPanelBehaviour : CorlaLoginPanelBehaviour<AccountLoginUIPresenter>, IAccountLoginView;

/// <summary>For players whose session has ended.</summary>
public class ORNAccountExpiredLoginPanelBehaviour : CorlaLoginPanelBehaviour<AccountExpiredUIPresenter>, IAccountExpiredView;
