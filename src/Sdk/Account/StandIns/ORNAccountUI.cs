/*
 * Lets a game set up and call the account panels while showing none. ORNAccountUIImpl keeps the
 * sign-in delegates and two listeners for others to read, hands the guideline proxy on to the
 * shared account module, and turns each request for a panel into a warning in the log. It calls
 * none of the listeners itself, so a caller that asks for a panel gets no answer back.
 */
using System;
using System.Collections.Generic;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Services;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Why the player must log in again.</summary>
public enum ReloginType
{
    /// <summary>
    /// The numbers are written out, so a new reason can be put in without shifting these.
    /// </summary>
    Expire = 0,
    Kick = 1,
}

/// <summary>
/// Hears of failed logins and of bindings. Successful logins go to ORNAccountManagerUIListener, so
/// whoever needs both outcomes has to set both listeners.
/// </summary>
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

/// <summary>Changes the panels after they were made, before they are shown.</summary>
public class ORNDidSetupAccountUIListener;

public interface ORNAccountUI
{
    void SetGuidelineCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy);
    void SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates);
    void SetAccountOptionalListener(ORNAccountUIOptionalListener? listener);
    void SetAccountManagerUIListener(ORNAccountManagerUIListener? listener);
    void SetDidSetupUIListener(ORNDidSetupAccountUIListener? listener);
    void ShowProfileManagementPanel();
    void ShowAccountSwitchPanel();
    void ShowReLoginPanel(ReloginType type);

    /// <param name="exitAction">null quits the program.</param>
    void ShowAccountBannedPanel(Action? exitAction);
}

/// <summary>There are no account panels yet, only lines in the log.</summary>
public class ORNAccountUIImpl : FutureModule, ORNAccountUI
{
    private const string TAG = "ORNAccountUI";

    /// <summary>
    /// Holds the caller's own dictionary, so entries added after the call show up here too.
    /// </summary>
    public Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? ThirdAccountProfileDelegates { get; private set; }
    public ORNAccountUIOptionalListener? OptionalListener { get; private set; }
    public ORNAccountManagerUIListener? AccountManagerUIListener { get; private set; }

    /// <summary>
    /// Needs the account module to be there already: without a shared instance the proxy is dropped
    /// silently and has to be set again later.
    /// </summary>
    public void SetGuidelineCompatProxy(ORNAccountManagerGuidelineCompatProxy? proxy) => ORNAccountModule.SharedInstance()?.Guideline.SetCompatProxy(proxy);
    public void SetThirdAccountProfileDelegates(Dictionary<ORNLoginType, ORNThirdAccountProfileDelegate>? delegates) => ThirdAccountProfileDelegates = delegates;
    public void SetAccountOptionalListener(ORNAccountUIOptionalListener? listener) => OptionalListener = listener;
    public void SetAccountManagerUIListener(ORNAccountManagerUIListener? listener) => AccountManagerUIListener = listener;

    /// <summary>
    /// The listener isn't kept, as there is no panel it could change.
    /// </summary>
    public void SetDidSetupUIListener(ORNDidSetupAccountUIListener? listener)
    {
    }

    public void ShowProfileManagementPanel() => UniformLogger.Warn(TAG, "There is no panel for profiles yet");
    public void ShowAccountSwitchPanel() => UniformLogger.Warn(TAG, "There is no panel for switching yet");
    /// <summary>
    /// The type makes no difference: Expire and Kick write the same line.
    /// </summary>
    public void ShowReLoginPanel(ReloginType type) => UniformLogger.Warn(TAG, "There is no panel for logging in again yet");
    /// <summary>
    /// exitAction is not run, and with null the program goes on.
    /// </summary>
    public void ShowAccountBannedPanel(Action? exitAction) => UniformLogger.Warn(TAG, "There is no panel for banned players yet");
}
