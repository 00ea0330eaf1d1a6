namespace Plateform;

/// <summary>A moment, in whole seconds since 1970.</summary>
public record ORNEasternStandardTime(long Timestamp);

/// <summary>Either end is null when it isn't known.</summary>
public record ORNTimePeriod(ORNEasternStandardTime? StartAt, ORNEasternStandardTime? EndAt);

/// <summary>The platform's configuration of the game.</summary>
public class ORNPrimaryAppConf
{
    public ORNPrimaryAppConfParsedDataV2? GetPrimaryAppConfParsedDataV2() => null;
}

public interface ORNPrimaryAppConfParsedDataV2
{
    string? MessagesContentMaintain { get; }

    ORNTimePeriod? MaintainTimePeriod { get; }

    string? URLStoreGoogle { get; }

    string? URLGuideUrl { get; }

    /// <summary>As of the moment at which the configuration was loaded.</summary>
    bool UnderMaintenance();
}
