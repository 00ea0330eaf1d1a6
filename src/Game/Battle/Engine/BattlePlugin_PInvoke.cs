/*
 * Offers the battle engine as static methods, each of which calls a private delegate field. The
 * fields start out with the functions of OwnRules, and Bind hands this type to NativePluginLoader
 * when the library's file exists, so callers need not know which side answers. Bind comes before
 * the first use, then InitBattlePlugin, Update again and again, and ReleaseBattlePlugin; runs
 * remembers whether a release is still owed when the game session ends.
 */
using System.IO;
using System.Runtime.InteropServices;
using Quarn.Runtime;

namespace Brimhold.Game.Battle;

/// <summary>
/// The entries of the engine that decides fights: of the native library "battle" where its file lies beside the program, else of the
/// client's own rules. Texts are JSON where a name ends in Json; a text that comes back belongs to the engine.
/// </summary>
[PluginAttr(BattlePluginDLL)]
public static class BattlePlugin_PInvoke
{
    /// <summary>
    /// The bare name, without folder or extension; Bind adds both.
    /// </summary>
    public const string BattlePluginDLL = "battle";

    /// <summary>
    /// Not readonly, since the loader may put native functions in place of these defaults. The
    /// attribute carries the entry's name through nameof, so renaming a public method also changes
    /// the name that is looked for in the library.
    /// </summary>
    [PluginFunctionAttr(nameof(Add))] private static TwoNumbers add = static (a, b) => a + b;
    [PluginFunctionAttr(nameof(Sub))] private static TwoNumbers sub = static (a, b) => a - b;
    [PluginFunctionAttr(nameof(Test))] private static Call test = OwnRules.Test;
    [PluginFunctionAttr(nameof(TestPB_Json))] private static TakeText testPBJson = OwnRules.TestText;
    [PluginFunctionAttr(nameof(TestPB_Binary))] private static TakeText testPBBinary = OwnRules.TestText;
    [PluginFunctionAttr(nameof(SetupSendMsgToPlayer_Json))] private static TakeFunction setupSendMsgToPlayer = OwnRules.SetupSendMsgToPlayer;
    [PluginFunctionAttr(nameof(SetupNotifyBattleResult_Json))] private static TakeFunction setupNotifyBattleResult = OwnRules.SetupNotifyBattleResult;
    [PluginFunctionAttr(nameof(SetupLogFunc))] private static TakeLogFunction setupLogFunc = OwnRules.SetupLogFunc;
    [PluginFunctionAttr(nameof(GetBattleFieldNum))] private static GiveNumber getBattleFieldNum = OwnRules.GetBattleFieldNum;
    [PluginFunctionAttr(nameof(InitBattlePlugin))] private static Begin initBattlePlugin = OwnRules.Init;
    [PluginFunctionAttr(nameof(ReleaseBattlePlugin))] private static Call releaseBattlePlugin = OwnRules.Release;
    [PluginFunctionAttr(nameof(Update))] private static TakeTime update = OwnRules.Update;
    [PluginFunctionAttr(nameof(CreateBattleField_Json))] private static MakeField createBattleField = OwnRules.CreateBattleField;
    [PluginFunctionAttr(nameof(PushBattleInput_Json))] private static TakeWish pushBattleInput = OwnRules.PushBattleInput;
    [PluginFunctionAttr(nameof(PlaceInitialHero_Json))] private static TakeWish placeInitialHero = OwnRules.PlaceInitialHero;
    [PluginFunctionAttr(nameof(GetBuildTime))] private static GiveText getBuildTime = OwnRules.GetBuild;
    [PluginFunctionAttr(nameof(GetBuildSignature))] private static GiveText getBuildSignature = OwnRules.GetBuild;
    [PluginFunctionAttr(nameof(GetLibVersion))] private static GiveNumber getLibVersion = OwnRules.GetLibVersion;
    [PluginFunctionAttr(nameof(GetConfigSignature))] private static GiveText getConfigSignature = OwnRules.GetConfigSignature;
    [PluginFunctionAttr(nameof(TerminateRoleBattleFields))] private static TakeRole terminateRoleBattleFields = OwnRules.TerminateRoleBattleFields;

    /// <summary>Between a successful <see cref="InitBattlePlugin"/> and <see cref="ReleaseBattlePlugin"/>.</summary>
    private static bool runs;

    // A fight in whose middle the game ended would go on in the next one, and tell its scripts.
    static BattlePlugin_PInvoke() => GameSession.Ended += static () =>
    {
        // An engine that did not start, or was released already, is left alone.
        if (runs)
            ReleaseBattlePlugin();
    };

    public static int Add(int a, int b) => add(a, b);

    public static int Sub(int a, int b) => sub(a, b);

    public static void Test() => test();

    public static void TestPB_Json(string pszData) => testPBJson(pszData);

    /// <summary>
    /// Travels as text like TestPB_Json, for both use TakeText; on the way to native code a zero
    /// character would end it early.
    /// </summary>
    public static void TestPB_Binary(string pszData) => testPBBinary(pszData);

