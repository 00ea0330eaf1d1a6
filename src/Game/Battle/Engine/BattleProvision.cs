using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.Battle;

/// <summary>Brings the lines of the engine that decides fights into the log, where no scripts do it.</summary>
public static class BattleProvision
{
    private const int Information = 3;

    // The engine keeps a bare pointer to it.
    private static readonly LogCallbackDelegate info = InfoLogCallback;

    public static void Init()
    {
        var accepted = BattlePlugin_PInvoke.SetupLogFunc(Information, Marshal.GetFunctionPointerForDelegate(info));
        EngineLog.Write(accepted ? "SetupLogFunc Succ!" : "SetupLogFunc Failed!");
    }

    public static void InfoLogCallback(string codeFile, int codeLine, string message) => EngineLog.Write($"[INFO]:[{codeFile}] [{codeLine}] {message}");

    public static void ErrorLogCallback(string codeFile, int codeLine, string message) => EngineLog.Error($"[Error]:[{codeFile}] [{codeLine}]{message}");
}
