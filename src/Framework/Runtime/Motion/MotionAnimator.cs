/*
 * Drives an engine animator by triggers named after its clips. SetMotion hands over the animator,
 * and Reset then reads its clips into the clip data and its parameters into a table by name.
 * OnPlay finds the trigger in that table, so Reset has to run after SetMotion before a clip can be
 * played; OnCrossFade goes to the animator directly and needs no table. Without an animator the
 * steps that would touch it are left out.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays the clips of an animator. Each clip's name is also that of the trigger that leads to it.</summary>
public class MotionAnimator : Motion, IMotionTransform, IMotionAnimator
{
    private Animator? mAnimator;
    private readonly Dictionary<string, AnimatorParameter> m_dicParameters = [];
    /// <summary>
    /// Hash of the trigger that OnPlay set last, 0 before the first one.
    /// </summary>
    private int lastTriggerNamehash;

    public void SetMotion(Animator? animator)
    {
        // Null keeps the earlier animator, so this can't be used to detach one.
        if (animator)
            mAnimator = animator;
    }

    public override void Clear()
    {
        base.Clear();
        // Undoes a Stop, which works by setting the speed to 0.
        SetSpeed(1);
    }

    /// <summary>The parameters of earlier calls stay.</summary>
    public override void Reset()
    {
        Clear();
        if (!mAnimator)
            return;
        foreach (var clip in mAnimator.Controller?.Clips ?? [])
            mMotionClipData.AddClipInfo(clip.Name, clip.Length, clip.ApparentSpeed, 0);
        foreach (var parameter in mAnimator.Parameters)
        {
            // The first parameter under a name wins; a later one is only logged.
            if (!m_dicParameters.TryAdd(parameter.name, parameter))
                Log.Warn("animator = {0} stateName = {1}", mAnimator.Name, parameter.name);
        }
    }

    public override void Stop() => SetSpeed(0);

    public void LookAt(float x, float y, float z)
    {
        if (mAnimator)
            mAnimator.Transform.LookAt(new Vector3(x, y, z));
    }

    /// <summary>The same as <see cref="LookAt"/>.</summary>
    public void SetDirection(float x, float y, float z) => LookAt(x, y, z);

    public void LookAt2D(float x, float y) => LookAt(x, y, 0);

    public void SetBool(string name, bool value)
    {
        if (mAnimator)
            mAnimator.SetBool(name, value);
    }

    public void SetFloat(string name, float value)
    {
        if (mAnimator)
            mAnimator.SetFloat(name, value);
    }

    public void SetInteger(string name, int value)
    {
        if (mAnimator)
            mAnimator.SetInteger(name, value);
    }

    protected override void OnPlay(string clipName, float speed)
    {
        if (!mAnimator)
            return;
        // Set before the lookup, so an unknown clip name still changes the speed of what is
        // playing.
        mAnimator.Speed = speed;
        if (!m_dicParameters.TryGetValue(clipName, out var trigger))
        {
            Log.Warn("Animator Play clipName = {0} is null go={1}", clipName, mAnimator.Name);
            return;
        }
        // Takes back the previous trigger, which may still be waiting for its transition and would
        // then compete with the new one.
        if (lastTriggerNamehash != 0)
            mAnimator.ResetTrigger(lastTriggerNamehash);
        lastTriggerNamehash = trigger.Hash;
        mAnimator.SetTrigger(lastTriggerNamehash);
    }

    /// <param name="fadeLength">As a part of the state's length.</param>
    protected override void OnCrossFade(string clipName, float fadeLength)
    {
        if (mAnimator)
            mAnimator.CrossFade(clipName, fadeLength);
    }

    private void SetSpeed(float speed)
    {
        if (mAnimator)
            mAnimator.Speed = speed;
    }
}
