using System;
using System.Collections.Generic;
using System.Linq;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components.Service.Refactor;
using ORN.Core.Components.Service.Refactor.Link;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Asks the member service for what a player needs who is logged in. A refused access key ends his session.</summary>
public class SessionService
{
    public delegate void OnRequestWebSSOTokenDelegate(ORNError error, RequestSSOTokenResult? result);

    public delegate void OnRequestBindingProfileCompleteDelegate(ORNError error, RequestBindingProfileResult? result);

    public delegate void OnBindThirdPartyAccountCompleteDelegate(ORNError error, ORNUserBindingProfile? userBindingProfile);

    /// <param name="userId">Whose account that is already.</param>
    public delegate void OnBindThirdPartyAccountBoundDelegate(ORNError error, string userId);

    public delegate void OnAutoBindThirdPartyAccountDelegate(ORNError error, ORNUserBindingProfile? userBindingProfile);

    private const string TAG = "SessionService", TraceId = "x-orn-trace-id";

    public void RequestSSOToken(string accessKey, OnRequestWebSSOTokenDelegate? callback)
    {
        UniformLogger.Debug(TAG, "request SSOToken");
        MemberRequest.Build("POST", "/ums/member/sso_token").SetBody(new() { ["access_token"] = accessKey }).Build().Request(response =>
        {
            var traceId = ReadTraceId(response);
            new LinkResponseDataFormatListener<RequestSSOTokenResult>(response, BaseErrorCodeAdaptor.Of("1151")).Callback(
                (ORNJObject data) => new RequestSSOTokenResult
                {
                    // An empty one would open pages on which nobody is logged in.
                    WebSSOToken = data["sso_token"].ToObject<string>(null) is { Length: > 0 } token ? token : throw new FormatException("There is no token"),
                    ExpirationTime = data["expires_at"].ToObject(0L),
                    TraceId = traceId,
                },
                result => callback?.Invoke(ORNError.NoneError(), result),
                error => callback?.Invoke(error, new RequestSSOTokenResult { TraceId = traceId }),
                (error, _, errorCode, data) =>
                {
                    new ServiceAccessKeyInvalidProcessor(accessKey).Process(data, error, errorCode);
                    callback?.Invoke(error, null);
                });
        });
    }

    /// <summary>Exactly one of them is called. After <paramref name="onNotAllowedOnThisDevice"/> the device has another id.</summary>
    public void RequestVerifyAccessKey(string accessKey, OnVerifyAccessKeySuccessDelegate? onSuccess, OnVerifyAccessKeyExpireDelegate? onExpired,
        OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? onNotAllowedOnThisDevice, OnVerifyAccessKeyFailedDelegate? onFailed)
    {
        UniformLogger.Debug(TAG, "request VerifyAccessKey");
        var processor = new ServiceAccessKeyInvalidProcessor(accessKey)
        {
            LoginOperationNotAllowedOnThisDeviceDelegate = onNotAllowedOnThisDevice,
            AccountRequestSessionExpiredDelegate = error => onExpired?.Invoke(error),
        };
        MemberRequest.Build("GET", "/ums/member/access_token/get").SetQuery(new() { ["access_token"] = accessKey }).Build().Request(response =>
            new LinkResponseDataFormatListener<ORNSession>(response, BaseErrorCodeAdaptor.Of("1119")).Callback(
                (ORNJObject data) => new SessionParse().Parse2(data),
                session => onSuccess?.Invoke(session),
                error => onFailed?.Invoke(error),
                (error, _, errorCode, data) =>
                {
                    if (!processor.Process(data, error, errorCode))
                        onFailed?.Invoke(error);
                }));
    }

