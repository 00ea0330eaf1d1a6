using System.Collections.Generic;
using ORN.Core.Components.Session;
using ORN.Core.Error;

namespace Brimhold.Sdk.Account;

/// <summary>How a login has ended.</summary>
public class AccountLoginResult
{
    public ORNSession? Session { get; set; }

    /// <summary>Who was logged in when the server refused a banned user; null when none was refused.</summary>
    public ORNSession? NotAllowOperateSession { get; set; }

    public string? NotAllowOperateUserId { get; set; }
}

/// <summary>Whether a device or an account of another platform belongs to a user already.</summary>
public class CheckHasBindResult
{
    public string? UserId { get; set; }
    public string? DeviceId { get; set; }
    public string? GuestId { get; set; }

    /// <summary>With which was asked; null for devices.</summary>
    public ORNThirdPartyAuthorizationProfile? Profile { get; set; }

    public bool HasBind() => UserId is not (null or "" or "0");
}

public class RequestBindingProfileResult
{
    public List<ORNUserBindingProfile> BindingProfiles { get; } = [];
}

/// <summary>A token for web pages. After a failure it holds only the trace id, by which the service's makers find the request.</summary>
public class RequestSSOTokenResult
{
    public string? WebSSOToken { get; set; }

    /// <summary>In Unix seconds.</summary>
    public long ExpirationTime { get; set; }
    public string TraceId { get; set; } = "";
}

/// <param name="result">null after a failure, unless the user is banned.</param>
public delegate void OnAccountLoginDelegate(ORNError error, AccountLoginResult? result);

public delegate void OnAccountLoginSuccessDelegate(AccountLoginResult result);

public delegate void OnAccountRequestFailedDelegate(ORNError error);

public delegate void OnAccountNotAllowOperateDelegate(ORNError error, string notAllowOperateUserId);

/// <summary>The server has refused the guest id, which has been replaced.</summary>
public delegate void OnAccountLoginOperationNotAllowedForGuestIdDelegate(ORNError error);

/// <summary>The server has refused the device id, which has been replaced.</summary>
public delegate void OnAccountLoginOperationNotAllowedOnThisDeviceDelegate(ORNError error);

public delegate void OnCheckHasBindDelegate(ORNError error, CheckHasBindResult? result);

public delegate void OnCheckHasBindSuccessDelegate(CheckHasBindResult result);

public delegate void OnAccountBindSuccessDelegate(ORNUserBindingProfile? profile);

/// <param name="userId">Whose account that is already.</param>
public delegate void OnAccountBindOtherUserBoundDelegate(ORNError error, string userId);

public delegate void OnAccountBindFailedDelegate(ORNError error);

public delegate void OnAccountRenewSessionDelegate(ORNError error, ORNSession? renewSession);

public delegate void OnVerifyAccessKeySuccessDelegate(ORNSession session);

public delegate void OnVerifyAccessKeyExpireDelegate(ORNError error);

public delegate void OnVerifyAccessKeyFailedDelegate(ORNError error);
