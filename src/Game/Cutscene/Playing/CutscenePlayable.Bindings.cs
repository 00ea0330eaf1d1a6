using System.Collections.Generic;
using Framework.AT.Runtime;
using static Brimhold.Game.Cutscene.CutsceneData;

namespace Brimhold.Game.Cutscene;

/// <summary>Values that were bound to a group: by an event that happened, or from outside (no <paramref name="dater"/>).</summary>
public readonly record struct BindTrackData(IBaseEvent? dater, VariableList outputDatas) : ICutsceneData;

/// <summary>Who plays in a group is known only while it plays: this is where it is kept.</summary>
public sealed partial class CutscenePlayable
{
    /// <inheritdoc cref="CutsceneTrack.BindTrackData{T}(T)"/>
    public void BindTrackData<T>(ushort groupId, T value)
    {
    }

    public void BindTrackData<T>(Group group, T value)
    {
    }

    public List<BindTrackData>? GetBindOutputDatas(Group group) => null;

    public ICutsceneObject? GetBindLastCutsceneObject(ushort groupId) => null;

    public ICutsceneObject? GetBindLastCutsceneObject(Group group) => null;

    /// <summary>All actors of a group, in the given list, which is emptied first.</summary>
    /// <returns>Without a list, one that goes back to <see cref="ListPool{T}"/>, or null for nobody.</returns>
    public List<ICutsceneObject>? GetBindAllCutsceneObject(Group group, List<ICutsceneObject>? objects = null) => objects;

    /// <summary>What an event brings forth; it is bound to its group once the event has happened.</summary>
    public bool SetOutputVariable<T>(IBaseEvent happens, int index, T value) => false;
}
