using System;
using Brimhold.Engine;
using Quarn.Base;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>What plays the movements of an object.</summary>
public enum MotionType
{
    None = 0,
    Animator = 1,
    Animation = 2,
    SpriteRender = 3,
    SkeletalGraphic = 4,
}

/// <summary>
/// One way to play, turn and steer whatever moves on this object, so that scripts needn't know what it is. What the object can't do is
/// ignored.
/// </summary>
public class MotionRenderProxy : Behaviour, IMotion, IMotionTransform, IMotionAnimator, IDisposable, IClear
{
    private IMotion? mMotion;
    private IMotionAnimator? mIMotionAnimator;
    private IMotionTransform? iMotionTran;

    /// <summary>Whether the clip that was played last isn't begun anew.</summary>
    public bool IgnoreSameMotion = true;

    public MotionType EMotionType;

    private string lastMotionName = "";
    private MotionType lastMotionType;

    /// <summary>Takes over what the component of that kind on this object plays.</summary>
    public void CreateMotion(MotionType eMotionType)
    {
        EMotionType = eMotionType;
        if (eMotionType == MotionType.None)
            return;
        if (mMotion is not null && eMotionType != lastMotionType)
        {
            Clear();
            Dispose();
            lastMotionType = eMotionType;
        }
        mMotion = Create(eMotionType) ?? mMotion;
        (iMotionTran, mIMotionAnimator) = (mMotion as IMotionTransform, mMotion as IMotionAnimator);
        Reset();
    }

    public void SetIgnore(bool ignore) => IgnoreSameMotion = ignore;

    public void Play(string clipName, float speed)
    {
        if (IgnoreSameMotion && lastMotionName.Length > 0 && lastMotionName == clipName)
            return;
        lastMotionName = clipName;
        mMotion?.Play(clipName, speed);
    }

    public void CrossFade(string clipName, float fadeLength)
    {
        lastMotionName = "";
        mMotion?.CrossFade(clipName, fadeLength);
    }

    /// <summary>The clip still counts as the last one.</summary>
    public void Stop() => mMotion?.Stop();

    /// <summary>Stops, and looks anew which clips there are.</summary>
    public void Reset()
    {
        lastMotionName = "";
        mMotion?.Reset();
    }

    public void Clear() => Reset();

    public void Dispose() => (mMotion as IDisposable)?.Dispose();

    public bool HasClip(string clipName) => mMotion?.HasClip(clipName) ?? false;

    public MotionClipInfo? GetClipInfo(string clipName) => mMotion?.GetClipInfo(clipName);

    public void LookAt(float x, float y, float z) => iMotionTran?.LookAt(x, y, z);

    public void SetDirection(float x, float y, float z) => iMotionTran?.SetDirection(x, y, z);

    public void LookAt2D(float x, float y) => iMotionTran?.LookAt2D(x, y);

    public void SetBool(string name, bool value) => mIMotionAnimator?.SetBool(name, value);

    public void SetFloat(string name, float value) => mIMotionAnimator?.SetFloat(name, value);

    public void SetInteger(string name, int value) => mIMotionAnimator?.SetInteger(name, value);

    protected override void Awake() => CreateMotion(EMotionType);

    // Shown again, a figure begins in its first state.
    protected override void OnDisable() => lastMotionName = "";

    private IMotion? Create(MotionType type)
    {
        switch (type)
        {
            case MotionType.Animator:
                var animator = new MotionAnimator();
                animator.SetMotion(GetComponent<Animator>());
                return animator;
            case MotionType.Animation:
                var player = new MotionAnimation();
                player.SetMotion(GetComponent<ClipPlayer>());
                return player;
            case MotionType.SpriteRender:
                var sprites = new MotionSpriteRender();
                sprites.SetMotion(GetComponent<SpriteRenderFrame>());
                return sprites;
            case MotionType.SkeletalGraphic:
                var figure = new MotionSkeletonGraphic();
                figure.SetMotion(GetComponent<SkeletonGraphic>());
                return figure;
            default:
                return null;
        }
    }
}
