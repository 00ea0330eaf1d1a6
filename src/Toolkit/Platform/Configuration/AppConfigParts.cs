/*
 * Holds the records that AppConfigInfo is made of: mostly plain fields, with numbers, switches and
 * times kept as texts, which AppConfigInfo parses or compares when asked. The main logic is in
 * IsMaintainInfo, which turns the eastern times of the window into Unix seconds to compare them
 * with the current time, and searches its list of servers. GameMaintenanceHelper adds the cases of
 * all servers and of exempt players.
 */
using System;
using System.Globalization;
using ORN.Framework.VO;

namespace Plateform;

[Serializable]
public class UpdateInfo
{
    public IsMaintainInfo? isMaintain;
    public string message = "";
    public string title = "";
}

/// <summary>When the servers are closed, which of them, and for whom not. Times are those of the American east coast.</summary>
[Serializable]
public class IsMaintainInfo
{
    public static readonly DateTime DateTime1970 = DateTime.UnixEpoch.ToLocalTime();

    /// <summary>
    /// Added to an eastern time to get UTC: 09:07 becomes 14:07.
    /// </summary>
    private const int HoursToUtc = 5;

    /// <summary>"1" when the servers are, or soon will be, closed.</summary>
    public string? state;

    /// <summary>Such as <c>2024-03-05 09:07</c>.</summary>
    public string? startAt;
    public string? endAt;

    /// <summary>Such as <c>3,15</c>; empty for all.</summary>
    public string? serverIds;

    /// <summary>Players who may enter all the same, such as <c>1234;5678</c>.</summary>
    public string? whiteUid;

    /// <summary>
    /// The start belongs to the window and the end doesn't; a time that is missing or can't be read
    /// means no maintenance.
    /// </summary>
    public bool IsMaintaining() => state == "1" && Moment(startAt) is { } start && Moment(endAt) is { } end && start <= Now() && Now() < end;

    /// <summary>Seconds until the end; 0 when it isn't known.</summary>
    public int GetMainTimeSeconds() => (int)(Moment(endAt) - Now() ?? 0);

    /// <summary>Whether the list names the server.</summary>
    public bool CheckIsMaintinServer(int serverId)
    {
        // Empty stands for all servers, a case that GameMaintenanceHelper.CheckIsAllMaintin
        // decides, so no single server is named here.
        if (string.IsNullOrEmpty(serverIds))
            return false;
        // Commas at both ends let only whole ids match: "3,15" becomes ",3,15,", which has ",15,"
        // but not ",5,". The field keeps them, and the checks stop a later call from adding more.
        if (!serverIds.EndsWith(','))
            serverIds += ",";
        if (!serverIds.StartsWith(','))
            serverIds = "," + serverIds;
        return serverIds.Contains(string.Create(CultureInfo.InvariantCulture, $",{serverId},"), StringComparison.Ordinal);
    }

    private static long Now() => ORNEasternStandardTime.Now().Timestamp;

    /// <summary>
    /// Reads the text as UTC, so the machine's time zone plays no part, then adds the hours:
    /// 2024-03-05 09:07 gives 1709647620. The result is null for a missing or unreadable text.
    /// </summary>
    private static long? Moment(string? text) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out var time)
            ? new DateTimeOffset(time.AddHours(HoursToUtc)).ToUnixTimeSeconds()
            : null;
}

[Serializable]
public class AppConfigMessages
{
    public MessagesContent content = new();
}

[Serializable]
public class MessagesContent
{
    public string maintain = "";
    public string update = "";
    public string forceUpdate = "";
    public string login = "";
}

[Serializable]
public class HostPort
{
    public string? host;
    public string? port;
}

[Serializable]
public class ServerObj
{
    public const int E_ServerState_Maintenance = 2;

    public string? srvId;
    public string? srvName;
    public string srvState = "1";
    public string startAt = "2021-09-17 14:00";
    public string endAt = "2021-09-17 20:08";

    public bool isValid() => !string.IsNullOrEmpty(srvId) && !string.IsNullOrEmpty(srvName);
}

/// <summary>What the launch screen decides by.</summary>
[Serializable]
public class LaunchPanelObj
{
    public string showLoginTips = "0";
    public string loginTipsStart = "";
    public string loginTipsEnd = "";
    public string updateVersion = AppConfigInfo.DefaultVer;
    public string forceUpdateVersion = AppConfigInfo.DefaultVer;
    /// <summary>
    /// As the offered version 0.0.0 means no content update, but in hotForceUpdateVersion below it
    /// makes the update required.
    /// </summary>
    public string hotUpdateVersion = AppConfigInfo.DefaultVer;
    public string hotForceUpdateVersion = AppConfigInfo.DefaultVer;
    /// <summary>
    /// In kilobytes, so 1 GB; GetSilentHotUpdateSize takes 0 for a text that is no number.
    /// </summary>
    public string silentHotUpdateSize = "1048576";
    public string skipHotUpdate = "0";
}

/// <summary>The content that goes with a client.</summary>
[Serializable]
public class HotUpdateConfigObj
{
    public string mainVersion = "";
    public string hotVersion = "";
}

[Serializable]
public class InformedConsentObj
{
    public const string AsapMode = "asap";
    public const string KindlyMode = "kindly";

    public string mode = KindlyMode;
}

[Serializable]
public class MiscObj
{
    /// <summary>
    /// "0" turns rating off; GetRateMode reads the number as the mode.
    /// </summary>
    public string rating = "1";
    public string cdkeySwitch = "1";
}

[Serializable]
public class UrlObj
{
    public string storeGoogle = "";
    public string storeApple = "";
    public string socialLogo = "";
    public string socialUrl = "";
    public string newsUrl = "";
    public string guideUrl = "";
    public string cdkeyUrl = "";
}

[Serializable]
public class ComplianceSettingObj
{
    public string virtualPay = "0";
    public string state = "0";
    public string updateVersion = "0";
    public string server = "0";
    public string port = "0";
}
