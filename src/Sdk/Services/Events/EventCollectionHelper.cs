using System.Globalization;
using Brimhold.Engine;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.Platform;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.EventCollection.Internal.Wrapper;

public interface IEventCollectionHelper
{
    string GetAWSServerTimestamp() => "";

    void CleanOnUploadDeviceEvent()
    {
    }

    string GetNetworkInDetailedJSONString() => "";
}

/// <summary>What the event collection needs of the platform.</summary>
public static class EventCollectionHelper
{
    private static readonly IEventCollectionHelper? eventCollectionHelper = ORNPlatformActivator.SelectInstance<IEventCollectionHelper>(
        new EventCollectionHelperAndroid(), new EventCollectionHelperIOS(), new EventCollectionHelperOther(), new EventCollectionHelperOther(), new EventCollectionHelperOther());

    /// <summary>Seconds with a fraction, or whole milliseconds; empty where nobody knows.</summary>
    public static string GetAWSServerTimestamp() => eventCollectionHelper?.GetAWSServerTimestamp() ?? "";

    /// <summary>After a device event that a change of the player has caused.</summary>
    public static void CleanOnUploadDeviceEvent() => eventCollectionHelper?.CleanOnUploadDeviceEvent();

    public static string GetNetworkInDetailedJSONString() => eventCollectionHelper?.GetNetworkInDetailedJSONString() ?? "";
}

public sealed class EventCollectionHelperAndroid : IEventCollectionHelper
{
    private JavaClass? eventCollectionHelper;

    public string GetAWSServerTimestamp() =>
        (eventCollectionHelper ??= new JavaClass("com.orn.wrapper.unity.EventCollectionHelper")).CallStatic<string>("getAWSServerTimestamp");

    public string GetNetworkInDetailedJSONString() => EventCollectionHelperOther.DescribeNetwork();
}

public sealed class EventCollectionHelperIOS : IEventCollectionHelper;

public sealed class EventCollectionHelperOther : IEventCollectionHelper
{
    public string GetAWSServerTimestamp() => DateTimeHelper.GetNowTimeStamp().ToString(CultureInfo.InvariantCulture) + ".000";
    public string GetNetworkInDetailedJSONString() => DescribeNetwork();

    internal static string DescribeNetwork() =>
        new JObject { ["cellular_type"] = DeviceInfoHelper.GetCellularType(), ["type"] = DeviceInfoHelper.GetCurrentNetworkType() }.ToSimpleString();
}
