using System;
using System.IO;
using Brimhold.Engine;

namespace Quillon;

/// <summary>What the phone's side leaves for the attribution SDK.</summary>
internal static class ADInfoHelper
{
    private const string TAG = "ADInfoHelper", FileName = "orn_ad_info.profile";

    /// <summary>By which the device is told apart when it gets notices. The older file goes before the newer one.</summary>
    /// <returns>empty while there is none</returns>
    public static string GetDeviceToken()
    {
        var folder = Path.Combine(Folders.PersistentData, "ad");
        var token = Read(Path.Combine(folder, LocalStorage.ConversionKey(FileName))) ?? Read(Path.Combine(folder, FileName)) ?? "";
        UniformLogger.Info(TAG, $"ad info: {token.Length} characters");
        return token;
    }

    private static string? Read(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllText(path) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Error(TAG, $"{path} can't be read: {e.Message}");
            return null;
        }
    }
}
