using System;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>Counts down to an end, and can show what is left on a bar. It follows real time, whatever the game's clock does.</summary>
public class UIClock : UITextAdapter
{
    /// <summary>Shows what is left: a filled image, or a sliced one that changes its size.</summary>
    public Image? maskFilled;

    /// <summary>The bar gets shorter; otherwise it grows.</summary>
    public bool bForward = true;

    private bool m_bShowTime;
    private int tick, tickInterval = 15;

    /// <summary>What was left at <see cref="m_StartTime"/>.</summary>
    private double m_LessTime;
    private double m_TotalTime;
    private double m_StartTime;

    /// <summary>What was left when the text was last written.</summary>
    private double m_timer;

    /// <summary>Stands there when no time runs.</summary>
    private string? mDefaultText;
    private string? mShowText;
    private int m_ShowType = 1;
    private int m_LessStatusTime;
    private Color m_LessStatusColor, m_DefColor;
    private bool m_bChangeColor;
    private float m_speedUp = 1;

    /// <summary>0 while the clock runs.</summary>
    private double m_pauseTime;

    private bool m_bFillBySize;
    private RectTransform? m_transformFilled;
    private float m_filledTotalWidth = 1;

    public Action? OnTimeUp { get; set; }

    /// <summary>Seconds; a <paramref name="timeNow"/> of 0 is now, counted from 1970.</summary>
    /// <param name="defaultText">Shown when the time is up.</param>
    public void SetTime(double endTime, double timeNow, string? defaultText) =>
        SetLessTime(endTime - (timeNow == 0 ? DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() / 1000.0 : timeNow), defaultText);

    /// <summary>The same in milliseconds.</summary>
    public void SetMillTime(double endTime, double timeNow, string? defaultText) =>
        SetLessTime((endTime - (timeNow == 0 ? DateTimeOffset.UtcNow.ToUnixTimeMilliseconds() : timeNow)) / 1000, defaultText);

    /// <summary>Starts with that many seconds left. Without any, it shows the text and calls nobody.</summary>
    public void SetLessTime(double lessTime, string? defaultText)
    {
        mDefaultText = defaultText;
        m_bShowTime = lessTime > 0;
        m_LessTime = m_bShowTime ? lessTime : 0;
        if (!m_bShowTime)
        {
            text = defaultText ?? "";
            return;
        }
        m_StartTime = Time.RealTime;
        if (m_pauseTime > 0)
            m_pauseTime = m_StartTime;
        m_timer = lessTime;
        ShowTime();
        if (m_LessStatusTime > 0)
        {
            m_bChangeColor = m_timer < m_LessStatusTime;
            color = m_bChangeColor ? m_LessStatusColor : m_DefColor;
        }
    }

    /// <summary>Shows a text in place of the time.</summary>
    public void SetText(string? text)
    {
        m_bShowTime = false;
        mDefaultText = text;
        this.text = text ?? "";
    }

    /// <param name="totalTime">Seconds for which the whole bar stands; 0 leaves the bar alone.</param>
    public void SetTotalTime(double totalTime) => m_TotalTime = totalTime;

    /// <param name="showType">See <see cref="UIClockHelper.FormatTime(int, int)"/>.</param>
    public void SetShowType(int showType) => m_ShowType = showType;

    public void SetShowTime(bool showTime) => m_bShowTime = showTime;

    /// <param name="text">Has "{0}" where the time is to stand.</param>
    public void SetCustomTimeText(string? text) => mShowText = text;

    /// <param name="interval">The text is written anew after so many frames.</param>
    public void SetTickInterval(int interval) => tickInterval = interval;

    /// <summary>With less than that many seconds left, the text takes the colour.</summary>
    public void SetLessStatus(int seconds, Color color)
    {
        m_LessStatusTime = seconds;
        m_LessStatusColor = color;
    }

    /// <param name="speedUp">Seconds of the clock for each second.</param>
    public void SetSpeedUp(float speedUp)
    {
        // What has run so far has run at the old speed.
        var now = m_pauseTime > 0 ? m_pauseTime : Time.RealTime;
        m_LessTime -= (now - m_StartTime) * m_speedUp;
        m_StartTime = now;
        m_speedUp = speedUp;
    }

    public void SetPause(bool pause)
    {
        if (pause == m_pauseTime > 0)
            return;
        if (pause)
        {
            m_pauseTime = Time.RealTime;
            return;
        }
        m_StartTime += Time.RealTime - m_pauseTime;
        m_pauseTime = 0;
    }

    public void SetFill(float fraction)
    {
        if (!maskFilled)
            return;
        Init();
        if (!bForward)
            fraction = 1 - fraction;
        if (!m_bFillBySize)
            maskFilled.FillAmount = fraction;
        else
            m_transformFilled!.OffsetMax = new Vector2(-m_filledTotalWidth * (1 - fraction), m_transformFilled.OffsetMax.y);
    }

    /// <summary>Measures the bar again after its screen has changed.</summary>
    public void ResetFillSize()
    {
        m_bFillBySize = maskFilled && maskFilled.Type == ImageType.Sliced;
        if (!m_bFillBySize)
            return;
        m_transformFilled = maskFilled!.RectTransform;
        if (m_transformFilled.Parent is RectTransform parent)
            m_filledTotalWidth = parent.Rect.width;
        else
            Log.Error("找不到父节点不能配置成Sliced模式");
    }

    /// <summary>Whole seconds that were left when the text was last written.</summary>
    public int GetTime() => (int)m_timer;

    /// <inheritdoc cref="GetTime"/>
    public double GetRealTime() => m_timer;

    protected override void OnInit()
    {
        base.OnInit();
        m_DefColor = color;
        ResetFillSize();
        if (m_bFillBySize)
            SetFill(bForward ? 0 : 1);
    }

    // What was written before the clock was hidden is out of date.
    protected override void OnEnable() => tick = tickInterval;

    protected override void Update()
    {
        if (m_pauseTime > 0 || ++tick < tickInterval || !m_bShowTime)
            return;
        tick = 0;
        m_timer = m_LessTime - (Time.RealTime - m_StartTime) * m_speedUp;
        if (m_timer > 0)
        {
            ShowTime();
        }
        else
        {
            text = mDefaultText ?? "";
            m_bShowTime = false;
            OnTimeUp?.Invoke();
        }
        if (m_TotalTime > 0)
            SetFill((float)Math.Clamp(m_timer / m_TotalTime, 0, 1));
        if (m_LessStatusTime > 0 && m_timer < m_LessStatusTime && !m_bChangeColor)
        {
            m_bChangeColor = true;
            color = m_LessStatusColor;
        }
    }

    private void ShowTime() => text = UIClockHelper.FormatTime((int)Math.Min(m_timer + 0.5, int.MaxValue), m_ShowType, ref mShowText);
}
