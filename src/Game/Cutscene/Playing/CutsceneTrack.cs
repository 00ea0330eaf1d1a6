using System.Collections.Generic;
using Framework.AT.Runtime;
using static Brimhold.Game.Cutscene.CutsceneData;

namespace Brimhold.Game.Cutscene;

/// <summary>
/// Plays the clips and events of one track. Whatever no driver takes is told to the game through the hooks at the end.
/// </summary>
public sealed partial class CutsceneTrack
{
    private string m_strName = "";
    private CutscenePlayable? m_pOwner;
    private Group? m_pOwnerGroup;

    private CutsceneManager? Game => GetCutscene()?.GetCutsceneManager();

    public string GetName() => m_strName;

    public Group? GetGroupData() => m_pOwnerGroup;

    public CutscenePlayable? GetPlayable() => m_pOwner;

    public CutsceneInstance? GetCutscene() => m_pOwner?.GetCutscene();

    /// <inheritdoc cref="CutscenePlayable.GetDrivers"/>
    public List<CacheTrackDriver>? GetCacheTrackDriversByType(System.Type? driverType) => m_pOwner?.GetDrivers(driverType);

    /// <inheritdoc cref="CutsceneInstance.SetObject"/>
    public void SetObject(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy) => m_pOwner?.SetObject(objId, obj, bAutoDestroy);

    public void RemoveObject(ICutsceneObject? obj) => m_pOwner?.RemoveObject(obj);

    /// <summary>Binds a value to the track's group: a number, a text, a vector or an object's id.</summary>
    public void BindTrackData<T>(T value)
    {
        if (m_pOwnerGroup is not null)
            m_pOwner?.BindTrackData(m_pOwnerGroup, value);
    }

    /// <summary>Makes an object the actor of the track's group.</summary>
    /// <param name="bAutoDestroy">Whether it ends with the cutscene.</param>
    public void BindTrackData(ObjId objId, ICutsceneObject? obj, bool bAutoDestroy)
    {
        BindTrackData(objId);
        SetObject(objId, obj, bAutoDestroy);
    }

    public List<BindTrackData>? GetBindOutputDatas() => m_pOwnerGroup is null ? null : m_pOwner?.GetBindOutputDatas(m_pOwnerGroup);

    /// <summary>The group's actor.</summary>
    public ICutsceneObject? GetBindLastCutsceneObject() => m_pOwnerGroup is null ? null : m_pOwner?.GetBindLastCutsceneObject(m_pOwnerGroup);

    /// <inheritdoc cref="CutscenePlayable.GetBindAllCutsceneObject"/>
    public List<ICutsceneObject>? GetBindAllCutsceneObject(List<ICutsceneObject>? objects = null)
    {
        if (m_pOwner is not null && m_pOwnerGroup is not null)
            return m_pOwner.GetBindAllCutsceneObject(m_pOwnerGroup, objects);
        objects?.Clear();
        return objects;
    }

    /// <summary>Whom a clip of the track works on, if he has come.</summary>
    public ICutsceneObject? GetActor() => GetBindLastCutsceneObject() is var actor && CutsceneUtil.IsThere(actor) ? actor : null;

    /// <summary>All whom a clip of the track works on, if anybody has come. One whom a clip waits for is among them already.</summary>
    /// <param name="actors">Comes from <see cref="ListPool{T}"/> and goes back there.</param>
    public void FindActors(ref List<ICutsceneObject>? actors)
    {
        actors = GetBindAllCutsceneObject(actors);
        actors?.RemoveAll(static actor => actor is BinderUnityObject binder && !binder.IsValid());
    }

    /// <inheritdoc cref="CutscenePlayable.SetOutputVariable"/>
    public bool SetOutputVariable<T>(IBaseEvent happens, int index, T value) => m_pOwner?.SetOutputVariable(happens, index, value) ?? false;

    private void OnCreateClip(IBaseClip clip) => Game?.OnCreatePlayableClip(m_pOwner, this, clip);

    private void OnDestroyClip(IBaseClip clip) => Game?.OnDestroyPlayableClip(m_pOwner, this, clip);

    private void OnFrameClip(in FrameData frame) => Game?.OnFramePlayableClip(m_pOwner, frame);

    private void OnFrameClipEnter(in FrameData frame) => Game?.OnFramePlayableClipEnter(m_pOwner, this, frame);

    private void OnFrameClipLeave(in FrameData frame) => Game?.OnFramePlayableClipLeave(m_pOwner, this, frame);

    private void OnEventTrigger(IBaseEvent happens) => Game?.OnFramePlayableEventTrigger(m_pOwner, this, happens);
}
