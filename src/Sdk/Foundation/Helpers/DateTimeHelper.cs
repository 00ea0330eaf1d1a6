using System;
using System.Globalization;
using ORN.Foundation.Log;

namespace ORN.Base.Foundation.Helper;

/// <summary>Time stamps are Unix time in seconds, unless a name says otherwise.</summary>
public static class DateTimeHelper
{
    private const string TAG = "DateTimeHelper";
    private const int Day = 86400;

    private static readonly TimeZoneInfo eastern = TimeZoneInfo.CreateCustomTimeZone("Eastern Standard Time", TimeSpan.FromHours(-5), "Eastern Standard Time", "EST");

    private static readonly DateTimeFormatInfo american = new()
    {
        ShortDatePattern = "M/d/yyyy",
        LongDatePattern = "dddd, MMMM d, yyyy",
        ShortTimePattern = "h:mm tt",
        LongTimePattern = "h:mm:ss tt",
        FullDateTimePattern = "dddd, MMMM d, yyyy h:mm:ss tt",
        MonthDayPattern = "MMMM d",
        YearMonthPattern = "MMMM yyyy",
    };

    public static long GetNowTimeStamp() => DateTimeOffset.UtcNow.ToUnixTimeSeconds();

    public static DateTime GetUtcDateTimeFromMillisecondsTimestamp(long timestamp)
    {
        if (timestamp <= 9999999999)
            UniformLogger.Warn(TAG, "timestamp is not milliseconds.");
        return DateTime.UnixEpoch.AddMilliseconds(timestamp);
    }

    /// <returns>local time; the present for a time stamp that no date can hold</returns>
    public static DateTime GetDateTimeFromTimeStamp(long timeStamp)
    {
        try
        {
            return DateTimeOffset.FromUnixTimeSeconds(timeStamp).LocalDateTime;
        }
        catch (ArgumentOutOfRangeException e)
        {
            UniformLogger.Exception(TAG, "GetDateTimeFromTimeStamp", e);
            return DateTime.Now;
        }
    }

    public static long GetTimeStampFromDateTimeOffset(DateTimeOffset offset) => offset.ToUnixTimeSeconds();

    /// <summary>Whether now is the day after, by the player's clock. That day begins an hour late, at the last second before one o'clock.</summary>
    public static bool IsMorrow(long pastTimeStamp)
    {
        var past = GetDateTimeFromTimeStamp(pastTimeStamp);
        var begin = pastTimeStamp + (24 - past.Hour) * 3600 + (59 - past.Minute) * 60 + (59 - past.Second);
        var now = GetNowTimeStamp();
        return now > begin && now < begin + Day;
    }

    /// <summary>Whether the date has changed since then, by the player's clock.</summary>
    public static bool IsExceedOneNaturalDay(long pastTimeStamp) => GetDateTimeFromTimeStamp(pastTimeStamp).Date < DateTime.Now.Date;

    /// <summary>Five hours behind UTC, in summer too.</summary>
    public static DateTime ConvertToESTDateTime(DateTime dateTime) => TimeZoneInfo.ConvertTime(dateTime, eastern);

    public static string ToDefaultString(DateTime dateTime, string format) => dateTime.ToString(format, american);
}
