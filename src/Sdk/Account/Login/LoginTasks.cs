using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// One login, with all that it leads to. It starts again when the server has refused this device or its guest, once for each: a second
/// new id wouldn't please the server either, and would cost the player the account that hangs on the first.
/// </summary>
public sealed class LoginRestarts
{
    private bool hasNewGuestId, hasNewDeviceId;

    /// <inheritdoc cref="ORNSessionManager.BeginLogin"/>
    internal int LoginNumber { get; } = ORNAccountModule.SharedInstance()?.SessionManager.BeginLogin() ?? 0;

    /// <returns>null once it is spent: then the refusal is a failure, and the id stays</returns>
    internal OnAccountLoginOperationNotAllowedForGuestIdDelegate? ForGuestId(OnAccountLoginOperationNotAllowedForGuestIdDelegate restart) => hasNewGuestId ? null : error =>
    {
        hasNewGuestId = true;
        restart(error);
    };

    /// <inheritdoc cref="ForGuestId"/>
    internal OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? ForDevice(OnAccountLoginOperationNotAllowedOnThisDeviceDelegate restart) => hasNewDeviceId ? null : error =>
    {
        hasNewDeviceId = true;
        restart(error);
    };
}

/// <summary>Logs in once and tells how that ended. The game also hears of a ban by notification.</summary>
/// <param name="restarts">Those of the run that this login continues; null begins one.</param>
public abstract class AccountLoginTask(ScenarioOnBanned sceneOfBanned, LoginRestarts? restarts)
{
    protected ScenarioOnBanned SceneOfBanned { get; } = sceneOfBanned;
    protected LoginRestarts Restarts { get; } = restarts ?? new LoginRestarts();

    private protected void Run(bool isAccountNewlyCreated, OnAccountLoginDelegate? loginDelegate)
    {
        var service = new AccountService(
            Restarts.ForGuestId(_ =>
            {
                UniformLogger.Debug(GetType().Name, "ResetGuestId");
                new GuestIdErrorProcessor(SceneOfBanned, Restarts).Process(loginDelegate);
            }),
            Restarts.ForDevice(_ =>
            {
                UniformLogger.Debug(GetType().Name, "ResetUDID relogin");
                LoginWithNewDeviceId(loginDelegate);
            }),
            (error, userId) => TellOfBan(error, userId, loginDelegate))
        { IsAccountNewlyCreated = isAccountNewlyCreated, LoginNumber = Restarts.LoginNumber };
        Send(service, result => loginDelegate?.Invoke(ORNError.NoneError(), result), error => loginDelegate?.Invoke(error, null));
    }

    private protected abstract void Send(AccountService service, OnAccountLoginSuccessDelegate onSuccess, OnAccountRequestFailedDelegate onFailed);

    private protected abstract void LoginWithNewDeviceId(OnAccountLoginDelegate? loginDelegate);

    /// <summary>As it is now: a refusal may have replaced it.</summary>
    private protected static string GuestId => ComponentManager.DataCenterCmpt().GetGuestID();

    private void TellOfBan(ORNError error, string userId, OnAccountLoginDelegate? loginDelegate)
    {
        var session = ORNAccountModule.SharedInstance()!.SessionManager.CurrentORNSession;
        ComponentManager.NotificationCenterCmpt().PostNotification(new ORNNotification(NotificationNames.AccountBanned, session, SceneOfBanned, userId));
        loginDelegate?.Invoke(error, new AccountLoginResult { NotAllowOperateSession = session, NotAllowOperateUserId = userId });
    }
}

/// <summary>To the user that this device belongs to.</summary>
public class DeviceLoginTask(ScenarioOnBanned sceneOfBanned, LoginRestarts? restarts = null) : AccountLoginTask(sceneOfBanned, restarts)
{
    public void Login(OnAccountLoginDelegate? loginDelegate) => Run(false, loginDelegate);

    private protected override void Send(AccountService service, OnAccountLoginSuccessDelegate onSuccess, OnAccountRequestFailedDelegate onFailed) =>
        service.LoginAsGuest(GuestId, onSuccess, onFailed);

    private protected override void LoginWithNewDeviceId(OnAccountLoginDelegate? loginDelegate) => Login(loginDelegate);
}

