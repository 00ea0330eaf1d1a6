using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Counts up from the time that has passed already.</summary>
public class UIClockForward : UITextAdapter
{
    private const int TickInterval = 16;

    /// <summary>Shows how much of the whole has passed.</summary>
    public Image? maskFilled;

    public bool bForward = true;

    private bool m_bShowTime;
    private int tick;
    private string? mShowText;
    private long m_PassTime, m_TotalTime;
    private double m_StartTime;

    /// <summary>Seconds that had passed when the text was last written.</summary>
    private int m_Timer;
    private string? m_DefaultText;
    private int m_ShowType = 1;

    public Action? OnTimeUp { get; set; }

    /// <param name="totalTime">Seconds; below 0 it counts without end. With nothing to count, the default text is shown.</param>
    /// <param name="showText">Has "{0}" where the time is to stand.</param>
    /// <param name="showType">See <see cref="UIClockHelper.FormatTime(int, int)"/>.</param>
    public void InitUIClockTime(long totalTime, long passTime, string? defaultText, string? showText, int showType)
    {
        m_DefaultText = defaultText;
        mShowText = showText;
        m_ShowType = showType;
        m_bShowTime = totalTime != 0 && totalTime != passTime;
        if (!m_bShowTime)
        {
            text = defaultText ?? "";
            return;
        }
        m_TotalTime = totalTime;
        m_StartTime = Time.RealTime;
        m_PassTime = passTime;
        m_Timer = (int)Math.Min(passTime, int.MaxValue);
        ShowTime();
    }

    public void SetText(string? text)
    {
        m_bShowTime = false;
        m_DefaultText = text;
        this.text = text ?? "";
    }

    public void SetFill(float fraction)
    {
        if (maskFilled)
            maskFilled.FillAmount = bForward ? fraction : 1 - fraction;
    }

    protected override void OnEnable() => tick = TickInterval;

    protected override void Update()
    {
        if (++tick < TickInterval || !m_bShowTime)
            return;
        tick = 0;
        m_Timer = (int)Math.Min(Time.RealTime - m_StartTime + m_PassTime, int.MaxValue);
        if (m_TotalTime < 1 || m_Timer < m_TotalTime)
        {
            ShowTime();
            return;
        }
        text = m_DefaultText ?? "";
        m_bShowTime = false;
        SetFill(1);
        OnTimeUp?.Invoke();
    }

    private void ShowTime()
    {
        text = UIClockHelper.FormatTime(m_Timer, m_ShowType, ref mShowText);
        if (m_TotalTime > 0)
            SetFill((float)m_Timer / m_TotalTime);
    }
}
