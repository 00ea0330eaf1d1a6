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

public sealed class ScaleDriver : AActorStateDriver
{
    private Vector3 m_Ori = Vector3.One;

    private protected override bool HoldsWhatItKeeps => false;

    private protected override float LerpTime(IBaseClip clip) => ((ScaleClip)clip).lerpTime;

    private protected override bool Get(ICutsceneObject actor) => CutsceneObjectUtil.GetParamScale(actor, ref m_Ori);

    private protected override void Ease(ICutsceneObject actor, IBaseClip clip, float t) =>
        CutsceneObjectUtil.SetParamScale(actor, Vector3.Lerp(m_Ori, ((ScaleClip)clip).scale, t));

    private protected override void Reach(ICutsceneObject actor, IBaseClip clip) => CutsceneObjectUtil.SetParamScale(actor, ((ScaleClip)clip).scale);

    private protected override void Restore(ICutsceneObject actor) => CutsceneObjectUtil.SetParamScale(actor, m_Ori);
}
