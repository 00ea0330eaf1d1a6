using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Script.Game.Helpers;

namespace Plateform;

/// <summary>
/// The game's part of the platform's configuration. The fields bear the names of the document; numbers and versions are texts there.
/// A client that is being looked at before its release (see <see cref="IsOpenCheckServer"/>) hears of no updates, maintenance or codes.
/// </summary>
[Serializable]
public class AppConfigInfo
{
    public const string DefaultVer = "0.0.0";

    public UpdateInfo? Update = new();
    public AppConfigMessages? Messages = new();
    public List<HostPort>? LoginServer;

    /// <summary>For clients that are being reviewed.</summary>
    public List<HostPort>? CheckLoginServer;
    public List<ServerObj>? ServerList;
    public LaunchPanelObj? LaunchPanel = new();
    public List<HotUpdateConfigObj>? HotUpdateConfig;
    public InformedConsentObj? InformedConsent = new();
    public MiscObj? Misc = new();
    public UrlObj? Url = new();
    public ComplianceSettingObj? ComplianceSetting = new();
    public HostPort? SeasonServerConf;

    public bool IsAgreementKindlyMode => InformedConsent?.mode == InformedConsentObj.KindlyMode;

    public static AppConfigInfo Create() => new();

    /// <summary>Whether this client's content is what the store's reviewers look at, who play on servers of their own.</summary>
    public bool IsOpenCheckServer()
    {
        if (GameAnnouncementsHelper.primaryAppConf?.GetPrimaryAppConfParsedDataV2() is not { } data)
            return false;
        if (int.TryParse(data.IOSReviewSettingServerId, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var serverId))
            PlatformPaymentHelper.CheckServerIdForPay = serverId;
        string? host = data.IOSReviewSettingLoginServerIp, port = data.IOSReviewSettingLoginServerPort;
        if (!string.IsNullOrEmpty(host) && !string.IsNullOrEmpty(port))
            CheckLoginServer ??= [new HostPort { host = host, port = port }];
        return TivGameProperty.VersionStrToInt(GameGenParamConfig.GetGameAssetVersion()) == TivGameProperty.VersionStrToInt(data.IOSReviewSettingClientVersion);
    }

    public bool IsTivGMPackage() => false;

    /// <summary>Whether the scripts show the hints at the login, which have their time.</summary>
    public bool isShowLogin() => IsForPlayers() && LaunchPanel is { showLoginTips: "1" } panel
        && GameAnnouncementsHelper.standardTime is { } now && TivGameProperty.CheckIsVaildTime(panel.loginTipsStart, panel.loginTipsEnd, now.Date);

    public bool IsUpdate() => IsForPlayers() && IsOlderThan(LaunchPanel?.updateVersion);

    public bool IsForceUpdate() => IsForPlayers() && IsOlderThan(LaunchPanel?.forceUpdateVersion);

    public bool isMaintain() => IsForPlayers() && Update?.isMaintain?.IsMaintaining() == true;

    public bool isOpenCdKey() => !IsOpenCheckServer() && Misc?.cdkeySwitch == "1";

    public bool isOpenRate() => !IsOpenCheckServer() && Misc != null && Misc.rating != "0";

    public int GetRateMode() => int.TryParse(Misc?.rating, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var mode) ? mode : 0;

    public bool IsSkipHotUpdate() => LaunchPanel?.skipHotUpdate == "1";

    /// <summary>Whether the content may be updated.</summary>
    public bool IsHotUpdate(string localResVersion) => LaunchPanel?.hotUpdateVersion switch
    {
        DefaultVer => false,
        null or "" => true,
        var offered => TivGameProperty.VersionStrToInt(localResVersion) < TivGameProperty.VersionStrToInt(offered),
    };

    /// <summary>Whether the content must be updated. Without a version of its own every update is required.</summary>
    public bool IsHotForceUpdate(string localResVersion) => LaunchPanel?.hotForceUpdateVersion switch
    {
        DefaultVer or null or "" => true,
        var required => TivGameProperty.VersionStrToInt(localResVersion) < TivGameProperty.VersionStrToInt(required),
    };

    public bool IsCanSkipHotUpdate(string localResVersion) => IsHotUpdate(localResVersion) && !IsHotForceUpdate(localResVersion);

    /// <summary>Kilobytes that are downloaded without a question.</summary>
    public long GetSilentHotUpdateSize()
    {
        var size = long.TryParse(LaunchPanel?.silentHotUpdateSize, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var parsed) ? parsed : 0;
        EngineLog.Write($"silentHotUpdateSize:{size}");
        return size;
    }

    /// <summary>Such as <c>1:Ashford:1;2:Ravenmoor:1</c>: id, name and state of each server.</summary>
    public string GetServerListStr() => string.Join(';', (ServerList ?? []).Where(s => s.isValid()).Select(s => $"{s.srvId}:{s.srvName}:{s.srvState}"));

    public ServerObj? GetServrObjById(string id) => ServerList?.Find(server => server.srvId == id);

    public void Reset()
    {
        (Update, Messages, ComplianceSetting) = (null, null, null);
        (LoginServer, CheckLoginServer, ServerList) = (null, null, null);
    }

    /// <summary>Without a configuration from the platform nobody is told anything.</summary>
    private bool IsForPlayers() => GameAnnouncementsHelper.primaryAppConf != null && !IsOpenCheckServer();

    private static bool IsOlderThan(string? version) =>
        TivGameProperty.VersionStrToInt(GameGenParamConfig.Current?.CSVersion) < TivGameProperty.VersionStrToInt(version);
}
