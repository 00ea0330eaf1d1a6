/*
 * Hands out the ids by which the SDK knows an installation, a device and a guest. Only the
 * installation's id is made and stored here: UIIDFactory takes a UUID from IDsHelper when
 * LocalStorage has none. UDIDManager and GuestIDManager pass their switches on to the creator
 * helpers, log before and after, and keep no id themselves, so each call asks the helper again.
 */
using System;
using ORN.Foundation.Log;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Foundation.Helpers;

public static class IDsHelper
{
    /// <summary>Random, in lower case with hyphens.</summary>
    public static string GetUUID() => Guid.NewGuid().ToString();
}

/// <summary>The installation's id. It lives as long as the program's stored values.</summary>
public sealed class UIIDFactory
{
    /// <summary>
    /// The stored id is found by this text, so a changed key would give installations a new id.
    /// WriteString logs an error for keys that don't begin with "orn.sdk".
    /// </summary>
    private const string Key = "orn.sdk.uiid";

    public string GetUIID()
    {
        // ReadString also looks under the key's old form, so an id that is only there is returned
        // and no new one is made.
        if (LocalStorage.ReadString(Key) is { Length: > 0 } known)
            return known;
        var made = IDsHelper.GetUUID();
        LocalStorage.WriteString(Key, made);
        return made;
    }
}

/// <summary>The device's id.</summary>
public sealed class UDIDManager
{
    private const string TAG = "UDIDManager";

    public string Init(bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId)
    {
        UniformLogger.Debug(TAG, "Init start to get devices id");
        var id = DeviceIdCreatorHelper.GetDeviceId(isForceUseUUID, isSupportedOaid, enableAnonymousSDKId);
        UniformLogger.Debug(TAG, "Init get devices id end: " + id);
        return id;
    }

    /// <returns>a new id</returns>
    public string ResetUDID()
    {
        UniformLogger.Debug(TAG, "ResetUDID start to get devices id");
        var id = DeviceIdCreatorHelper.GetResetDeviceId();
        UniformLogger.Debug(TAG, "ResetUDID get devices id end: " + id);
        return id;
    }
}

/// <summary>The id that a player without an account plays under.</summary>
public sealed class GuestIDManager
{
    private const string TAG = "GuestIDManager";

    private readonly GuestIdCreatorHelper guestIdCreatorHelper = new();

    public string Init(bool hasLogined, bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId)
    {
        UniformLogger.Debug(TAG, "Init start to get guest id");
        var id = guestIdCreatorHelper.GetGuestId(hasLogined, isForceUseUUID, isSupportedOaid, enableAnonymousSDKId);
        UniformLogger.Debug(TAG, "Init get guest id end : " + id);
        return id;
    }

    /// <returns>a new id</returns>
    public string ResetGuestID()
    {
        UniformLogger.Debug(TAG, "ResetGuestID start to rest guest id");
        var id = guestIdCreatorHelper.GetResetGuestId();
        UniformLogger.Debug(TAG, "ResetGuestID rest guest id end : " + id);
        return id;
    }
}
