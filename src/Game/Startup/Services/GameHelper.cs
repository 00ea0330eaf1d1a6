using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.Troops;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;
using Quarn.Runtime.Util;

namespace Brimhold.Game.Startup;

/// <summary>Small services for the whole game: versions, downloaded state, and the way back to the login screen.</summary>
public static class GameHelper
{
    private const string Purchases = "orn.sdk.payment.", OlderPurchases = "zev.sdk.payment.";

    private static bool isReturning;

    static GameHelper() => GameSession.Ended += Destroy;

    /// <summary>Insets of a phone that tells them only to its own code.</summary>
    public static Vector2 IosSafeTopBottom;

    /// <summary>null until it has been loaded.</summary>
    public static GameGenParamConfig? GameGenParam
    {
        get => GameGenParamConfig.Current;
        internal set => GameGenParamConfig.Current = value;
    }

    /// <summary>The root of everything that stands on the map; it outlives scenes.</summary>
    public static GameObject WorldObjs
    {
        get
        {
            if (!WorldObjsMgr.HasInstance())
                WorldLayers.Root.AddComponent<WorldObjsMgr>();
            return WorldLayers.Root;
        }
    }

    /// <inheritdoc cref="WorldLayers.Create"/>
    public static GameObject CreateLayerRoot(string name) => WorldLayers.Create(name);

    public static void ShowLaunchLoadingPanel() => LaunchLoadingMgr.ShowLaunchLoadingPanel();

    public static void CloseLaunchLoadingPanel() => LaunchLoadingMgr.CloseLaunchLoadingPanel();

    public static void SetInitTip() => LaunchLoadingMgr.SetInitTip();

    public static void LoadGameGenParamConfig()
    {
        var asset = BuiltIn.Load<DataAsset>("GameGenParamConfig");
        if (asset == null)
            EngineLog.Error("GameParam Load Error!!!");
        else
            GameGenParam = asset as GameGenParamConfig;
    }

    /// <inheritdoc cref="GameGenParamConfig.GetGameAssetVersion"/>
    public static string GetGameAssetVersion() => GameGenParamConfig.GetGameAssetVersion();

    public static string GetGameVersionForServer() => $"{GameGenParam?.CSVersion}_{GetGameAssetVersion()}";

    /// <summary>As the player sees it.</summary>
    public static string GetGameVersion()
    {
        var debug = UserDataManager.GetInt(UpdateScene.DebugModeKey) == 1 ? "__Debug" : " ";
        return $"App v.{GameGenParam?.CSVersion} Res v.{GetGameAssetVersion()}{debug}";
    }

    /// <summary>Drops all downloaded content and what is remembered about it. If the program ends meanwhile, the next start finishes it.</summary>
    public static void ClearCache()
    {
        // Until the last line the content counts as that of another client, which every start drops.
        UserDataManager.SetString(UpdateConfig.RES_VERSION_CHECK_KEY, "dropped");
        DropDownloads(ClearDB);
        UserDataManager.DeleteKey(UpdateScene.DefaultLangCodeKey);
        UserDataManager.DeleteKey("E_Character_Data_GameSetting");
        UserDataManager.SetString(UpdateConfig.RES_VERSION_CHECK_KEY, GameGenParam?.CSVersion);
    }

    /// <summary>Drops the downloaded content, and first what says that it is there.</summary>
    /// <param name="clearRecords">Removes what the database knows of it.</param>
    internal static void DropDownloads(Action clearRecords)
    {
        UserDataManager.DeleteKey(UpdateConfig.RES_VERSION_KEY);
        IoCRepository.Instance.Get<AssetsFileModule>()?.ForgetDownloads();
        clearRecords();
        if (Directory.Exists(UpdateConfig.UPDATE_ASSET_PATH))
            Directory.Delete(UpdateConfig.UPDATE_ASSET_PATH, true);
    }

    public static void ClearDB()
    {
        if (IoCRepository.Instance.Get<DatabaseModule>() is { } running)
        {
            running.ClearData();
            return;
        }
        var temporary = new DatabaseModule();
        temporary.Start();
        temporary.ClearData();
        temporary.End();
    }

    /// <summary>Makes the client as new, and starts it again. What has been paid for and not yet delivered stays known.</summary>
    public static void ResetResHotState()
    {
        HttpThreadRequest.AbortDown();
        foreach (var key in Preferences.Keys())
        {
            if (!key.StartsWith(Purchases, StringComparison.Ordinal) && !key.StartsWith(OlderPurchases, StringComparison.Ordinal))
                Preferences.Delete(key);
        }
        ClearCache();
        ReturnLoginScene();
    }

    public static void ReturnLoginScene()
    {
        if (GameMain.HasInstance())
            GameMain.Instance.ReturnLoginScene();
    }

    /// <summary>
    /// Ends the running game with all its state and loads the start scene, as soon as whoever asks has come back: what a script says after
    /// it would begin parts of the game anew. Until the next game has its root, asking again does nothing.
    /// </summary>
    public static void _ReturnLoginScene()
    {
        if (isReturning)
            return;
        isReturning = true;
        MainThread.Post(EndGame);
    }

    /// <summary>A new root is there, which can be left again.</summary>
    internal static void RootBegins() => isReturning = false;

    internal static void EndGame()
    {
        isReturning = true;
        GameSession.End(GameMain.HasInstance() ? GameMain.Instance.Destroy : null);
        SingletonManager.Instance.DestorySingletons();
        // Singletons may store the player's values until they end.
        UserDataManager.ClearUserkeyFix();
        SceneManager.DropLoads();
        SceneManager.LoadAsync(FirstScene.Name);
    }

    public static void Destroy()
    {
        GameGenParam = null;
    }

    /// <inheritdoc cref="UIPlaces.SafeAreaInsets"/>
    public static Vector4 GetSafeAreaInsets() => UIPlaces.SafeAreaInsets;

    public static Vector2 GetIosSafeTopBottom() => IosSafeTopBottom;

    /// <summary>Makes a layer of the interface with a place of its own in the drawing order.</summary>
    public static GameObject CreateUILayerRoot(string name, int sortLayerValue) => UILayers.Create(name, sortLayerValue);

    public static void ShowCustomSplatView() => CallActivity("showSplash");

    public static void HideCustomSplatView() => TimerManager.Instance.AddTimer(0.1f, _ => CallActivity("hideSplash"));

    public static bool IsDisableMsaaSimple() => false;

    private static void CallActivity(string method)
    {
        using var player = new JavaClass(GameActivity.PlayerClass);
        using var activity = player.GetStatic<JavaObject>("currentActivity");
        activity.Call(method);
    }
}
