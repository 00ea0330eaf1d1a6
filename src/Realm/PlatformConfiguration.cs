/*
 * Builds the JSON document that tells a client where the login server is, which game servers there
 * are, which versions are offered or demanded, and whether the realm is closed. Realm hands Write
 * to the publisher's services as a callback, so the document is made from the notices in force at
 * that moment. Write takes all it needs from its arguments and leaves the maintenance part to
 * Maintenance. Numbers and switches are written as strings throughout.
 */
using System;
using System.Collections.Generic;
using System.Globalization;
using System.Linq;
using System.Text.Json.Nodes;
using Brimhold.Realm.Servers;
using Brimhold.Realm.Services;

namespace Brimhold.Realm;

/// <summary>The document by which the platform sends its players to the servers, or keeps them waiting.</summary>
internal static class PlatformConfiguration
{
    private const string Store = "https://store.brimhold.example/client";

    /// <summary>
    /// Cuts off the seconds, so 10:05:59 becomes 10:05, and names no zone. It needs the invariant
    /// culture: a Thai one, for example, would count Buddhist years.
    /// </summary>
    private const string MomentForm = "yyyy-MM-dd HH:mm";

    /// <summary>Built by hand: the first client of a realm that has just started waits for it, and a serializer would first look at the types.</summary>
    public static JsonObject Write(ServiceRequest request, LoginServer login, IEnumerable<GameServer> games, RealmNotices notices)
    {
        var launch = new JsonObject { ["silentHotUpdateSize"] = "0" }; // every update is offered, however small
        // Each notice adds its own keys, so several can hold at once; with none of them the panel
        // keeps only the size above.
        if (notices.Has(RealmNotice.OptionalUpdate))
        {
            launch["hotUpdateVersion"] = RealmNotices.NewestClient;
            launch["hotForceUpdateVersion"] = "0.0.1";
        }
        if (notices.Has(RealmNotice.NewClient))
            launch["updateVersion"] = RealmNotices.NewestClient;
        if (notices.Has(RealmNotice.RequiredClient))
            launch["forceUpdateVersion"] = RealmNotices.NewestClient;
        // The nodes are made afresh in each call, because a JsonNode can have only one parent and
        // can't be put into a second document.
        return new()
        {
            ["LoginServer"] = new JsonArray(new JsonObject
            {
                ["host"] = login.EndPoint.Address.ToString(),
                ["port"] = login.EndPoint.Port.ToString(CultureInfo.InvariantCulture),
            }),
            ["LaunchPanel"] = launch,
            ["ServerList"] = new JsonArray([.. games.Select(game => new JsonObject { ["srvId"] = game.Id.ToString(CultureInfo.InvariantCulture), ["srvName"] = game.Title })]),
            ["Update"] = new JsonObject { ["isMaintain"] = Maintenance(notices) },
            ["Messages"] = new JsonObject
            {
                ["content"] = new JsonObject
                {
                    ["maintain"] = request.Pick("The bridge is being mended. Nobody can cross it for now.", "桥正在修缮，暂时谁也过不去。", "สะพานกำลังซ่อมอยู่ ตอนนี้ยังไม่มีใครข้ามได้"),
                    ["update"] = request.Pick("The realm has grown. A newer client shows all of it.", "王国变大了，新的客户端能带您看遍全境。", "อาณาจักรขยายใหญ่ขึ้นแล้ว เกมเวอร์ชันใหม่จะพาคุณชมได้ทั้งหมด"),
                    ["forceUpdate"] = request.Pick(
                        "The realm has grown too large for this client. Please get the newer one.", "王国已经大到这个客户端装不下了，请更新客户端。", "อาณาจักรใหญ่เกินกว่าเกมเวอร์ชันนี้แล้ว โปรดรับเวอร์ชันใหม่"),
                },
            },
            ["Url"] = new JsonObject { ["storeGoogle"] = Store },
            // Players are asked first whether they like the game.
            ["Misc"] = new JsonObject { ["rating"] = "1", ["cdkeySwitch"] = "1" },
        };
    }

    /// <summary>
    /// Open gives state 0, closed without a known end gives state 1 alone, and closed with an end
    /// adds the times.
    /// </summary>
    private static JsonObject Maintenance(RealmNotices notices)
    {
        if (!notices.IsClosed)
            return new() { ["state"] = "0" };
        if (notices.Opening is not { } end)
            return new() { ["state"] = "1" };
        // A start one day back has surely passed when the client reads it. The offset holds for
        // both times, so Opening has to be in UTC: it is written as it stands.
        return new()
        {
            ["state"] = "1",
            ["offset"] = "+00:00",
            ["startAt"] = DateTimeOffset.UtcNow.AddDays(-1).ToString(MomentForm, CultureInfo.InvariantCulture),
            ["endAt"] = end.ToString(MomentForm, CultureInfo.InvariantCulture),
        };
    }
}
