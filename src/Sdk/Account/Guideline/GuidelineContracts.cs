using System;
using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Account;

/// <summary>Shows the player that his login has failed, and lets him leave or try again.</summary>
/// <param name="exitAction">null quits the program.</param>
/// <param name="retryAction">null logs in again.</param>
public delegate void ORNShowLoginFailureAlertAction(ORNError error, Action? exitAction, Action? retryAction);

/// <param name="userProfile">Also there after a failure, as far as it is known.</param>
public delegate void ORNLoadUserProfileDelegate(ORNError error, ORNUserProfile userProfile);

public delegate void ORNOnLoginedDevicesManagerPanelShowDelegate(ORNError error);

public delegate void ORNOnLoginedDevicesManagerPanelCloseDelegate();

/// <param name="result">null after a failure</param>
/// <param name="loginContext">With which the login goes on.</param>
public delegate void ORNCheckCandidateResultHandler(ORNError error, ORNCheckCandidateResult? result, ORNLoginOperationContext? loginContext);

public delegate void ORNAccountLoginDelegate(ORNError error, ORNSession? session, string? bannedUserId);

/// <param name="userId">Whose account that is already.</param>
public delegate void ORNThirdPartyAccountBindDelegate(ORNError error, string? userId);

public interface ORNStartQuickLoginUIListener
{
    void OnLoggedIn(ORNSession session);
    void OnError(ORNError error, ORNShowLoginFailureAlertAction? alertAction);
}

/// <summary>For games that let players choose how to log in.</summary>
public interface ORNStartLoginSelectFlowUIListener : ORNStartQuickLoginUIListener
{
    void OnPreparing(ORNPreparingLoginScene preparingLoginScene, bool supportGuestLogin);
}

/// <summary>Where a ban was met.</summary>
public enum ScenarioOnBanned
{
    Switching = 0,
    General = 1,
    None = 2,
}

public interface ORNGlobalSessionErrorListener
{
    void OnSessionInvalidated(ORNError error, ORNSession previousSession);
    void OnBanned(ORNSession previousSession, ScenarioOnBanned scenario, string bannedUserId);
}

/// <summary>Also gets an action that shows the SDK's own notice.</summary>
public interface ORNGlobalSessionErrorUIListener
{
    void OnSessionInvalidated(ORNError error, ORNSession previousSession, ORNUIGeneralAction showNotice);
    void OnBanned(ORNSession previousSession, ORNUIGeneralAction showNotice, ScenarioOnBanned scenario, string bannedUserId);
}

public interface ORNAccountManagerGuidelineCompatProxy
{
    List<ORNLoginType> GetSupportedLoginTypes();
}

/// <summary>The ways to log in, one object for each kind of account. All callers share them.</summary>
public interface ORNLoginScenes
{
    IORNLoginScene GetGuestLoginSceneV2();

    /// <param name="isProfileReusable">One answer does for both steps of the login.</param>
    IORNLoginScene GetThirdPartyAccountLoginSceneV2(ORNThirdAccountProfileDelegate? profileDelegate, bool isProfileReusable);
    IORNLoginScene GetORNAccountLoginSceneV2();
    IORNLoginScene GetAppleLoginSceneV2();
    IORNLoginScene GetGameCenterLoginSceneV2();
    IORNLoginScene GetGooglePGSLoginSceneV2();
}

/// <summary>The accounts that a player can add to his. All callers share these objects.</summary>
public interface ORNBindScenes
{
    IORNBindingScene GetThirdPartyAccountBindingSceneV2(ORNThirdAccountProfileDelegate? profile);
    IORNBindingScene GetORNAccountBindingSceneV2();
    IORNBindingScene GetAppleBindingSceneV2();
    IORNBindingScene GetGameCenterBindingSceneV2();
    IORNBindingScene GetGooglePGSBindingSceneV2();
}

/// <summary>The game's way to the player's account.</summary>
public interface ORNAccountManagementGuideline
{
    void LoadUser(ORNLoadUserProfileDelegate? loadUserProfileDelegate);
    void RefreshRealNameVerificationState(ORNLoadUserProfileDelegate? loadUserProfileDelegate);
    void RefreshBindingProfile(ORNLoadUserProfileDelegate? loadUserProfileDelegate, bool isForce);
    ORNBindScenes GetAccountBindScene();
    ORNUserProfile GetUserProfile();
    ORNLoginScenes GetAccountLoginScene();
    void SetCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy);
    ISession? CurrentSession();
    void ShowLoginedDevicesManagerPanel(ORNOnLoginedDevicesManagerPanelShowDelegate? onShow, ORNOnLoginedDevicesManagerPanelCloseDelegate? onClose);
}
