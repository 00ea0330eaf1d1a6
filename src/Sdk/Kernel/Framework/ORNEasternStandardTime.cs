using System;
using System.Globalization;
using ORN.Base.Foundation.Helper;
using ORN.Foundation.Log;

namespace ORN.Framework.VO;

/// <summary>A moment as the publisher's documents name it: by the clocks of the American east coast.</summary>
public class ORNEasternStandardTime
{
    private const string TAG = "ORNEasternStandardTime";

    /// <summary>Unix time in seconds.</summary>
    public long Timestamp { get; set; }

    public DateTime Date { get; set; }

    /// <summary>Such as <c>2026-12-31 23:59:59</c>.</summary>
    public string StringValue { get; set; } = "";

    public static ORNEasternStandardTime Of(long seconds)
    {
        var time = new ORNEasternStandardTime();
        time.InitWithTimestampOfSecond(seconds);
        return time;
    }

    /// <summary>By the server's clock, if that is known.</summary>
    public static ORNEasternStandardTime Now() => Of(Core.ORNSDKContext.GetNowTimeStamp());

    public void InitWithTimestampOfSecond(long seconds)
    {
        UniformLogger.Debug(TAG, $"InitWithTimestampOfSecond timestamp : {seconds}");
        Timestamp = seconds;
        try
        {
            Date = DateTimeHelper.ConvertToESTDateTime(DateTimeHelper.GetDateTimeFromTimeStamp(seconds));
            UniformLogger.Debug(TAG, $"InitWithTimestampOfSecond Date : {Date:o}");
            StringValue = Date.ToString("yyyy-MM-dd HH:mm:ss", CultureInfo.InvariantCulture);
            UniformLogger.Debug(TAG, $"InitWithTimestampOfSecond StringValue :{StringValue}.");
        }
        catch (ArgumentException e)
        {
            UniformLogger.Error(TAG, "InitWithTimestampOfSecond error : " + e.Message, e);
        }
    }
}
