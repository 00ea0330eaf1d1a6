using System;
using Brimhold.Engine;
using Quarn.Base;

namespace Quarn.Runtime.Driving.Time;

/// <summary>One countdown of the <see cref="TimerManager"/>, which pools these objects.</summary>
public class Timer : IClear
{
    private float m_timeCountdown;
    private float m_timeInterval;
    private int m_repeatCount;
    private Action<int>? m_OnTimer;
    private int uses; // tells whether a callback has given this object back, and perhaps got it again for another timer

    /// <summary>-1 once the timer has stopped.</summary>
    public int ID { get; private set; } = -1;

    /// <summary>A paused timer does not count down.</summary>
    public bool Pause { get; set; }

    public bool IsRun { get; private set; }

    public void Init(int id, float timeInterval, Action<int>? OnTimer, int repeatCount)
    {
        uses++;
        ID = id;
        m_repeatCount = repeatCount;
        m_OnTimer = OnTimer;
        m_timeCountdown = m_timeInterval = timeInterval;
        Pause = false;
        IsRun = true;
    }

    /// <summary>Fires at most once, however long the frame was; a late timer catches up in the next frames.</summary>
    public void Tick(float deltaTime)
    {
        if (Pause || !IsRun)
            return;
        m_timeCountdown -= deltaTime;
        if (m_timeCountdown <= 0 && m_repeatCount > 0)
        {
            var use = uses;
            Fire();
            if (use != uses)
                return;
            m_timeCountdown += m_timeInterval;
            m_repeatCount--;
        }
        if (m_repeatCount <= 0)
            Clear();
    }

    public void Clear()
    {
        uses++;
        Pause = false;
        IsRun = false;
        m_timeCountdown = 0;
        m_timeInterval = 0;
        m_repeatCount = 0;
        ID = -1;
        m_OnTimer = null;
    }

    /// <summary>A failing callback counts as a firing, and the other timers go on.</summary>
    private void Fire()
    {
        var id = ID; // the callback may have given this object back when it fails
        try
        {
            m_OnTimer?.Invoke(id);
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, $"calling back timer {id}");
        }
    }
}
