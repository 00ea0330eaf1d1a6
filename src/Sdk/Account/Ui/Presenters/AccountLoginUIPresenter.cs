using System;
using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

public class AccountLoginUIModel : BaseLoginPanelModel
{
    public AccountLoginUIModel(ORNPreparingLoginScene preparingLoginScene, ORNUserProfile? profile,
        Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? profileDelegates, ORNIAccountTicketService? ticketService)
        : base(profile, profileDelegates, ticketService)
    {
        PreparingLoginScene = preparingLoginScene;
        Scenario = ScenarioOnLogin.Login;
    }

    public ORNPreparingLoginScene PreparingLoginScene { get; }
}

/// <summary>Decides by its two hooks what follows on the check of an account. Without them, what follows anyway.</summary>
public class CheckCandidateInspector : ORNPreparingLoginScene.ICheckCandidateResultInspector
{
    public ORNLoginType LoginType { get; set; } = ORNLoginType.None;
    public Action<Action?>? HasBind { get; set; }
    public Action<Action?>? NotBind { get; set; }

    public void OnHasBind(ORNCheckCandidateResult result, Action? defaultAction) => Run(HasBind, defaultAction);
    public void OnHasNotBind(Action? defaultAction) => Run(NotBind, defaultAction);
    public void OnError(ORNError error, Action? defaultAction) => defaultAction?.Invoke();

    private static void Run(Action<Action?>? hook, Action? defaultAction)
    {
        if (hook != null)
            hook(defaultAction);
        else
            defaultAction?.Invoke();
    }
}

public class DeviceCheckCandidateInspector : CheckCandidateInspector
{
    public DeviceCheckCandidateInspector() => LoginType = ORNLoginType.Guest;
}

/// <summary>Drives the login of a game that lets its players choose how to log in.</summary>
public class AccountLoginUIPresenter : BaseLoginPanelPresenter
{
    private const string TAG = "AccountLoginUIPresenter";

    private readonly IAccountLoginView view;
    private readonly AccountLoginUIModel model;
    private bool isListening;

    public AccountLoginUIPresenter(IAccountLoginView view, AccountLoginUIModel model) : base(view, model) => (this.view, this.model) = (view, model);

    private ORNPreparingLoginScene Scene => model.PreparingLoginScene;

    public override void LoginButtonClicked(ORNLoginType loginType)
    {
        if (!isListening)
            Scene.AccountLoginDelegate += LoginResult;
        isListening = true;
        if (loginType == ORNLoginType.None || loginType == ORNLoginType.Guest)
        {
            view.UpdateLoadingState(true);
            Scene.AddCheckCandidateResultInspector(new DeviceCheckCandidateInspector { NotBind = OnDeviceNotBind });
            Scene.LoginWithGuest();
        }
        else if (loginType == ORNLoginType.Apple)
        {
            view.UpdateLoadingState(true);
            Scene.LoginWithApple();
        }
        else if (loginType == ORNLoginType.GooglePGS)
        {
            ShowWaitingWhenChecked(loginType);
            Scene.LoginWithGooglePGS();
        }
        else if (loginType == ORNLoginType.GameCenter)
        {
            ShowWaitingWhenChecked(loginType);
            Scene.LoginWithGameCenter();
        }
        else if (loginType == ORNLoginType.ORNAccount)
        {
            view.UpdateLoadingState(true);
            if (model.SelfManagedLoginFlow is { } flow)
                AccountPanels.Start(flow, LoginResult, view.CloseUIPanel);
            else
                Scene.LoginWithORNAccount();
        }
        else
        {
            LoginElsewhere(loginType);
        }
    }

    public void LoginResult(ORNError error, ORNSession? session, string? bannedUserID)
    {
        if (!EndWait(TAG, error))
            return;
        if (error.IsNone())
        {
            view.CloseUIPanel();
            return;
        }
        UniformLogger.Warn(TAG, "reLogin failed " + error.GetReadableUniqueCode());
        if (!AccountPanels.IsSignInCancelled(error))
            ShowFailure(error);
    }

    /// <summary>Until then the platform shows its own pages. The scene asks only the first inspector of a kind, so more do no harm.</summary>
    private void ShowWaitingWhenChecked(ORNLoginType loginType) => Scene.AddCheckCandidateResultInspector(
        new CheckCandidateInspector { LoginType = loginType, HasBind = ShowWaitingAndGoOn, NotBind = ShowWaitingAndGoOn });

    private void ShowWaitingAndGoOn(Action? defaultAction)
    {
        view.UpdateLoadingState(true);
        defaultAction?.Invoke();
    }

    /// <summary>No new user is made for the device: the player has one elsewhere.</summary>
    private void OnDeviceNotBind(Action? defaultAction)
    {
        view.UpdateLoadingState(false);
        OnBindData();
        var notice = AccountPanels.Notice("Common_TIp_Lable", GetString("Account_Device_Has_UnBind"));
        notice.HideCloseButton = true;
        view.ShowErrorMessage(notice);
    }

    private void LoginElsewhere(ORNLoginType loginType)
    {
        UniformLogger.Debug(TAG, "Get ThirdPartyAuthorizationDelegate");
        model.ThirdAccountProfileDelegates?.GetValueOrDefault(loginType)?.Get((result, profile) =>
        {
            view.UpdateLoadingState(true);
            if (profile == null)
            {
                // The scene reports what has happened, and needs somebody to carry it.
                profile = new ORNThirdPartyAuthorizationProfile();
                profile.SetPlatform(loginType);
                if (result == ORNThirdPartyAccountProfileResult.Success)
                    result = ORNThirdPartyAccountProfileResult.Error;
            }
            profile.SetThirdPartyAccountProfileResult(result);
            Scene.LoginWithThirdPartyAccount(profile);
        });
    }
}
