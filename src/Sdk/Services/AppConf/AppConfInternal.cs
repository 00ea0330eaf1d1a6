using System;
using System.Collections.Generic;
using System.Globalization;
using ORN.Base.Foundation;
using ORN.Base.Foundation.Helper;
using ORN.Base.Foundation.ORNObject;
using ORN.Core;
using ORN.Foundation.Helpers;
using ORN.Foundation.Log;
using ORN.Framework.VO;
using ORN.Modules.AppConf.Extended;
using ORN.Modules.AppConf.Internal.Wrapper;
using ORN.Modules.AppConf.VO;

namespace ORN.Modules.AppConf.Internal;

/// <summary>
/// A loaded application configuration: the document, what the server says about it, and the settings that the SDK's modules read. The last
/// one that came is kept for the time when no address answers.
/// </summary>
public class AppConfInternal
{
    internal const string MetaHeader = "x-orn-meta";
    private const string TAG = "AppConfInternal";
    private const string Kept = "orn.sdk.appconf.cache.", KeptHeaders = "orn.sdk.appconf.headers.", KeptAt = "orn.sdk.appconf.download.timestamp.";
    private const int MinimizedRating = -1, UnknownSwitch = -1;

    public int id;
    public string? updateAt, rawString, headers, clientIP, protocolNumber;
    public string? node;
    public ORNAppSource source;

    /// <summary>The SDK's own part as JSON text, with secrets in it; empty when there is none.</summary>
    public string? metaData;

    /// <summary>The same as it came, which is how it may be stored.</summary>
    public string? metaDataOriginalString;

    /// <summary>null in a kept copy.</summary>
    public ORNEasternStandardTime? easternStandardTime;

    /// <summary>Whether this is the copy that was kept of an earlier load.</summary>
    public bool isBackups;
    public int gameFlags, inAppRatingMode = MinimizedRating, enableGGPRating = 1;
    public string informType = "asap", blacklistedWordNoCache = "", PGSAutoLoginSwitch = "", PGSAutoBindSwitch = "";
    public ORNPaymentConfig paymentConfig = new();

    /// <summary>Only for documents of the second version; they have none of the two below.</summary>
    public ORNPrimaryAppConfParsedDataV2? parsedDataV2;
    public ORNGameMaintenance? gameMaintenance;
    public ORNGameAnnouncements? announcements;

    /// <param name="isBackUp">Leaves out what only a fresh answer tells.</param>
    /// <exception cref="FormatException">The server's words about the document can't be read.</exception>
    /// <exception cref="OverflowException">Neither can its numbers.</exception>
    public static AppConfInternal Create(HTTPIgnoreCaseHeader header, string responseString, bool isBackUp)
    {
        UniformLogger.Debug(TAG, "AppConfInternal Create");
        var record = new AppConfInternal { rawString = responseString, headers = header.GetValue(MetaHeader) };
        record.ReadHeader(isBackUp);
        var document = ORNJObjectSafe.Parse(responseString);
        record.ReadMeta(document);
        record.ReadSettings(document);
        return record;
    }

    /// <returns>null when nothing was kept, or it can't be read</returns>
    public static AppConfInternal? CreateAppConfFromCache(string name, string gameId)
    {
        UniformLogger.Debug(TAG, "getLocalConf");
        try
        {
            var document = LocalStorage.ReadString(Kept + Key(name, gameId));
            if (document.Length == 0)
                return null;
            var header = new HTTPIgnoreCaseHeader(new Dictionary<string, string> { [MetaHeader] = LocalStorage.ReadString(KeptHeaders + Key(name, gameId)) });
            return Create(header, document, isBackUp: true);
        }
        catch (Exception e)
        {
            UniformLogger.Error(TAG, "CreateAppConfFromCache exception 1 " + e.Message, e);
            return null;
        }
    }

    /// <returns>in Unix seconds; 0 when nothing was kept or the time can't be read</returns>
    public static long GetAppconfDownloadTimestamp(string name, string gameId)
    {
        try
        {
            return LocalStorage.ReadLong(KeptAt + Key(name, gameId));
        }
        catch (Exception e) when (e is FormatException or OverflowException)
        {
            return 0;
        }
    }

    /// <summary>Keeps it for <see cref="CreateAppConfFromCache"/>.</summary>
    public void Serialize(string name, string gameId)
    {
        LocalStorage.WriteString(Kept + Key(name, gameId), rawString);
        LocalStorage.WriteString(KeptHeaders + Key(name, gameId), headers);
        LocalStorage.WriteLong(KeptAt + Key(name, gameId), ORNSDKContext.GetNowTimeStamp());
    }

