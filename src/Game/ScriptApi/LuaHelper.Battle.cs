/*
 * Scripts reach the native battle engine through these wrappers, and its log lines, messages and
 * results come back through delegates handed over as function pointers. Of the methods here only
 * SetBattleLogCallback calls Bind. BattleEngineConfigInit is separate from the calls into the
 * engine: it compares the stored signature with the wanted one and, if needed, rebuilds the config
 * folder from a bundle. The signature is stored last, so its presence means that the layout ran to
 * its end.
 */
using System;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Game.Battle;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;

namespace Brimhold.Game.ScriptApi;

/// <summary>
/// The shape under which the script function of this name is called; its parameters must keep to
/// this order.
/// </summary>
internal delegate void MsgToPlayerCallback_Lua(long roleId, uint msgId, string msg);

internal delegate void NotifyBattleResultCallback_Lua(string msg);

// The engine that decides battles: its life, its configuration files and its calls back.
public static partial class LuaHelper
{
    /// <summary>
    /// Preferences key for the signature of the files laid out last.
    /// </summary>
    private const string ConfigSignatureKey = "ConfigSignature";

    // The engine keeps bare pointers to these, so they must stay alive as long as the process.
    private static readonly (string Name, LogCallbackDelegate Callback)[] logCallbacks =
    [
        ("Fatal", FatalLogCallback), ("Error", ErrorLogCallback), ("Warn", WarnLogCallback), ("Info", InfoLogCallback), ("Debug", DeubgLogCallback),
    ];
    /// <summary>
    /// Kept in a field because a delegate made just for the call could be collected while the
    /// engine still holds its pointer.
    /// </summary>
    private static readonly SendMsgToPlayerDelegate sendMsgToPlayer = MsgToPlayCallback;
    private static readonly NotifyBattleResultDelegate notifyBattleResult = NotifyBattleResultCallback;

    /// <summary>
    /// The place in logCallbacks is the level the engine is told, from 0 for Fatal to 4 for Debug,
    /// so reordering the array would change the meaning. A refused level is only logged, and the
    /// others are still set up.
    /// </summary>
    public static void SetBattleLogCallback()
    {
        BattlePlugin_PInvoke.Bind();
        for (var level = 0; level < logCallbacks.Length; level++)
        {
            var (name, callback) = logCallbacks[level];
            var succeeded = BattlePlugin_PInvoke.SetupLogFunc(level, Marshal.GetFunctionPointerForDelegate(callback));
            EngineLog.Write($"SetupLogFunc {name} {(succeeded ? "Succ" : "Failed")}!");
        }
    }

    public static bool InitBattlePlugin(string configPath, bool bOpenGM)
    {
        var succeeded = BattlePlugin_PInvoke.InitBattlePlugin(configPath, bOpenGM);
        if (!succeeded)
            EngineLog.Error("BattlePlugin Init failed !!! path = " + configPath);
        return succeeded;
    }

    public static void ReleaseBattlePlugin() => BattlePlugin_PInvoke.ReleaseBattlePlugin();

    /// <summary>
    /// The engine gets whole thousandths, with the rest cut off: 12.3456 becomes 12345.
    /// </summary>
    public static void BattleLogicUpdate() => BattlePlugin_PInvoke.Update((long)(Time.RealTime * 1000));

    public static void SetupSendMsgToPlayer() =>
        BattlePlugin_PInvoke.SetupSendMsgToPlayer_Json(Marshal.GetFunctionPointerForDelegate(sendMsgToPlayer));

    public static void SetupNotifyBattleResult() =>
        BattlePlugin_PInvoke.SetupNotifyBattleResult_Json(Marshal.GetFunctionPointerForDelegate(notifyBattleResult));

    public static int GetVersionString() => BattlePlugin_PInvoke.GetLibVersion();

    /// <summary>
    /// Copies the engine's zero-terminated UTF-8 text into a string and leaves the engine's memory
    /// alone; a null pointer gives "". The next two work alike.
    /// </summary>
    public static string GetConfigSignature() => Marshal.PtrToStringUTF8(BattlePlugin_PInvoke.GetConfigSignature()) ?? "";

    public static string GetBattleBuildSignature() => Marshal.PtrToStringUTF8(BattlePlugin_PInvoke.GetBuildSignature()) ?? "";

    public static string GetBattleBuildTime() => Marshal.PtrToStringUTF8(BattlePlugin_PInvoke.GetBuildTime()) ?? "";

