using System;
using System.Runtime.InteropServices;

namespace Brimhold.Game.Battle;

/// <summary>
/// The entries of the engine that decides battles. Stand-in: there is no such engine yet. It keeps the functions that it is given,
/// tells so when it starts, and decides nothing.
/// </summary>
internal static unsafe class BattlePlugin_PInvoke
{
    private const int InfoLevel = 3;

    private static readonly nint None = Marshal.StringToCoTaskMemUTF8("none");
    private static readonly nint[] LogFunctions = new nint[5];

    /// <param name="nLogLvl">0 fatal, 1 error, 2 warning, 3 information, 4 debug</param>
    /// <param name="function">(file, line, message) with texts of 8-bit characters</param>
    public static bool SetupLogFunc(int nLogLvl, nint function)
    {
        if ((uint)nLogLvl >= LogFunctions.Length)
            return false;
        LogFunctions[nLogLvl] = function;
        return true;
    }

    public static bool InitBattlePlugin(string pszConfigPath, bool bOpenGM)
    {
        Log("No battles are decided in this version");
        return true;
    }

    public static void ReleaseBattlePlugin()
    {
    }

    /// <param name="i64Tick">Milliseconds of real time.</param>
    public static void Update(long i64Tick)
    {
    }

    public static bool SetupSendMsgToPlayer_Json(nint function) => true;

    public static bool SetupNotifyBattleResult_Json(nint function) => true;

    public static int GetLibVersion() => 0;

    public static nint GetConfigSignature() => None;

    public static nint GetBuildSignature() => None;

    public static nint GetBuildTime() => None;

    private static void Log(string message)
    {
        var function = (delegate* unmanaged[Cdecl]<nint, int, nint, void>)LogFunctions[InfoLevel];
        if (function == null)
            return;
        var text = Marshal.StringToCoTaskMemUTF8(message);
        var file = Marshal.StringToCoTaskMemUTF8(nameof(BattlePlugin_PInvoke));
        function(file, 0, text);
        Marshal.FreeCoTaskMem(text);
        Marshal.FreeCoTaskMem(file);
    }
}
