/*
 * Asks through AccountService whether this device's guest id, or an account of another platform,
 * is bound to a user, and hands one delegate either the error or the result. That delegate has to
 * be set before CheckHasBind, since an answer that finds none is dropped. When the guest id or the
 * device is refused, the device check runs again as far as its restarts allow, while the
 * third-party check passes the refusal on as an error.
 */
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Asks whether this device belongs to a user, and remembers the answer.</summary>
/// <param name="restarts">Those of the login that asks; null begins anew.</param>
public class CheckDeviceHasBindTask(LoginRestarts? restarts = null)
{
    private const string TAG = "CheckDeviceHasBindTask";

    /// <summary>
    /// Method bodies see this field, not the parameter of the same name, so repeats of CheckHasBind
    /// share one set of restarts.
    /// </summary>
    private readonly LoginRestarts restarts = restarts ?? new LoginRestarts();
    private OnCheckHasBindDelegate? checkAccountBindStateDelegate;

    public void SetCheckAccountBindStateDelegate(OnCheckHasBindDelegate? checkAccountBindState) => checkAccountBindStateDelegate = checkAccountBindState;

    public void CheckHasBind()
    {
        // Built anew for each try: once a guest id has been refused, ForGuestId gives null here,
        // so a second such refusal can't loop.
        var service = new AccountService(
            restarts.ForGuestId(_ =>
            {
                UniformLogger.Debug(TAG, "ResetGuestId CheckHasBind");
                CheckHasBind();
            }),
            restarts.ForDevice(_ =>
            {
                UniformLogger.Debug(TAG, "ResetUDID CheckHasBind");
                CheckHasBind();
            }),
            (error, _) => checkAccountBindStateDelegate?.Invoke(error, null));
        service.CheckDeviceHasBind(ComponentManager.DataCenterCmpt().GetGuestID(), result =>
        {
            var state = result.HasBind() ? ORNDeviceUserIDState.HAS : ORNDeviceUserIDState.NOT_HAS;
            UniformLogger.Debug(TAG, $"Network {state}.");
            // Written before the delegate runs, and only after a real answer: an error leaves the
            // cached state alone.
            new AccountStorage().UpdateDeviceUserIdStateCache(state);
            checkAccountBindStateDelegate?.Invoke(ORNError.NoneError(), result);
        }, error => checkAccountBindStateDelegate?.Invoke(error, null));
    }
}

/// <summary>Asks whether an account of another platform belongs to a user. Refusals aren't tried again, but the refused id is replaced.</summary>
public class CheckThirdPartyHasBindTask(ORNThirdPartyAuthorizationProfile thirdPartyProfile)
{
    private const string TAG = "CheckThirdPartyHasBindTask";

    private OnCheckHasBindDelegate? checkAccountBindStateDelegate;

    public void SetCheckAccountBindStateDelegate(OnCheckHasBindDelegate? checkAccountBindState) => checkAccountBindStateDelegate = checkAccountBindState;

    public void CheckHasBind()
    {
        var service = new AccountService(
            error => Fail("ResetGuestId CheckHasBind", error),
            error => Fail("ResetUDID CheckHasBind", error),
            (error, _) => checkAccountBindStateDelegate?.Invoke(error, null));
        service.CheckThirdPartyAccountHasBind(thirdPartyProfile, result =>
        {
            // Lets the listener see which account the answer is about.
            result.Profile = thirdPartyProfile;
            checkAccountBindStateDelegate?.Invoke(ORNError.NoneError(), result);
        }, error => checkAccountBindStateDelegate?.Invoke(error, null));
    }

    private void Fail(string reason, ORNError error)
    {
        UniformLogger.Debug(TAG, reason);
        checkAccountBindStateDelegate?.Invoke(error, null);
    }
}
