using Brimhold.Engine;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>Plays the clips of a player without a controller.</summary>
public class MotionAnimation : Motion
{
    private ClipPlayer? m_Animation;

    public void SetMotion(ClipPlayer? animation)
    {
        if (animation)
            m_Animation = animation;
    }

    public override void Reset()
    {
        Clear();
        if (!m_Animation)
            return;
        foreach (var state in m_Animation)
            mMotionClipData.AddClipInfo(state.Name, state.Length, state.Speed, 0);
    }

    public override void Dispose()
    {
        Clear();
        m_Animation = null;
    }

    public override void Stop()
    {
        if (m_Animation)
            m_Animation.Stop();
    }

    /// <param name="timer">Seconds into the clip at which to begin.</param>
    protected override void OnPlay(string clipName, float timer)
    {
        if (!m_Animation || !m_Animation.Play(clipName))
            return;
        var length = mMotionClipData[clipName]!.length;
        m_Animation[clipName]!.NormalizedTime = length > 0 ? timer / length : 0;
    }

    /// <param name="fadeLength">Seconds.</param>
    protected override void OnCrossFade(string clipName, float fadeLength)
    {
        if (m_Animation)
            m_Animation.CrossFade(clipName, fadeLength);
    }
}
