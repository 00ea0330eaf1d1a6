/*
 * Splits panel results between two replaceable listeners: failed logins and binding outcomes go to
 * OptionalListener, successful logins and real-name states to AccountManagerUIListener.
 */
using Brimhold.Sdk.Agreement;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Passes on what comes of the panels to the game's listeners, each of which may be missing.</summary>
public class AccountUIListenerImpl : ORNAccountUIListener
{
    public ORNAccountUIOptionalListener? OptionalListener { get; set; }
    public ORNAccountManagerUIListener? AccountManagerUIListener { get; set; }

    public virtual void OnLoginFailed(ORNError error, ScenarioOnLogin scenario) => OptionalListener?.OnLoginFailed(error, scenario);

    public virtual void OnLoggedIn(ORNSession session, ScenarioOnLogin scenario)
    {
        UniformLogger.Debug("AccountUIListenerImpl", $"OnLoggedIn - is new user id: {session.IsAccountNewlyCreated()}");
        // Set before the listener is called, so a game that reads the flag in its own OnLoggedIn
        // already gets the value for this login. It is set even when no listener is there to hear
        // of it.
        ComponentManager.AppLifecycleCmpt().IsNewUserId = session.IsAccountNewlyCreated();
        AccountManagerUIListener?.OnLoggedIn(session, scenario);
    }

    public virtual void OnBinded() => OptionalListener?.OnBinded();

    public virtual void OnBindingFailed() => OptionalListener?.OnBindingFailed();

    public virtual void OnRealNameVerificationStateUpdated(ORNRealNameVerificationState state) =>
        AccountManagerUIListener?.OnRealNameVerificationStateUpdated(state);
}
