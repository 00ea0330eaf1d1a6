using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>The track's actors move as an animation says, whatever their animators know.</summary>
public class CutsceneAnimationClip : ABaseClip
{
    public const ushort TypeId = 18;

    /// <summary>The animation's name.</summary>
    public string action = "";

    public override ushort GetIdType() => TypeId;

    public override ACutsceneDriver CreateDriver() => new AnimationDriver();
}

/// <summary>Keeps the animation for the next clip that wants it. Figures may play it, too, so it is never unloaded.</summary>
public class AnimationDriver : AActingDriver
{
    private AnimationClip? m_pAnimationClip;
    private string m_strLoadName = "";

    public override bool OnClipEnter(CutsceneTrack track, in FrameData frame)
    {
        CheckLoad(frame.clip.Cast<CutsceneAnimationClip>()!.action);
        Show(track, frame.curTime - frame.clip!.GetTime());
        return true;
    }

    public override bool OnFrameClip(CutsceneTrack track, in FrameData frame)
    {
        Show(track, frame.subTime);
        return true;
    }

    private void Show(CutsceneTrack track, float time)
    {
        if (!CheckObjects(track) || !m_pAnimationClip)
            return;
        foreach (var actor in m_vObjects!)
        {
            CutsceneObjectUtil.SetParamHold(actor, true);
            // Else his own animator would write over it.
            if (actor.GetAnimator() is { IsDestroyed: false } animator)
                animator.StepEarly();
            if (actor.GetUniyObject() is { IsDestroyed: false } sceneObject)
                m_pAnimationClip.Sample(sceneObject, time);
        }
    }

    private void CheckLoad(string name)
    {
        if (m_pAnimationClip && m_strLoadName == name)
            return;
        (m_pAnimationClip, m_strLoadName) = (null, name);
        LoadAsset(name, asset =>
        {
            if (m_strLoadName == name)
                m_pAnimationClip = asset as AnimationClip;
        }, false);
    }
}
