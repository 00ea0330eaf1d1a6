using ORN.Base.Foundation.Platform;
using ORN.Core;

namespace ORN.Foundation.Log.Wrapper;

/// <summary>What a platform's own log offers. One that offers nothing is silent and has no files.</summary>
public interface ILogHelper
{
    bool Init(string off, string vips) => false;
    void SetDebugMode(bool isDebug) { }
    bool IsSetedNativeFeature() => false;
    void LoadDefaultLogAdapters() { }
    void AddLogAdapter(bool isValid) { }
    void Debug(string module, string content) { }
    void Info(string module, string content) { }
    void Warn(string module, string content) { }
    void Error(string module, string content) { }
    string LogFilePath(string userId) => "";
    string LogFileTmpPath(string userId) => "";
    bool GetPrefabFlagEnable() => false;
}

/// <summary>The platform's log, chosen at the first use.</summary>
public static class LogHelper
{
    private static readonly ILogHelper helper = ORNPlatformActivator.SelectInstance<ILogHelper>(
        new LogHelperAndroid(), new LogHelperIOS(), new LogHelperWindows(), new LogHelperEditor(), new LogHelperOther())!;

    private static bool isInit;

    /// <summary>Starts the platform's log. Only the first call counts; the two settings have no effect on any platform.</summary>
    public static void Init(string off, string vips)
    {
        if (isInit)
            return;
        isInit = true;
        if (helper.Init(off, vips))
            ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG = true;
        helper.LoadDefaultLogAdapters();
    }

    public static void SetDebugMode(bool isDebug) => helper.SetDebugMode(isDebug);
    public static void AddLogAdapter(bool isValid) => helper.AddLogAdapter(isValid);
    public static bool IsSetedNativeFeature() => helper.IsSetedNativeFeature();
    public static bool IsPrefabFlagEnable() => helper.GetPrefabFlagEnable();

    public static void Debug(string module, string content) => helper.Debug(module, content);
    public static void Info(string module, string content) => helper.Info(module, content);
    public static void Warn(string module, string content) => helper.Warn(module, content);
    public static void Error(string module, string content) => helper.Error(module, content);

    /// <summary>The folder of the log files.</summary>
    public static string LogFilePath(string userId) => helper.LogFilePath(userId);

    /// <summary>Where log files are made ready for sending. On the phone the folder's name stands there twice, as its readers expect.</summary>
    public static string LogFileTmpPath(string userId) => helper.LogFileTmpPath(userId) + "/sdk-log-tmp";
}
