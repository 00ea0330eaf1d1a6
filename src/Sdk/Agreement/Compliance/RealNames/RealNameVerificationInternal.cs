using System;
using Brimhold.Framework.Util;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Agreement;

/// <summary>Keeps the last answer about one player on the device, enciphered: it names him. An answer counts for the login in which it came.</summary>
public class RealNameVerificationInternal(string gameId, string userId, string accessKey)
{
    private const string TAG = "RealNameVerificationInternal", Prefix = "orn.sdk.real.name.verification.", Outdated = "-";

    public string CachedDataKey => $"{Prefix}cache.{gameId}_{userId}";
    public string CacheTimestampKey => $"{Prefix}timestamp.{gameId}_{userId}";
    public string CachedMd5Key => $"{Prefix}access.key.{gameId}_{userId}";

    private static string CipherKey => new SecretKeyHelper().Mix(ClientSettings.Get("SDK_STORE_SEED"));

    public void SaveToCacheIfNeeded(ORNRealNameVerificationResultBackup backup)
    {
        if (backup.RealNameVerificationResult is not { Duration: not 0 } || backup.BackupsTimeStamp != 0)
            return;
        backup.BackupsTimeStamp = ORNSDKContext.GetNowTimeStamp();
        LocalStorage.WriteString(CachedDataKey, AESHelper.AESEncrypt(backup.RawString ?? "", CipherKey));
        LocalStorage.WriteString(CachedMd5Key, MD5Helper.GetMd5String(accessKey));
        LocalStorage.WriteLong(CacheTimestampKey, backup.BackupsTimeStamp);
    }

    /// <returns>null when nothing is kept, or nothing that can be read</returns>
    public ORNRealNameVerificationResultBackup? CreateFromCache()
    {
        if (LocalStorage.ReadString(CachedDataKey) is not { Length: > 0 } kept)
            return null;
        try
        {
            // Old versions kept it in the clear.
            var raw = kept.StartsWith('{') ? kept : AESHelper.AESDecrypt(kept, CipherKey);
            return CreateDataFromRaw(raw) is not { } result ? null : new ORNRealNameVerificationResultBackup
            {
                RealNameVerificationResult = result,
                RawString = raw,
                BackupsTimeStamp = LocalStorage.ReadLong(CacheTimestampKey),
                AccessKeyMD5 = LocalStorage.ReadString(CachedMd5Key),
            };
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The kept answer can't be read", e);
            return null;
        }
    }

    public bool IsBackupValid(ORNRealNameVerificationResultBackup? backup) => backup is { RealNameVerificationResult: { Duration: not 0 } result }
        && (backup.AccessKeyMD5 == MD5Helper.GetMd5String(accessKey) || backup.AccessKeyMD5 == accessKey) && ORNSDKContext.GetNowTimeStamp() < result.ExpiresAt;

    /// <summary>The player may just have proved something else. Until the service answers again there is still what was known before.</summary>
    public void Invalidate() => LocalStorage.WriteString(CachedMd5Key, Outdated);

    /// <returns>null for a refusal, and for what can't be read</returns>
    public ORNRealNameVerificationResult? CreateDataFromRaw(string rawString)
    {
        try
        {
            var envelope = ORNJObjectUnsafe.Parse(rawString);
            if (envelope.GetFiled("error.code", 0) != 0)
                return null;
            var result = RealNameVerificationService.ProcessRealNameResult(ORNJObjectUnsafe.Parse(envelope["data"].ToString() ?? ""));
            result.IsLegalHoliday = false; // that was another day
            return result;
        }
        catch (Exception e)
        {
            UniformLogger.Warn(TAG, "The kept answer can't be read", e);
            return null;
        }
    }
}
