/*
 * Holds what the account panel's presenter works with: the guideline that leads to the player's
 * session, two optional services, the game's callbacks and three flags for optional parts of the
 * panel. The constructor stores these and gives each flag its default; the game can then put its
 * own value over a default through the SetCustomer methods. The presenter reads the flags when it
 * fills the view, so a change shows at the next fill and not at once.
 */
using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using ORN.Base.Foundation.Helper;
using ORN.Core.Components.Session;
using ORN.Modules.Internal.Wrapper;

namespace Brimhold.Sdk.Account;

public delegate void OnProfileManagerBindingedDelegate();

public delegate void OnProfileManagerBindingFailedDelegate();

public delegate void OnProfileManagerOnRealNameVerificationStateUpdatedDelegate(ORNRealNameVerificationState state);

/// <summary>What the panel for the player's account works with, and which of its parts the game wants.</summary>
public class ProfileManagerUIModel
{
    /// <summary>
    /// Each has two sources, the default from the constructor and the value from a SetCustomer
    /// method; GetValue chooses between them.
    /// </summary>
    private readonly PriorityValue<bool> isShowClosingAccount = new(), isShowLoggedInDevice = new(), isShowBindingIcon = new();

    public ProfileManagerUIModel(ORNAccountManagementGuideline guideline, ORNIAccountTicketService? ticketService, ORNIComplianceService? complianceService,
        Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? profileDelegates, OnProfileManagerBindingedDelegate? onBinded,
        OnProfileManagerBindingFailedDelegate? onBindingFailed, OnProfileManagerOnRealNameVerificationStateUpdatedDelegate? onRealNameStateUpdated)
    {
        (AccountManagementGuideline, AccountTicketService, ComplianceService) = (guideline, ticketService, complianceService);
        ThirdAccountProfileDelegates = profileDelegates;
        (OnBindingedDelegate, OnBindingFailedDelegate, OnRealNameVerificationStateUpdatedDelegate) = (onBinded, onBindingFailed, onRealNameStateUpdated);
        // Read from the configuration once, here, so a later change there doesn't reach a model
        // that already exists.
        isShowClosingAccount.SetCodeDefaultValue(ModulesConfigWrapper.IsShowClosingAccount());
        isShowLoggedInDevice.SetCodeDefaultValue(true);
        isShowBindingIcon.SetCodeDefaultValue(false);
    }

    public ORNAccountManagementGuideline AccountManagementGuideline { get; }
    public ORNIAccountTicketService? AccountTicketService { get; }
    public ORNIComplianceService? ComplianceService { get; }
    public Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? ThirdAccountProfileDelegates { get; }
    public OnProfileManagerBindingedDelegate? OnBindingedDelegate { get; }
    public OnProfileManagerBindingFailedDelegate? OnBindingFailedDelegate { get; }
    public OnProfileManagerOnRealNameVerificationStateUpdatedDelegate? OnRealNameVerificationStateUpdatedDelegate { get; }
    /// <summary>
    /// Asked of the guideline at each access rather than kept, so a redraw after a refresh takes
    /// what the guideline holds by then. Null has to be expected.
    /// </summary>
    public ORNUserProfile? Profile => AccountManagementGuideline.GetUserProfile();

    public bool IsShowClosingAccount => isShowClosingAccount.GetValue();

    /// <summary>The way to the list of devices on which the player is logged in.</summary>
    public bool IsShowLoggedInDevice => isShowLoggedInDevice.GetValue();
    public bool IsShowBindingIcon => isShowBindingIcon.GetValue();

    public List<ORNLoginType> GetSupportedLoginTypes() => AccountPanels.SupportedLoginTypes;

    public void SetCustomerIsShowBindingIcon(bool value) => isShowBindingIcon.SetUserCustomerValue(value);
    public void SetCustomerIsShowClosingAccount(bool value) => isShowClosingAccount.SetUserCustomerValue(value);
    /// <summary>
    /// Account security stands for the list of logged-in devices here: the value ends up in
    /// IsShowLoggedInDevice.
    /// </summary>
    public void SetCustomerIsShowAccountSecurity(bool value) => isShowLoggedInDevice.SetUserCustomerValue(value);
}
