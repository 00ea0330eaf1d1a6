using Brimhold.Sdk.Services;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Settings;
using ORN.Bridge.Common;
using ORN.Bridge.Error;
using ORN.Core.Components.Session;
using Quarn.Runtime;

namespace Plateform;

/// <summary>Counts the unread answers of the customer service. While the scripts listen, each change reaches them as event 31.</summary>
public class PushHelper : TSingleton<PushHelper>
{
    public int UnReadCount { get; set; }

    /// <summary>To be ended once for each time.</summary>
    public void StarListen()
    {
        NoticeHubData.Instance.UserNoticeRefreshListener += OnNotices;
        NoticeHubData.Instance.TriggerUserNoticeRefresh();
    }

    public void StopListen() => NoticeHubData.Instance.UserNoticeRefreshListener -= OnNotices;

    public void OnUnreadMessage(int count)
    {
        Log.Info($"-----tsh message unread count{count}");
        UnReadCount = count;
        IGameRoot.Running?.RunInMainThread(() => LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_TivRefreshTshRes));
    }

    /// <summary>For testers: asks the push service for a message to this player.</summary>
    public void TestPush() => ORNNativeUtils.ShareInstance().OpenBrowser(
        $"https://push.{ORNBridge.ExecuteCommonBridge("ornsdk://appConf/domain_general", null, null)}/api/send_msg.php?g_id={KungfuInstance.Get().Configuration.GameId}"
        + $"&m_push_type=2&m_zevid_file={ORNAccountModule.SharedInstance()?.SessionManager.CurrentORNSession.GetUserId()}&m_time_to_send=0&m_display=0&m_by_timezone=0&m_msg=test5"
        + "&m_data={%22test%22:%201,%20%22id%22:%201236}");

    protected override void OnDispose()
    {
        UnReadCount = 0;
        StopListen();
    }

    private void OnNotices(ORNModuleError error, bool isCache, ORNUserNoticeResult? result)
    {
        if (error.IsSuccess())
            OnUnreadMessage(NoticeHubData.Instance.LastUserNoticeResult?.TshNotice?.Notice ?? 0);
        else
            ViewUtil.ShowToast(error.GetReadableUniqueCode());
    }
}
