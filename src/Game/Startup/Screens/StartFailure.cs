using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.Startup;

/// <summary>
/// Tells the player that files are missing without which the game can't start, and offers to begin anew with those that the client
/// was delivered with.
/// </summary>
internal static class StartFailure
{
    /// <param name="missing">For the log.</param>
    public static void Show(string missing)
    {
        EngineLog.Error($"The game can't start: {missing} is missing or damaged");
        // These words can't come from a text table: it may be what is missing.
        var (message, repair, quit) = Global.DeviceLangType switch
        {
            LangType.CN => ("部分游戏文件缺失或已损坏。现在修复吗？", "修复", "退出"),
            LangType.ZN => ("部分遊戲檔案遺失或已損壞。現在修復嗎？", "修復", "退出"),
            LangType.TH => ("ไฟล์เกมบางส่วนหายไปหรือเสียหาย ซ่อมแซมตอนนี้เลยไหม", "ซ่อมแซม", "ออก"),
            _ => ("Some of the game's files are missing or damaged. Repair them now?", "Repair", "Quit"),
        };
        LaunchLoadingMgr.EndShowLoadingTips();
        LaunchLoadingMgr.SetLaunchTip("");
        if (GameMain.Instance.sysMsgPopUI?.GetComponent<SysMsgPopUI>() is not { } popUp)
            return;
        popUp.Init(new Dictionary<string, string> { ["context_2"] = repair, ["context_3"] = quit });
        popUp.Show(message, Repair, isCanClose: false, callbackCancel: () => Application.Quit(1));
    }

    private static void Repair()
    {
        GameHelper.ClearCache();
        GameHelper.ReturnLoginScene();
    }
}
