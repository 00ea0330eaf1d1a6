using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

public sealed class RotationClip : ABaseClip
{
    public const ushort TypeId = 16;

    /// <summary>Degrees, in the world.</summary>
    public Vector3 eulerAngle;
    /// <summary>Seconds that the turn takes; 0 for none.</summary>
    public float lerpTime = 0.5f;

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new RotationDriver();
}

public sealed class RotationDriver : AActorStateDriver
{
    private Quaternion m_Ori = Quaternion.Identity;

    /// <summary>Looks for the actor anew each time, and turns him again from where he looks.</summary>
    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Release();
        return base.OnClipEnter(track, frame);
    }

    private protected override float LerpTime(IBaseClip clip) => ((RotationClip)clip).lerpTime;

    private protected override bool Get(ICutsceneObject actor) => CutsceneObjectUtil.GetParamQuaternion(actor, ref m_Ori);

    private protected override void Ease(ICutsceneObject actor, IBaseClip clip, float t) =>
        CutsceneObjectUtil.SetParamQuaternion(actor, Quaternion.Lerp(m_Ori, Quaternion.Euler(((RotationClip)clip).eulerAngle), t));

    private protected override void Reach(ICutsceneObject actor, IBaseClip clip) =>
        CutsceneObjectUtil.SetParamQuaternion(actor, Quaternion.Euler(((RotationClip)clip).eulerAngle));

    private protected override void Restore(ICutsceneObject actor) => CutsceneObjectUtil.SetParamQuaternion(actor, m_Ori);
}
