/*
 * Links cutscenes with the game along two paths. The static delegates make clips, events and
 * drivers; they belong to no single manager, so Shutdown leaves them set while it empties the
 * callback list. Everything else goes through m_vCallbacks: assets and scene objects are asked of
 * the first callback alone, a status is told to all, and the logic's nodes and the clip and event
 * hooks are offered in order of registration until one answers true. So a callback has to be
 * registered before anything can be loaded, and which one comes first matters.
 */
using System;
using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>Between cutscenes and the game: what they need of it, and what it is told.</summary>
public sealed partial class CutsceneManager
{
    /// <summary>Makes the game's clips and events.</summary>
    public static CreateDataerDelegate? OnCreateDataer;

    /// <summary>Makes drivers for clips and events that have none of their own, by their key.</summary>
    public static CreateDriverDelegate? OnCreateDriver;

    /// <summary>
    /// A null result, or one that is no clip or event as asked for, is logged by Create and reaches
    /// the caller as null.
    /// </summary>
    public delegate IDataer? CreateDataerDelegate(EDataType type, ushort typeId);

    /// <summary>
    /// May be asked up to three times for one clip or event, with ever broader keys, so null means
    /// "not under this key" and lets the search go on.
    /// </summary>
    public delegate ACutsceneDriver? CreateDriverDelegate(long key);

    /// <returns>null for an unknown kind, which is logged.</returns>
    public static IBaseClip? CreateClip(ushort typeId) =>
        typeId == CutsceneCustomClip.TypeId ? new CutsceneCustomClip() : Create<IBaseClip>(EDataType.eClip, typeId, "clip");

    /// <inheritdoc cref="CreateClip"/>
    public static IBaseEvent? CreateEvent(ushort typeId) =>
        typeId == CutsceneCustomEvent.TypeId ? new CutsceneCustomEvent() : Create<IBaseEvent>(EDataType.eEvent, typeId, "event");

    /// <param name="onLoaded">Gets null when there is no such asset. May run within this call.</param>
    public bool LoadAsset(string? file, Action<EngineObject?> onLoaded, bool bAsync)
    {
        // On both early exits onLoaded is never run, so a caller that waits for it has to look at
        // the result.
        if (string.IsNullOrEmpty(file))
            return false;
        if (m_vCallbacks.Count == 0)
        {
            EngineLog.Error($"CutsceneManager: No callbacks registered to load asset {file}");
            return false;
        }
        // True says only that the request was handed over; whether the asset exists is learned in
        // onLoaded.
        m_vCallbacks[0].OnCutsceneLoadAsset(file, onLoaded, bAsync);
        return true;
    }

    public void UnloadAsset(EngineObject? asset)
    {
        if (!asset)
            return;
        if (m_vCallbacks.Count == 0)
            EngineLog.Error("CutsceneManager: No callbacks registered to UnloadAsset ");
        else
            m_vCallbacks[0].OnCutsceneUnloadAsset(asset);
    }

    /// <inheritdoc cref="LoadAsset"/>
    public bool SpawnInstance(string? file, Action<GameObject?> onSpawned, bool bAsync)
    {
        if (string.IsNullOrEmpty(file))
            return false;
        if (m_vCallbacks.Count == 0)
        {
            EngineLog.Error($"CutsceneManager: No callbacks registered to spawn instance {file}");
            return false;
        }
        m_vCallbacks[0].OnCutsceneSpawnInstance(file, onSpawned, bAsync);
        return true;
    }

    /// <summary>
    /// Unlike an asset, a scene object is destroyed here when no callback can take it back, as it
    /// would otherwise stay in the scene.
    /// </summary>
    public void DespawnInstance(GameObject? sceneObject, string? name)
    {
        if (!sceneObject)
            return;
        if (m_vCallbacks.Count > 0)
        {
            m_vCallbacks[0].OnCutsceneDespawnInstance(sceneObject, name);
            return;
        }
        EngineLog.Warn($"CutsceneManager: No callbacks registered to despawn instance {name}");
        EngineObject.Destroy(sceneObject);
    }

