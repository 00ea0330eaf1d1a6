/*
 * Holds the logs among which LogHelper chooses one for the running platform. LogHelper calls Init
 * once and then LoadDefaultLogAdapters, and passes each line to the method of its level; what a
 * class leaves out falls back to the empty defaults of ILogHelper. All but LogHelperOther keep a
 * debug switch, which Init sets and SetDebugMode can only turn on. UniformLogger asks for that
 * switch through IsSetedNativeFeature to decide whether debug and info lines are written. As Init
 * overwrites the switch, SetDebugMode has to come after it.
 */
using System;
using System.Globalization;
using System.IO;
using Brimhold.Engine;
using ORN.Base.Foundation.Helper;
using ORN.Core;
using ORN.Foundation.Wrappers;

namespace ORN.Foundation.Log.Wrapper;

/// <summary>The SDK's native log, which writes files.</summary>
public sealed class LogHelperAndroid : ILogHelper
{
    /// <summary>The native log cuts off what is longer.</summary>
    private const int PieceLength = 250;

    /// <summary>
    /// Looked up at first use, because LogHelper constructs the helpers of all platforms before it
    /// chooses; an initializer here could reach for Java where there is none.
    /// </summary>
    private static JavaClass? logUtils, logHelper;

    private bool setedNativeFeature, logAdapterIsValid;

    private static JavaClass LogUtils => logUtils ??= new JavaClass("com.orn.sdk.wexley.utils.JLogUtils");
    private static JavaClass Wrapper => logHelper ??= new JavaClass("com.orn.wrapper.sdk.LogHelper");

    /// <summary>
    /// The answer of the Java side is both kept as the switch and returned; on true, LogHelper also
    /// turns on PAYMENT_ITEMS_LOG.
    /// </summary>
    public bool Init(string off, string vips) =>
        setedNativeFeature = Wrapper.CallStatic<bool>("init", UnityPlayer.CurrentActivity, "log.tag.ornsdk.logcat");

    public void SetDebugMode(bool isDebug)
    {
        // Once the switch is on, whether through Init or an earlier call, nothing more is passed
        // to Java, not even false.
        if (setedNativeFeature)
            return;
        setedNativeFeature = isDebug;
        LogUtils.CallStatic("setDebugMode", isDebug);
    }

    public bool IsSetedNativeFeature() => setedNativeFeature;

    public void LoadDefaultLogAdapters() => LogUtils.CallStatic("loadDefaultLogAdapters");

    public void AddLogAdapter(bool isValid)
    {
        // Calls with false go through each time; the first one with true is the last that does.
        if (logAdapterIsValid)
            return;
        logAdapterIsValid = isValid;
        Wrapper.CallStatic("addLogAdapter", UnityPlayer.CurrentActivity, LogFilePath(""), isValid);
    }

    public void Debug(string module, string content) => Write("d", module, content);
    public void Info(string module, string content) => Write("i", module, content);
    public void Warn(string module, string content) => Write("w", module, content);
    public void Error(string module, string content) => Write("e", module, content);

    public string LogFilePath(string userId) => ORNSDKContext.DataPath + "/sdk-log";
    public string LogFileTmpPath(string userId) => ORNSDKContext.DataPath + "/sdk-log-tmp";
    public bool GetPrefabFlagEnable() => setedNativeFeature;

    /// <summary>
    /// The level is the name of the Java method, so a wrong letter shows only at run time. Each
    /// piece becomes a log entry of its own under the same module.
    /// </summary>
    private static void Write(string level, string module, string content) =>
        StringHelper.CutOff(content, PieceLength, piece => LogUtils.CallStatic(level, module, piece));
}

/// <summary>Keeps the switch and writes nothing.</summary>
public sealed class LogHelperIOS : ILogHelper
{
    /// <summary>
    /// Though nothing is written here, the switch still counts: it makes UniformLogger let debug
    /// and info lines through, and those of other threads go to the console.
    /// </summary>
    private bool setedNativeFeature;

    public bool Init(string off, string vips) => setedNativeFeature = false;
    public void SetDebugMode(bool isDebug) => setedNativeFeature |= isDebug;
    public bool IsSetedNativeFeature() => setedNativeFeature;
}

/// <summary>Writes to the console, once a file "ORNSDK.debug" or the switch asks for it.</summary>
public sealed class LogHelperWindows : ILogHelper
{
    private bool isDebugEnable;

    /// <summary>
    /// Only the file's existence counts, in the working directory or the data folder. It is looked
    /// for just here, so a file added later has no effect until the next start.
    /// </summary>
    public bool Init(string off, string vips) =>
        isDebugEnable = File.Exists("ORNSDK.debug") || File.Exists(ORNSDKContext.DataPath + Path.DirectorySeparatorChar + "ORNSDK.debug");

    public void SetDebugMode(bool isDebug) => isDebugEnable |= isDebug;
    public bool IsSetedNativeFeature() => isDebugEnable;
    public void Debug(string module, string content) => Write(module, content, LogKind.Plain);
    public void Info(string module, string content) => Write(module, content, LogKind.Plain);
    public void Warn(string module, string content) => Write(module, content, LogKind.Warning);
    public void Error(string module, string content) => Write(module, content, LogKind.Error);
    public bool GetPrefabFlagEnable() => isDebugEnable;

    private void Write(string module, string content, LogKind kind)
    {
        // While the switch is off, warnings and errors are dropped as well.
        if (isDebugEnable)
            EngineLog.Write(FormatMessage(module, content), kind, stack: false);
    }

    /// <summary>
    /// The invariant culture keeps the stamp the same on all machines; a Thai one, for example,
    /// would print the Buddhist year.
    /// </summary>
    private static string FormatMessage(string module, string content) =>
        $"##{DateTime.Now.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture)}##{module}##{content}";
}

/// <summary>Writes everything to the console, with stack traces once debugging is on.</summary>
public sealed class LogHelperEditor : ILogHelper
{
    private bool isDebugEnable;

    public bool Init(string off, string vips) => isDebugEnable = File.Exists("ORNSDK.debug");
    public void SetDebugMode(bool isDebug) => isDebugEnable |= isDebug;
    public bool IsSetedNativeFeature() => isDebugEnable;
    public void Debug(string module, string content) => Write(module, content, LogKind.Plain);
    public void Info(string module, string content) => Write(module, content, LogKind.Plain);
    public void Warn(string module, string content) => Write(module, content, LogKind.Warning);
    /// <summary>
    /// Goes past Write so that errors get no stack trace even while debugging is on.
    /// </summary>
    public void Error(string module, string content) => EngineLog.Write(FormatMessage(module, content), LogKind.Error, stack: false);
    public bool GetPrefabFlagEnable() => isDebugEnable;

    private void Write(string module, string content, LogKind kind) =>
        EngineLog.Write(FormatMessage(module, content), kind, isDebugEnable ? null : false);

    private static string FormatMessage(string module, string content) => $"##{module}##{content}";
}

/// <summary>For platforms without a log.</summary>
public sealed class LogHelperOther : ILogHelper;
