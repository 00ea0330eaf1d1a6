using System;
using System.Collections.Generic;

namespace Brimhold.Game.Cutscene.Kinds;

/// <summary>Knows every kind of clip and event of the game by its number.</summary>
public static class CutsceneUtil
{
    private static readonly Dictionary<ushort, Func<IBaseClip>> Clips = new()
    {
        [1] = () => new CutsceneCustomClip(),
    };

    private static readonly Dictionary<ushort, Func<IBaseEvent>> Events = new()
    {
        [1] = () => new CutsceneCustomEvent(),
    };

    /// <returns>null for an unknown kind.</returns>
    public static IDataer? CreateDataer(EDataType type, ushort typeId) => type switch
    {
        EDataType.eClip => Clips.GetValueOrDefault(typeId)?.Invoke(),
        EDataType.eEvent => Events.GetValueOrDefault(typeId)?.Invoke(),
        _ => null,
    };
}
