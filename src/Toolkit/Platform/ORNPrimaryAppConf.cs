using System;
using System.Globalization;
using Brimhold.Engine;

namespace Plateform;

/// <summary>A moment, in whole seconds since 1970.</summary>
public record ORNEasternStandardTime(long Timestamp);

/// <summary>Either end is null when it isn't known.</summary>
public record ORNTimePeriod(ORNEasternStandardTime? StartAt, ORNEasternStandardTime? EndAt);

/// <summary>The platform's configuration of the game, as it was loaded.</summary>
public class ORNPrimaryAppConf
{
    private readonly ORNPrimaryAppConfParsedDataV2 parsed;

    /// <exception cref="FormatException">The text is no JSON.</exception>
    public ORNPrimaryAppConf(string raw, ORNEasternStandardTime serverTime)
    {
        Raw = raw;
        parsed = new ORNPrimaryAppConfParsedDataV2(JsonMap.FromJson<AppConfigInfo>(raw), serverTime);
    }

    public string Raw { get; }

    public ORNPrimaryAppConfParsedDataV2? GetPrimaryAppConfParsedDataV2() => parsed;
}

public class ORNPrimaryAppConfParsedDataV2(AppConfigInfo config, ORNEasternStandardTime serverTime)
{
    private readonly IsMaintainInfo? maintain = config.Update?.isMaintain;

    public string MessagesContentMaintain => config.Messages?.content.maintain ?? "";

    public ORNTimePeriod MaintainTimePeriod => new(Moment(maintain?.startAt), Moment(maintain?.endAt));

    public string URLStoreGoogle => config.Url.storeGoogle;

    /// <summary>As of the moment at which the configuration was loaded.</summary>
    public bool UnderMaintenance()
    {
        if (maintain?.state != "1")
            return false;
        return MaintainTimePeriod is not { StartAt: { } start, EndAt: { } end }
            || (start.Timestamp <= serverTime.Timestamp && serverTime.Timestamp < end.Timestamp);
    }

    private ORNEasternStandardTime? Moment(string? text)
    {
        var offset = string.IsNullOrEmpty(maintain?.offset) ? "-05:00" : maintain.offset;
        return DateTimeOffset.TryParseExact($"{text} {offset}", "yyyy-M-d H:m zzz", CultureInfo.InvariantCulture, DateTimeStyles.None, out var moment)
            ? new ORNEasternStandardTime(moment.ToUnixTimeSeconds())
            : null;
    }
}
