using ORN.Core.Components;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Interceptor;
using ORN.Core.Components.Session;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>
/// Asks the member service whether a device or an account of another platform is known, and logs it in. One object serves one request.
/// An answer that comes after the SDK's end, or its new start, is dropped: nobody hears of it.
/// </summary>
public class AccountService
{
    private const string TAG = "AccountService";

    private readonly ORNAccountModule? module = ORNAccountModule.SharedInstance();
    private readonly ServiceErrorProcessor serviceErrorProcessor;

    /// <summary>Each hook may be null. Then its refusal is a failure like any other; only a ban isn't told at all.</summary>
    public AccountService(OnAccountLoginOperationNotAllowedForGuestIdDelegate? notAllowedForGuestId,
        OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? notAllowedOnThisDevice, OnAccountNotAllowOperateDelegate? notAllowOperate) => serviceErrorProcessor = new()
        {
            LoginOperationNotAllowedForGuestIdDelegate = notAllowedForGuestId,
            LoginOperationNotAllowedOnThisDeviceDelegate = notAllowedOnThisDevice,
            AccountNotAllowOperateDelegate = notAllowOperate,
        };

    /// <summary>Whether the login makes the account.</summary>
    public bool IsAccountNewlyCreated { private get; set; }

    /// <summary>Of the run that the login belongs to, from <see cref="ORNSessionManager.BeginLogin"/>; null counts as the latest.</summary>
    internal int? LoginNumber { private get; init; }

    private bool IsObsolete => module is not { IsDestroyed: false };

    public void CheckDeviceHasBind(string guestId, OnCheckHasBindSuccessDelegate? onSuccess, OnAccountRequestFailedDelegate? onFailed) => Send(
        MemberRequest.Build("GET", "/ums/member/binding/guest").SetQuery(new() { ["guest_id"] = guestId }), "1106",
        data => new CheckHasBindResult
        {
            UserId = data["user_id"].ToObject<string>(null),
            DeviceId = data["device_id"].ToObject<string>(null),
            GuestId = data["guest_id"].ToObject<string>(null),
        },
        result => onSuccess?.Invoke(result), onFailed);

    public void CheckThirdPartyAccountHasBind(ORNThirdPartyAuthorizationProfile profile, OnCheckHasBindSuccessDelegate? onSuccess,
        OnAccountRequestFailedDelegate? onFailed) => Send(
        MemberRequest.Build("GET", "/ums/member/binding/platform").SetQuery(MemberRequest.Credentials(profile)), "1105",
        data => new CheckHasBindResult { UserId = data["user_id"].ToObject<string>(null) },
        result => onSuccess?.Invoke(result), onFailed);

    public void LoginAsGuest(string guestId, OnAccountLoginSuccessDelegate? onSuccess, OnAccountRequestFailedDelegate? onFailed) => Login(
        MemberRequest.Build("POST", "/ums/member/access_token/guest").SetBody(new() { ["guest_id"] = guestId }),
        "LoginAsGuest", "1102", ORNLoginType.Guest, onSuccess, onFailed);

    public void LoginWithThirdPartyAccount(ORNThirdPartyAuthorizationProfile profile, OnAccountLoginSuccessDelegate? onSuccess,
        OnAccountRequestFailedDelegate? onFailed) => Login(
        MemberRequest.Build("POST", "/ums/member/access_token/platform").SetBody(MemberRequest.Credentials(profile)),
        "LoginWithThirdPartyAccount", "1104", profile.GetPlatform(), onSuccess, onFailed);

    public void CreateAndLoginWithDevice(string guestId, OnAccountLoginSuccessDelegate? onSuccess, OnAccountRequestFailedDelegate? onFailed)
    {
        var signature = new HTTPCryptoInterceptor(ComponentManager.DataCenterCmpt().Configuration);
        signature.AddToSign("u", guestId);
        Login(MemberRequest.Build("POST", "/ums/member/guest").SetBody(new() { ["u"] = guestId }).AddInterceptor(signature),
            "CreateAndLoginWithDevice", "1109", ORNLoginType.Guest, onSuccess, onFailed);
    }

    public void CreateAndLoginWithThirdPartyAuthorization(ORNThirdPartyAuthorizationProfile profile, OnAccountLoginSuccessDelegate? onSuccess,
        OnAccountRequestFailedDelegate? onFailed) => Login(
        MemberRequest.Build("POST", "/ums/member/platform").SetBody(MemberRequest.Credentials(profile)),
        "CreateAndLoginWithThirdPartyAuthorization", "1112", profile.GetPlatform(), onSuccess, onFailed);

    /// <param name="loginType">For answers that don't name theirs: a session without one wouldn't be taken up at the next start.</param>
    private void Login(ILinkServiceBuilder request, string name, string errorPrefix, ORNLoginType loginType, OnAccountLoginSuccessDelegate? onSuccess,
        OnAccountRequestFailedDelegate? onFailed) => Send(
        request.AddInterceptor(new CPDLaunchDiagnosisInterceptor("account", name)), errorPrefix,
        data =>
        {
            var session = new SessionParse().Parse(data);
            if (session.GetLoginType() == ORNLoginType.None)
                session.SetLoginType(loginType);
            return session;
        },
        session =>
        {
            session.SetIsAccountNewlyCreated(IsAccountNewlyCreated);
            TakeUp(session);
            onSuccess?.Invoke(new AccountLoginResult { Session = module!.SessionManager.CurrentORNSession });
        }, onFailed);

    private void TakeUp(ORNSession session)
    {
        var former = module!.SessionManager.CurrentORNSession.GetUserId();
        if (!module.SessionManager.TakeUp(session, LoginNumber ?? module.SessionManager.BeginLogin()))
        {
            UniformLogger.Info(TAG, "A later login came first, and stays");
            return;
        }
        UniformLogger.Debug(TAG, "Logined");
        module.DataCenter.ClearAccountInfo();
        // Otherwise a device that was new yesterday would not be offered its account where players choose how to log in.
        if (session.GetLoginType() == ORNLoginType.Guest)
            new AccountStorage().UpdateDeviceUserIdStateCache(ORNDeviceUserIDState.HAS);
        var notifications = ComponentManager.NotificationCenterCmpt();
        notifications.PostNotificationEasy(NotificationNames.UserIdChanged, new ORNUserIdChangedNotificationData(former, session.GetUserId()));
        notifications.PostNotificationEasy(NotificationNames.LoggedIn, session);
    }

    private void Send<T>(ILinkServiceBuilder request, string errorPrefix, LinkResponseDataFormatListener<T>.OnFormatData format,
        LinkResponseDataFormatListener<T>.OnComplete onComplete, OnAccountRequestFailedDelegate? onFailed) => request.Build().Request(response =>
    {
        if (IsObsolete)
        {
            UniformLogger.Info(TAG, "The SDK has ended since the request, whose answer is dropped");
            return;
        }
        new LinkResponseDataFormatListener<T>(response, BaseErrorCodeAdaptor.Of(errorPrefix)).Callback(format, onComplete, error =>
        {
            serviceErrorProcessor.Process(error);
            onFailed?.Invoke(error);
        }, (error, _, errorCode, data) =>
        {
            if (!serviceErrorProcessor.Process(data, error, errorCode))
                onFailed?.Invoke(error);
        });
    });
}
