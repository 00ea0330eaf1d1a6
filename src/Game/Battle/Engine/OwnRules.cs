/*
 * Answers the native engine's entries from one RuleEngine that the whole process shares. Battle
 * calls pass straight on to it, while the Setup entries turn raw function pointers into delegates,
 * through which its messages, results and log lines go out. When a session ends, the engine is
 * released and these callbacks are dropped, so they must be set up again to be heard.
 */
using System;
using System.Runtime.InteropServices;
using Brimhold.Rules;
using Quarn.Runtime;

namespace Brimhold.Game.Battle;

/// <summary>The client's own rules behind the entries of the native engine.</summary>
internal static class OwnRules
{
    private const int Version = 1;

    private static readonly LogCallbackDelegate?[] logs = new LogCallbackDelegate?[5];
    /// <summary>
    /// Stands below the logs, since static fields are set in textual order and Log reads that
    /// array.
    /// </summary>
    private static readonly RuleEngine engine = new() { Log = Log };
    /// <summary>
    /// Allocated once and never freed, so the pointer from GetBuild stays valid.
    /// </summary>
    private static readonly nint build = Marshal.StringToCoTaskMemUTF8($"Own rules {Version}");
    private static nint signature;

    static OwnRules() => GameSession.Ended += static () =>
    {
        Release();
        Array.Clear(logs);
        (engine.Message, engine.Ended) = (null, null);
    };

    public static void Test() => Log(LogLevel.Information, "Test");

    public static void TestText(string text) => Log(LogLevel.Information, text);

    public static bool SetupLogFunc(int level, nint function)
    {
        // As uint a negative level becomes huge (-1 is 4294967295), so one comparison leaves just
        // 0 to 4.
        if ((uint)level >= logs.Length)
            return false;
        logs[level] = Of<LogCallbackDelegate>(function);
        return true;
    }

    public static bool SetupSendMsgToPlayer(nint function)
    {
        var send = Of<SendMsgToPlayerDelegate>(function);
        // A zero pointer takes the callback away instead of wrapping null in a lambda that would
        // throw when called.
        engine.Message = send is null ? null : (player, kind, message) => send(player, kind, message);
        return true;
    }

    public static bool SetupNotifyBattleResult(nint function)
    {
        var notify = Of<NotifyBattleResultDelegate>(function);
        engine.Ended = notify is null ? null : result => notify(result);
        return true;
    }

    public static int GetBattleFieldNum() => engine.FieldCount;

    public static bool Init(string folder, bool openGM) => engine.Init(folder);

    public static void Release() => engine.Release();

    public static void Update(long tick) => engine.Update(tick);

    public static long CreateBattleField(long id, string text) => engine.CreateField(id, text);

    public static bool PushBattleInput(long field, ulong role, string text) => engine.PushInput(field, role, text);

    public static bool PlaceInitialHero(long field, ulong role, string text) => engine.PlaceHeroes(field, role, text);

    public static nint GetBuild() => build;

    public static int GetLibVersion() => Version;

    /// <summary>The text is valid until the next call.</summary>
    public static nint GetConfigSignature()
    {
        // Frees the text of the previous call; on the first the pointer is 0, which is ignored.
        Marshal.FreeCoTaskMem(signature);
        return signature = Marshal.StringToCoTaskMemUTF8(engine.ConfigSignature);
    }

    public static void TerminateRoleBattleFields(ulong role) => engine.EndFieldsOf(role);

    private static T? Of<T>(nint function) where T : Delegate => function == 0 ? null : Marshal.GetDelegateForFunctionPointer<T>(function);

    /// <summary>
    /// A level without a callback drops its message.
    /// </summary>
    private static void Log(LogLevel level, string message) => logs[(int)level]?.Invoke(nameof(OwnRules), 0, message);
}
