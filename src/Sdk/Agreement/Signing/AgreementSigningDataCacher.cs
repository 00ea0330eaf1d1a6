using System;
using System.IO;
using System.Text;
using Brimhold.Formats;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>
/// Keeps the service's last answer, from which the settings show what was signed. It belongs to the device until the player has signed.
/// A file that can't be written stays as it was, one that can't be read is empty.
/// </summary>
public class AgreementSigningDataCacher
{
    private const string TAG = "AgreementSigningDataCacher", Device = "agreementsigning_data_cache";

    private readonly string cacheDirPath = ORNSDKContext.DataPathAppend("agreementsigning_cache");

    public void CacheAgreementCheckData(string? responseData)
    {
        if (string.IsNullOrEmpty(responseData))
            return;
        if (string.IsNullOrEmpty(ORNJObjectSafe.Parse(responseData).GetFiled("data.userRegion", "")))
        {
            UniformLogger.Warn(TAG, "CacheAgreementSigningData: responseData is invalid.");
            return;
        }
        Write(GetDataCachePath, responseData);
        CacheAgreementSigningDataForSettingsFallback(responseData);
    }

    public void CacheAgreementSigningDataForSettingsFallback(string? responseData)
    {
        if (!string.IsNullOrEmpty(responseData))
            Write(GetSettingsFallbackCachePath, responseData);
    }

    public void CacheAgreementSigningDataForUser(string userId) => CacheAgreementSigningDataFor(GameUser.Current with { UserId = userId });

    /// <summary>Moves the device's answer to the player.</summary>
    public void CacheAgreementSigningDataFor(GameUser owner)
    {
        if (ReadAgreementDataCache() is { Length: > 0 } data && Write(() => GetCachePathWithGameIdAndUserId(owner.GameId, owner.UserId), data))
            CleanAgreementSigningData();
    }

    public string ReadAgreementDataCache() => Read(GetDataCachePath);

    public void CleanAgreementSigningData() => Write(GetDataCachePath, "");

    /// <summary>The player's own answer, else the last one that came at all.</summary>
    public string ReadAgreementSigningData()
    {
        var owner = GameUser.Current;
        if (Read(() => GetCachePathWithGameIdAndUserId(owner.GameId, owner.UserId)) is { Length: > 0 } data)
            return data;
        return ReadAgreementSigningData(owner.UserId) is { Length: > 0 } old ? old : ReadAgreementSigningDataForSettingsFallback();
    }

    /// <summary>From the time when the editions of the game shared one file.</summary>
    public string ReadAgreementSigningData(string userId) => Read(() => GetCachePathWithUserId(userId));

    public string ReadAgreementSigningDataForSettingsFallback() => Read(GetSettingsFallbackCachePath);

    public string GetSettingsFallbackCachePath() => PathOf("agreementsigning_data_for_settings_fallback_cache");
    public string GetDataCachePath() => PathOf(Device);
    public string GetCachePathWithUserId(string userId) => PathOf($"{Device}_{userId}");
    public string GetCachePathWithGameIdAndUserId(string gameId, string userId) => PathOf($"{Device}_{gameId}_{userId}");

    public void CheckCacheRootDir() => Directory.CreateDirectory(cacheDirPath);

    /// <summary>Makes an empty file where there is none.</summary>
    private string PathOf(string name)
    {
        // The ids come from outside, and may say "../".
        var path = Path.Combine(cacheDirPath, string.Join('_', name.Split('/', '\\', ':', '*', '?', '"', '<', '>', '|', '\0')));
        UniformLogger.Debug(TAG, "cachePath:" + path);
        CheckCacheRootDir();
        if (!File.Exists(path))
            File.Create(path).Dispose();
        return path;
    }

    private static bool Write(Func<string> path, string text)
    {
        try
        {
            WholeFile.Write(path(), file => file.Write(Encoding.UTF8.GetBytes(text)));
            return true;
        }
        catch (Exception e)
        {
            UniformLogger.Debug(TAG, "CacheAgreementSigningData Exception " + e.Message);
            return false;
        }
    }

    private static string Read(Func<string> path)
    {
        try
        {
            return File.ReadAllText(path());
        }
        catch (Exception e)
        {
            UniformLogger.Debug(TAG, "ReadAgreementSigningData Exception " + e.Message);
            return "";
        }
    }
}
