using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace ORN.Foundation.Wrappers.Helpers;

public interface ISDKDeviceInfoHelper
{
    string GetDetail(string gameAppleStoreId) => "";
}

/// <summary>The native side's description of the device.</summary>
public static class SDKDeviceInfoHelper
{
    static SDKDeviceInfoHelper() => ORNPlatformActivator.CreateInstance<ISDKDeviceInfoHelper>(
        new SDKDeviceInfoHelperAndroid(), new SDKDeviceInfoHelperIOS(),
        new SDKDeviceInfoHelperOther(), new SDKDeviceInfoHelperOther(), new SDKDeviceInfoHelperOther());

    public static string GetDetail(string gameAppleStoreId) =>
        ORNPlatformActivator.GetInstance<ISDKDeviceInfoHelper>(null)?.GetDetail(gameAppleStoreId) ?? "";
}

public sealed class SDKDeviceInfoHelperAndroid : ISDKDeviceInfoHelper
{
    private readonly JavaClass deviceInfoUtil = new("com.orn.wrapper.sdk.utils.common.VEXADeviceInfoUtil");

    public string GetDetail(string gameAppleStoreId) => deviceInfoUtil.CallStatic<string>("getDetail");
}

public sealed class SDKDeviceInfoHelperIOS : ISDKDeviceInfoHelper;

public sealed class SDKDeviceInfoHelperOther : ISDKDeviceInfoHelper;

public interface ISDKMetaHelper
{
    string GetSDKMeta() => "";
}

/// <summary>The native side's description of itself.</summary>
public static class SDKMetaHelper
{
    private static readonly ISDKMetaHelper? sdkMetaHelperInstance = ORNPlatformActivator.SelectInstance<ISDKMetaHelper>(
        new SDKMetaHelperAndroid(), new SDKMetaHelperIOS(), new SDKMetaHelperOther(), new SDKMetaHelperOther(), new SDKMetaHelperOther());

    public static string GetSDKMeta() => sdkMetaHelperInstance?.GetSDKMeta() ?? "";
}

public sealed class SDKMetaHelperAndroid : ISDKMetaHelper
{
    private readonly JavaClass metaUtil = new("com.orn.wrapper.sdk.utils.common.VEXAMetaUtil");

    public string GetSDKMeta() => metaUtil.CallStatic<string>("getSDKMetasStr");
}

public sealed class SDKMetaHelperIOS : ISDKMetaHelper;

public sealed class SDKMetaHelperOther : ISDKMetaHelper;
