using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Game.Startup;

namespace Plateform;

/// <summary>
/// The game's part of the platform's configuration. The fields bear the names of the document; numbers and versions are texts there.
/// </summary>
public class AppConfigInfo
{
    public const string DefaultVer = "0.0.0";

    public UpdateInfo? Update = new();
    public AppConfigMessages? Messages = new();
    public List<HostPort>? LoginServer;
    public List<ServerObj>? ServerList;
    public LaunchPanelObj LaunchPanel = new();
    public List<HotUpdateConfigObj>? HotUpdateConfig;
    public UrlObj Url = new();

    public static AppConfigInfo Create() => new();

    public bool IsUpdate() => IsOlderThan(LaunchPanel.updateVersion);

    public bool IsForceUpdate() => IsOlderThan(LaunchPanel.forceUpdateVersion);

    public bool IsSkipHotUpdate() => LaunchPanel.skipHotUpdate == "1";

    /// <summary>Whether the content may be updated.</summary>
    public bool IsHotUpdate(string localResVersion) => LaunchPanel.hotUpdateVersion switch
    {
        DefaultVer => false,
        "" => true,
        var offered => TivGameProperty.VersionStrToInt(localResVersion) < TivGameProperty.VersionStrToInt(offered),
    };

    /// <summary>Whether the content must be updated. Without a version of its own every update is required.</summary>
    public bool IsHotForceUpdate(string localResVersion) => LaunchPanel.hotForceUpdateVersion switch
    {
        DefaultVer or "" => true,
        var required => TivGameProperty.VersionStrToInt(localResVersion) < TivGameProperty.VersionStrToInt(required),
    };

    public bool IsCanSkipHotUpdate(string localResVersion) => IsHotUpdate(localResVersion) && !IsHotForceUpdate(localResVersion);

    /// <summary>Kilobytes that are downloaded without a question.</summary>
    public long GetSilentHotUpdateSize() =>
        long.TryParse(LaunchPanel.silentHotUpdateSize, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var size) ? size : 0;

    /// <summary>Such as <c>1:Ashford:1;2:Ravenmoor:1</c>: id, name and state of each server.</summary>
    public string GetServerListStr() => string.Join(';', (ServerList ?? []).Where(s => s.isValid()).Select(s => $"{s.srvId}:{s.srvName}:{s.srvState}"));

    private static bool IsOlderThan(string version) => GameAnnouncementsHelper.primaryAppConf != null
        && TivGameProperty.VersionStrToInt(GameGenParamConfig.Current?.CSVersion) < TivGameProperty.VersionStrToInt(version);
}

[Serializable]
public class UpdateInfo
{
    public IsMaintainInfo? isMaintain;
    public string message = "";
    public string title = "";
}

[Serializable]
public class IsMaintainInfo
{
    /// <summary>"1" when the servers are, or soon will be, closed.</summary>
    public string? state;

    /// <summary>How far the two times are from UTC, such as <c>-05:00</c>.</summary>
    public string? offset;

    /// <summary>Such as <c>2024-03-05 09:07</c>.</summary>
    public string? startAt;
    public string? endAt;
    public string? serverIds;
    public string? whiteUid;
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
    public string? srvId;
    public string? srvName;
    public string srvState = "1";

    public bool isValid() => !string.IsNullOrEmpty(srvId) && !string.IsNullOrEmpty(srvName);
}

/// <summary>What the launch screen decides by.</summary>
[Serializable]
public class LaunchPanelObj
{
    public string updateVersion = AppConfigInfo.DefaultVer;
    public string forceUpdateVersion = AppConfigInfo.DefaultVer;
    public string hotUpdateVersion = AppConfigInfo.DefaultVer;
    public string hotForceUpdateVersion = AppConfigInfo.DefaultVer;
    public string silentHotUpdateSize = "1048576";
    public string skipHotUpdate = "0";
}

[Serializable]
public class HotUpdateConfigObj
{
    public string mainVersion = "";
    public string hotVersion = "";
}

[Serializable]
public class UrlObj
{
    public string storeGoogle = "";
    public string guideUrl = "";
}
