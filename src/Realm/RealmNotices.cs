using System;
using System.Globalization;

namespace Brimhold.Realm;

[Flags]
public enum RealmNotice
{
    None = 0,

    /// <summary>New content may wait until later. Without it, whoever doesn't take it can't play.</summary>
    OptionalUpdate = 1,

    /// <summary>The store has a newer client.</summary>
    NewClient = 2,

    /// <summary>The store has a newer client, and this one can't play any longer.</summary>
    RequiredClient = 4,

    /// <summary>The version check advises to replace this client.</summary>
    AgedClient = 8,

    /// <summary>The version check finds this client too old to play.</summary>
    OldClient = 16,

    /// <summary>The servers let nobody in.</summary>
    Maintenance = 32,
}

/// <summary>What the realm tells its clients before they may play.</summary>
/// <param name="MaintenanceEnd">null while nobody can say when.</param>
public sealed record RealmNotices(RealmNotice Kinds = RealmNotice.None, DateTimeOffset? MaintenanceEnd = null)
{
    /// <summary>Newer than any client.</summary>
    internal const string NewestClient = "900.0.0";

    /// <summary>Maintenance that has reached its end is over.</summary>
    public bool IsClosed => Has(RealmNotice.Maintenance) && !(Opening <= DateTimeOffset.UtcNow);

    /// <summary>Players are told a whole minute, and until then nobody gets in.</summary>
    internal DateTimeOffset? Opening => MaintenanceEnd is { } end
        ? DateTimeOffset.UnixEpoch.AddMinutes(Math.Ceiling((end - DateTimeOffset.UnixEpoch).TotalMinutes))
        : null;

    public bool Has(RealmNotice kind) => (Kinds & kind) != 0;

    /// <summary>Adds one as a command line names it: by its kind in any case, maintenance perhaps with its minutes (<c>maintenance:10</c>).</summary>
    /// <exception cref="FormatException">There is no such notice.</exception>
    public RealmNotices With(string notice)
    {
        var parts = notice.Split(':');
        if (!Enum.TryParse(parts[0], true, out RealmNotice kind) || !Enum.IsDefined(kind) || kind == RealmNotice.None || char.IsAsciiDigit(parts[0][0]))
            throw new FormatException($"There is no notice {notice}, only {string.Join(", ", Enum.GetNames<RealmNotice>()[1..])}");
        if (parts.Length == 1)
            return this with { Kinds = Kinds | kind };
        if (kind != RealmNotice.Maintenance || parts.Length > 2 || !double.TryParse(parts[1], NumberStyles.Float, CultureInfo.InvariantCulture, out var minutes) || minutes is not (> 0 and < 1e6))
            throw new FormatException($"Only maintenance takes minutes, not {notice}");
        return new(Kinds | kind, DateTimeOffset.UtcNow.AddMinutes(minutes));
    }
}
