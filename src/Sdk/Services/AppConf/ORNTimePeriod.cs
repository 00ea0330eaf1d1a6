using System;
using System.Globalization;
using ORN.Foundation.Log;
using ORN.Framework.VO;

namespace ORN.Modules.AppConf.VO;

/// <summary>From when to when; an end that isn't known is null.</summary>
public class ORNTimePeriod
{
    private const string TAG = "ORNTimePeriod", EastCoast = "-05:00";

    private static readonly string[] forms = ["yyyy-M-d H:m zzz", "yyyy-MM-dd HH:mm zzz"];

    public ORNEasternStandardTime? StartAt { get; set; }
    public ORNEasternStandardTime? EndAt { get; set; }

    /// <param name="offset">From world time, such as <c>+08:00</c>; empty for the American east coast.</param>
    public static ORNTimePeriod GetPeriodTime(string? offset, string? startAtStr, string? endAtStr)
    {
        if (string.IsNullOrEmpty(offset))
            offset = EastCoast;
        return new ORNTimePeriod { StartAt = GetEasternStandardTime(startAtStr, offset), EndAt = GetEasternStandardTime(endAtStr, offset) };
    }

    /// <returns>null for no time and for one that can't be read</returns>
    public static ORNEasternStandardTime? GetEasternStandardTime(string? startAtStr, string offset)
    {
        if (string.IsNullOrEmpty(startAtStr))
            return null;
        if (!DateTimeOffset.TryParseExact($"{startAtStr} {offset}", forms, CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment))
        {
            UniformLogger.Error(TAG, $"No time can be read from {startAtStr} {offset}");
            return null;
        }
        return ORNEasternStandardTime.Of(moment.ToUnixTimeSeconds());
    }
}