/// <summary>To a new user. Only for devices that surely belong to none: the player would lose his old one.</summary>
public class DeviceCreateAndLoginTask(ScenarioOnBanned sceneOfBanned, LoginRestarts? restarts = null) : AccountLoginTask(sceneOfBanned, restarts)
{
    public void CreateAndLogin(OnAccountLoginDelegate? loginDelegate) => Run(true, loginDelegate);

    private protected override void Send(AccountService service, OnAccountLoginSuccessDelegate onSuccess, OnAccountRequestFailedDelegate onFailed) =>
        service.CreateAndLoginWithDevice(GuestId, onSuccess, onFailed);

    private protected override void LoginWithNewDeviceId(OnAccountLoginDelegate? loginDelegate) => CreateAndLogin(loginDelegate);
}

/// <summary>To the user that an account of another platform belongs to.</summary>
public class ThirdPartyLoginTask(ScenarioOnBanned sceneOfBanned, ORNThirdPartyAuthorizationProfile thirdPartyAProfile, LoginRestarts? restarts = null)
    : AccountLoginTask(sceneOfBanned, restarts)
{
    /// <summary>The sign-in has just made the account.</summary>
    public bool IsAccountNewlyCreated { get; set; }

    public void Login(OnAccountLoginDelegate? loginDelegate) => Run(IsAccountNewlyCreated, loginDelegate);

    private protected override void Send(AccountService service, OnAccountLoginSuccessDelegate onSuccess, OnAccountRequestFailedDelegate onFailed) =>
        service.LoginWithThirdPartyAccount(thirdPartyAProfile, onSuccess, onFailed);

    private protected override void LoginWithNewDeviceId(OnAccountLoginDelegate? loginDelegate) => new DeviceLoginTask(SceneOfBanned, Restarts).Login(loginDelegate);
}

/// <summary>To a new user of an account of another platform.</summary>
public class ThirdPartyCreateAndLoginTask(ScenarioOnBanned sceneOfBanned, ORNThirdPartyAuthorizationProfile thirdPartyProfile, LoginRestarts? restarts = null)
    : AccountLoginTask(sceneOfBanned, restarts)
{
    public void CreateAndLogin(OnAccountLoginDelegate? loginDelegate) => Run(true, loginDelegate);

    private protected override void Send(AccountService service, OnAccountLoginSuccessDelegate onSuccess, OnAccountRequestFailedDelegate onFailed) =>
        service.CreateAndLoginWithThirdPartyAuthorization(thirdPartyProfile, onSuccess, onFailed);

    /// <summary>Nobody has asked yet whether the device belongs to a user.</summary>
    private protected override void LoginWithNewDeviceId(OnAccountLoginDelegate? loginDelegate) => new GuestIdErrorProcessor(SceneOfBanned, Restarts).Process(loginDelegate);
}

/// <summary>Asks whether this device belongs to a user, and then logs in to him or to a new one.</summary>
public class GuestIdErrorProcessor(ScenarioOnBanned sceneOfBanned, LoginRestarts? restarts = null)
{
    private const string TAG = "GuestIdErrorProcessor";

    private readonly LoginRestarts restarts = restarts ?? new LoginRestarts();

    public void Process(OnAccountLoginDelegate? loginDelegate)
    {
        var task = new CheckDeviceHasBindTask(restarts);
        task.SetCheckAccountBindStateDelegate((error, result) =>
        {
            // Only a clean "no" makes a new account: a failure says nothing, and the old one may still be there.
            if (result != null && error.IsNone() && !result.HasBind())
            {
                UniformLogger.Debug(TAG, "IsResetGuestId bounding : no");
                new DeviceCreateAndLoginTask(sceneOfBanned, restarts).CreateAndLogin(loginDelegate);
            }
            else if (error.IsNone() || error.GetCode() == AccountErrors.Banned)
            {
                // To a banned user, too: that login tells the game of the ban.
                UniformLogger.Debug(TAG, "IsResetGuestId bounding : yes");
                new DeviceLoginTask(sceneOfBanned, restarts).Login(loginDelegate);
            }
            else
            {
                UniformLogger.Error(TAG, "re CheckDeviceHasBind error: " + error.GetReadableUniqueCode());
                loginDelegate?.Invoke(error, null);
            }
        });
        task.CheckHasBind();
    }
}
