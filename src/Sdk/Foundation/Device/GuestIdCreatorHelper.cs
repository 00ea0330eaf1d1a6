using Brimhold.Engine;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

public interface IGuestIdCreatorHelper
{
    string GetGuestId(bool hasLogined, bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId) => "";
    string GetResetGuestId() => "";
}

/// <summary>Makes the id of a player without an account and keeps it until a reset.</summary>
public sealed class GuestIdCreatorHelper
{
    private readonly IGuestIdCreatorHelper guestIdCreatorHelperInstance;

    public GuestIdCreatorHelper()
    {
        UniformLogger.Debug("GuestIdCreatorHelper", "GuestIdCreatorHelper");
        guestIdCreatorHelperInstance = ORNPlatformActivator.SelectInstance<IGuestIdCreatorHelper>(
            new GuestIdCreatorHelperAndroid(), new GuestIdCreatorHelperIOS(),
            new GuestIdCreatorHelperWindows(), new GuestIdCreatorHelperWindows(), new GuestIdCreatorHelperOther())!;
    }

    public string GetGuestId(bool hasLogined, bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId) =>
        guestIdCreatorHelperInstance.GetGuestId(hasLogined, isForceUseUUID, isSupportedOaid, enableAnonymousSDKId);

    /// <returns>a new id</returns>
    public string GetResetGuestId() => guestIdCreatorHelperInstance.GetResetGuestId();
}

public sealed class GuestIdCreatorHelperAndroid : IGuestIdCreatorHelper
{
    private const string TAG = "GuestIdCreatorHelperAndroid";

    private readonly JavaObject guestIdCreator;

    public GuestIdCreatorHelperAndroid()
    {
        UniformLogger.Debug(TAG, "new GuestIdCreatorHelperAndroid");
        guestIdCreator = new JavaObject("com.orn.wrapper.sdk.deviceid.ORNGuestIdCreator");
    }

    public string GetGuestId(bool hasLogined, bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId)
    {
        UniformLogger.Debug(TAG, "GuestIdCreatorHelperAndroid GetGuestId");
        return guestIdCreator.Call<string>("create", isForceUseUUID, isSupportedOaid, enableAnonymousSDKId);
    }

    public string GetResetGuestId()
    {
        UniformLogger.Debug(TAG, "GuestIdCreatorHelperAndroid GetResetGuestId");
        return guestIdCreator.Call<string>("reset");
    }
}

public sealed class GuestIdCreatorHelperIOS : IGuestIdCreatorHelper;

public sealed class GuestIdCreatorHelperWindows : IGuestIdCreatorHelper
{
    private readonly KeptIdentifier identifier = KeptIdentifier.OfGuest("GuestIdCreatorHelperWindows");

    public string GetGuestId(bool hasLogined, bool isForceUseUUID, bool isSupportedOaid, bool enableAnonymousSDKId) => identifier.Get(false);
    public string GetResetGuestId() => identifier.Get(true);
}

public sealed class GuestIdCreatorHelperOther : IGuestIdCreatorHelper;
