using System;
using System.Globalization;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using ORN.Core;
using ORN.Core.Components;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Modules.Storage.VO;

/// <summary>How many days the storage keeps a file.</summary>
public enum ORNStorageShelfTime
{
    UNSPECIFIED = -1,
    THREE_DAYS = 3,
    EIGHT_DAYS = 8,
    THIRTY_DAYS = 30,
}

/// <summary>A file of this device that is to go to the publisher's storage.</summary>
/// <param name="fileName">Its name there; empty for one that nobody can guess.</param>
/// <param name="signature">Empty for the usual one.</param>
public sealed class ORNStorageFile(string? fileName, string? signature, string realFilePath)
{
    private const string TAG = "ORNStorageFile";

    public ORNStorageFile(string filePath) : this(null, null, filePath)
    {
    }

    public static implicit operator ORNStorageFile(string filePath) => new(filePath);

    public string? Signature { get; } = signature;
    public string FilePath { get; } = realFilePath;

    /// <returns>null when the file is missing, or nobody has logged in to a running SDK</returns>
    public string? GetFileNameForSign()
    {
        if (!string.IsNullOrEmpty(fileName))
            return fileName;
        if (!ComponentManager.SharedInstance.IsInited())
        {
            UniformLogger.Info(TAG, "sdk not inited, use empty userId.");
            return MakeName("");
        }
        if (ComponentManager.SessionCmpt().CurrentSession?.GetUserId() is { Length: > 0 } userId)
            return MakeName(userId);
        UniformLogger.Debug(TAG, "userId is empty:");
        return null;
    }

    /// <param name="userId">May be empty.</param>
    /// <returns>null when the file is missing</returns>
    internal string? MakeName(string userId)
    {
        if (!File.Exists(FilePath))
        {
            UniformLogger.Debug(TAG, "file is not exist:" + FilePath);
            return null;
        }
        var hash = Convert.ToHexString(MD5.HashData(Encoding.ASCII.GetBytes(userId + RandomHelper.GenerateRandom10BitString())));
        var time = (ORNSDKContext.GetNowTimeStampMillisecond() % 1000).ToString("000", CultureInfo.InvariantCulture);
        var user = int.TryParse(userId, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var number)
            ? number.ToString("X4", CultureInfo.InvariantCulture).PadLeft(10, '0')
            : "xx" + RandomHelper.GenerateRandomStringIncludeLowCaseAndNumber(8);
        var extension = Path.GetExtension(FilePath);
        if (extension.Length == 0)
            UniformLogger.Warn(TAG, "Upload warning: Missing suffix for filename");
        var name = (hash[11..] + time + user + extension).ToLowerInvariant();
        UniformLogger.Debug(TAG, "desFileName:" + name);
        return name;
    }
}
