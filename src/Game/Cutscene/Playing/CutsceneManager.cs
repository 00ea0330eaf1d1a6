using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Has all running cutscenes, each by a number of its own. A number is given before the cutscene's asset is there, and unknown again
/// once the cutscene has ended or couldn't be loaded.
/// </summary>
public sealed partial class CutsceneManager
{
    private const int LongestChain = 16;

    private readonly List<ICutsceneCallback> m_vCallbacks = [];
    private readonly Dictionary<int, CutsceneInstance> m_vCutscenes = new(4);
    private readonly List<CutsceneInstance> m_vDoList = new(4);
    private int m_nAutoGUID;

    /// <summary>The first one serves all that cutscenes need; the others are only told what happens.</summary>
    public void RegisterCallback(ICutsceneCallback? callback)
    {
        if (callback is not null && !m_vCallbacks.Contains(callback))
            m_vCallbacks.Add(callback);
    }

    /// <param name="subName">The part to play; the first one when empty.</param>
    /// <returns>The cutscene's number, or -1. It waits for <see cref="PlayCutscene"/>.</returns>
    public int CreateCutscene(string? cutsceneName, string? subName, bool bAsync, bool bEnable)
    {
        if (string.IsNullOrEmpty(cutsceneName))
        {
            EngineLog.Error("CutsceneManager: Cutscene name cannot be null or empty.");
            return -1;
        }
        return Create(cutsceneName, subName, -1, bAsync, bEnable);
    }

    /// <param name="subId">The part to play; the first one beyond 0 to 65534.</param>
    /// <inheritdoc cref="CreateCutscene(string, string, bool, bool)"/>
    public int CreateCutscene(string? cutsceneName, int subId, bool bAsync, bool bEnable) =>
        Create(cutsceneName ?? "", null, subId, bAsync, bEnable);

    public void EnableCutscene(int guid, bool bEnable) => m_vCutscenes.GetValueOrDefault(guid)?.Enable(bEnable);

    public bool PlayCutscene(int guid) => Order(guid, instance => instance.Play());

    public bool StopCutscene(int guid) => Order(guid, Stop);

    public bool PauseCutscene(int guid) => Order(guid, instance => instance.Pause());

    public bool ResumeCutscene(int guid) => Order(guid, instance => instance.Resume());

    /// <summary>All that play the asset.</summary>
    public bool StopCutscene(string? name) => Order(name, Stop);

    /// <inheritdoc cref="StopCutscene(string)"/>
    public bool PauseCutscene(string? name) => Order(name, instance => instance.Pause());

    /// <inheritdoc cref="StopCutscene(string)"/>
    public bool ResumeCutscene(string? name) => Order(name, instance => instance.Resume());

    public void StopAllCutscenes()
    {
        foreach (var instance in new List<CutsceneInstance>(m_vCutscenes.Values))
            Stop(instance);
    }

    /// <summary>What is paused waits for somebody, and doesn't count.</summary>
    internal bool IsAnyGoingOn
    {
        get
        {
            foreach (var instance in m_vCutscenes.Values)
            {
                if (instance.IsEnable() && instance.GetPlayable()?.GetStatus() == EPlayableStatus.Start)
                    return true;
            }
            return false;
        }
    }

    /// <param name="name">Empty for any, also for one whose logic alone still runs.</param>
    public bool IsCutscenePlaying(string? name)
    {
        if (!string.IsNullOrEmpty(name))
            return GetCutscene(name) is not null;
        foreach (var instance in m_vCutscenes.Values)
        {
            if (instance.IsEnable())
                return true;
        }
        return false;
    }

    /// <returns>null when there are no cutscenes at all.</returns>
    public List<string>? GetPlayingCutsceneNameList()
    {
        if (m_vCutscenes.Count == 0)
            return null;
        var names = new List<string>();
        foreach (var instance in m_vCutscenes.Values)
        {
            if (instance.IsEnable())
                names.Add(instance.GetName() ?? "");
        }
        return names;
    }

    /// <summary>An unknown number is logged, unless there are no cutscenes at all.</summary>
    public CutsceneInstance? GetCutscene(int guid)
    {
        if (m_vCutscenes.TryGetValue(guid, out var instance))
            return instance;
        if (m_vCutscenes.Count > 0)
            EngineLog.Error($"CutsceneManager: Cutscene with GUID {guid} not found.");
        return null;
    }

    public CutsceneInstance? GetCutscene(string? name)
    {
        foreach (var instance in m_vCutscenes.Values)
        {
            if (instance.IsEnable() && instance.GetPlayable() is not null && instance.GetName() == name)
                return instance;
        }
        return null;
    }

    /// <summary>Also one that still loads, which does what it is told as soon as it has come.</summary>
    internal CutsceneInstance? Find(string name) =>
        GetCutscene(name) ?? m_vCutscenes.Values.FirstOrDefault(instance => instance.IsLoading && instance.GetName() == name);

