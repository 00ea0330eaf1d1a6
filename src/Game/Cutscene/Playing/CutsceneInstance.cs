using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>An object of a cutscene, and whether it ends with it.</summary>
public readonly record struct ObjCache(bool autoDestroy, ObjId objId, ICutsceneObject? pObj);

/// <summary>A running cutscene: the part that is played, the logic beside it, and the objects that both know.</summary>
public sealed class CutsceneInstance
{
    private readonly Dictionary<int, ObjCache> m_vObjIds = new(2);
    private bool m_bEnable;
    private string? m_strName;
    private int m_nGUID;
    private CutsceneGraph? m_pData;
    private CutsceneManager? m_pMgr;
    private CutscenePlayable? m_pPlayable;
    private AgentTree? m_pAgentTree;

    public bool IsEnable() => m_bEnable;

    public string? GetName() => m_strName;

    public void SetName(string? name) => m_strName = name;

    public string? GetSubName() => m_pPlayable?.GetName();

    public int GetGUID() => m_nGUID;

    public void SetGUID(int guid) => m_nGUID = guid;

    public CutsceneManager? GetCutsceneManager() => m_pMgr;

    public void SetCutsceneManager(CutsceneManager? manager) => m_pMgr = manager;

    public CutsceneGraph? GetGraph() => m_pData;

    public CutscenePlayable? GetPlayable() => m_pPlayable;

    public AgentTree? GetAgentTree() => m_pAgentTree;

    /// <summary>The number of the part that is played; 0 without one.</summary>
    public int GetCutsceneId() => m_pPlayable?.GetId() ?? 0;

    /// <param name="subName">The part to play; empty to go by the number.</param>
    /// <param name="subId">Beyond 0 to 65534 the first part is played.</param>
    public bool Create(CutsceneGraph? graph, string? subName, int subId) => false;

    /// <returns>The part's number; -1 when there is nothing to play.</returns>
    public int CreatePlayable(CutsceneData? data) => -1;

    /// <inheritdoc cref="CreatePlayable(CutsceneData)"/>
    public int CreatePlayable(short cutsceneId) => -1;

    public bool CreateAgentTree(CutsceneGraph graph) => false;

    public void Enable(bool bEnable)
    {
    }

    public void Play() => m_pPlayable?.Play();

    public void Pause() => m_pPlayable?.Pause();

    public void Resume() => m_pPlayable?.Resume();

    public void Stop() => m_pPlayable?.Stop(false);

    /// <inheritdoc cref="CutscenePlayable.SetTime"/>
    public void SetTime(float seconds) => m_pPlayable?.SetTime(seconds);

    public float GetTime() => m_pPlayable?.GetTime() ?? 0;

    public float GetDuration() => m_pPlayable?.GetDuration() ?? 0;

    /// <returns>Whether there is anything left to run.</returns>
    public bool Update(float deltaTime) => false;

    /// <summary>Makes an object known under its number, in place of an earlier one.</summary>
    /// <param name="bAutoDestroy">Whether it ends with the cutscene, or when it is replaced.</param>
    public void SetObject(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy)
    {
    }

    public void RemoveObject(ICutsceneObject? obj)
    {
    }

    public ICutsceneObject? GetObject(ObjId objId) => null;

    public Dictionary<int, ObjCache> GetObjCahces() => m_vObjIds;

    /// <returns>false when nothing is played.</returns>
    public bool BindGroupTrackData<T>(ushort groupId, T value)
    {
        m_pPlayable?.BindTrackData(groupId, value);
        return m_pPlayable is not null;
    }

    public ICutsceneObject? GetGroupBindLastCutsceneObject(ushort groupId) => m_pPlayable?.GetBindLastCutsceneObject(groupId);

    public bool LoadAsset(string file, Action<EngineObject?> onLoaded, bool bAsync)
    {
        m_pMgr?.LoadAsset(file, onLoaded, bAsync);
        return m_pMgr is not null;
    }

    public bool UnloadAsset(EngineObject? asset)
    {
        m_pMgr?.UnloadAsset(asset);
        return m_pMgr is not null;
    }

    public bool SpawnInstance(string file, Action<GameObject?> onSpawned, bool bAsync) => m_pMgr?.SpawnInstance(file, onSpawned, bAsync) ?? false;

    public void DespawnInstance(GameObject? sceneObject, string? name) => m_pMgr?.DespawnInstance(sceneObject, name);

    public ACutsceneDriver? CreateDriver(EDataType type, IDataer dataer) => m_pMgr?.CreateDriver(this, type, dataer);

    public void FreeDriver(ACutsceneDriver? driver) => m_pMgr?.FreeDriver(driver);

    public bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => m_pMgr?.OnAgentTreeExecute(tree, node) ?? false;

    public void OnCutsceneStatus(EPlayableStatus status) => m_pMgr?.OnCutsceneStatus(this, status);

    internal void OnCreateClip(CutsceneTrack track, IBaseClip clip)
    {
    }

    internal void OnDestroyClip(CutsceneTrack track, IBaseClip clip)
    {
    }

    internal void OnFrameClip(in FrameData frame)
    {
    }

    internal void OnFrameClipEnter(CutsceneTrack track, in FrameData frame)
    {
    }

    internal void OnFrameClipLeave(CutsceneTrack track, in FrameData frame)
    {
    }

    internal void OnEventTrigger(CutsceneTrack track, IBaseEvent happens)
    {
    }

    public void Clear()
    {
    }

    public void Destroy()
    {
    }
}