    /// <summary>From the pool, from the clip or event itself, or from the game, which also knows drivers for whole families of kinds.</summary>
    public ACutsceneDriver? CreateDriver(CutsceneInstance instance, EDataType type, IDataer dataer)
    {
        // A driver from here is returned as it is; only one made by the game is still given its
        // cutscene and key below.
        if (CutscenePool.MallocDriver(instance, type, dataer) is { } driver)
            return driver;
        if (OnCreateDriver is null)
        {
            EngineLog.Warn($"CutsceneManager: OnCreateDriver delegate is not set, cannot create driver of type {type}");
            return null;
        }
        var typeId = dataer.GetIdType();
        var key = CutscenePool.GetDaterKey(type, dataer);
        // From the narrowest key to the broadest. For an event of kind 7 the game is asked for the
        // event's own key, then for (eEvent, 7, 0), then for (eEvent, 0, 0), which can serve all
        // events.
        driver = OnCreateDriver(key) ?? OnCreateDriver(CutscenePool.GetDaterKey(type, typeId, 0)) ?? OnCreateDriver(CutscenePool.GetDaterKey(type, 0, 0));
        // The driver gets the clip's or event's own key even if a broader one found it. Without
        // this call it would have no cutscene, and IsDestroyed would answer true.
        driver?.Serve(instance, key, typeId);
        return driver;
    }

    internal void OnCutsceneStatus(CutsceneInstance instance, EPlayableStatus status)
    {
        // Goes by index and reads Count anew each time, so a callback may register another or shut
        // the manager down meanwhile; a foreach would throw when it moved on.
        for (var i = 0; i < m_vCallbacks.Count; i++)
            m_vCallbacks[i].OnCutsceneStatus(instance.GetGUID(), status);
    }

    internal bool OnAgentTreeExecute(AgentTree tree, BaseNode node)
    {
        foreach (var game in m_vCallbacks)
        {
            if (game.OnAgentTreeExecute(tree, node))
                return true;
        }
        return false;
    }

    // Asked in order until one has handled it.

    internal void OnCreatePlayableClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip)
    {
        // The condition does all the work: a callback's true ends the loop, false passes the clip
        // on. With callbacks A, B and C, if B answers true, C isn't asked. The hooks below work
        // alike.
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutscenePlayableCreateClip(playable, track, clip); i++)
        {
        }
    }

    internal void OnDestroyPlayableClip(CutscenePlayable? playable, CutsceneTrack track, IBaseClip clip)
    {
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutscenePlayableDestroyClip(playable, track, clip); i++)
        {
        }
    }

    internal void OnFramePlayableClip(CutscenePlayable? playable, in FrameData frame)
    {
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutscenePlayableFrameClip(playable, frame); i++)
        {
        }
    }

    internal void OnFramePlayableClipEnter(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame)
    {
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutscenePlayableFrameClipEnter(playable, track, frame); i++)
        {
        }
    }

    internal void OnFramePlayableClipLeave(CutscenePlayable? playable, CutsceneTrack track, in FrameData frame)
    {
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutscenePlayableFrameClipLeave(playable, track, frame); i++)
        {
        }
    }

    internal void OnFramePlayableEventTrigger(CutscenePlayable? playable, CutsceneTrack track, IBaseEvent happens)
    {
        for (var i = 0; i < m_vCallbacks.Count && !m_vCallbacks[i].OnCutsceneEventTrigger(playable, track, happens); i++)
        {
        }
    }

    /// <summary>
    /// Reached only for the game's own kinds, since the custom clip and event are made directly by
    /// CreateClip and CreateEvent.
    /// </summary>
    private static T? Create<T>(EDataType type, ushort typeId, string what) where T : class, IDataer
    {
        if (OnCreateDataer is null)
        {
            EngineLog.Error($"CutsceneManager: OnCreateDataer delegate is not set, cannot create {what} of type {typeId}");
            return null;
        }
        var dataer = OnCreateDataer(type, typeId);
        if (dataer is null)
            EngineLog.Error($"CutsceneManager: Failed to create {what} dataer of type {typeId}");
        else if (dataer is not T)
            EngineLog.Error($"CutsceneManager: Created dataer is not an {typeof(T).Name} type for type {typeId}");
        // Also null for an object of the wrong sort, such as an event made where a clip was asked
        // for.
        return dataer as T;
    }
}