    /// <param name="pFunc">(player, kind, message)</param>
    public static bool SetupSendMsgToPlayer_Json(nint pFunc) => setupSendMsgToPlayer(pFunc);

    /// <param name="pFunc">(result)</param>
    public static bool SetupNotifyBattleResult_Json(nint pFunc) => setupNotifyBattleResult(pFunc);

    /// <param name="nLogLvl">0 fatal, 1 error, 2 warning, 3 information, 4 debug</param>
    /// <param name="pFunc">A <see cref="LogCallbackDelegate"/>.</param>
    public static bool SetupLogFunc(int nLogLvl, nint pFunc) => setupLogFunc(nLogLvl, pFunc);

    public static int GetBattleFieldNum() => getBattleFieldNum();

    /// <summary>
    /// A refused start leaves runs false, and then the end of the session releases nothing.
    /// </summary>
    public static bool InitBattlePlugin(string pszConfigPath, bool bOpenGM) => runs = initBattlePlugin(pszConfigPath, bOpenGM);

    public static void ReleaseBattlePlugin()
    {
        // Cleared before the call, so that a release that throws is not tried a second time when
        // the session ends.
        runs = false;
        releaseBattlePlugin();
    }

    /// <param name="i64Tick">Milliseconds, on a clock of the caller's choice.</param>
    public static void Update(long i64Tick) => update(i64Tick);

    /// <returns>The field's number; 0 when there is none.</returns>
    public static long CreateBattleField_Json(long nBattleFieldID, string pszParam) => createBattleField(nBattleFieldID, pszParam);

    public static bool PushBattleInput_Json(long nBattleFieldID, ulong uRoleID, string pszParam) => pushBattleInput(nBattleFieldID, uRoleID, pszParam);

    public static bool PlaceInitialHero_Json(long nBattleFieldID, ulong uRoleID, string pszParam) => placeInitialHero(nBattleFieldID, uRoleID, pszParam);

    /// <summary>
    /// A bare pointer to text that the engine owns: the caller copies the text out and must not
    /// free it.
    /// </summary>
    public static nint GetBuildTime() => getBuildTime();

    public static nint GetBuildSignature() => getBuildSignature();

    public static int GetLibVersion() => getLibVersion();

    public static nint GetConfigSignature() => getConfigSignature();

    /// <summary>Ends the player's fights.</summary>
    public static void TerminateRoleBattleFields(ulong uRoleID) => terminateRoleBattleFields(uRoleID);

    /// <summary>Takes the native library if it is there. Before the first use in each game.</summary>
    internal static void Bind()
    {
        // The parts are simply joined, so LibraryFolder has to end with its separator. Without the
        // file nothing is loaded and the fields keep what they hold.
        if (File.Exists(NativePluginLoader.LibraryFolder + BattlePluginDLL + NativePluginLoader.EXT))
            NativePluginLoader.singleton.Load([typeof(BattlePlugin_PInvoke)]);
    }

    /// <summary>
    /// These types describe the native functions: calling convention, order and width of the
    /// parameters must match the library, or the arguments arrive garbled. The marshalling counts
    /// for native functions; a call to OwnRules passes the values as they are.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate int TwoNumbers(int a, int b);
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate void Call();
    /// <summary>
    /// The native side gets a temporary UTF-8 copy that is freed when the call returns, so it has
    /// to copy what it wants to keep.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate void TakeText([MarshalAs(UnmanagedType.LPUTF8Str)] string text);
    /// <summary>
    /// I1 reads one byte of the result. By default a bool is taken as four bytes, and if the
    /// library sets just one, leftovers in the other three could turn false into true.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] [return: MarshalAs(UnmanagedType.I1)] private delegate bool TakeFunction(nint function);
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] [return: MarshalAs(UnmanagedType.I1)] private delegate bool TakeLogFunction(int level, nint function);
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate int GiveNumber();
    /// <summary>
    /// Returns nint and not string, because the marshaller would try to free a returned string,
    /// which belongs to the engine.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate nint GiveText();
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate void TakeTime(long tick);
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate void TakeRole(ulong role);
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] private delegate long MakeField(long id, [MarshalAs(UnmanagedType.LPUTF8Str)] string text);

    /// <summary>
    /// Here the flag that goes in needs I1 as well as the result, for the same one-byte bool.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] [return: MarshalAs(UnmanagedType.I1)]
    private delegate bool Begin([MarshalAs(UnmanagedType.LPUTF8Str)] string folder, [MarshalAs(UnmanagedType.I1)] bool openGM);

    /// <summary>
    /// The field comes first, then the role, both 64 bits wide; swapped arguments of fitting value
    /// would not be noticed by the native side's signature.
    /// </summary>
    [UnmanagedFunctionPointer(CallingConvention.Cdecl)] [return: MarshalAs(UnmanagedType.I1)]
    private delegate bool TakeWish(long field, ulong role, [MarshalAs(UnmanagedType.LPUTF8Str)] string text);
}
