using System;
using System.Collections.Generic;
using Quarn.Runtime.Collections;
using EngineTime = Brimhold.Engine.Time;

namespace Quarn.Runtime.Driving.Time;

/// <summary>
/// Calls back after a time, on the main thread. Timers count the frames' scaled time and never fire in the frame in which they are added
/// if that happens during a tick. Their objects are pooled: keep the id, not the <see cref="Timer"/>.
/// </summary>
public class TimerManager : MonoSingleton<TimerManager>
{
    /// <summary>Goes on in the next manager, after a return to the login screen: whoever holds an id may live longer than its timer.</summary>
    private static int instanceid;

    private readonly Dictionary<int, Timer> m_timers = [];
    private readonly TBetterList<int> m_removes = new(TBetterListDefine.Size32);
    private readonly TBetterList<int> m_Ticks = new(TBetterListDefine.Size32);

    /// <param name="timeInterval">Seconds before each firing; 0 fires in every frame.</param>
    /// <param name="OnTimer">Gets the timer's id.</param>
    /// <param name="repeatCount">How often it fires; there are no endless timers.</param>
    /// <returns>The id, counted from 1 and never given again: whoever still holds one of before must not stop somebody else's timer.</returns>
    public int AddTimer(float timeInterval, Action<int>? OnTimer, int repeatCount = 1)
    {
        var timer = ClassPoolMgr.AutoCreate<Timer>();
        timer.Init(++instanceid, timeInterval, OnTimer, repeatCount);
        m_timers[instanceid] = timer;
        return instanceid;
    }

    public void RemoveTimer(int id)
    {
        if (m_timers.Remove(id, out var timer))
            ClassPoolMgr.Recycle(timer);
    }

    /// <returns>The live timer of that id, to pause it for example, or null.</returns>
    public Timer? GetTimer(int id) => m_timers.GetValueOrDefault(id);

    /// <summary>Drops all timers.</summary>
    public void Clear()
    {
        foreach (var timer in m_timers.Values)
            ClassPoolMgr.Recycle(timer);
        m_timers.Clear();
        m_Ticks.Clear();
        m_removes.Clear();
    }

    protected override void OnDispose() => Clear();

    protected override void Update() => _Tick(EngineTime.DeltaTime);

    private void _Tick(float deltaTime)
    {
        // A snapshot, so that timers added by a callback wait for the next frame.
        m_Ticks.Clear();
        foreach (var id in m_timers.Keys)
            m_Ticks.Add(id);
        for (var i = 0; i < m_Ticks.Count; i++)
        {
            var id = m_Ticks[i];
            if (!m_timers.TryGetValue(id, out var timer))
                continue;
            timer.Tick(deltaTime);
            if (!timer.IsRun)
                m_removes.Add(id);
        }
        for (var i = 0; i < m_removes.Count; i++)
            RemoveTimer(m_removes[i]);
        m_removes.Clear();
    }
}
