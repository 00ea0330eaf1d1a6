using System;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Has clips that tell the bound object of each second.</summary>
[Serializable]
public class ClipNotificationTrack : CustomTrack;

/// <inheritdoc cref="ClipNotificationTrack"/>
[Serializable]
public class ClipNotificationAsset : CustomClip
{
    public override TimelineBehaviour CreateBehaviour() => new ClipNotificationBehaviour();
}

public class ClipNotificationBehaviour : TimelineBehaviour
{
    private double m_PreviousTime;

    protected override void OnGraphStart(TimelineContext context) => m_PreviousTime = 0;

    /// <summary>One notice, however many seconds have passed since the last frame.</summary>
    protected override void OnFrame(TimelineContext context)
    {
        if (Math.Floor(m_PreviousTime) < Math.Floor(context.Time))
            context.Push(new TimelineNotice());
        m_PreviousTime = context.Time;
    }
}
