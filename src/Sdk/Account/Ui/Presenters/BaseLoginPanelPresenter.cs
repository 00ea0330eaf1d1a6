using System;
using System.Collections.Generic;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.UI.Framework;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <param name="profile">The player as he was known last.</param>
public class BaseLoginPanelModel(ORNUserProfile? profile, Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? thirdAccountProfileDelegates,
    ORNIAccountTicketService? accountTicketService)
{
    /// <inheritdoc cref="AccountSwitchingUIModel.SelfManagedLoginFlow"/>
    public PassportRoleLoginFlow? SelfManagedLoginFlow { get; private set; }
    public ORNUserProfile? Profile { get; } = profile;
    public ScenarioOnLogin Scenario { get; protected init; } = ScenarioOnLogin.None;
    public Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? ThirdAccountProfileDelegates { get; } = thirdAccountProfileDelegates;
    public ORNIAccountTicketService? AccountTicketService { get; } = accountTicketService;
    public List<ORNLoginType> SupportedLoginTypes => AccountPanels.SupportedLoginTypes;

    public void SetupPassportRoleLogin(ORNSelfManagedLoginListener? loginListener) =>
        SelfManagedLoginFlow = loginListener == null ? null : new PassportRoleLoginFlow(Scenario, loginListener);
}

/// <summary>What the panels for logging in again and for logging in share.</summary>
public abstract class BaseLoginPanelPresenter
{
    private const string TAG = "BaseLoginPasnelPresenter";

    private readonly BaseLoginPanel view;
    private readonly BaseLoginPanelModel model;
    private readonly PriorityValue<Action> onContactCustomerClickListener = new();
    private ORNBackKeyHandler? backKeyAction;

    protected BaseLoginPanelPresenter(BaseLoginPanel view, BaseLoginPanelModel model)
    {
        (this.view, this.model) = (view, model);
        onContactCustomerClickListener.SetCodeDefaultValue(OnContactCustomerServiceClickDefault);
    }

    public ORNBackKeyHandler? GetBackKeyHandler() => backKeyAction;
    public void SetBackKeyHandler(ORNBackKeyHandler? handler) => backKeyAction = handler;

    public abstract void LoginButtonClicked(ORNLoginType loginType);

    public void OnBindData() => view.UpdateAccountInfo(model.SupportedLoginTypes, model.Profile?.GetLoginType() ?? ORNLoginType.None);

    /// <summary>In place of the usual way to the people behind the game.</summary>
    public void SetContactCustomerServiceClickAction(Action? action) => onContactCustomerClickListener.SetUserCustomerValue(action);

    public void OnContactCustomerServiceClick() => onContactCustomerClickListener.GetValue()?.Invoke();

    public void OnContactCustomerServiceClickDefault()
    {
        UniformLogger.Info(TAG, "OnContactCustomerServiceClickDefault");
        if (model.AccountTicketService is not { } service)
            return;
        view.UpdateLoadingState(true);
        // The answer may come from any thread.
        service.ContactCustomerService(_ =>
        {
            UniformLogger.Info(TAG, "ContactCustomerService 1");
            try
            {
                ComponentManager.EngineCmpt().TaskManager.AddRunnable(() => view.UpdateLoadingState(false));
            }
            catch (Exception e)
            {
                UniformLogger.Error(TAG, "ContactCustomerService " + e.Message);
            }
        });
    }

    /// <summary>A login has come to its end, whatever that is.</summary>
    /// <returns>false when there is no more to say, since the player has turned back at Game Center</returns>
    protected bool EndWait(string tag, ORNError error)
    {
        UniformLogger.Debug(tag, "LoginResult : " + error.GetCode());
        view.UpdateLoadingState(false);
        if (!AccountPanels.IsGameCenterCancelledAnywhere(error))
            return true;
        view.ShowErrorMessage(AccountPanels.GameCenterNotice());
        return false;
    }

    /// <summary>Tells the player that his login has failed, unless it was he who turned back.</summary>
    protected void ShowFailure(ORNError error)
    {
        if (error.GetCode() is not (SceneErrors.PassportCancelled or SceneErrors.ProfileCancelled))
            view.ShowErrorMessage(AccountPanels.Notice("Common_Error_Label", GetString("Account_Fail_Login"), error.GetReadableUniqueCode()));
    }

    protected static string GetString(string key) => ORNAccountUIImpl.GetString(key);
}
