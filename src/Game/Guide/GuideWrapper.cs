using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>How the game and its scripts speak to the guide: they tell what happens, and fill the ports of the node that is asked about.</summary>
public static class GuideWrapper
{
    /// <summary>What has been set since the last node or trigger took it, by the places of the ports.</summary>
    private static VariablePort? ms_vPortCaches;

    /// <summary>A guide runs.</summary>
    public static bool bDoing => GuideSystem.getInstance().bDoing;

    public static void ClearCache() => ms_vPortCaches?.Clear();

    public static void SetPortInt(byte index, int nValue) => (ms_vPortCaches ??= new VariablePort()).SetInt(index, nValue);

    public static void SetPortString(byte index, string? strValue) => (ms_vPortCaches ??= new VariablePort()).SetString(index, strValue);

    /// <summary>What has been set, as a list that is good until the next one is built.</summary>
    public static VariableList BuildArgvList(bool bUsedClear)
    {
        var argvs = VariableList.Get(2);
        ms_vPortCaches?.Build(argvs);
        if (bUsedClear)
            ClearCache();
        return argvs;
    }

    public static void FillNodePort(BaseNode? pNode, bool bUsedClear)
    {
        if (pNode is null)
            return;
        pNode.FillArgv(ms_vPortCaches);
        if (bUsedClear)
            ClearCache();
    }

    public static void OnTouchBegin(int touchId, Vector2 position, Vector2 deltaPosition) =>
        GuideSystem.getInstance().OnTouchBegin(touchId, position, deltaPosition);

    public static void OnTouchMove(int touchId, Vector2 position, Vector2 deltaPosition) =>
        GuideSystem.getInstance().OnTouchMove(touchId, position, deltaPosition);

    public static void OnTouchEnd(int touchId, Vector2 position, Vector2 deltaPosition) =>
        GuideSystem.getInstance().OnTouchEnd(touchId, position, deltaPosition);

    /// <summary>Ends a guide whose step isn't a must.</summary>
    public static void OnOptionStepCheck() => GuideSystem.getInstance().OverOptionState();

    /// <summary>Something of the game's own has happened that may complete a step; what has been set goes with it.</summary>
    public static void OnCustomCallback(int customType, int userData) =>
        GuideSystem.getInstance().OnCustomCallback(customType, userData, BuildArgvList(true));

    /// <inheritdoc cref="GuideSystem.DoGuide"/>
    public static bool DoGuide(int guid, int state, BaseNode? pStartNode, bool bForce) => GuideSystem.getInstance().DoGuide(guid, state, pStartNode, bForce);

    /// <summary>Starts a guide that waits for this type; what has been set are its arguments.</summary>
    /// <returns>Whether one has started, or runs already.</returns>
    public static bool OnCustomTrigger(int customType, bool bForce) => GuideSystem.getInstance().OnTrigger(customType, null, bForce, BuildArgvList(true));

    /// <inheritdoc cref="OnCustomTrigger"/>
    public static bool OnSceneChangeState(int sceneId, int mapId)
    {
        var argvs = VariableList.Get(2);
        argvs.AddInt(sceneId);
        argvs.AddInt(mapId);
        return Fire(GuideCustomTriggerDef.SceneChangeState, argvs);
    }

    /// <inheritdoc cref="OnCustomTrigger"/>
    public static bool OnOpenUI(string codeName, int sceneId, int mapId) => OnUI(GuideCustomTriggerDef.OpenUI, codeName, sceneId, mapId);

    /// <inheritdoc cref="OnCustomTrigger"/>
    public static bool OnCloseUI(string codeName, int sceneId, int mapId) => OnUI(GuideCustomTriggerDef.CloseUI, codeName, sceneId, mapId);

    private static bool OnUI(GuideCustomTriggerDef type, string codeName, int sceneId, int mapId)
    {
        var argvs = VariableList.Get(2);
        argvs.AddString(codeName);
        argvs.AddInt(sceneId);
        argvs.AddInt(mapId);
        return Fire(type, argvs);
    }

    private static bool Fire(GuideCustomTriggerDef type, VariableList argvs) => GuideSystem.getInstance().OnTrigger((int)type, null, false, argvs);
}
