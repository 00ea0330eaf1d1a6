using System;
using System.Collections;
using Brimhold.Engine;
using Framework.Guide;
using HexTiles;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Game.ScriptApi;

// Loading scenes, and telling the guide which scene and screen the player sees.
public static partial class LuaHelper
{
    /// <summary>Replaces all scenes. The callback comes in any case, also when there is no such scene.</summary>
    public static void LoadScene(string sceneName, Action? callback) => GameMain.BeginRoutine(LoadSceneImpl(sceneName, callback));

    /// <summary>
    /// Adds a scene to those that are there, or to the one that is still being downloaded: if that never comes because another has been
    /// asked for, neither does this one. The callback comes in any case, also when there is no such scene.
    /// </summary>
    public static void AdditiveScene(string sceneName, Action? callback) => GameMain.BeginRoutine(AddSceneImpl(sceneName, callback));

    public static void UnLoadScene(string sceneName) => SceneManager.UnloadAsync(sceneName);

    public static void OnSceneEnter(int sceneId, int mapId) => GuideSystemModule.SetGameSceneMap(sceneId, mapId);

    public static void OnSceneExit(int sceneId, int mapId)
    {
    }

    /// <param name="id">Not used.</param>
    public static void OnOpenUI(int id, string uiName) =>
        GuideWrapper.OnOpenUI(uiName, GuideSystemModule.ms_nGameSceneId, GuideSystemModule.ms_nGameMapId);

    /// <param name="id">Not used.</param>
    public static void OnCloseUI(int id, string uiName) =>
        GuideWrapper.OnCloseUI(uiName, GuideSystemModule.ms_nGameSceneId, GuideSystemModule.ms_nGameMapId);

    private static IEnumerator LoadSceneImpl(string sceneName, Action? callback)
    {
        SceneOperation? load = null;
        if (AssetBundleConfig.ResourceLoadMode == ResourceLoadMode.AssetBundle)
        {
            var bundle = SceneLoadManager.Instance.DynamicLoadScene(sceneName);
            if (!bundle.IsDone)
                yield return bundle;
            // Whoever was sent elsewhere during a download doesn't want to be brought back.
            if (!bundle.IsOutdated)
                load = SceneManager.LoadAsync(sceneName);
        }
        if (load == null)
            Log.Error("[场景加载]没有执行加载场景{0}", sceneName);
        else
            yield return load;
        callback?.Invoke();
    }

    private static IEnumerator AddSceneImpl(string sceneName, Action? callback)
    {
        // A scene whose bundle is being downloaded would take the place of this one, too.
        var joined = SceneLoadManager.Instance.Latest is { IsDone: false } bundle ? bundle : null;
        if (joined != null)
            yield return joined;
        if (joined is not { IsOutdated: true } && SceneManager.LoadAsync(sceneName, false) is { } load)
            yield return load;
        callback?.Invoke();
    }
}
