using System;
using Quarn.Base;
using EngineTime = Brimhold.Engine.Time;

namespace Quarn.Runtime.Driving.Time;

/// <summary>Tells a callback how much real time has passed, whenever its owner ticks it.</summary>
public class Clock : IClear
{
    private double m_timeStartUp;
    private Action<float>? m_OnTimer;

    private float Pass => (float)(EngineTime.RealTime - m_timeStartUp);

    public void Start(Action<float>? OnTimer)
    {
        m_OnTimer = OnTimer;
        m_timeStartUp = EngineTime.RealTime;
    }

    public void Tick() => m_OnTimer?.Invoke(Pass);

    public void Clear()
    {
        m_timeStartUp = 0;
        m_OnTimer = null;
    }
}

/// <summary>A stopwatch over real time, which neither pauses nor scales.</summary>
public class RealTime : IClear
{
    private double m_timeStartUp;
    private bool m_bStart;

    /// <summary>Seconds since <see cref="Start"/>, 0 while not started.</summary>
    public float Pass => m_bStart ? (float)(EngineTime.RealTime - m_timeStartUp) : 0;

    public void Start()
    {
        m_timeStartUp = EngineTime.RealTime;
        m_bStart = true;
    }

    public void Clear()
    {
        m_bStart = false;
        m_timeStartUp = 0;
    }
}
