using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>An object of a cutscene, and whether it ends with it.</summary>
public readonly record struct ObjCache(bool autoDestroy, ObjId objId, ICutsceneObject? pObj);

/// <summary>The tasks of a cutscene's logic that run when what it plays changes. They get the cutscene's number and that of the part.</summary>
internal enum PlayableTask
{
    Play = 50,
    Stop = 51,
    Pause = 52,
    Resume = 53,
}

/// <summary>A running cutscene: the part that is played, the logic beside it, and the objects that both know.</summary>
public sealed class CutsceneInstance
{
    private const int MostSubId = 65534;

    private readonly Dictionary<int, ObjCache> m_vObjIds = new(2);
    private bool m_bEnable;
    private string? m_strName;
    private int m_nGUID;
    private CutsceneGraph? m_pData;
    private CutsceneManager? m_pMgr;
    private CutscenePlayable? m_pPlayable;
    private AgentTree? m_pAgentTree;

    private Action? orders;

    /// <summary>The number of the cutscene that has started this one.</summary>
    internal int StartedBy { get; set; }

    /// <summary>Its asset hasn't come yet. What it is told waits for it, until <see cref="CarryOutOrders"/>.</summary>
    internal bool IsLoading { get; set; }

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
    public bool Create(CutsceneGraph? graph, string? subName, int subId)
    {
        Clear();
        if (graph is null)
        {
            EngineLog.Error("CutsceneInstance.Create data is null!");
            return false;
        }
        m_pData = graph;
        if (!string.IsNullOrEmpty(subName))
            CreatePlayable(graph.GetSubCutscene(subName));
        else
            CreatePlayable(subId is >= 0 and <= MostSubId ? graph.GetSubCutscene(subId) : graph.GetEnterCutscene());
        CreateAgentTree(graph);
        return true;
    }

    internal void CarryOutOrders()
    {
        var waiting = orders;
        orders = null;
        waiting?.Invoke();
    }

    /// <summary>Plays another part from now on.</summary>
    /// <returns>The part's number; -1 when there is nothing to play.</returns>
    public int CreatePlayable(CutsceneData? data)
    {
        if (data is null)
            return -1;
        FreePlayable();
        var playable = CutscenePool.MallocPlayable();
        playable.SetCutscene(this);
        if (!playable.Create(data))
        {
            CutscenePool.FreePlayable(playable);
            return -1;
        }
        m_pPlayable = playable;
        return playable.GetId();
    }

    /// <inheritdoc cref="CreatePlayable(CutsceneData)"/>
    public int CreatePlayable(short cutsceneId) => CreatePlayable(m_pData?.GetSubCutscene(cutsceneId));

    public bool CreateAgentTree(CutsceneGraph graph)
    {
        FreeAgentTree();
        if (graph.agentTree?.IsValid() != true)
            return false;
        var tree = CutscenePool.MallocAgentTree();
        tree.SetCutscene(this);
        if (!tree.Create(graph))
        {
            CutscenePool.FreeAgentTree(tree);
            return false;
        }
        m_pAgentTree = tree;
        return true;
    }

    public void Enable(bool bEnable)
    {
        if (Waits(() => Enable(bEnable)) || m_bEnable == bEnable)
            return;
        m_bEnable = bEnable;
        m_pAgentTree?.Enable(bEnable);
    }

    public void Play()
    {
        if (!Waits(Play))
            m_pPlayable?.Play();
    }

    public void Pause()
    {
        if (!Waits(Pause))
            m_pPlayable?.Pause();
    }

    public void Resume()
    {
        if (!Waits(Resume))
            m_pPlayable?.Resume();
    }

    public void Stop() => m_pPlayable?.Stop(false);

    /// <inheritdoc cref="CutscenePlayable.SetTime"/>
    public void SetTime(float seconds)
    {
        if (!Waits(() => SetTime(seconds)))
            m_pPlayable?.SetTime(seconds);
    }

    public float GetTime() => m_pPlayable?.GetTime() ?? 0;

    public float GetDuration() => m_pPlayable?.GetDuration() ?? 0;

    /// <returns>Whether there is anything left to run.</returns>
    public bool Update(float deltaTime)
    {
        if (!m_bEnable)
            return true;
        m_pPlayable?.Update(deltaTime);
        if (m_pPlayable?.GetStatus() is EPlayableStatus.Stop or EPlayableStatus.Destroy)
            FreePlayable();
        // The logic ends after all that is played. A part that its last nodes have put there would wait for ever.
        if (m_pAgentTree?.Update(deltaTime) == false)
            return false;
        return m_pPlayable is not null || m_pAgentTree is not null;
    }

    /// <summary>Makes an object known under its number, in place of an earlier one.</summary>
    /// <param name="bAutoDestroy">Whether it ends with the cutscene, or when it is replaced.</param>
    public void SetObject(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy)
    {
        if (m_vObjIds.TryGetValue(objId.id, out var old) && old.autoDestroy && old.pObj != obj)
            old.pObj?.Destroy();
        m_vObjIds[objId.id] = new ObjCache(bAutoDestroy, objId, obj);
    }

    /// <summary>Forgets an object without ending it.</summary>
    public void RemoveObject(ICutsceneObject? obj)
    {
        foreach (var (id, known) in m_vObjIds)
        {
            if (Equals(known.pObj, obj))
            {
                m_vObjIds.Remove(id);
                return;
            }
        }
    }

    public ICutsceneObject? GetObject(ObjId objId) => m_vObjIds.TryGetValue(objId.id, out var known) ? known.pObj : null;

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

    public void FreeDriver(ACutsceneDriver? driver) => CutscenePool.FreeDriver(driver);

    public bool OnAgentTreeExecute(AgentTree tree, BaseNode node) => m_pMgr?.OnAgentTreeExecute(tree, node) ?? false;

    public void OnCutsceneStatus(EPlayableStatus status) => m_pMgr?.OnCutsceneStatus(this, status);

    internal void OnPlayable(PlayableTask task)
    {
        if (m_pAgentTree is null)
            return;
        var arguments = VariablePool.GetVariableList();
        arguments.AddInt(m_nGUID);
        arguments.AddInt(GetCutsceneId());
        m_pAgentTree.ExecuteTask((int)task, arguments, true);
    }

    public void Clear()
    {
        Enable(false);
        FreePlayable();
        FreeAgentTree();
        m_pData = null;
        foreach (var known in m_vObjIds.Values)
        {
            if (known.autoDestroy)
                known.pObj?.Destroy();
        }
        m_vObjIds.Clear();
    }

    public void Destroy()
    {
        (IsLoading, orders) = (false, null);
        Clear();
        (m_strName, m_nGUID, StartedBy) = (null, 0, 0);
    }

    private bool Waits(Action order)
    {
        if (IsLoading)
            orders += order;
        return IsLoading;
    }

    // Forgotten first: what ends with it may call scripts, which must not reach it any more.
    private void FreePlayable()
    {
        var playable = m_pPlayable;
        m_pPlayable = null;
        if (playable is not null)
            CutscenePool.FreePlayable(playable);
    }

    private void FreeAgentTree()
    {
        var tree = m_pAgentTree;
        m_pAgentTree = null;
        if (tree is not null)
            CutscenePool.FreeAgentTree(tree);
    }
}
