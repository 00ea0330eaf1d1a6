using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays the animations of a flat figure in the interface, each over and over.</summary>
public class MotionSkeletonGraphic : Motion
{
    /// <summary>Seconds in which the figure comes to rest.</summary>
    private const float RestTime = 1;

    private SkeletonGraphic? m_SkeletonGraphic;

    public void SetMotion(SkeletonGraphic? graphic)
    {
        if (graphic)
            m_SkeletonGraphic = graphic;
    }

    public override void Reset()
    {
        base.Reset();
        if (!m_SkeletonGraphic || !m_SkeletonGraphic.Data)
            return;
        foreach (var animation in m_SkeletonGraphic.Data.Animations)
            mMotionClipData.AddClipInfo(animation.name, animation.length, 1, 0);
    }

    public override void Stop()
    {
        if (m_SkeletonGraphic)
            m_SkeletonGraphic.PlayNothing(RestTime);
    }

    public override void Dispose()
    {
        base.Dispose();
        m_SkeletonGraphic = null;
    }

    /// <param name="timer">Not used.</param>
    protected override void OnPlay(string clipName, float timer)
    {
        if (m_SkeletonGraphic)
            m_SkeletonGraphic.Play(clipName);
    }

    protected override void OnCrossFade(string clipName, float fadeLength)
    {
    }
}
