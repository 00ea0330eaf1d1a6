/*
 * Gathers the ids that go with each event and keeps their JSON text for reuse. The provider reads
 * the current ids on each call and compares them with the context it returned last; when nothing
 * has changed it returns that object again, whose text may already be written. The record writes
 * the text on first use, so the saving rests on an equality that leaves the text out.
 */
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.EventCollection.Internal.Packet;

/// <summary>Who plays what on which device.</summary>
public sealed record EventPacketContext(string userId, string gameId, string uiid, string udid, string adid, string oaid, string sessionId)
{
    private string? text;

    /// <summary>As JSON.</summary>
    internal string Text => text ??= ToJObject().ToSimpleString();

    /// <summary>
    /// Written by hand because a record's own equality would also compare the private text: a
    /// context whose JSON is already written would not equal a fresh one, and the provider could
    /// not reuse it. A further id must be compared here too.
    /// </summary>
    public bool Equals(EventPacketContext? other) => other != null && userId == other.userId && gameId == other.gameId && uiid == other.uiid
        && udid == other.udid && adid == other.adid && oaid == other.oaid && sessionId == other.sessionId;

    /// <summary>
    /// Two of the ids are enough, since equal contexts still get equal hashes.
    /// </summary>
    public override int GetHashCode() => System.HashCode.Combine(userId, sessionId);

    public JObject ToJObject() => new()
    {
        ["user_id"] = userId,
        ["game_id"] = gameId,
        ["uiid"] = uiid,
        ["udid"] = udid,
        ["adid"] = adid,
        ["oaid"] = oaid,
        ["session_id"] = sessionId,
    };
}

/// <summary>Tells it as it is at the moment.</summary>
public sealed class EventPacketContextProvider
{
    /// <summary>As a rule it is still the same, and so is its text.</summary>
    private EventPacketContext? last;

    public ORNConfiguration configuration => ComponentManager.DataCenterCmpt().Configuration;

    public EventPacketContext CreateEventPacketContext()
    {
        var now = new EventPacketContext(GetUserId(), configuration.GameId, GetUIID(), GetUDID(), GetADID(), GetOAID(), GetSessionId());
        return last = now.Equals(last) ? last : now;
    }

    public string GetUserId() => ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "";
    public string GetUIID() => ComponentManager.DataCenterCmpt().GetUIID();
    public string GetUDID() => ComponentManager.DataCenterCmpt().GetUDID();
    public string GetADID() => DeviceInfoHelper.GetAdId();
    public string GetOAID() => DeviceIdCreatorHelper.GetOAID() ?? "";
    public string GetSessionId() => ComponentManager.SharedInstance.IsInited() ? ComponentManager.DataCenterCmpt().GameSessionId : "";
}
