using System.Collections.Generic;
using System.Linq;
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Brimhold.Sdk.Services;

/// <summary>What the publisher's services have new for the player. null for those that it said nothing of.</summary>
public sealed class ORNUserNoticeResult
{
    /// <summary>All entries by their names, also those that no property is for.</summary>
    public Dictionary<string, ORNUserNotice> Scenes { get; } = [];

    public ORNUserNormalNotice? TshNotice { get; internal set; }
    public ORNUserNormalNotice? LivechatNotice { get; internal set; }
    public ORNUserNormalNotice? GameCommunityNotice { get; internal set; }
    public ORNPrimeMembershipNotice? PrimeMembershipNotice { get; private set; }
    public ORNUserNormalNotice? AccountSecurityNotice { get; private set; }
    public List<ORNGameActivityItem>? GameActivities { get; private set; }

    /// <returns>null when there is no entry at all</returns>
    /// <exception cref="System.FormatException">A count is no number.</exception>
    public static ORNUserNoticeResult? ProcessWithResponseData(JArray? data)
    {
        if (data is not { Count: > 0 })
            return null;
        var result = new ORNUserNoticeResult();
        foreach (var entry in data.OfType<JObject>())
        {
            var notice = new ORNUserNotice((string?)entry["scene"] ?? "", Numbers.Read(entry, "data_type"), entry["data"]);
            if (notice.Scene.Length > 0)
                result.Take(notice);
        }
        return result;
    }

    private void Take(ORNUserNotice notice)
    {
        Scenes[notice.Scene] = notice;
        var data = notice.Data as JObject;
        switch (notice.Scene)
        {
            case "ticket": TshNotice = new(data); break;
            case "livechat": LivechatNotice = new(data); break;
            case "game_community": GameCommunityNotice = new(data); break;
            case "account_security": AccountSecurityNotice = new(data); break;
            case "prime": PrimeMembershipNotice = new(data); break;
            case "game_shop":
                GameActivities = (notice.Data as JArray)?.Select(item => new ORNGameActivityItem(item as JObject ?? [])).ToList();
                break;
        }
    }

    public override string ToString() => string.Join(", ", Scenes.Values.Select(notice => $"{notice.Scene} {notice.Data?.ToString(Formatting.None)}"));
}

/// <summary>One entry as it came.</summary>
public sealed record ORNUserNotice(string Scene, int DataType, JToken? Data);

/// <summary>How much is new in one service.</summary>
public class ORNUserNormalNotice(JObject? data = null)
{
    public int Notice { get; set; } = Numbers.Read(data, "notice");

    public bool IsShowNotice() => Notice > 0;
}

/// <summary>The membership, which not everybody is offered.</summary>
public sealed class ORNPrimeMembershipNotice(JObject? data) : ORNUserNormalNotice(data)
{
    private readonly int showEntry = Numbers.Read(data, "show_entry");

    public bool IsShowEntry() => showEntry != 0;
}

/// <summary>Something that goes on in the game's shop. What its numbers mean is the service's affair.</summary>
public sealed class ORNGameActivityItem(JObject data)
{
    public long ItemId { get; } = Numbers.ReadLong(data, "id");
    public int Type { get; } = Numbers.Read(data, "type");
    public int Platform { get; } = Numbers.Read(data, "platform");
    public long Start { get; } = Numbers.ReadLong(data, "start");
    public long End { get; } = Numbers.ReadLong(data, "end");
}

file static class Numbers
{
    /// <summary>0 for one that is missing.</summary>
    public static int Read(JObject? data, string name) => (int?)data?[name] ?? 0;

    /// <inheritdoc cref="Read"/>
    public static long ReadLong(JObject data, string name) => (long?)data[name] ?? 0;
}
