/*
 * Carries a track's clips and events from creation through each frame to their end. Create gets a
 * driver for each entry and sorts the clips; Update then steps the events first and the clips
 * after them, in order of their beginnings. A driver is asked first, and when it is missing or
 * doesn't return true, the track's own hook is called instead. Each callback may run a script that
 * empties both lists, so loops read the count anew, state is written before the call, and what is
 * needed afterwards is copied or checked again.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Framework.AT.Runtime;
using static Brimhold.Game.Cutscene.CutsceneData;

namespace Brimhold.Game.Cutscene;

public sealed partial class CutsceneTrack
{
    /// <summary>By their beginnings.</summary>
    /// <remarks>Scripts that a clip calls can end the track in the middle of its step: the list is empty then.</remarks>
    private readonly List<ClipData> m_vClips = [];
    private readonly List<EventData> m_vEvents = [];

    /// <summary>A clip on its way. What each step needs of its data is read once.</summary>
    private struct ClipData(IBaseClip clip, ACutsceneDriver? driver)
    {
        public readonly IBaseClip clipData = clip;
        public readonly ACutsceneDriver? pDriver = driver;
        public readonly long key = CutscenePool.GetDaterKey(EDataType.eClip, clip);
        public readonly float start = clip.GetTime();
        public readonly float duration = clip.GetDuration();
        public readonly float end = clip.GetTime() + clip.GetDuration();
        public readonly EClipEdgeType endEdgeType = clip.GetEndEdgeType();
        public readonly int repeatCount = clip.GetRepeatCount();
        /// <summary>Whether it, or a neighbour over it, ever blends.</summary>
        public bool blends;
        /// <summary>
        /// Says which callbacks are still due. Entering and framing happen in separate steps, and a
        /// clip that was left can enter again when time is set back.
        /// </summary>
        public EDriverStatus eStatus;
    }

    private struct EventData(IBaseEvent happens, ACutsceneDriver? driver)
    {
        public readonly IBaseEvent eventData = happens;
        public readonly ACutsceneDriver? pDriver = driver;
        /// <summary>
        /// Nothing here sets it back to false, so an event happens once even if time is set back
        /// over it.
        /// </summary>
        public bool bTriggered;
    }

    /// <returns>false for a track without clips and events.</returns>
    public bool Create(CutscenePlayable playable, Group group, Track? track)
    {
        Clear();
        if (track is null)
            return false;
        m_pOwner = playable;
        m_pOwnerGroup = group;
        m_strName = track.trackName;
        foreach (var clip in track.clips)
        {
            var driver = playable.CreateDriver(EDataType.eClip, clip);
            m_vClips.Add(new ClipData(clip, driver));
            // A missing driver yields null, which is not true either, so the hook is called then
            // too.
            if (driver?.OnCreateClip(this, clip) != true)
                OnCreateClip(clip);
        }
        // Must come before the first step: blending looks at the entries next to a clip, and the
        // held list notes clips by their index.
        SortClips();
        foreach (var happens in track.events)
            m_vEvents.Add(new EventData(happens, playable.CreateDriver(EDataType.eEvent, happens)));
        if (group.binderId != 0)
            BindTrackData(new ObjId(group.binderId, 0), ObjectBinderUtils.GetBinder(group.binderId), false);
        return m_vClips.Count > 0 || m_vEvents.Count > 0;
    }

    public void Destroy()
    {
        // Comes before the owner is let go, because the drivers are given back through the owner.
        Clear();
        m_pOwner = null;
    }

    public void Clear()
    {
        for (var i = 0; i < m_vClips.Count; i++)
            End(ref CollectionsMarshal.AsSpan(m_vClips)[i]);
        for (var i = 0; i < m_vEvents.Count; i++)
            m_pOwner?.FreeDriver(m_vEvents[i].pDriver);
        m_vClips.Clear();
        m_vEvents.Clear();
        (m_strName, m_pOwnerGroup) = ("", null);
    }

    /// <param name="held">Somewhere to note, within this call, which clips hold what they have reached.</param>
    /// <returns>Whether all was over before this frame.</returns>
    public bool Update(ref FrameData frame, List<int> held)
    {
        (frame.isBlending, frame.blendFactor, frame.blendTime, frame.subTime) = (false, 0, 0, 0);
        frame.ownerTrack = this;
        var finished = m_vEvents.Count == 0 || StepEvents(frame.curTime);
        // The list is shared by the tracks of a frame, and its indexes mean something only within
        // one track.
        if (held.Count > 0)
            held.Clear();
        // The &= doesn't short-circuit, so each clip is stepped even when an earlier one isn't
        // over yet.
        for (var i = 0; i < m_vClips.Count; i++)
            finished &= StepClip(i, ref frame, held);
        return finished;
    }

    /// <summary>Lets happen what hasn't happened yet.</summary>
    public void StopTrigger() => StepEvents(float.PositiveInfinity);

    /// <summary>
    /// Adds to the list without emptying it, so the playable can gather from its tracks one after
    /// another. A driver of a derived class doesn't match.
    /// </summary>
    internal void GetDrivers(Type? driverType, List<CacheTrackDriver> found)
    {
        foreach (var entry in m_vClips)
            Add(entry.pDriver, entry.clipData);
        foreach (var entry in m_vEvents)
            Add(entry.pDriver, entry.eventData);

        void Add(ACutsceneDriver? driver, IDataer dataer)
        {
            if (driver is not null && (driverType is null || driver.GetType() == driverType))
                found.Add(new CacheTrackDriver(driver, this, dataer));
        }
    }

    /// <returns>Whether all had happened before.</returns>
    private bool StepEvents(float time)
    {
        var finished = true;
        for (var i = 0; i < m_vEvents.Count; i++)
        {
            ref var entry = ref CollectionsMarshal.AsSpan(m_vEvents)[i];
            if (entry.bTriggered)
                continue;
            // Set even if the event happens right now, so the track reports its end one step
            // later. An event at 2.0 is triggered at 2.1 with false returned, and the next step
            // can return true.
            finished = false;
            var happens = entry.eventData;
            // An event that has to wait stays untriggered and is tried again at each step. The
            // infinite time of StopTrigger skips the waiting, so nothing is left out at the end.
            if (happens.GetTime() > time || (time < float.PositiveInfinity && MustWait(entry.pDriver)))
                continue;
            // Before it happens, for it may lead to the end, where everything happens that hasn't yet.
            entry.bTriggered = true;
            if (entry.pDriver?.OnEventTrigger(this, happens) != true)
                OnEventTrigger(happens);
            // The group is null if the event has ended the track.
            if (m_pOwnerGroup is not null)
                m_pOwner?.BindEventTrackData(m_pOwnerGroup, happens);
        }
        return finished;
    }

    /// <summary>Two that the player answers don't come at once.</summary>
    private bool MustWait(ACutsceneDriver? driver) => driver is ATalkEventDriver && m_pOwner?.IsTalking == true;

    /// <returns>Whether it had been left before.</returns>
    private bool StepClip(int index, ref FrameData frame, List<int> held)
    {
        // Entries are structs, so the status must be written through a reference into the list. If
        // a script empties the list, this entry is blanked and its driver reads as null.
        ref var entry = ref CollectionsMarshal.AsSpan(m_vClips)[index];
        frame.clip = entry.clipData;
        frame.clipStatus = entry.eStatus;
        var wasLeft = entry.eStatus == EDriverStatus.Leave;
        switch (entry.eStatus)
        {
            // One that was left at its end stays so while the cutscene stands still there.
            case EDriverStatus.None when frame.curTime >= entry.start && frame.curTime <= entry.end:
            // The end is excluded here but included for a clip that has not begun. With a clip
            // from 1 to 3, a first step at exactly 3 still enters it, while one already left at 3
            // stays left. If time jumps from 0.5 to 4, it never enters.
            case EDriverStatus.Leave when frame.curTime >= entry.start && frame.curTime < entry.end:
                entry.eStatus = frame.clipStatus = EDriverStatus.Enter;
                Blend(index, entry, ref frame);
                if (entry.pDriver?.OnClipEnter(this, frame) != true)
                    OnFrameClipEnter(frame);
                break;
            case EDriverStatus.Enter:
                // Set before the call, because Frame may change it to Leave.
                entry.eStatus = EDriverStatus.Framing;
                if (Frame(index, ref entry, ref frame))
                    Release(entry, frame.curTime, held);
                break;
            case EDriverStatus.Framing:
                if (!Frame(index, ref entry, ref frame))
                    break;
                if (held.Count > 0)
                    Release(entry, frame.curTime, held);
                // Noted even before its own end, since Release checks the time. A clip that is
                // blending isn't noted, so the neighbour it blends with can't cut it off.
                if (!frame.isBlending && entry.endEdgeType is EClipEdgeType.KeepClamp or EClipEdgeType.KeepState)
                    held.Add(index);
                break;
        }
        frame.clipStatus = entry.eStatus;
        // Called in whatever status the clip is, also before it begins and after it was left.
        entry.pDriver?.OnUpdateClip(this, frame);
        return wasLeft;
    }

    /// <returns>false when it is left, or when a script has ended the whole track meanwhile.</returns>
    private bool Frame(int index, ref ClipData entry, ref FrameData frame)
    {
        frame.clipStatus = EDriverStatus.Framing;
        Blend(index, entry, ref frame);
        var time = frame.curTime - entry.start;
        // Time before the start, after a jump back, ends any kind of clip. For Repeat the count is
        // the number of runs in all: start 1, duration 2 and count 3 last until 7, where floor(6 /
        // 2) = 3 is no longer below 3. A repeating clip without a duration goes on.
        var stays = time >= 0 && entry.endEdgeType switch
        {
            EClipEdgeType.KeepClamp or EClipEdgeType.KeepState => true,
            EClipEdgeType.Repeat => entry.duration <= 0 || MathF.Floor(time / entry.duration) < entry.repeatCount,
            _ => frame.curTime < entry.end,
        };
        if (!stays)
        {
            entry.eStatus = frame.clipStatus = EDriverStatus.Leave;
            if (entry.pDriver?.OnClipLeave(this, frame) != true)
                OnFrameClipLeave(frame);
            return false;
        }
        // Past its end, KeepState gets no more frames but still counts as active. KeepClamp goes
        // on getting them, with a subTime that grows beyond the duration.
        if (entry.endEdgeType == EClipEdgeType.KeepState && frame.curTime > entry.end)
            return true;
        // In the example above, second 6.5 gives 5.5 % 2 = 1.5.
        frame.subTime = entry.endEdgeType == EClipEdgeType.Repeat && entry.duration > 0 ? time % entry.duration : time;
        if (entry.pDriver?.OnFrameClip(this, frame) != true)
            OnFrameClip(frame);
        // False after a script has destroyed the track, so the caller doesn't note or release
        // anything by an index that is gone.
        return m_pOwner is not null;
    }

    /// <summary>Who holds what he has reached after his time lets go without a word as soon as another of his kind acts.</summary>
    private void Release(in ClipData acting, float now, List<int> held)
    {
        // Backwards, because entries are removed on the way.
        for (var i = held.Count - 1; i >= 0; i--)
        {
            ref var other = ref CollectionsMarshal.AsSpan(m_vClips)[held[i]];
            // One from 1 to 3 survives another that acts at 2.5 and is released from 3 on. The
            // type is compared as well, since different kinds can share a key.
            if (now < other.end || other.key != acting.key || other.clipData.GetIdType() != acting.clipData.GetIdType())
                continue;
            other.eStatus = EDriverStatus.Leave;
            held.RemoveAt(i);
        }
    }

    /// <summary>
    /// The frame is shared by the track's clips, so the values of the clip before are reset first.
    /// Without blending the factor is 1.
    /// </summary>
    private void Blend(int index, in ClipData entry, ref FrameData frame)
    {
        (frame.isBlending, frame.blendFactor, frame.blendTime) = (false, 1, 0);
        if (entry.blends)
            BlendWithNeighbours(index, entry, ref frame);
    }

    private void BlendWithNeighbours(int index, in ClipData entry, ref FrameData frame)
    {
        var now = frame.curTime;
        // A missing neighbour is a default entry, whose blend time counts as 0.
        var previous = index > 0 ? m_vClips[index - 1] : default;
        var next = index + 1 < m_vClips.Count ? m_vClips[index + 1] : default;
        var (before, into, outOf, after) = (BlendOf(previous, false), BlendOf(entry, true), BlendOf(entry, false), BlendOf(next, true));
        // The first window that fits wins. If the previous clip ends at 5 and blends out for 1
        // second, then at 4.25 this clip gets 0.25, rising, while the previous one gets 1 - 0.25 =
        // 0.75 from its own blend out. The last case mirrors this for a next clip that blends in.
        if (before > 0 && now >= previous.end - before && now < previous.end)
            Set(ref frame, (now - (previous.end - before)) / before, before);
        else if (into > 0 && now >= entry.start && now < entry.start + into)
            Set(ref frame, (now - entry.start) / into, into);
        else if (outOf > 0 && now >= entry.end - outOf && now < entry.end)
            Set(ref frame, 1 - (now - (entry.end - outOf)) / outOf, outOf);
        else if (after > 0 && now >= next.start && now < next.start + after)
            Set(ref frame, 1 - (now - next.start) / after, after);

        static void Set(ref FrameData frame, float factor, float time) =>
            (frame.isBlending, frame.blendFactor, frame.blendTime) = (true, factor, time);
    }

    private static float BlendOf(in ClipData entry, bool isIn) => entry.clipData?.GetBlend(isIn) ?? 0;

    private void SortClips()
    {
        var clips = CollectionsMarshal.AsSpan(m_vClips);
        // Stored in order nearly always. Those that begin together keep theirs.
        for (var i = 1; i < clips.Length; i++)
        {
            var clip = clips[i];
            var at = i;
            // The strict comparison stops at an equal beginning, which keeps the stored order.
            for (; at > 0 && clips[at - 1].start > clip.start; at--)
                clips[at] = clips[at - 1];
            clips[at] = clip;
        }
        for (var i = 0; i < clips.Length; i++)
        {
            // Needs the final order, because it looks at both neighbours. It spares clips without
            // any blend the search in each frame.
            clips[i].blends = BlendOf(clips[i], true) > 0 || BlendOf(clips[i], false) > 0
                || (i > 0 && BlendOf(clips[i - 1], false) > 0) || (i + 1 < clips.Length && BlendOf(clips[i + 1], true) > 0);
        }
    }

    /// <summary>One that fails must not keep the others from putting back what they changed.</summary>
    private void End(ref ClipData entry)
    {
        // Copied because a callback may blank the entry, and the driver must still be given back.
        var driver = entry.pDriver;
        try
        {
            var frame = FrameData.DEF with { clip = entry.clipData, clipStatus = EDriverStatus.Leave };
            // Only a clip that has entered is told that it is left. The status changes first, so a
            // callback that ends the track again doesn't make it leave twice.
            if (entry.eStatus is EDriverStatus.Enter or EDriverStatus.Framing)
            {
                entry.eStatus = EDriverStatus.Leave;
                if (driver?.OnClipLeave(this, frame) != true)
                    OnFrameClipLeave(frame);
            }
            if (entry.eStatus != EDriverStatus.Destroyed)
            {
                entry.eStatus = EDriverStatus.Destroyed;
                if (driver?.OnDestroyClip(this, entry.clipData) != true)
                    OnDestroyClip(entry.clipData);
            }
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"ending a clip of the cutscene's track \"{m_strName}\"");
        }
        // Outside the try, so the driver is given back even when a callback has failed.
        m_pOwner?.FreeDriver(driver);
    }
}
