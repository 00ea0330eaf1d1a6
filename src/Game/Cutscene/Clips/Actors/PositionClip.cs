/*
 * Brings an actor to a fixed place in the world. PositionDriver only supplies what is special to a
 * position: the clip's time and goal, the blend between two places, and reading and writing
 * through CutsceneObjectUtil. It hands these to AActorStateDriver, on which the rotation and scale
 * drivers are built too.
 */
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

public sealed class PositionClip : ABaseClip
{
    public const ushort TypeId = 15;

    /// <summary>In the world.</summary>
    public Vector3 position;
    /// <summary>Seconds that the way there takes; 0 for none.</summary>
    public float lerpTime = 0.5f;
    /// <summary>He goes on the ground, whatever height he is given.</summary>
    public bool terrianHeight;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new PositionDriver();
}

public sealed class PositionDriver : AActorStateDriver<Vector3>
{
    private protected override float LerpTime(IBaseClip clip) => ((PositionClip)clip).lerpTime;

    private protected override Vector3 Goal(IBaseClip clip) => ((PositionClip)clip).position;

    private protected override Vector3 Between(Vector3 from, Vector3 to, float t) => Vector3.Lerp(from, to, t);

    private protected override bool Get(ICutsceneObject actor, ref Vector3 state) => CutsceneObjectUtil.GetParamPosition(actor, ref state);

    private protected override void Set(ICutsceneObject actor, Vector3 state) => CutsceneObjectUtil.SetParamPosition(actor, state);

    private protected override void Lead(ICutsceneObject actor, IBaseClip clip, Vector3 state)
    {
        // The place goes first and the ground request second, so the request comes when the height
        // is already given.
        Set(actor, state);
        if (((PositionClip)clip).terrianHeight)
            CutsceneObjectUtil.SetParamTerrainHeightCheck(actor);
    }
}
