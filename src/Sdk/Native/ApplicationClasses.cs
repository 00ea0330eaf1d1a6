using System;
using System.Globalization;
using System.IO;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Sdk.Native;

[JavaName("com.orn.wrapper.unity.AppInfoHelper")]
public static class NativeAppInfo
{
    public static string getAppVersionName() => Application.Version;

    /// <summary>Grows with each version: 1.2.3 is 10203.</summary>
    public static int getAppVersionCode() => Version.TryParse(Application.Version, out var v) ? v.Major * 10000 + v.Minor * 100 + Math.Max(v.Build, 0) : 0;

    public static string getPackageName() => Application.Id;
}

/// <summary>The phone's side of the SDK asks for the game's id; on a desktop nobody does.</summary>
[JavaName("com.orn.wrapper.sdk.utils.common.ORNLocalizationHelper")]
public static class ORNLocalizationHelper
{
    public static void setGameId(string gameId)
    {
    }
}

[JavaName("com.orn.wrapper.unity.CacheHelper")]
public static class NativeCache
{
    public static string getCacheDirAbsolutePath()
    {
        Directory.CreateDirectory(Folders.TemporaryCache);
        return Folders.TemporaryCache;
    }
}

[JavaName("com.orn.wrapper.unity.FileHelper")]
public static class NativeFiles
{
    /// <summary>In bytes; of a folder the sum of all files below it; 0 for what isn't there.</summary>
    public static long getFileSize(string path) =>
        Directory.Exists(path) ? new DirectoryInfo(path).EnumerateFiles("*", SearchOption.AllDirectories).Sum(file => file.Length)
        : File.Exists(path) ? new FileInfo(path).Length : 0;
}

[JavaName("com.orn.wrapper.util.NumberFormatHelper")]
public static class NativeNumberFormat
{
    public static string format(double number) => number.ToString("#,0.##", CultureInfo.InvariantCulture);

    /// <param name="locale">Prices look alike everywhere: the program carries no other rules.</param>
    public static string format(string currency, double amount, object? locale) => $"{currency} {amount.ToString("#,0.00", CultureInfo.InvariantCulture)}";
}
