/*
 * Makes new clips and events from their type numbers, and drivers for the two custom kinds.
 * CreateDataer first picks a table by the data type, because clips and events are numbered
 * separately: 4 is a TransformMovePathClip in one and a CutsceneSetCamera in the other. The tables
 * hold functions rather than objects, so every call gives an object of its own. CreateDriver works
 * on a combined key instead and compares it with two keys worked out once.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Game.Cutscene.Kinds;

/// <summary>Knows every kind of clip and event by its number.</summary>
public static class CutsceneUtil
{
    /// <summary>
    /// A second entry with a number already used would silently replace the first, since these
    /// initialisers assign and don't add.
    /// </summary>
    private static readonly Dictionary<ushort, Func<IBaseClip>> clips = new()
    {
        [1] = () => new CutsceneCustomClip(),
        [2] = () => new CameraMoveClip(),
        [3] = () => new AnimatorActionClip(),
        [4] = () => new TransformMovePathClip(),
        [5] = () => new CameraPathClip(),
        [6] = () => new ParticleClip(),
        [7] = () => new ActiveClip(),
        [8] = () => new TransformCurvePathClip(),
        [9] = () => new TimeScaleClip(),
        [10] = () => new CameraShakeClip(),
        [11] = () => new CameraLerpGameClip(),
        [12] = () => new FollowToClip(),
        [13] = () => new CutsceneInstancePrefabClip(),
        [14] = () => new CutsceneGroupBindObjectFollowTargetClip(),
        [15] = () => new PositionClip(),
        [16] = () => new RotationClip(),
        [17] = () => new ScaleClip(),
        [18] = () => new CutsceneAnimationClip(),
        [19] = () => new MaterialClip(),
        [20] = () => new ProjecitleClip(),
        [1001] = () => new CutsceneCloudPathMaskClip(),
        [1002] = () => new CutsceneCloudRegionMaskClip(),
        [1003] = () => new CutsceneSkipClip(),
        [1004] = () => new CutsceneCloudTextureMaskClip(),
        [1005] = () => new CutsceneCloudDissloveClip(),
        [1006] = () => new CutsceneWwiseEventClip(),
        [1007] = () => new CutsceneVideoClip(),
    };

    /// <summary>
    /// The numbers 1 to 8 repeat the TypeId constants of their classes. Changing only one side
    /// would give an object whose GetIdType differs from the number it was made for.
    /// </summary>
    private static readonly Dictionary<ushort, Func<IBaseEvent>> events = new()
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

    /// <summary>
    /// CreateDriver compares whole keys, so a caller's key must equal what GetDaterKey gives with 0
    /// as its last argument. The custom classes return null from their own CreateDriver, so their
    /// drivers have to come from here.
    /// </summary>
    private static readonly long customClips = CutscenePool.GetDaterKey(EDataType.eClip, CutsceneCustomClip.TypeId, 0);
    private static readonly long customEvents = CutscenePool.GetDaterKey(EDataType.eEvent, CutsceneCustomEvent.TypeId, 0);

    /// <returns>null for an unknown kind.</returns>
    public static IDataer? CreateDataer(EDataType type, ushort typeId) => type switch
    {
        EDataType.eClip => clips.GetValueOrDefault(typeId)?.Invoke(),
        EDataType.eEvent => events.GetValueOrDefault(typeId)?.Invoke(),
        _ => null,
    };

    /// <summary>For the custom ones, whatever their own type. All others bring their drivers.</summary>
    public static ACutsceneDriver? CreateDriver(long key) =>
        key == customClips ? new CutsceneCustomClipDriver() : key == customEvents ? new CutsceneCustomEventDriver() : null;
}
