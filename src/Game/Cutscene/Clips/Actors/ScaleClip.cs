/*
 * Brings an actor's own size to a given one, as the position and rotation clips do for theirs:
 * ScaleDriver fills in time, goal, blend, reading and writing for AActorStateDriver. A clip on
 * which nobody sets a scale leads to size 1, not to 0.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

public sealed class ScaleClip : ABaseClip
{
    public const ushort TypeId = 17;

    /// <summary>Of the object itself, without its parents'.</summary>
    public Vector3 scale = Vector3.One;
    /// <summary>Seconds that it takes to get there; 0 for none.</summary>
    public float lerpTime = 0.5f;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new ScaleDriver();
}

public sealed class ScaleDriver : AActorStateDriver<Vector3>
{
    /// <summary>
    /// The position and rotation drivers leave this answer to the base class.
    /// </summary>
    private protected override bool HoldsWhatItKeeps => false;

    private protected override float LerpTime(IBaseClip clip) => ((ScaleClip)clip).lerpTime;

    private protected override Vector3 Goal(IBaseClip clip) => ((ScaleClip)clip).scale;

    private protected override Vector3 Between(Vector3 from, Vector3 to, float t) => Vector3.Lerp(from, to, t);

    private protected override bool Get(ICutsceneObject actor, ref Vector3 state) => CutsceneObjectUtil.GetParamScale(actor, ref state);

    private protected override void Set(ICutsceneObject actor, Vector3 state) => CutsceneObjectUtil.SetParamScale(actor, state);
}
