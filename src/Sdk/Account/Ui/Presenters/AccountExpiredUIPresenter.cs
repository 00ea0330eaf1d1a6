using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public delegate void OnAccountExpiredLoggedInDelegate(ORNSession session);

public delegate void OnAccountExpiredLoginFailedDelegate(ORNError error);

public class AccountExpiredUIModel : BaseLoginPanelModel
{
    public readonly OnAccountExpiredLoggedInDelegate? onLoggedInDelegate;
    public readonly OnAccountExpiredLoginFailedDelegate? onLoginFailedDelegate;

    public AccountExpiredUIModel(ORNAccountManagementGuideline guideline, Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? profileDelegates,
        ORNIAccountTicketService? ticketService, OnAccountExpiredLoggedInDelegate? onLoggedIn, OnAccountExpiredLoginFailedDelegate? onLoginFailed)
        : base(guideline.GetUserProfile(), profileDelegates, ticketService)
    {
        (AccountManagementGuideline, onLoggedInDelegate, onLoginFailedDelegate) = (guideline, onLoggedIn, onLoginFailed);
        Scenario = ScenarioOnLogin.ReLogin;
    }

    public ORNAccountManagementGuideline AccountManagementGuideline { get; }
}

/// <summary>
/// Logs in a player whose session has ended. The panel stays until he has logged in. He can go on with any account, and is asked only
/// before a new user is made.
/// </summary>
public class AccountExpiredUIPresenter : BaseLoginPanelPresenter
{
    private const string TAG = "AccountExpiredUIPresenter";

    private readonly IAccountExpiredView view;
    private readonly AccountExpiredUIModel model;

    public AccountExpiredUIPresenter(IAccountExpiredView view, AccountExpiredUIModel model) : base(view, model)
    {
        UniformLogger.Debug(TAG, "Create");
        (this.view, this.model) = (view, model);
    }

    public override void LoginButtonClicked(ORNLoginType loginType)
    {
        UniformLogger.Debug(TAG, "LoginButtonClicked : " + loginType.Name);
        if (loginType == ORNLoginType.ORNAccount && model.SelfManagedLoginFlow is { } flow)
        {
            AccountPanels.Start(flow, HandleLoginResult, view.CloseUIPanel);
            return;
        }
        UniformLogger.Info(TAG, $"HandleLoginButtonClickEvent : {loginType}");
        if (AccountPanels.FindLoginScene(TAG, model.AccountManagementGuideline, model.ThirdAccountProfileDelegates, loginType) is not { } scene)
        {
            view.UpdateLoadingState(false);
            return;
        }
        // Until then the player is busy with the platform's own pages.
        scene.SetOnThirdTokenRetrieved(() => view.UpdateLoadingState(true));
        var isExternal = AccountPanels.NotBoundKey(loginType) == "Account_Third_Has_Not_Bind";
        scene.CheckCandidate((error, result, context) =>
        {
            if (!isExternal || !EndsQuietly(error, loginType))
                OnChecked(error, result, context, loginType);
        });
    }

    public void HandleLoginResult(ORNError error, ORNSession? session, string? bannedUserID)
    {
        if (!EndWait(TAG, error))
            return;
        if (error.IsNone())
        {
            UniformLogger.Debug(TAG, "LoginListener?.OnLoggedIn");
            if (AccountPanels.Tell(TAG, "OnLoggedIn", () => model.onLoggedInDelegate?.Invoke(session!)))
                view.CloseUIPanel();
            return;
        }
        UniformLogger.Warn(TAG, "reLogin failed " + error.GetReadableUniqueCode());
        if (AccountPanels.IsSignInCancelled(error))
            return;
        UniformLogger.Debug(TAG, "LoginListener?.OnLoginFailed");
        AccountPanels.Tell(TAG, "OnLoggedIn", () => model.onLoginFailedDelegate?.Invoke(error));
        ShowFailure(error);
    }

    /// <summary>The player has turned back on the platform's page, or it has failed before the member service was asked.</summary>
    private bool EndsQuietly(ORNError error, ORNLoginType loginType)
    {
        if (error.GetCode() is not (SceneErrors.PageCancelled or SceneErrors.PageFailed))
            return false;
        view.UpdateLoadingState(false);
        if (error.GetCode() == SceneErrors.PageFailed)
            view.ShowErrorMessage(GetString("Common_Error_Label"), GetString("Account_Fail_Login"), SceneErrors.Shown, true);
        else if (loginType == ORNLoginType.GameCenter)
            view.ShowErrorMessage(GetString("Common_TIp_Lable"), GetString("Account_GameCenter_Canceled"), "", true);
        return true;
    }

    private void OnChecked(ORNError error, ORNCheckCandidateResult? result, ORNLoginOperationContext? context, ORNLoginType loginType)
    {
        if (error.IsOccurred())
        {
            HandleLoginResult(error, null, null);
            return;
        }
        if (result!.HasBound)
        {
            context!.Login(HandleLoginResult);
            return;
        }
        var question = AccountPanels.Notice("Common_TIp_Lable", GetString(AccountPanels.NotBoundKey(loginType)), null, () => context!.CreateAndLogin(HandleLoginResult));
        question.CloseAction = () => view.UpdateLoadingState(false);
        view.ShowErrorMessage(question);
    }
}
