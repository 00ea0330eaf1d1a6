using System;
using System.IO;
using System.Text;
using Brimhold.Formats;
using ORN.Base.Foundation.Helper;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;

namespace ORN.Foundation.Wrappers.Helpers;

/// <summary>
/// An identifier of this machine, or a random one where the machine can't be told from others. It is kept twice, in the SDK's stored
/// values and in a file, and goes only when both are gone.
/// </summary>
internal sealed class KeptIdentifier(string tag, string key, string fileName)
{
    public static KeptIdentifier OfDevice(string tag) => new(tag, "orn.sdk.udid", "/udid_cache");

    public static KeptIdentifier OfGuest(string tag) => new(tag, "orn.sdk.guestid", "/guestid_cache");

    private string Path => ORNSDKContext.DataPath + fileName;

    public string Get(bool reset)
    {
        string stored = LocalStorage.ReadString(key), filed = ReadFile(), known = stored.Length > 0 ? stored : filed;
        if (known.Length > 0 && !reset)
        {
            UniformLogger.Debug(tag, "!StringHelper.IsEmpty(deviceIdTmp):" + known);
            // One of both may have been lost, or never written: a player's account hangs on the other one then.
            if (stored.Length == 0)
                LocalStorage.WriteString(key, known);
            if (filed != known)
                WriteFile(known);
            return known;
        }
        UniformLogger.Debug(tag, "StringHelper.IsEmpty(deviceIdTmp) || reset");
        var made = Make(reset);
        LocalStorage.WriteString(key, made);
        WriteFile(made);
        return made;
    }

    private string Make(bool reset)
    {
        string biosUUID = DeviceInfoHelper.GetBiosUUID(), baseBoardSN = DeviceInfoHelper.GetBaseBoardSN(), mac = DeviceInfoHelper.GetDeviceMAC();
        UniformLogger.Debug(tag, $"biosUUID:{biosUUID} | baseBoardSN: {baseBoardSN} | mac: {mac}");
        var machine = biosUUID + baseBoardSN;
        UniformLogger.Debug(tag, "deviceUniqueIdentifier:" + machine);
        var isRandom = reset || machine.Length == 0 || mac.Length == 0;
        var digest = SHA1Helper.MakeSHA1(isRandom ? IDsHelper.GetUUID() : machine + mac);
        UniformLogger.Debug(tag, "deviceIdTmp(sha1):" + digest);
        var made = digest + CRC32Helper.GetCRC32(Encoding.UTF8.GetBytes(digest));
        UniformLogger.Debug(tag, "deviceIdTmp(crc32):" + made);
        return made;
    }

    private string ReadFile()
    {
        try
        {
            return File.Exists(Path) ? File.ReadAllText(Path) : "";
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Warn(tag, $"{Path} can't be read and counts as missing: {e.Message}", e);
            return "";
        }
    }

    private void WriteFile(string identifier)
    {
        try
        {
            var bytes = Encoding.UTF8.GetBytes(identifier);
            WholeFile.Write(Path, bytes, bytes.Length);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            UniformLogger.Warn(tag, $"The identifier can't be kept in {Path}: {e.Message}", e);
        }
    }
}
