using Brimhold.Engine;
using ORN.Core;
using ORN.Core.Components.Engine;
using ORN.Core.Configuration;
using ORN.Debugger.ConsoleLog;
using ORN.Debugger.UI;
using ORN.Debugger.Utils;
using ORN.Foundation.Log.Wrapper;

namespace ORN.Debugger;

/// <summary>
/// The SDK's debugger for testers: a button that floats above everything and opens what the SDK knows, and the capture of the console
/// for the SDK's log. It is there from the program's start to its end when the packaged switch is on.
/// </summary>
public class DORNGlobalGameObject : ORNMonoBehaviour
{
    private const string TAG = "DGGlobalGameObject", Template = "ORNSDK/Debugger/Prefabs/DORNCanvas";

    private static DORNGlobalGameObject? instance;

    private DORNFloaterPanelCanvas? floaterCanvas;
    private DORNConsoleLogService? consoleLogService;

    /// <summary>When the program starts.</summary>
    public static void InitializeOnLoad()
    {
        DORNLogUtils.Debug(TAG, "InitializeOnLoad");
        if (ORNDebuggerConfigManager.ShareInstance().DebugModeEnable)
            Open();
        else
            DORNLogUtils.Debug(TAG, "VEXA Debugger Disable");
    }

    /// <summary>Also for developers who want it without the switch.</summary>
    public static DORNGlobalGameObject Open()
    {
        DORNLogUtils.Debug(TAG, "VEXA Debugger Enable");
        ORNSDKRunningTimeConfig.DEBUG_MODE = ORNSDKRunningTimeConfig.ENABLE_LOG = ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG = true;
        DORNLogUtils.Debug(TAG, $"platform : {ORNSDKContext.Platform}");
        LogHelper.Init("0", "");
        LogHelper.SetDebugMode(true);
        LogHelper.AddLogAdapter(true);
        if (instance)
            return instance;
        DORNLogUtils.Debug(TAG, "Create ORN_DEBUGGER_CANVAS");
        var made = new GameObject("ORN_DEBUGGER_CANVAS");
        SceneManager.KeepAcrossScenes(made);
        return made.AddComponent<DORNGlobalGameObject>();
    }

    /// <returns>null while the debugger is off</returns>
    public static DORNGlobalGameObject? ShareInstance() => instance;

    /// <returns>null without the debugger's template</returns>
    public DORNConsoleLogService? GetConsoleService() => consoleLogService;

    protected override void Awake()
    {
        DORNLogUtils.Debug(TAG, "awake");
        instance = this;
        if (BuiltIn.Load<GameObject>(Template) is not { } template)
        {
            DORNLogUtils.Error(TAG, "load prefab failed : " + Template);
            return;
        }
        var overlay = Copy(template, Transform);
        floaterCanvas = overlay.GetComponent<DORNFloaterPanelCanvas>() ?? overlay.AddComponent<DORNFloaterPanelCanvas>();
        DORNLogUtils.Debug(TAG, "init consoleService");
        consoleLogService = new DORNConsoleLogService(this);
    }

    /// <summary>All that waits, unlike the SDK itself: testers don't mind a slow frame.</summary>
    protected override void Update()
    {
        base.Update();
        while (RunNext())
        {
        }
    }

    protected override void OnDestroy()
    {
        consoleLogService?.Dispose();
        if (ReferenceEquals(instance, this))
            instance = null;
    }
}
