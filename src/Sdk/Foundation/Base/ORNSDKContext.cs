using System;
using System.IO;
using Brimhold.Engine;
using ORN.Base.Foundation.Platform;

namespace ORN.Core;

/// <summary>The SDK's platform, clock, data folder and version.</summary>
public static class ORNSDKContext
{
    private static ORNVersion? version;

    /// <summary>A host's own clock; null takes the system's.</summary>
    public static Func<long>? GetNowTimeStampMillisecondAction;

    /// <summary>Read from the packaged content at the first use, which must be on the main thread.</summary>
    public static ORNVersion Version
    {
        get => version ??= new ORNVersion();
        set => version = value;
    }

    public static string DataPath => Folders.PersistentData;

    public static ORNPlatform Platform => ORNPlatformActivator.CurrentPlatform;

    public static bool IsAndroidPlatform => Platform == ORNPlatform.Android;
    public static bool IsIOSPlatform => Platform == ORNPlatform.IOS;
    public static bool IsWindowsPlatform => Platform == ORNPlatform.Windows;
    public static bool IsEditorPlatform => Platform == ORNPlatform.Editor;

    /// <summary>Unix time in milliseconds.</summary>
    public static long GetNowTimeStampMillisecond() =>
        GetNowTimeStampMillisecondAction?.Invoke() ?? DateTimeOffset.UtcNow.ToUnixTimeMilliseconds();

    /// <summary>Unix time in whole seconds.</summary>
    public static long GetNowTimeStamp() => GetNowTimeStampMillisecond() / 1000;

    /// <summary>In UTC.</summary>
    public static DateTime GetNow() => DateTime.UnixEpoch.AddMilliseconds(GetNowTimeStampMillisecond());

    public static string DataPathAppend(string path) => Path.Combine(DataPath, path);
}
