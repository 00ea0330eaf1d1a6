using System;
using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using ORN.Core.Components.Session;
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <summary>Why the player must log in again.</summary>
public enum ReloginType
{
    Expire = 0,
    Kick = 1,
}

/// <summary>Hears all that comes of the account panels.</summary>
public interface ORNAccountUIListener
{
    void OnLoginFailed(ORNError error, ScenarioOnLogin scenario);
    void OnLoggedIn(ORNSession session, ScenarioOnLogin scenario);
    void OnBinded();
    void OnBindingFailed();
    void OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state);
}

public interface ORNAccountUIOptionalListener
{
    void OnLoginFailed(ORNError error, ScenarioOnLogin scenario);
    void OnBinded();
    void OnBindingFailed();
}

public interface ORNAccountManagerUIListener
{
    void OnLoggedIn(ORNSession session, ScenarioOnLogin scenario);
    void OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state);
}

/// <summary>The SDK's panels for the player's account.</summary>
public interface ORNAccountUI
{
    void SetGuidelineCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy);

    /// <param name="delegates">Who signs players in, for each way to log in. Kept as it is, not copied.</param>
    void SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates);
    void SetAccountOptionalListener(ORNAccountUIOptionalListener? listener);
    void SetAccountManagerUIListener(ORNAccountManagerUIListener? listener);
    void SetDidSetupUIListener(ORNDidSetupAccountUIListener? listener);

    /// <exception cref="ArgumentException">The ways to log in aren't set.</exception>
    void ShowProfileManagementPanel();

    /// <inheritdoc cref="ShowProfileManagementPanel"/>
    void ShowAccountSwitchPanel();

    /// <summary>Does nothing while the question is open.</summary>
    void ShowReLoginPanel(ReloginType type);

    /// <summary>Logs the player out.</summary>
    /// <param name="exitAction">null quits the program.</param>
    void ShowAccountBannedPanel(Action? exitAction);
}

public delegate void OnCompleteDelegate(bool success);

public delegate void OnShowPanelCompleteDelegate(ORNError error);

public delegate void OnShowRealNamePanelCompleteDelegate(ORNError error);

/// <summary>The people behind the game, as the account panels reach them.</summary>
public interface ORNIAccountTicketService
{
    void ShowClosingAccount();
    void ContactCustomerService(OnCompleteDelegate? done);
    void ShowTicketServicePanel(OnShowPanelCompleteDelegate? done);
}

public interface ORNIComplianceService
{
    /// <param name="done">When the player has closed the panel.</param>
    void ShowRealNamePanel(OnShowRealNamePanelCompleteDelegate? done);
}

/// <summary>Makes the panels, each with its presenter. What has no template is null.</summary>
public interface IAccountUIFactory
{
    IAccountExpiredView? GetReLoginView(AccountExpiredUIModel model);
    IAccountSwitchingView? GetSwitchingView(AccountSwitchingUIModel model);
    IProfileManagerView? GetProfileManagerView(ProfileManagerUIModel model);
}

/// <summary>Changes the panels after they were made, before they are shown.</summary>
public class ORNDidSetupAccountUIListener
{
    public virtual void DidSetupUI(ORNMarloProfileManagerPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloAccountExpiredLoginPanelBehaviour panel)
    {
    }

    public virtual void DidSetupUI(ORNMarloAccountSwitchingPanelBehaviour panel)
    {
    }
}
