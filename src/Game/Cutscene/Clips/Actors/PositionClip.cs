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

public sealed class PositionDriver : AActorStateDriver
{
    private Vector3 m_Ori;

    private protected override float LerpTime(IBaseClip clip) => ((PositionClip)clip).lerpTime;

    private protected override bool Get(ICutsceneObject actor) => CutsceneObjectUtil.GetParamPosition(actor, ref m_Ori);

    private protected override void Ease(ICutsceneObject actor, IBaseClip clip, float t) =>
        Place(actor, (PositionClip)clip, Vector3.Lerp(m_Ori, ((PositionClip)clip).position, t));

    private protected override void Reach(ICutsceneObject actor, IBaseClip clip) => Place(actor, (PositionClip)clip, ((PositionClip)clip).position);

    private protected override void Restore(ICutsceneObject actor) => CutsceneObjectUtil.SetParamPosition(actor, m_Ori);

    private static void Place(ICutsceneObject actor, PositionClip clip, Vector3 position)
    {
        CutsceneObjectUtil.SetParamPosition(actor, position);
        if (clip.terrianHeight)
            CutsceneObjectUtil.SetParamTerrainHeightCheck(actor);
    }
}
