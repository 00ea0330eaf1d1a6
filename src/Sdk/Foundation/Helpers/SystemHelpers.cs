using System.Globalization;
using Brimhold.Engine;
using ORN.Core;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

public static class IPHelper
{
    /// <summary>The highest of the four low bytes comes first.</summary>
    public static string LongToIp(long ip) => $"{(ip >> 24) & 255}.{(ip >> 16) & 255}.{(ip >> 8) & 255}.{ip & 255}";
}

public static class IOSSystemVersionHelper
{
    private const string TAG = "IOSSystemVersionHelper";

    public static bool IsAbove13() => IsAbove(13);

    /// <summary>Whether this is iOS of that version or a later one.</summary>
    public static bool IsAbove(int major2)
    {
        if (!ORNSDKContext.IsIOSPlatform)
            return false;
        UniformLogger.Debug(TAG, "operatingSystem:" + SystemInfo.OperatingSystem);
        foreach (var info in SystemInfo.OperatingSystem.Split(' '))
        {
            UniformLogger.Debug(TAG, "info:" + info);
            if (info.Length == 0 || !char.IsAsciiDigit(info[0]) || !info.Contains('.'))
                continue;
            UniformLogger.Debug(TAG, "info match (^[0-9]+.*$):" + info);
            int.TryParse(info.Split('.')[0], NumberStyles.None, CultureInfo.InvariantCulture, out var versionValue);
            UniformLogger.Debug(TAG, $"versionValue:{versionValue}");
            if (versionValue >= major2)
                return true;
        }
        return false;
    }
}
