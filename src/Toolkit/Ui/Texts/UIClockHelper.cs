using System;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Writes times as the clocks of the game show them.</summary>
public static class UIClockHelper
{
    private static readonly StringBuilder text = new(30);

    /// <param name="type">2 leaves out the zeros of the last minute, 3 shows days and hours, 4 hours alone, 5 always has hours; others are plain.</param>
    public static string FormatTime(int seconds, int type)
    {
        seconds = Math.Max(0, seconds);
        var (days, hours, minutes, rest) = (seconds / 86400, seconds / 3600 % 24, seconds / 60 % 60, seconds % 60);
        text.Clear();
        if (type == 4 && hours >= 1)
            return text.Append(days * 24 + hours).Append('H').ToString();
        if (days >= 1 && type == 3)
        {
            text.Append(days).Append("D ");
            AppendTimeFormatToStringBuilder(text, hours);
            return text.Append('H').ToString();
        }
        if (days >= 1)
            text.Append(days).Append("d ");
        if (days >= 1 || hours >= 1 || type == 5)
        {
            AppendTimeFormatToStringBuilder(text, hours);
            text.Append(':');
        }
        else if (minutes == 0 && type == 2)
        {
            return text.Append(rest).ToString();
        }
        AppendTimeFormatToStringBuilder(text, minutes);
        text.Append(':');
        AppendTimeFormatToStringBuilder(text, rest);
        return text.ToString();
    }

    /// <summary>Two digits.</summary>
    public static void AppendTimeFormatToStringBuilder(StringBuilder builder, int value)
    {
        if (value <= 9)
            builder.Append('0');
        builder.Append(value);
    }

    /// <summary>The time in the text that a script has given for it.</summary>
    /// <param name="frame">With one place for the time; it is dropped when it can't be read.</param>
    internal static string FormatTime(int seconds, int type, ref string? frame)
    {
        var time = FormatTime(seconds, type);
        if (string.IsNullOrEmpty(frame))
            return time;
        try
        {
            return string.Format(frame, time);
        }
        catch (FormatException)
        {
            EngineLog.Error($"A clock can't show the time in the text \"{frame}\"");
            frame = null;
            return time;
        }
    }
}
