using System;

namespace Quillon;

/// <summary>Days since the player's first login. Times are Unix time in seconds, days are those of the calendar.</summary>
internal static class DateTimeHelper
{
    private const string TAG = "DateTimeHelper";
    private const int SecondsOfDay = 86400;

    internal static TimeProvider Clock { get; set; } = TimeProvider.System;

    public static long GetNowTimeStamp() => Clock.GetUtcNow().ToUnixTimeSeconds();

    public static DateTime GetDateTimeFromTimeStamp(long timestamp) =>
        TimeZoneInfo.ConvertTime(DateTimeOffset.FromUnixTimeSeconds(timestamp), Clock.LocalTimeZone).DateTime;

    /// <summary>Whether it was on another day, here.</summary>
    public static bool DoesExceedOneNaturalDay(long past)
    {
        DateTime then = GetDateTimeFromTimeStamp(past), now = Clock.GetLocalNow().DateTime;
        return then.Year < now.Year || then.Month < now.Month || then.Day < now.Day;
    }

    /// <summary>Whether it is the day after, which begins at one in the morning: who plays past midnight hasn't come back yet.</summary>
    public static bool IsMorrow(long first)
    {
        var time = GetDateTimeFromTimeStamp(first).TimeOfDay;
        var start = first + SecondsOfDay + 3599 - (long)time.TotalSeconds;
        var now = GetNowTimeStamp();
        UniformLogger.Info(TAG, $"IsMorrow: {now} between {start} and {start + SecondsOfDay}");
        return start < now && now < start + SecondsOfDay;
    }

    /// <summary>Whether it is the given day, where the first counts as 1. These days are those of world time.</summary>
    public static bool IsNthDay(long first, int n) =>
        DateTimeOffset.FromUnixTimeSeconds(first).UtcDateTime.Date.AddDays(n - 1) == Clock.GetUtcNow().UtcDateTime.Date;
}
