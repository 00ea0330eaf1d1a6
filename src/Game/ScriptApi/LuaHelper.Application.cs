using System;
using System.Globalization;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Console;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.ScriptApi;

// The application as a whole: leaving it, its versions, the launch screen, texts and times.
public static partial class LuaHelper
{
    /// <summary>Ends everything that runs and begins anew with the launch screen.</summary>
    public static void ReturnLoginScene() => GameHelper._ReturnLoginScene();

    /// <summary>Drops everything downloaded and begins anew.</summary>
    public static void ResetResHotState() => GameHelper.ResetResHotState();

    /// <summary>The answer comes as <see cref="LuaEventDefine.LUA_CheckVersionRet"/>.</summary>
    public static void RunCheckVersionWhenPlay() => GameMain.Instance.RunCheckVersionWhenPlay();

    public static void ExitGame() => Application.Quit();

    public static string GetGameVersion() => GameHelper.GetGameVersion();

    public static string GetGameVersionForServer() => GameHelper.GetGameVersionForServer();

    public static void ShowCustomSplatView() => GameHelper.ShowCustomSplatView();

    public static void HideCustomSplatView() => GameHelper.HideCustomSplatView();

    public static string GetStorePath() => Folders.PersistentData;

    public static string GetPersistentDataPath() => Folders.PersistentData;

    /// <summary>An empty text changes nothing.</summary>
    public static void CopyToClipboard(string? content)
    {
        if (!string.IsNullOrEmpty(content))
            Clipboard.Text = content;
    }

    /// <summary>An empty text empties the clipboard.</summary>
    public static void CopyStringToSystem(string? str) => Clipboard.Text = str ?? "";

    public static string? GetLocalizationText(int key) => LocalizationTable.GetLocalizationText(key);

    public static void SetStaticLabel(int textId, string str)
    {
    }

    /// <summary>Fills {0}, {1} … with the values.</summary>
    public static string StringFormat(string format, object?[] values) => string.Format(CultureInfo.CurrentCulture, format, values);

    /// <summary>Counts 16-bit units, so that a picture character is 2 long.</summary>
    public static int GetStringLength(string s) => s.Length;

    /// <summary>The moment in the player's time zone; 30 days ago for one that no calendar has.</summary>
    /// <param name="timeStamp">Seconds since 1970 in UTC.</param>
    public static DateTime GetDateTime(long timeStamp)
    {
        try
        {
            return DateTimeOffset.FromUnixTimeSeconds(timeStamp).LocalDateTime;
        }
        catch (ArgumentOutOfRangeException)
        {
            return DateTime.Now.AddDays(-30);
        }
    }

    public static string TimeStampFormat(long timeStamp) => GetDateTime(timeStamp).ToString(CultureInfo.CurrentCulture);

    /// <param name="num">Steps by which the launch bar moves on.</param>
    public static void UpdateLoadingProgress(int num, Action? OnProgress) => LaunchLoadingMgr.UpdateLoadingProgress(num, OnProgress);

    public static void CloseLaunchLoadingPanel() => LaunchLoadingMgr.CloseLaunchLoadingPanel();

    public static void SetLaunchTip(string str) => LaunchLoadingMgr.SetLaunchTip(str);

    public static void SetBtnGroupVisible(bool flag) => LaunchLoadingMgr.SetBtnGroupVisible(flag);

    public static void EndShowLoadingTips() => LaunchLoadingMgr.EndShowLoadingTips();

    public static bool IsEditorBuild() => false;

    public static bool IsIpadDevice() => GameHelper.IsDisableMsaaSimple();

    /// <summary>Hides the developers' panel, if there is one.</summary>
    public static void CloseDebugPanel()
    {
        if (PanelServices.AreRunning)
            DebugConsoleHost.Instance.Hide();
    }
}
