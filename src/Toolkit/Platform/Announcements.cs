using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Game.Startup;

namespace Plateform;

/// <summary>The platform's configuration as it was last loaded.</summary>
public static class GameAnnouncementsHelper
{
    /// <summary>null until one was loaded.</summary>
    public static ORNPrimaryAppConf? primaryAppConf;

    /// <summary>The server's time when it was loaded.</summary>
    public static ORNEasternStandardTime? standardTime;
}

/// <summary>Loads the platform's configuration: at the start, and anew when the servers are closed for maintenance.</summary>
public static class GameMaintenanceHelper
{
    private const string ConfigName = "server_config";
    private const int Patience = 5;

    /// <summary>Called after each configuration that <see cref="ReloadAppConfig"/> has brought.</summary>
    public static Action? OnLoadAppConf;

    public static void ReloadAppConfig() => Load(arrived =>
    {
        if (arrived)
            OnLoadAppConf?.Invoke();
        else
            ViewUtil.HideLoading();
    });

    /// <param name="answer">Called in a later frame, on the main thread: whether a configuration has arrived, which is then in use.</param>
    internal static void Load(Action<bool> answer)
    {
        var address = $"{GameGenParamConfig.Current?.GetUrlAddress()}/{ConfigName}";
        if (!UpdateWeb.IsSafe(address))
        {
            EngineLog.Warn($"The platform's configuration is only taken by https, not from {address}");
            MainThread.Post(() => answer(false));
            return;
        }
        var request = WebRequest.Get(address);
        request.Timeout = Patience;
        request.Send().completed += _ => answer(request.IsSuccess && Take(request));
    }

    private static bool Take(WebRequest answer)
    {
        try
        {
            var time = new ORNEasternStandardTime(TimeOf(answer).ToUnixTimeSeconds());
            GameAnnouncementsHelper.primaryAppConf = new ORNPrimaryAppConf(answer.Text, time);
            GameAnnouncementsHelper.standardTime = time;
            TivGameProperty.Instance.InitAppConfigInfo(answer.Text);
            return true;
        }
        catch (FormatException e)
        {
            EngineLog.Exception(e, $"reading {answer.Address}");
            return false;
        }
    }

    private static DateTimeOffset TimeOf(WebRequest answer) =>
        DateTimeOffset.TryParse(answer.GetResponseHeader("Date"), CultureInfo.InvariantCulture, DateTimeStyles.None, out var time) ? time : DateTimeOffset.UtcNow;
}
