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

public sealed class RotationDriver : AActorStateDriver<Quaternion>
{
    /// <summary>Looks for the actor anew each time, and turns him again from where he looks.</summary>
    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        Release();
        return base.OnClipEnter(track, frame);
    }

    private protected override float LerpTime(IBaseClip clip) => ((RotationClip)clip).lerpTime;

    private protected override Quaternion Goal(IBaseClip clip) => Quaternion.Euler(((RotationClip)clip).eulerAngle);

    private protected override Quaternion Between(Quaternion from, Quaternion to, float t) => Quaternion.Lerp(from, to, t);

    private protected override bool Get(ICutsceneObject actor, ref Quaternion state) => CutsceneObjectUtil.GetParamQuaternion(actor, ref state);

    private protected override void Set(ICutsceneObject actor, Quaternion state) => CutsceneObjectUtil.SetParamQuaternion(actor, state);
}
