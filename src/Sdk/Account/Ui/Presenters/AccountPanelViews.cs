using System.Collections.Generic;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components.Session;

namespace Brimhold.Sdk.Account;

/// <summary>What the presenters need of a panel on which players log in.</summary>
public interface BaseLoginPanel : IORNLoadingView, IORNErrorView
{
    void CloseUIPanel();
    void UpdateAccountInfo(List<ORNLoginType>? supportedLoginTypes, ORNLoginType lastLoginType);
}

/// <summary>The panel for players who must log in again.</summary>
public interface IAccountExpiredView : BaseLoginPanel
{
    void ShowUIPanel();
    void SetPresenter(AccountExpiredUIPresenter presenter);
}

/// <summary>The panel for games that let players choose how to log in.</summary>
public interface IAccountLoginView : BaseLoginPanel
{
    void ShowUIPanel();
    void SetPresenter(AccountLoginUIPresenter presenter);
}

public interface IAccountSwitchingView : IORNErrorView, IORNLoadingView
{
    void SetPresenter(AccountSwitchingUIPresenter presenter);
    void ShowUIPanel();
    void CloseUIPanel();
    void UpdateAccountInfo(AccountInfo accountInfo);
}

public interface IProfileManagerView : IORNLoadingView, IORNErrorView, IORNToastView
{
    void SetPresenter(ProfileManagerUIPresenter presenter);
    void ShowUIPanel();
    void CloseUIPanel();
    void UpdateAccountInfo(AccountInfo accountInfo, bool isHideBindingIcon);
    void UpdateRealNameInfo(bool inMainlandChina, bool isAuthorized);
    void UpdateOtherInfo(bool isShowClosingAccount, bool isShowLoggedInDevice);
}
