using System;
using System.Collections.Generic;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace Quarn.Runtime.Driving.Motion;

/// <summary>What a clip is like. These objects are pooled.</summary>
public class MotionClipInfo : IClear
{
    public string name { get; set; } = "";

    /// <summary>Seconds; for sprites the clip's frames per second.</summary>
    public float length { get; set; }

    public float speed { get; set; }
    public long startTime { get; set; }

    public void Clear()
    {
        name = "";
        length = 0;
        speed = 0;
        startTime = 0;
    }
}

/// <summary>The clips that a motion can play, by name.</summary>
public class MotionClipDataGroup : IClear
{
    private readonly Dictionary<string, MotionClipInfo> m_dicAnimState = [];

    public MotionClipInfo? this[string clipName] => m_dicAnimState.GetValueOrDefault(clipName);

    public bool HasClip(string clipName) => m_dicAnimState.ContainsKey(clipName);

    /// <summary>The first clip of a name stays.</summary>
    public void AddClipInfo(string name, float length, float speed, long startTime)
    {
        if (m_dicAnimState.ContainsKey(name))
            return;
        var info = ClassPoolMgr.AutoCreate<MotionClipInfo>();
        (info.name, info.length, info.speed, info.startTime) = (name, length, speed, startTime);
        m_dicAnimState[name] = info;
    }

    public void Clear()
    {
        foreach (var info in m_dicAnimState.Values)
            ClassPoolMgr.Recycle(info);
        m_dicAnimState.Clear();
    }
}

/// <summary>
/// Base of all motions. <see cref="Reset"/> of a subclass lists the clips of its target; names that are not listed are not played.
/// </summary>
public abstract class Motion : IMotion, IDisposable, IClear
{
    protected readonly MotionClipDataGroup mMotionClipData = new();

    public void Play(string clipName, float timer)
    {
        if (HasClip(clipName))
            OnPlay(clipName, timer);
    }

    public void CrossFade(string clipName, float fadeLength)
    {
        if (HasClip(clipName))
            OnCrossFade(clipName, fadeLength);
    }

    public bool HasClip(string clipName) => mMotionClipData.HasClip(clipName);

    public MotionClipInfo? GetClipInfo(string clipName)
    {
        var info = mMotionClipData[clipName];
        if (info == null)
            Log.Error("clipName = {0} is null", clipName);
        return info;
    }

    /// <summary>Stops, and forgets the clips.</summary>
    public virtual void Clear()
    {
        Stop();
        mMotionClipData.Clear();
    }

    public virtual void Dispose() => Clear();

    public virtual void Reset() => Clear();

    protected abstract void OnPlay(string clipName, float timer);

    public abstract void Stop();

    protected abstract void OnCrossFade(string clipName, float fadeLength);
}
