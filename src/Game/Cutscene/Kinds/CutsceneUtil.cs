using System;
using System.Collections.Generic;

namespace Brimhold.Game.Cutscene.Kinds;

/// <summary>Knows every kind of clip and event by its number.</summary>
public static class CutsceneUtil
{
    private static readonly Dictionary<ushort, Func<IBaseClip>> Clips = new()
    {
        [1] = () => new CutsceneCustomClip(),
        [1003] = () => new CutsceneSkipClip(),
        [1007] = () => new CutsceneVideoClip(),
    };

    private static readonly Dictionary<ushort, Func<IBaseEvent>> Events = new()
    {
        [1] = () => new CutsceneCustomEvent(),
        [2] = () => new CutsceneSetATPort(),
        [3] = () => new CutsceneExecuteAT(),
        [4] = () => new CutsceneSetCamera(),
        [5] = () => new CutscenePlayCutsceneEvent(),
        [6] = () => new CutsceneStopCutsceneEvent(),
        [7] = () => new CutscenePauseCutsceneEvent(),
        [8] = () => new CutsceneResumeCutsceneEvent(),
        [1001] = () => new PlotTalkEvent(),
        [1002] = () => new UIGuideEvent(),
        [1003] = () => new GuideFinishEvent(),
        [1004] = () => new GuideIndexFinishEvent(),
    };

    private static readonly long CustomClips = CutscenePool.GetDaterKey(EDataType.eClip, CutsceneCustomClip.TypeId, 0);
    private static readonly long CustomEvents = CutscenePool.GetDaterKey(EDataType.eEvent, CutsceneCustomEvent.TypeId, 0);

    /// <returns>null for an unknown kind.</returns>
    public static IDataer? CreateDataer(EDataType type, ushort typeId) => type switch
    {
        EDataType.eClip => Clips.GetValueOrDefault(typeId)?.Invoke(),
        EDataType.eEvent => Events.GetValueOrDefault(typeId)?.Invoke(),
        _ => null,
    };

    /// <summary>For the custom ones, whatever their own type. All others bring their drivers.</summary>
    public static ACutsceneDriver? CreateDriver(long key) =>
        key == CustomClips ? new CutsceneCustomClipDriver() : key == CustomEvents ? new CutsceneCustomEventDriver() : null;
}
