using Newtonsoft.Json.Linq;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Foundation.Wrappers.Helpers;

namespace ORN.Modules.EventCollection.Internal.Packet;

/// <summary>Who plays what on which device.</summary>
public sealed record EventPacketContext(string userId, string gameId, string uiid, string udid, string adid, string oaid, string sessionId)
{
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
    public ORNConfiguration configuration => ComponentManager.DataCenterCmpt().Configuration;

    public EventPacketContext CreateEventPacketContext() =>
        new(GetUserId(), configuration.GameId, GetUIID(), GetUDID(), GetADID(), GetOAID(), GetSessionId());

    public string GetUserId() => ComponentManager.SessionCmpt().CurrentSession?.GetUserId() ?? "";
    public string GetUIID() => ComponentManager.DataCenterCmpt().GetUIID();
    public string GetUDID() => ComponentManager.DataCenterCmpt().GetUDID();
    public string GetADID() => DeviceInfoHelper.GetAdId();
    public string GetOAID() => DeviceIdCreatorHelper.GetOAID() ?? "";
    public string GetSessionId() => ComponentManager.SharedInstance.IsInited() ? ComponentManager.DataCenterCmpt().GameSessionId : "";
}
