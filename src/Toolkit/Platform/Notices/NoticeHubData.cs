using Brimhold.Engine;
using Brimhold.Sdk.Services;
using ORN.Bridge.Error;

namespace Plateform;

/// <summary>What the publisher's services have new for the player, as they have told last. Each answer goes on to one listener.</summary>
public class NoticeHubData
{
    public static NoticeHubData Instance { get; } = new();

    /// <summary>Several may be combined in it.</summary>
    [HiddenFromScripts]
    public ORNUserNoticeRefreshListener? UserNoticeRefreshListener { get; set; }

    [HiddenFromScripts]
    public ORNModuleError? Error { get; private set; }

    /// <summary>Whether the last answer was a former one.</summary>
    public bool IsCache { get; private set; } = true;

    [HiddenFromScripts]
    public ORNUserNoticeResult? LastUserNoticeResult { get; private set; }

    private static ORNNoticeHub Hub => ORNOperationsKit.Get().GetNoticeHub();

    /// <summary>At each start of the SDK: what another player was told doesn't count any longer.</summary>
    public void Initionlize()
    {
        (Error, IsCache, LastUserNoticeResult) = (null, true, null);
        Hub.InitUserNoticeRefreshListener((error, isCache, result) =>
        {
            (Error, IsCache, LastUserNoticeResult) = (error, isCache, result);
            UserNoticeRefreshListener?.Invoke(error, isCache, result);
        });
    }

    public void TriggerUserNoticeRefresh() => Hub.TriggerUserNoticeRefresh();

    public bool showTshNotice() => LastUserNoticeResult?.TshNotice?.IsShowNotice() == true;
    public bool showLiveChatNotice() => LastUserNoticeResult?.LivechatNotice?.IsShowNotice() == true;
    public bool showGameCommunity() => LastUserNoticeResult?.GameCommunityNotice?.IsShowNotice() == true;

    /// <summary>Whether the player is offered the membership at all.</summary>
    public bool showPrimeEntry() => LastUserNoticeResult?.PrimeMembershipNotice?.IsShowEntry() == true;
    public bool showPrimeNotice() => LastUserNoticeResult?.PrimeMembershipNotice?.IsShowNotice() == true;
}