    public ORNAppConf ToAppConf() => new(this);

    public ORNPrimaryAppConf ToPrimaryAppConf() => new ORNPrimaryAppConfImpl(this);

    private static string Key(string name, string gameId) => $"{gameId}_{name}";

    /// <summary>Such as <c>5,42,2026-12-31,21,north;t=1798675200;ip=2130706433</c>.</summary>
    private void ReadHeader(bool isBackUp)
    {
        if (string.IsNullOrEmpty(headers))
        {
            UniformLogger.Warn(TAG, "header x-orn-meta is null.");
            return;
        }
        string[] parts = headers.Split(';'), fields = parts[0].Split(',');
        if (fields.Length >= 2)
            id = int.Parse(fields[1], CultureInfo.InvariantCulture);
        if (fields.Length >= 3)
            updateAt = fields[2];
        if (fields.Length >= 4)
            source = ReadSource(fields[3]);
        if (isBackUp)
            return;
        protocolNumber = fields[0];
        node = fields.Length >= 5 ? fields[4] : "";
        if (node.Length == 0)
            UniformLogger.Warn(TAG, "appConfig node is null.");
        if (Value(1) is { } seconds)
            easternStandardTime = ORNEasternStandardTime.Of(long.Parse(seconds, CultureInfo.InvariantCulture));
        else
            UniformLogger.Warn(TAG, "appConfig service time is null.");
        if (Value(2) is { } address)
            clientIP = IPHelper.LongToIp(uint.Parse(address, CultureInfo.InvariantCulture));

        string? Value(int part) => part < parts.Length && parts[part].Split('=') is [_, var value] ? value : null;
    }

    private static ORNAppSource ReadSource(string code)
    {
        switch (code)
        {
            case "21": return ORNAppSource.Remote;
            case "11": return ORNAppSource.Local;
            case "12": return ORNAppSource.Rescue;
            default:
                UniformLogger.Warn(TAG, "appConfig source is not define.");
                return ORNAppSource.Remote;
        }
    }

    private void ReadMeta(ORNJObjectSafe document)
    {
        metaData = metaDataOriginalString = "";
        if (!document.IsNull("_"))
        {
            metaDataOriginalString = document["_"].ToString() ?? "";
            metaData = AppConfHelper.ParseMetaDataFromAppConf(document);
        }
        UniformLogger.Debug(TAG, $"meta config: {metaData.Length} characters");
        if (metaData.Length == 0)
        {
            UniformLogger.Warn(TAG, "metaData is null");
            return;
        }
        var meta = ORNJObjectSafe.Parse(metaData);
        gameFlags = meta.GetFiled("flags.game", 0);
        blacklistedWordNoCache = meta.GetFiled("misc.bw_nocache", "") ?? "";
        PGSAutoBindSwitch = meta.GetFiled("misc.enablePGSAutoBind", "") ?? "";
        PGSAutoLoginSwitch = meta.GetFiled("misc.enablePGSAutoLogin", "") ?? "";
        paymentConfig = ORNPaymentConfig.Read(meta);
    }

    private void ReadSettings(ORNJObjectSafe document)
    {
        inAppRatingMode = document.GetFiled("Misc.rating", MinimizedRating);
        var rating = ORNSDKContext.IsIOSPlatform ? 1 : document.GetFiled("Misc.enableGGPRating", UnknownSwitch);
        enableGGPRating = rating == UnknownSwitch ? 1 : rating;
        informType = document.GetFiled("InformedConsent.mode", informType) ?? informType;
        if (document.GetFiled("ProtocolInfo.version", "") == "2")
        {
            UniformLogger.Info(TAG, "Tips : AppConf ProtocolInfo.version = 2, Please Use the ORNPrimaryAppConfParsedDataV2 class to get the data");
            parsedDataV2 = new ORNPrimaryAppConfParsedDataV2Impl(easternStandardTime, document);
            return;
        }
        gameMaintenance = ORNGameMaintenance.Read(document, easternStandardTime);
        if (document.JObject?["Messages"] is Newtonsoft.Json.Linq.JObject messages)
            announcements = new ORNGameAnnouncements(ORNJObjectSafe.Parse(messages));
        else
            UniformLogger.Warn(TAG, "there is not announcement");
    }
}
