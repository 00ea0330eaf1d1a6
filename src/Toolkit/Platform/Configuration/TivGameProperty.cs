using System;
using System.Collections.Generic;
using System.Globalization;
using System.IO;
using System.Linq;
using System.Text;
using Brimhold.Engine;
using Brimhold.Framework.Util;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Update;
using Quarn.Runtime;
using Quarn.Runtime.Util;

namespace Plateform;

/// <summary>One login server.</summary>
public record TivLoginServerData(string IPAddress, int Port)
{
    public TivLoginServerData() : this("", 0)
    {
    }
}

/// <summary>What is known about the signed-in player and the game's configuration. Lives as long as the process.</summary>
public partial class TivGameProperty
{
    private const int PortOfDefault = 6101, UsualPort = 9339;

    private readonly List<TivLoginServerData> LoginServerList = []; // not tried yet
    private TivLoginServerData DefaultLoginServerData = new(ClientSettings.Get("GAME_LOGIN_HOST"), PortOfDefault);
    private string signedKey = "";
    private string[]? vecWhiteList;

    public static TivGameProperty Instance { get; } = new();

    public string GameId { get; set; } = "";

    /// <summary>The player's id on the platform.</summary>
    public long ZevId { get; private set; }

    /// <summary>Proves to the game's servers who the player is. Before a login it is the same for all.</summary>
    [HiddenFromScripts]
    public string SignedKey => signedKey.Length > 0 ? signedKey : signedKey = ClientSettings.Get("GAME_SIGNED_KEY");

    /// <summary>null until the platform has answered, or has failed to.</summary>
    public AppConfigInfo? appConfigInfo { get; private set; }

    public string AppUpdateVer => appConfigInfo?.LaunchPanel?.updateVersion ?? AppConfigInfo.DefaultVer;
    public string AppForceUpdateVer => appConfigInfo?.LaunchPanel?.forceUpdateVersion ?? AppConfigInfo.DefaultVer;

    /// <summary>The client's own.</summary>
    public string Version => GameGenParamConfig.Current?.CSVersion ?? "";
    public int VersionInt => VersionStrToInt(Version);

    /// <summary>Whether the player may enter while the servers are closed for the others.</summary>
    public bool IsInWhiteList => ListedPlayers().Contains(ZevId.ToString(CultureInfo.InvariantCulture));

    public uint GetVersionPromptCode() => (uint)VersionInt;