    /// <summary>Lays out the engine's configuration files anew when their signature has changed.</summary>
    public static void BattleEngineConfigInit()
    {
        if (GameConfig.Instance.battleConfigPathCollect is not { } wanted)
        {
            EngineLog.Error("The start scene names no battleConfigPathCollect, so the battle engine gets no configuration");
            return;
        }
        var folder = PathHelper.Combine(Folders.PersistentData, "config");
        var stored = Preferences.GetString(ConfigSignatureKey, "-1");
        // The folder is checked too, so files deleted from outside are laid out again although the
        // signature still matches. A signature never stored reads as "-1".
        if (string.Compare(stored, wanted.ConfigSignature, StringComparison.CurrentCulture) == 0 && Directory.Exists(folder))
            return;
        // Without a signature the next call begins again, should this one be cut short.
        Preferences.Delete(ConfigSignatureKey);
        // Written out before the folder is touched, so that the old signature can't outlive the
        // old files.
        Preferences.Save();
        // Removed as a whole, so that files the new configuration no longer names don't stay
        // behind.
        if (Directory.Exists(folder))
            Directory.Delete(folder, true);
        Directory.CreateDirectory(folder);
        // The folders come first because WriteAllBytes creates none.
        foreach (var path in wanted.DirectoryPaths)
            Directory.CreateDirectory(PathBelow(folder, path));
        // No files to write counts as success. If the bundle doesn't open, the signature stays
        // absent and the next call tries again.
        if (wanted.ConfigFilePaths.Count > 0 && !WriteBattleFiles(wanted, folder))
            return;
        Preferences.SetString(ConfigSignatureKey, wanted.ConfigSignature);
        Preferences.Save();
    }

    /// <returns>false when they aren't there</returns>
    private static bool WriteBattleFiles(BattleConfigPathCollect wanted, string folder)
    {
        if (Bundle.Open(PathHelper.Combine(UpdateConfig.STREAMING_ASSET_PATH, "config/battleconfig.bundle")) is not { } bundle)
            return false;
        try
        {
            foreach (var name in bundle.AssetNames)
            {
                // ConfigFilePaths leads from the asset's name to its path below the folder. Assets
                // it doesn't name, or that don't load as text, are passed over without changing
                // the result.
                if (wanted.ConfigFilePaths.TryGetValue(name, out var path) && bundle.Load<TextAsset>(name) is { } file)
                    File.WriteAllBytes(PathBelow(folder, path), file.Bytes);
            }
        }
        finally
        {
            // Also runs when a write or a path check throws; the exception then goes on to the
            // caller.
            bundle.Unload(true);
        }
        return true;
    }

    private static string PathBelow(string folder, string path)
    {
        // Resolves ".." and absolute paths before the test. With folder "/data/config", "a/b.txt"
        // passes, while "../x" becomes "/data/x" and throws. The added slash keeps out neighbours
        // such as "/data/config2"; folder itself must be absolute and end without a slash.
        var full = Path.GetFullPath(path, folder);
        return full.StartsWith(folder + "/", StringComparison.Ordinal) ? full : throw new InvalidDataException($"\"{path}\" leads out of {folder}");
    }

    /// <summary>
    /// Fatal and Error go to the error log, the three lower levels to the ordinary one.
    /// </summary>
    private static void FatalLogCallback(string codeFile, int codeLine, string message) =>
        EngineLog.Error($"Battle Log: [Fatal]:[{codeFile}] [{codeLine}]{message}");

    private static void ErrorLogCallback(string codeFile, int codeLine, string message) =>
        EngineLog.Error($"Battle Log: [Error]:[{codeFile}] [{codeLine}]{message}");

    private static void WarnLogCallback(string codeFile, int codeLine, string message) =>
        EngineLog.Write($"Battle Log: [Warn]:[{codeFile}] [{codeLine}] {message}");

    private static void InfoLogCallback(string codeFile, int codeLine, string message) =>
        EngineLog.Write($"Battle Log: [INFO]:[{codeFile}] [{codeLine}] {message}");

    private static void DeubgLogCallback(string codeFile, int codeLine, string message) =>
        EngineLog.Write($"Battle Log: [Debug]:[{codeFile}] [{codeLine}] {message}");

    /// <summary>
    /// Looks the script function up at each message instead of keeping it. With no module or no
    /// such function the message is dropped.
    /// </summary>
    private static void MsgToPlayCallback(long roleId, uint msgId, string msg) =>
        ScriptLuaModule.LuaModule?.Function<MsgToPlayerCallback_Lua>("MsgToPlayerCallback_Lua")?.Invoke(roleId, msgId, msg);

    private static void NotifyBattleResultCallback(string msg) =>
        ScriptLuaModule.LuaModule?.Function<NotifyBattleResultCallback_Lua>("NotifyBattleResultCallback_Lua")?.Invoke(msg);
}
