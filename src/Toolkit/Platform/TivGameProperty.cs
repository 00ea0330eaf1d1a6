using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Game.Script;
using Brimhold.Game.Startup;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Plateform;

/// <summary>One login server.</summary>
public record TivLoginServerData(string IPAddress, int Port);

/// <summary>What is known about the signed-in player and the game's configuration. Lives as long as the process.</summary>
public class TivGameProperty
{
    private const int UsualPort = 9339;

    private readonly List<TivLoginServerData> LoginServerList = []; // not tried yet
    private TivLoginServerData DefaultLoginServerData = new("127.0.0.1", 6101);

    public static TivGameProperty Instance { get; } = new();

    public string GameId { get; set; } = "";

    /// <summary>The player's id on the platform.</summary>
    public long ZevId { get; private set; }

    public string SignedKey { get; private set; } = "";

    /// <summary>null until the platform has answered, or has failed to.</summary>
    public AppConfigInfo? appConfigInfo { get; private set; }

    /// <summary>A text that is no number changes nothing.</summary>
    public void SetZevId(string text)
    {
        if (long.TryParse(text, NumberStyles.AllowLeadingSign, CultureInfo.InvariantCulture, out var id))
            ZevId = id;
    }

    public void SetSignedKey(string text) => SignedKey = text;

    /// <param name="text">A JSON document. An empty one keeps the present configuration, an unreadable one puts the usual in its place.</param>
    public void InitAppConfigInfo(string text)
    {
        try
        {
            if (text.Length > 0)
                appConfigInfo = JsonMap.FromJson<AppConfigInfo>(text);
            if (appConfigInfo == null)
                appConfigInfo = AppConfigInfo.Create();
            else
                TakeLoginServers(appConfigInfo.LoginServer);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading the platform's configuration");
            appConfigInfo = AppConfigInfo.Create();
        }
    }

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
        LuaEventMgr.Instance.CallFunc(
            (int)LuaEventDefine.LUA_GetTivLoginInfo, GameId, ZevId, server.IPAddress, server.Port, SignedKey, SystemInfo.DeviceId);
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
        var local = GetLocalResVersion();
        return config.IsSkipHotUpdate() || (local.Length > 0 && config.HotUpdateConfig is [var first, ..] && first.hotVersion == local);
    }

    public bool IsHotUpdate() => appConfigInfo?.IsHotUpdate(GetLocalResVersion()) ?? false;

    public bool IsHotForceUpdate() => appConfigInfo?.IsHotForceUpdate(GetLocalResVersion()) ?? true;

    public bool IsCanSkipHotUpdate() => !IsHotForceUpdate() && IsHotUpdate();

    /// <inheritdoc cref="AppConfigInfo.GetSilentHotUpdateSize"/>
    public long GetSilentHotUpdateSize() => appConfigInfo?.GetSilentHotUpdateSize() ?? 0;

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

    private void TakeLoginServers(List<HostPort>? servers)
    {
        if (servers is not [var first, ..])
            return;
        DefaultLoginServerData = new TivLoginServerData(first.host ?? "", int.TryParse(first.port, out var port) ? port : UsualPort);
        LoginServerList.Clear();
        foreach (var server in servers)
        {
            if (!string.IsNullOrEmpty(server.host) && int.TryParse(server.port, out port) && port is >= 1 and <= 65535)
                LoginServerList.Add(new TivLoginServerData(server.host, port));
        }
    }
}
