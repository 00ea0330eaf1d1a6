/*
 * Withdraws the current player's consent through the service, then clears the stored signing
 * state. Terminate gets a web token from the session and passes it on; Forget runs only when the
 * service reports no error, and a failed token request ends the chain before the service is
 * called. In each case the delegate gets the error object through Tell.
 */
using Brimhold.Sdk.Services;
using ORN.Core.Components;
using ORN.Core.Error;

namespace Brimhold.Sdk.Agreement;

/// <inheritdoc/>
public class ORNAgreementTerminationControllerImpl : ORNAgreementTerminationController
{
    private const string TAG = "ORNAgreementTerminationController";

    private readonly AgreementSigningService service = new();
    private readonly AgreementSigningStorage signingStorage = new();
    private readonly AgreementSigningStateRecord signingStateRecord = new();

    public virtual void Terminate(ORNTerminateDelegate? terminateDelegate)
    {
        // Taken before the two callbacks, because another player may be current when the answer
        // comes; Forget must clear the one who asked.
        var owner = GameUser.Current;
        ComponentManager.SessionCmpt().RequestSSOTokenForWeb("AgreementTermination", (tokenError, token) =>
        {
            if (tokenError.IsOccurred())
            {
                Tell(tokenError.GetError());
                return;
            }
            service.Terminate(token ?? "", error =>
            {
                if (error.IsNone())
                    Forget(owner);
                Tell(error);
            });
        });

        void Tell(ORNError error) => GameCallback.Tell(TAG, error, () => terminateDelegate?.Invoke(error));
    }

    /// <summary>Also a signature that still waits: the next login would bring it, and he would have agreed again.</summary>
    private void Forget(GameUser owner)
    {
        signingStorage.UpdateLastSigningTimestamp(0, owner);
        signingStateRecord.EndPresign(owner.UserId);
        // RefuseAll takes no user, so it is called only while the owner is still the current
        // player.
        if (owner == GameUser.Current)
            signingStateRecord.RefuseAll();
        if (!signingStateRecord.IsPresigned(""))
            return;
        signingStateRecord.EndPresign("");
        signingStateRecord.SetSyncDeviceState(true);
    }
}