    /// <param name="pIngore">Stands still in this frame.</param>
    public void Update(float deltaTime, CutsceneInstance? pIngore = null)
    {
        m_vDoList.Clear();
        m_vDoList.AddRange(m_vCutscenes.Values);
        // Scripts that are called on the way can end the game, and the list with it.
        for (var i = 0; i < m_vDoList.Count; i++)
        {
            var instance = m_vDoList[i];
            if (instance != pIngore && instance.IsEnable() && !Step(instance, deltaTime))
                Discard(instance);
        }
        CutscenePool.ClearCache();
    }

    /// <summary>Ends all cutscenes and forgets the game.</summary>
    public void Shutdown()
    {
        var all = new List<CutsceneInstance>(m_vCutscenes.Values);
        m_vCutscenes.Clear();
        m_vDoList.Clear();
        foreach (var instance in all)
            End(instance, instance.Destroy);
        m_nAutoGUID = 0;
        m_vCallbacks.Clear();
    }

    /// <summary>The next number, from 1 on.</summary>
    public int AutoGUID() => m_nAutoGUID = m_nAutoGUID == int.MaxValue ? 1 : m_nAutoGUID + 1;

    /// <summary>
    /// Creates one that another has started. Those that start each other in a circle would fill the game, so a chain in which too many
    /// run at once is taken for one.
    /// </summary>
    internal int CreateFrom(CutsceneInstance starter, string name)
    {
        var chain = 0;
        for (var at = starter; at is not null; at = m_vCutscenes.GetValueOrDefault(at.StartedBy))
            chain++;
        if (chain >= LongestChain)
        {
            EngineLog.Error($"CutsceneManager: \"{name}\" isn't started, because {chain} cutscenes run that have started each other.");
            return -1;
        }
        var guid = CreateCutscene(name, -1, false, true);
        if (m_vCutscenes.TryGetValue(guid, out var started))
            started.StartedBy = starter.GetGUID();
        return guid;
    }

    private int Create(string name, string? subName, int subId, bool bAsync, bool bEnable)
    {
        if (m_vCallbacks.Count == 0)
        {
            EngineLog.Error("CutsceneManager: No callbacks registered to load cutscene data.");
            return -1;
        }
        var instance = CutscenePool.MallocCutscene(this);
        var guid = AutoGUID();
        instance.SetGUID(guid);
        instance.SetName(name);
        instance.IsLoading = true;
        m_vCutscenes[guid] = instance;
        var part = subId >= 0 ? $" and subId {subId}" : string.IsNullOrEmpty(subName) ? "" : $" and subName {subName}";
        EngineLog.Write($"CutsceneManager: Creating cutscene with name {name}{part}");
        m_vCallbacks[0].OnCutsceneLoadAsset(name, asset =>
        {
            // By now it may have ended, and serve as another one.
            if (m_vCutscenes.GetValueOrDefault(guid) != instance)
                return;
            instance.IsLoading = false;
            if (!Build(instance, asset, subName, subId))
            {
                Discard(instance);
                return;
            }
            instance.Enable(bEnable);
            instance.CarryOutOrders();
        }, bAsync);
        return guid;
    }

    private static bool Build(CutsceneInstance instance, EngineObject? asset, string? subName, int subId)
    {
        try
        {
            if (asset is not CutsceneObject { IsDestroyed: false } cutscene)
            {
                EngineLog.Error($"CutsceneManager: There is no cutscene \"{instance.GetName()}\".");
                return false;
            }
            instance.Create(cutscene.GetCutsceneGraph(), subName, subId);
            // It then ends with its first frame.
            if (instance.GetPlayable() is null && instance.GetAgentTree() is null)
                EngineLog.Error($"CutsceneManager: The cutscene \"{instance.GetName()}\" has nothing to play.");
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"creating the cutscene \"{instance.GetName()}\"");
            return false;
        }
    }

    private static bool Step(CutsceneInstance instance, float deltaTime)
    {
        try
        {
            return instance.Update(deltaTime);
        }
        catch (Exception e)
        {
            // Whoever waits for its end hears of it, and the game goes on.
            EngineLog.Exception(e, $"playing the cutscene \"{instance.GetName()}\", which ends now");
            End(instance, instance.Stop);
            return false;
        }
    }

    /// <summary>One that still loads has nothing to end: it never begins.</summary>
    private void Stop(CutsceneInstance instance)
    {
        if (instance.IsLoading)
            Discard(instance);
        else
            instance.Stop();
    }

    private void Discard(CutsceneInstance instance)
    {
        if (m_vCutscenes.GetValueOrDefault(instance.GetGUID()) != instance)
            return;
        m_vCutscenes.Remove(instance.GetGUID());
        End(instance, () => CutscenePool.FreeCutscene(instance));
    }

    private static void End(CutsceneInstance instance, Action end)
    {
        var name = instance.GetName();
        try
        {
            end();
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"ending the cutscene \"{name}\"");
        }
    }

    private bool Order(int guid, Action<CutsceneInstance> order)
    {
        if (GetCutscene(guid) is not { } instance)
            return false;
        order(instance);
        return true;
    }

    private bool Order(string? name, Action<CutsceneInstance> order)
    {
        if (string.IsNullOrEmpty(name))
            return false;
        var named = new List<CutsceneInstance>(m_vCutscenes.Values).FindAll(instance => instance.GetName() == name);
        named.ForEach(order);
        return named.Count > 0;
    }
}
