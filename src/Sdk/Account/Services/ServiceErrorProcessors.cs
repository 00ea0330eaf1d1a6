using System;
using Newtonsoft.Json;
using ORN.Base.Foundation.ORNObject;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>The member service's refusals that mean something for the player's session or for this device.</summary>
public static class MemberRefusal
{
    public const int AccessKeyInvalid = 910, Banned = 911, GuestRefused = 915, DeviceRefused = 916, BoundToOtherUser = 12204;

    /// <summary>The device gets another id before the hook hears of it.</summary>
    /// <returns>false without a hook: the id stays, and the refusal is a failure like any other</returns>
    internal static bool RenewDevice(string tag, ORNError error, OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? hook)
    {
        UniformLogger.Error(tag, "error 916");
        if (hook == null)
            return false;
        UniformLogger.Debug(tag, "ResetUDID");
        ComponentManager.DataCenterCmpt().ResetUDID();
        hook(error);
        return true;
    }

    internal static string ReadUserId(string? data, string name)
    {
        try
        {
            return string.IsNullOrEmpty(data) ? "" : (string?)JsonText.ParseObject(data)[name] ?? "";
        }
        catch (Exception e) when (e is JsonException or ArgumentException)
        {
            return "";
        }
    }
}

/// <summary>What follows when a request of a player who is logged in is refused.</summary>
/// <param name="accessKey">That of the request: a refusal that comes after a switch says nothing about the new player.</param>
public class ServiceAccessKeyInvalidProcessor(string accessKey)
{
    private const string TAG = "ServiceAccessKeyInvalidProcessor";

    private readonly ORNAccountModule? module = ORNAccountModule.SharedInstance();

    public OnAccountRequestFailedDelegate? AccountRequestSessionExpiredDelegate { get; set; }
    public OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? LoginOperationNotAllowedOnThisDeviceDelegate { get; set; }

    /// <returns>whether the caller has got its answer</returns>
    public bool Process(string? data, ORNError error, int errorCode)
    {
        if (module is not { IsDestroyed: false })
            return false;
        switch (errorCode)
        {
            case MemberRefusal.DeviceRefused:
                return MemberRefusal.RenewDevice(TAG, error, LoginOperationNotAllowedOnThisDeviceDelegate);
            case MemberRefusal.AccessKeyInvalid when accessKey.Length > 0: // who hasn't logged in can't be logged out
                UniformLogger.Error(TAG, "error 910");
                InvalidateSession(module.SessionManager);
                AccountRequestSessionExpiredDelegate?.Invoke(ORNError.Error(AccountErrors.SessionExpired, "", error.GetUnderlyingException()));
                return true;
            default:
                return false;
        }
    }

    private void InvalidateSession(ORNSessionManager sessionManager)
    {
        if (sessionManager.CurrentORNSession.GetAccesskey() != accessKey)
        {
            UniformLogger.Info(TAG, "The refused key is no longer the current one");
            return;
        }
        sessionManager.InvalidateCurrentSession();
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.SessionInvalidated, ComponentManager.SessionCmpt().CurrentSession);
    }
}

/// <summary>What follows when a login is refused. Without its hook a refusal is a failure like any other, and the ids stay.</summary>
public class ServiceErrorProcessor
{
    private const string TAG = "ServiceErrorProcessor";

    public OnAccountLoginOperationNotAllowedForGuestIdDelegate? LoginOperationNotAllowedForGuestIdDelegate { get; set; }
    public OnAccountLoginOperationNotAllowedOnThisDeviceDelegate? LoginOperationNotAllowedOnThisDeviceDelegate { get; set; }
    public OnAccountNotAllowOperateDelegate? AccountNotAllowOperateDelegate { get; set; }

    /// <summary>For requests that the service hasn't answered.</summary>
    /// <returns>false: the caller must tell its own caller</returns>
    public bool Process(ORNError error)
    {
        UniformLogger.Debug(TAG, "Service request failed with error :" + error.GetReadableUniqueCode());
        LoginFailedProcess(error);
        return false;
    }

    /// <returns>whether the caller's caller has got its answer</returns>
    public bool Process(string? data, ORNError error, int errorCode)
    {
        switch (errorCode)
        {
            case MemberRefusal.DeviceRefused:
                if (MemberRefusal.RenewDevice(TAG, error, LoginOperationNotAllowedOnThisDeviceDelegate))
                    return true;
                LoginFailedProcess(error);
                return false;
            case MemberRefusal.GuestRefused:
                UniformLogger.Error(TAG, "error 915");
                if (LoginOperationNotAllowedForGuestIdDelegate == null)
                {
                    LoginFailedProcess(error);
                    return false;
                }
                UniformLogger.Debug(TAG, "ResetGuestID");
                ComponentManager.DataCenterCmpt().ResetGuestID();
                LoginOperationNotAllowedForGuestIdDelegate(error);
                return true;
            case MemberRefusal.Banned:
                LoginFailedProcess(error);
                AccountNotAllowOperateDelegate?.Invoke(
                    ORNError.Error(AccountErrors.Banned, "", error.GetUnderlyingException()), MemberRefusal.ReadUserId(data, "user_id"));
                return true;
            default:
                return false;
        }
    }

    private static void LoginFailedProcess(ORNError error)
    {
        UniformLogger.Debug(TAG, "Login failed");
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.LoginFailed, error);
    }
}