    /// <summary>A text that is no number changes nothing.</summary>
    public void SetZevId(string text)
    {
        if (long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id))
            ZevId = id;
    }

    public void SetSignedKey(string? text) => signedKey = text ?? "";

    public void SetDefaultLoginServerData(string ip, int port) => DefaultLoginServerData = new TivLoginServerData(ip, port);

    public void AddServerData(TivLoginServerData data) => LoginServerList.Add(data);

    /// <param name="text">A JSON document. An empty one keeps the present configuration, an unreadable one puts the usual in its place.</param>
    public void InitAppConfigInfo(string text)
    {
        Log.Debug("Appconfg Raw: {0}", text);
        vecWhiteList = null;
        try
        {
            if (text.Length > 0)
                appConfigInfo = JsonUtil.fromJson<AppConfigInfo>(text);
            if (appConfigInfo == null)
                appConfigInfo = AppConfigInfo.Create();
            else if (!appConfigInfo.IsOpenCheckServer() || !TakeLoginServers(appConfigInfo.CheckLoginServer))
                TakeLoginServers(appConfigInfo.LoginServer);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading the platform's configuration");
            appConfigInfo = AppConfigInfo.Create();
        }
    }

    /// <summary>For the time when nobody plays.</summary>
    internal void ForgetAppConfigInfo() => appConfigInfo = null;

    /// <summary>Tells the scripts where to log in: each call another server, the usual one in the end.</summary>
    /// <returns>whether it was the usual one.</returns>
    public bool ConnectLogin()
    {
        var server = DefaultLoginServerData;
        var usual = LoginServerList.Count == 0;
        if (!usual)
        {
            var index = Random.Shared.Next(LoginServerList.Count);
            server = LoginServerList[index];
            LoginServerList.RemoveAt(index);
        }
        if (!SDKParamsConfig.GetInstance().IsKnown(GameId))
        {
            EngineLog.Write("----------------GameId=异常补救");
            GameId = SDKParamsConfig.GetInstance().GetSdkParams(SDKParamsType.Android_EN);
        }
        LuaEventMgr.Instance.CallFunc(
            (int)LuaEventDefine.LUA_GetTivLoginInfo, GameId, ZevId, server.IPAddress, server.Port, SignedKey, DeviceId());
        return usual;
    }

    public string GetLocalResVersion() => UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY)
        ? UserDataManager.GetString(UpdateConfig.RES_VERSION_KEY)
        : GameGenParamConfig.GetGameAssetVersion();

    /// <summary>Whether the configuration lets this client play with the content that it has.</summary>
    public bool IsSkipHotUpdate()
    {
        if (appConfigInfo is not { } config)
            return false;
        // While an update is unfinished, some files are newer than the version says.
        var local = UserDataManager.HasKey(UpdateConfig.HOT_UPDATE_KEY) ? "" : GetLocalResVersion();
        return config.IsSkipHotUpdate() || (local.Length > 0 && config.HotUpdateConfig is [var first, ..] && first.hotVersion == local);
    }

    public bool IsHotUpdate() => appConfigInfo?.IsHotUpdate(GetLocalResVersion()) ?? false;

    public bool IsHotForceUpdate() => appConfigInfo?.IsHotForceUpdate(GetLocalResVersion()) ?? true;

    public bool IsCanSkipHotUpdate() => !IsHotForceUpdate() && IsHotUpdate();

    /// <inheritdoc cref="AppConfigInfo.GetSilentHotUpdateSize"/>
    public long GetSilentHotUpdateSize() => appConfigInfo?.GetSilentHotUpdateSize() ?? 0;

    // Small values that each player of this device has for himself.

    public void SetZevidKeyCache(string key, string value) => UserDataManager.SetString_UserData(KeyOfPlayer(key), value);
    public bool IsExistZevIdKeyCache(string key) => UserDataManager.HasKey_UserData(KeyOfPlayer(key));
    public string GetZevIdKeyCache(string key) => UserDataManager.GetString_UserData(KeyOfPlayer(key));
    public void ClearZevidKeyCache(string key) => UserDataManager.DeleteKey_UserData(KeyOfPlayer(key));

    /// <summary>A number that grows with the version: three places for each part after the first.</summary>
    public static int VersionStrToInt(string? text)
    {
        var parts = (text ?? "").Split('.');
        var number = 0;
        for (var i = 0; i < 3; i++)
        {
            var part = 0;
            foreach (var digit in i < parts.Length ? parts[i] : "")
                part = part * 10 + digit - '0';
            number = number * 1000 + part;
        }
        return number;
    }

    /// <summary>Whether the first is newer.</summary>
    public static bool CompareVersion(string first, string second) => VersionStrToInt(first) > VersionStrToInt(second);

    /// <summary>Both texts are world time.</summary>
    public static bool CheckIsVaildTime(string timeBegin, string timeEnd, DateTime now) =>
        TryReadTime(timeBegin, out var begin) && TryReadTime(timeEnd, out var end) && begin <= now && now < end;

    [HiddenFromScripts]
    public static void CreateUtf8txt(string path, string text)
    {
        try
        {
            File.WriteAllText(path, text + Environment.NewLine, Encoding.UTF8);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            EngineLog.Error("createUtf8txt fail " + e.Message);
        }
    }

    private static bool TryReadTime(string text, out DateTime time) =>
        DateTime.TryParse(text, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal | DateTimeStyles.AdjustToUniversal, out time);

    /// <summary>The platform's own idea of the device, once there is one.</summary>
    private static string DeviceId() => KungfuInstance.IsNull() ? SystemInfo.DeviceId : KungfuInstance.Get().UDID;

    private string KeyOfPlayer(string key) => string.Create(CultureInfo.InvariantCulture, $"{ZevId}_{key}");

    private string[] ListedPlayers() =>
        vecWhiteList ??= (appConfigInfo?.Update?.isMaintain?.whiteUid ?? "").Split(';', StringSplitOptions.RemoveEmptyEntries);

    /// <returns>whether there was one that can be reached</returns>
    private bool TakeLoginServers(List<HostPort>? servers)
    {
        if (servers is not [var first, ..])
            return false;
        DefaultLoginServerData = new TivLoginServerData(first.host ?? "", int.TryParse(first.port, out var port) ? port : UsualPort);
        LoginServerList.Clear();
        foreach (var server in servers)
        {
            if (!string.IsNullOrEmpty(server.host) && int.TryParse(server.port, out port) && port is >= 1 and <= 65535)
                LoginServerList.Add(new TivLoginServerData(server.host, port));
        }
        return LoginServerList.Count > 0;
    }
}
