using System.Collections.Generic;
using Brimhold.Engine;
using Framework.AT.Runtime;
using static Brimhold.Game.Cutscene.CutsceneData;

namespace Brimhold.Game.Cutscene;

/// <summary>Values that were bound to a group: by an event that happened, or from outside (no <paramref name="dater"/>).</summary>
public readonly record struct BindTrackData(IBaseEvent? dater, VariableList outputDatas) : ICutsceneData;

/// <summary>Who plays in a group is known only while it plays: this is where it is kept.</summary>
public sealed partial class CutscenePlayable
{
    private readonly Dictionary<Group, List<BindTrackData>> m_vBindTrackDatas = [];
    /// <summary>Until the event has happened, by its outputs' places.</summary>
    private readonly Dictionary<(IBaseEvent Event, int Index), VariableList> m_vOutputVariables = [];

    /// <inheritdoc cref="CutsceneTrack.BindTrackData{T}(T)"/>
    public void BindTrackData<T>(ushort groupId, T value)
    {
        if (FindGroup(groupId, nameof(BindTrackData)) is { } group)
            BindTrackData(group, value);
    }

    public void BindTrackData<T>(Group group, T value)
    {
        var bound = BindingsOf(group);
        foreach (var data in bound)
        {
            if (data.dater is null)
            {
                data.outputDatas.AddVariable(value);
                return;
            }
        }
        var values = VariablePool.GetVariableList();
        values.AddVariable(value);
        bound.Add(new BindTrackData(null, values));
    }

    public List<BindTrackData>? GetBindOutputDatas(Group group) => m_vBindTrackDatas.GetValueOrDefault(group);

    public ICutsceneObject? GetBindLastCutsceneObject(ushort groupId) =>
        FindGroup(groupId, nameof(GetBindLastCutsceneObject)) is { } group ? GetBindLastCutsceneObject(group) : null;

    public ICutsceneObject? GetBindLastCutsceneObject(Group group)
    {
        if (BinderOf(group) is { } binder)
            return binder;
        ICutsceneObject? last = null;
        if (GetBindOutputDatas(group) is not { } bound)
            return last;
        foreach (var data in bound)
        {
            if (data.outputDatas.GetObjIds() is not { } ids)
                continue;
            foreach (var id in ids)
                last = GetObject(id) ?? last;
        }
        return last;
    }

    /// <summary>The actor of a group, if both are there. Says nothing when there is no such group.</summary>
    internal ICutsceneObject? FindActor(ushort groupId) =>
        m_CutsceneData?.GetGroup(groupId) is { } group && GetBindLastCutsceneObject(group) is var actor && CutsceneUtil.IsThere(actor) ? actor : null;

    /// <summary>All actors of a group, in the given list, which is emptied first.</summary>
    /// <returns>Without a list, one that goes back to <see cref="ListPool{T}"/>, or null for nobody.</returns>
    public List<ICutsceneObject>? GetBindAllCutsceneObject(Group group, List<ICutsceneObject>? objects = null)
    {
        objects?.Clear();
        if (GetBindOutputDatas(group) is { } bound)
        {
            foreach (var data in bound)
            {
                if (data.outputDatas.GetObjIds() is not { } ids)
                    continue;
                foreach (var id in ids)
                    Add(GetObject(id));
            }
        }
        Add(BinderOf(group));
        return objects;

        void Add(ICutsceneObject? obj)
        {
            if (obj is null || objects?.Contains(obj) == true)
                return;
            objects ??= ListPool<ICutsceneObject>.Get();
            objects.Add(obj);
        }
    }

    /// <summary>What an event brings forth; it is bound to its group once the event has happened.</summary>
    public bool SetOutputVariable<T>(IBaseEvent happens, int index, T value)
    {
        if (m_vOutputVariables.TryGetValue((happens, index), out var values))
            values.Clear();
        else
            m_vOutputVariables.Add((happens, index), values = VariablePool.GetVariableList());
        return values.AddVariable(value);
    }

    /// <summary>An event has happened. If it brought forth anything, its group gets that, and what it declares for the rest.</summary>
    internal void BindEventTrackData(Group ownerGroup, IBaseEvent happens)
    {
        if (m_vOutputVariables.Count == 0 || happens is not CutsceneCustomEvent { outputBindTrack: true, outputVariables.variables: { } declared })
            return;
        VariableList? values = null;
        for (var i = 0; i < declared.GetVarCount() && values is null; i++)
        {
            if (m_vOutputVariables.ContainsKey((happens, i)))
                values = VariablePool.GetVariableList();
        }
        if (values is null)
            return;
        for (var i = 0; i < declared.GetVarCount(); i++)
        {
            if (m_vOutputVariables.Remove((happens, i), out var given))
            {
                values.AddVariable(given);
                VariablePool.ReleaseVariableList(given);
            }
            else
            {
                values.AddVariable(declared, i);
            }
        }
        BindingsOf(ownerGroup).Add(new BindTrackData(happens, values));
    }

    /// <summary>An actor came into the scene late.</summary>
    private void OnBinderCutsceneObject(int binderId, BinderUnityObject binderObject, bool bBind)
    {
        if (!bBind)
            return;
        foreach (var track in m_vTracks)
        {
            if (track.GetGroupData()?.binderId == binderId)
                track.BindTrackData(new ObjId(binderId, 0), binderObject, false);
        }
    }

    private void ClearBindings()
    {
        foreach (var bound in m_vBindTrackDatas.Values)
        {
            foreach (var data in bound)
                VariablePool.ReleaseVariableList(data.outputDatas);
            ListPool<BindTrackData>.Release(bound);
        }
        foreach (var values in m_vOutputVariables.Values)
            VariablePool.ReleaseVariableList(values);
        m_vBindTrackDatas.Clear();
        m_vOutputVariables.Clear();
    }

    private List<BindTrackData> BindingsOf(Group group)
    {
        if (!m_vBindTrackDatas.TryGetValue(group, out var bound))
            m_vBindTrackDatas.Add(group, bound = ListPool<BindTrackData>.Get());
        return bound;
    }

    private static BinderUnityObject? BinderOf(Group group) =>
        group.binderId != 0 && ObjectBinderUtils.GetBinder(group.binderId) is var binder && binder.IsValid() ? binder : null;

    private Group? FindGroup(ushort groupId, string caller)
    {
        if (m_CutsceneData is null || m_CutsceneData.GetGroupCount() == 0)
        {
            EngineLog.Error($"CutscenePlayable.{caller}: CutsceneData is null or groups is null.");
            return null;
        }
        var group = m_CutsceneData.GetGroup(groupId);
        if (group is null)
            EngineLog.Error($"CutscenePlayable.{caller}: Group '{groupId}' not found in CutsceneData.");
        return group;
    }
}
