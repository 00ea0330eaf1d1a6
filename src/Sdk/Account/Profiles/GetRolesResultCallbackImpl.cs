using System;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Account;

/// <summary>Hears which characters an account of the publisher manages.</summary>
public interface ORNSelfManagedCharacterResultCallback
{
    void OnFailed(ORNError error);

    /// <param name="authorizationAction">Signs in anew.</param>
    void OnAuthorizationExpired(Action? authorizationAction);
    void OnSuccess(ORNSelfManagedCharacterResult rolesProfile);
}

/// <summary>Turns the three answers into one.</summary>
public class GetRolesResultCallbackImpl : ORNSelfManagedCharacterResultCallback
{
    private const string TAG = "GetRolesResultDelegateImpl";

    public Action<ORNError, ORNSelfManagedCharacterResult?>? Completed { get; set; }

    public void OnFailed(ORNError error)
    {
        UniformLogger.Warn(TAG, $"{error.GetCode()}-{error.GetBaseErrorCode()}");
        Completed?.Invoke(error, null);
    }

    public void OnAuthorizationExpired(Action? authorizationAction)
    {
        UniformLogger.Debug(TAG, "OnAuthorizationExpired");
        Completed?.Invoke(ORNError.Error("114105", ORNError.Error("114104")), null);
    }

    public void OnSuccess(ORNSelfManagedCharacterResult rolesProfile)
    {
        UniformLogger.Debug(TAG, "OnSuccess");
        Completed?.Invoke(ORNError.NoneError(), rolesProfile);
    }
}
