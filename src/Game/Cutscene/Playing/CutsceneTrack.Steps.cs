using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Framework.AT.Runtime;
using static Brimhold.Game.Cutscene.CutsceneData;

namespace Brimhold.Game.Cutscene;

public sealed partial class CutsceneTrack
{
    private readonly List<ClipData> m_vClips = [];
    private readonly List<EventData> m_vEvents = [];

    /// <summary>A clip on its way. What the stepping needs of its data is read once.</summary>
    private struct ClipData(IBaseClip clip, ACutsceneDriver? driver)
    {
        public readonly IBaseClip clipData = clip;
        public readonly ACutsceneDriver? pDriver = driver;
        public readonly long key = CutscenePool.GetDaterKey(EDataType.eClip, clip);
        public readonly float start = clip.GetTime();
        public readonly float duration = clip.GetDuration();
        public readonly float end = clip.GetTime() + clip.GetDuration();
        public readonly float blendIn = clip.GetBlend(true);
        public readonly float blendOut = clip.GetBlend(false);
        public readonly EClipEdgeType endEdgeType = clip.GetEndEdgeType();
        public readonly int repeatCount = clip.GetRepeatCount();
        public EDriverStatus eStatus;
    }

    private struct EventData(IBaseEvent happens, ACutsceneDriver? driver)
    {
        public readonly IBaseEvent eventData = happens;
        public readonly ACutsceneDriver? pDriver = driver;
        public bool bTriggered;
    }

    /// <returns>false for a track without clips and events.</returns>
    public bool Create(CutscenePlayable playable, Group group, Track? track)
    {
        Clear();
        m_pOwner = playable;
        m_pOwnerGroup = group;
        m_pOwnerTrack = track;
        return track is not null;
    }

    public void Destroy()
    {
        Clear();
        m_pOwner = null;
    }

    public void Clear()
    {
    }

    /// <returns>Whether all has been played.</returns>
    public bool Update(ref FrameData frame) => true;

    /// <summary>Lets happen what hasn't happened yet.</summary>
    public void StopTrigger()
    {
    }
}
