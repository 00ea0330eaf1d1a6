using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Script;
using Framework.AT.Runtime;
using Quarn.Modular;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Plays the game's cutscenes, and is what scripts and guides know of them. A cutscene is created first, which gives its number, and
/// then played. Scripts hear of each change of its status; once it has ended its number is unknown. Before the game has begun, and for
/// unknown numbers, there is nothing to be had.
/// </summary>
public class CutsceneModule : UpdateModule, ICutsceneCallback
{
    private static CutsceneModule? ms_pInstance;

    private ResourceLoader? m_pLoader;
    private CutsceneManager? m_pMgr;

    internal static CutsceneManager? Manager => ms_pInstance?.m_pMgr;

    /// <returns>The cutscene's number; -1 when it can't be created, 0 before the game has begun.</returns>
    public static int CreateCutscene(string name, bool bAsync) => CreateCutscene(name, "", bAsync);

    /// <param name="subName">The part to play.</param>
    /// <inheritdoc cref="CreateCutscene(string, bool)"/>
    public static int CreateCutscene(string name, string subName, bool bAsync)
    {
        InitCheck();
        return Manager?.CreateCutscene(name, subName, bAsync, true) ?? 0;
    }

    /// <param name="subId">The part to play.</param>
    /// <inheritdoc cref="CreateCutscene(string, bool)"/>
    public static int CreateCutscene(string name, ushort subId, bool bAsync)
    {
        InitCheck();
        return Manager?.CreateCutscene(name, (int)subId, bAsync, true) ?? 0;
    }

    public static void PlayCutscene(int cutsceneId) => Manager?.PlayCutscene(cutsceneId);

    public static void StopCutscene(int cutsceneId) => Manager?.StopCutscene(cutsceneId);

    public static void StopCutsceneByName(string cutsceneName) => Manager?.StopCutscene(cutsceneName);

    public static void StopAllCutscenes() => Manager?.StopAllCutscenes();

    public static void PauseCutscene(int cutsceneId) => Manager?.PauseCutscene(cutsceneId);

    public static void PauseCutsceneByName(string cutsceneName) => Manager?.PauseCutscene(cutsceneName);

    public static void ResumeCutscene(int cutsceneId) => Manager?.ResumeCutscene(cutsceneId);

    public static void ResumeCutsceneByName(string cutsceneName) => Manager?.ResumeCutscene(cutsceneName);

    public static ICutsceneObject? GetCutsceneObject(int cutsceneId, ObjId objId) => Find(cutsceneId)?.GetObject(objId);

    /// <param name="name">Empty for any.</param>
    public static bool HasCutscenePlaying(string? name) => Manager?.IsCutscenePlaying(name) ?? false;

    /// <summary>Whether it exists, played or not.</summary>
    public static bool HasCutscenePlaying(int runtimeId) => Find(runtimeId) is not null;

    public static List<string>? GetPlayingCutsceneNameList() => Manager?.GetPlayingCutsceneNameList();

    public static string? GetCutsceneName(int cutsceneId) => Find(cutsceneId)?.GetName();

    public static string? GetCutsceneSubName(int cutsceneId) => Find(cutsceneId)?.GetSubName();

    /// <summary>The number that the part which is played has in its data.</summary>
    public static int GetCutsceneId(int cutsceneId) => Find(cutsceneId)?.GetCutsceneId() ?? 0;

    /// <summary>Seconds.</summary>
    public static float GetCutsceneDuration(int cutsceneId) => Find(cutsceneId)?.GetDuration() ?? 0;

    /// <inheritdoc cref="GetCutsceneDuration"/>
    public static float GetCutscenePlayTime(int cutsceneId) => Find(cutsceneId)?.GetTime() ?? 0;

    public static bool SetCutscenePlayTime(int cutsceneId, float time)
    {
        var instance = Find(cutsceneId);
        instance?.SetTime(time);
        return instance is not null;
    }

    /// <summary>Makes sure that cutscenes know the game's clips, and the game.</summary>
    public static void InitCheck()
    {
        CutsceneManager.OnCreateDriver = Kinds.CutsceneUtil.CreateDriver;
        CutsceneManager.OnCreateDataer = Kinds.CutsceneUtil.CreateDataer;
        if (Manager is { } manager)
            manager.RegisterCallback(ms_pInstance);
        else
            EngineLog.Error("CutsceneModule not init or init failed!");
    }

    public void OnCutsceneLoadAsset(string name, Action<EngineObject?> onLoaded, bool bAsync)
    {
        m_pLoader ??= ResourceLoader.Create();
        m_pLoader.LoadAsset(name, onLoaded, bAsync);
    }

    public void OnCutsceneUnloadAsset(EngineObject asset) => m_pLoader?.UnLoadAsset(asset);

    public void OnCutsceneSpawnInstance(string name, Action<GameObject?> onLoaded, bool bAsync)
    {
        if (AssetPoolModule.assetPoolModule is { } pool)
            pool.RequestAsset(name, bAsync, asset => onLoaded(asset as GameObject));
        else
            onLoaded(null);
    }

    public void OnCutsceneDespawnInstance(GameObject pInstance, string? name)
    {
        if (!pInstance)
            return;
        if (AssetPoolModule.assetPoolModule is not { } pool)
        {
            EngineObject.Destroy(pInstance);
            return;
        }
        pInstance.SetActive(false);
        pool.RecyleAsset(pInstance);
    }

    public void OnCutsceneStatus(int cutsceneInstanceId, EPlayableStatus eStatus) =>
        LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_CutSceneStateChange, cutsceneInstanceId, (int)eStatus);

    // Clips and events without a driver, and steps of the logic that nobody knows, end here.

    public bool OnCutscenePlayableCreateClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

    public bool OnCutscenePlayableDestroyClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip) => true;

    public bool OnCutscenePlayableFrameClip(CutscenePlayable? playable, in FrameData frame) => true;

    public bool OnCutscenePlayableFrameClipEnter(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

    public bool OnCutscenePlayableFrameClipLeave(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame) => true;

    public bool OnCutsceneEventTrigger(CutscenePlayable? playable, CutsceneTrack track, IBaseEvent happens) => true;

    public bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => true;

    protected override void OnInit()
    {
        ms_pInstance = this;
        m_pMgr = new CutsceneManager();
        InitCheck();
    }

    protected override void OnUpdate(float deltaTime) => m_pMgr?.Update(deltaTime);

    protected override void OnDispose()
    {
        m_pMgr?.Shutdown();
        m_pMgr = null;
        ResourceLoader.Destroy(m_pLoader);
        m_pLoader = null;
        ms_pInstance = null;
    }

    private static CutsceneInstance? Find(int cutsceneId) => Manager?.GetCutscene(cutsceneId);
}