    public void RequestBindingProfile(string accessKey, List<ORNLoginType> loginTypes, OnRequestBindingProfileCompleteDelegate? callback)
    {
        var query = new Dictionary<string, string?> { ["access_token"] = accessKey };
        if (GetLoginTypes(loginTypes) is { Length: > 0 } types)
            query["type"] = types;
        MemberRequest.Build("GET", "/ums/member/binding").SetQuery(query).Build().Request(response =>
            new LinkResponseDataFormatListener<RequestBindingProfileResult>(response, BaseErrorCodeAdaptor.Of("1115")).Callback(
                (ORNJArray data) =>
                {
                    var result = new RequestBindingProfileResult();
                    for (var i = 0; i < data.Count; i++)
                        result.BindingProfiles.Add(ORNUserBindingProfile.CreateFromData(data[i].ToObject<ORNJObject>(null)!));
                    return result;
                },
                result => callback?.Invoke(ORNError.NoneError(), result),
                error => callback?.Invoke(error, null),
                (error, _, errorCode, data) =>
                {
                    new ServiceAccessKeyInvalidProcessor(accessKey).Process(data, error, errorCode);
                    callback?.Invoke(error, null);
                }));
    }

    /// <param name="onBound">The account belongs to another user; then <paramref name="onCompleted"/> isn't called.</param>
    public void BindToThirdPartyAccount(string accessKey, ORNThirdPartyAuthorizationProfile profile, OnBindThirdPartyAccountCompleteDelegate? onCompleted,
        OnBindThirdPartyAccountBoundDelegate? onBound) => Bind("/ums/member/binding/with_platform", accessKey, profile,
        (error, bound) => onCompleted?.Invoke(error, bound),
        (error, errorBase, errorCode, data) =>
        {
            if (errorCode == MemberRefusal.BoundToOtherUser)
            {
                onBound?.Invoke(ORNError.Error(AccountErrors.BoundToOtherUser, errorBase.GetMessage(), errorBase), MemberRefusal.ReadUserId(data, "bound_user_id"));
                return;
            }
            // The caller waits for an end, also when his session is over.
            var processor = new ServiceAccessKeyInvalidProcessor(accessKey) { AccountRequestSessionExpiredDelegate = expired => onCompleted?.Invoke(expired, null) };
            if (!processor.Process(data, error, errorCode))
                onCompleted?.Invoke(error, null);
        });

    public void AutoBindThirdPartyAccount(string accessKey, ORNThirdPartyAuthorizationProfile profile, OnAutoBindThirdPartyAccountDelegate? callback) =>
        Bind("/ums/member/binding/auto", accessKey, profile, (error, bound) => callback?.Invoke(error, bound), (error, _, errorCode, data) =>
        {
            new ServiceAccessKeyInvalidProcessor(accessKey).Process(data, error, errorCode);
            callback?.Invoke(error, null);
        });

    /// <returns>their names, joined by commas</returns>
    public static string GetLoginTypes(List<ORNLoginType> loginTypes)
    {
        var names = string.Join(',', loginTypes.Select(type => type.Name));
        UniformLogger.Debug(TAG, "typeValues:" + names);
        return names;
    }

    private static void Bind(string path, string accessKey, ORNThirdPartyAuthorizationProfile profile, OnBindThirdPartyAccountCompleteDelegate onCompleted,
        LinkResponseDataFormatListener<ORNUserBindingProfile>.OnBusinessError onRefused)
    {
        var body = MemberRequest.Credentials(profile);
        body["access_token"] = accessKey;
        MemberRequest.Build("POST", path).SetBody(body).Build().Request(response =>
            new LinkResponseDataFormatListener<ORNUserBindingProfile>(response, BaseErrorCodeAdaptor.Of("1114", 6)).Callback(
                (ORNJObject data) => ORNUserBindingProfile.CreateFromData(data),
                bound => onCompleted(ORNError.NoneError(), bound), error => onCompleted(error, null), onRefused));
    }

    /// <summary>The service's own, or the one that was sent.</summary>
    private static string ReadTraceId(LinkResponse response) =>
        response.Headers?.GetValue(TraceId) is { Length: > 0 } answered ? answered : response.Request?.GetFinalHeaders().GetValue(TraceId) ?? "";
}
