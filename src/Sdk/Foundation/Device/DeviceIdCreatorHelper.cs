using System;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Core.Components;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public interface IDeviceIdCreatorHelper
{
    string GetDeviceId(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId) => "";
    string GetResetDeviceId() => "";
    string GetOAID() => "";
}

/// <summary>Makes the device's id and keeps it until a reset.</summary>
public static class DeviceIdCreatorHelper
{
    private static readonly IDeviceIdCreatorHelper deviceIdCreatorHelperInstance = ORNPlatformActivator.SelectInstance<IDeviceIdCreatorHelper>(
        new DeviceIdCreatorHelperAndroid(), new DeviceIdCreatorHelperIOS(),
        new DeviceIdCreatorHelperWindows(), new DeviceIdCreatorHelperWindows(), new DeviceIdCreatorHelperOther())!;

    public static string GetDeviceId(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId) =>
        deviceIdCreatorHelperInstance.GetDeviceId(isForceUseUUID, isSupportOaid, enableAnonymousSDKId);

    /// <returns>a new id</returns>
    public static string GetResetDeviceId() => deviceIdCreatorHelperInstance.GetResetDeviceId();

    /// <summary>The id that some phones give to advertisers; empty where there is none.</summary>
    public static string GetOAID() => deviceIdCreatorHelperInstance.GetOAID();
}

public sealed class DeviceIdCreatorHelperAndroid : IDeviceIdCreatorHelper
{
    private const string TAG = "ORNDeviceIdCreaterWrapper";

    private readonly JavaObject deviceIdCreator = new("com.orn.wrapper.sdk.deviceid.ORNDeviceIdCreator");

    public string GetDeviceId(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId)
    {
        if (isSupportOaid)
            LookForOaid();
        var id = deviceIdCreator.Call<string>("create", isForceUseUUID, isSupportOaid, enableAnonymousSDKId);
        ReportOaidTime();
        return id;
    }

    public string GetResetDeviceId() => deviceIdCreator.Call<string>("reset");

    public string GetOAID() => deviceIdCreator.Call<string>("getOAID");

    /// <summary>The native side goes on without the library; the line tells whoever forgot it.</summary>
    private static void LookForOaid()
    {
        try
        {
            using var library = new JavaClass("com.bun.miitmdid.core.MdidSdkHelper");
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "GetDeviceId Exception : not import oaid aar.", e);
        }
    }

    private static void ReportOaidTime()
    {
        try
        {
            using var storage = new JavaClass("com.orn.wrapper.unity.LocalStorageHelper");
            var time = storage.CallStatic<long>("readLong", "storage_oaid_file", "oaid_spend_time");
            UniformLogger.Debug(TAG, $"get oaid time:{time}");
            if (time > 0)
                ComponentManager.EventCmpt().LogOAIDTimeEvent(time);
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "", e);
        }
    }
}

public sealed class DeviceIdCreatorHelperIOS : IDeviceIdCreatorHelper;

public sealed class DeviceIdCreatorHelperWindows : IDeviceIdCreatorHelper
{
    private readonly KeptIdentifier identifier = KeptIdentifier.OfDevice("DeviceIdCreatorHelperWindows");

    public string GetDeviceId(bool isForceUseUUID, bool isSupportOaid, bool enableAnonymousSDKId) => identifier.Get(false);
    public string GetResetDeviceId() => identifier.Get(true);
}

public sealed class DeviceIdCreatorHelperOther : IDeviceIdCreatorHelper;
