/*
 * Carries calls to the phone's Java helpers and turns their callbacks into delegates. Calls go out
 * through ServicePanels.Call, which catches and logs exceptions. The Java side learns who is
 * playing from one shared proxy, which Init hands over and UpdateProxyData refreshes, so the
 * identity must be updated before a call that relies on it. Results come back through the small
 * listener classes, most of which pass them to ORNBridge.AddRunnable instead of running the
 * delegate directly.
 */
using Brimhold.Engine;
using ORN.Bridge.Common;
using ORN.Bridge.Error;

namespace Brimhold.Sdk.Services;

public delegate void NoticeHubDidReceiveRemoteNotification(string? json);

/// <param name="module">0 the customer service, 1 the live chat, 2 the community.</param>
public delegate void NoticeHubOnActionModulePreClose(int module);

public delegate void NoticeHubOnActionNotificationNoticeHubTrigger();

/// <summary>The phone's side of the operations. A call that fails there is logged, and the game goes on.</summary>
internal static class OperationsHelperForAndroid
{
    private const string Helper = "OperationsHelper";

    /// <summary>
    /// Handed over by Init and kept for good: a change of player replaces the identity inside it,
    /// and the phone's side keeps its reference.
    /// </summary>
    private static readonly OperationsCompatProxyImpl proxy = new();

    public static void Init(string? gameId, string ssoToken, string? userId, string? familyConfigCypher, ORNOperationsInited onInited)
    {
        // The identity is set before the proxy is handed over, so that the first question from the
        // phone's side already finds the ids.
        UpdateProxyData(gameId, userId, ssoToken);
        ServicePanels.Call(Helper, "setProxy", proxy);
        ServicePanels.Call(Helper, "initWithConfig", familyConfigCypher, new OperationsOnPreparedListenerImpl(onInited));
    }

    /// <summary>
    /// Null becomes an empty text, so the proxy's getters never return null. The three values go in
    /// as one new object, so that no reader finds a new user beside an old token in it.
    /// </summary>
    public static void UpdateProxyData(string? gameId, string? userId, string? ssoToken) => proxy.Player = new(gameId ?? "", userId ?? "", ssoToken ?? "");

    public static void SetIntentModel(bool set) => ServicePanels.Call(Helper, "setIntentModel", set);

    /// <summary>
    /// If the call itself fails, it is logged and done hears nothing.
    /// </summary>
    public static void ContactCustomerService(ORNOperationsCompleteDelegate? done) =>
        ServicePanels.Call(Helper, "contactCustomerService", new ORNOperationsCompleteCallback(done));

    public static void OnLoginSuccess()
    {
        ORNBridgeLog.Debug(Helper, "User logined3");
        ServicePanels.Call(Helper, "onUserLoginSuccessful");
    }

    public static void RegisterRepayment() => ServicePanels.Call("TSHHelper", "registerRepayment", true);

    /// <param name="metaConfigJSONString">Holds secrets.</param>
    public static void PostTimeSyncEventOnGetAppConfig(long serverTimestamp, string metaConfigJSONString) =>
        ServicePanels.Call("ORNServerTimeSync", "syncTimeFromPrimaryConfig", serverTimestamp, metaConfigJSONString);

    /// <summary>
    /// Each of the three delegates may be null; its message is then dropped when it comes.
    /// </summary>
    public static void SetNoticeHubMessageListener(NoticeHubDidReceiveRemoteNotification? received, NoticeHubOnActionModulePreClose? closing,
        NoticeHubOnActionNotificationNoticeHubTrigger? trigger) =>
        ServicePanels.Call("ORNNoticeHubHelper", "setINoticeHub", new NoticeHubMessageListenerImpl(received, closing, trigger));
}

/// <summary>Tells the phone's threads who is playing.</summary>
internal sealed class OperationsCompatProxyImpl() : JavaProxy("com.orn.operations.compact.OperationsCompatProxy")
{
    public sealed record Identity(string GameId, string UserId, string Token);

    /// <summary>
    /// Volatile, because it is written by the SDK and read from the phone's threads; a reader sees
    /// the newest identity without a lock. The record can't be changed, only replaced as a whole.
    /// </summary>
    public volatile Identity Player = new("", "", "");

    public string getUserId() => Player.UserId;
    public string getGameId() => Player.GameId;
    public string getSecretKey() => "";
    /// <summary>
    /// Answers at once with the token stored last and asks for no new one. It is empty until a
    /// refresh has brought one, which is why actions go through PlayerIdentity.Refresh first.
    /// </summary>
    public void getSSOTokenForWeb(JavaObject listener) => listener.Call("onComplete", "", Player.Token);
}

internal sealed class OperationsOnPreparedListenerImpl(ORNOperationsInited onInited) : JavaProxy("com.orn.wrapper.sdk.module.operations.ORNOperationsPreparedListener")
{
    /// <summary>Nobody waits for it, and whatever it says counts as a success.</summary>
    public void onPrepared(int code, string? message) => onInited(ORNModuleError.NoneError());
}

internal sealed class ORNOperationsCompleteCallback(ORNOperationsCompleteDelegate? done)
    : JavaProxy("com.orn.wrapper.sdk.module.operations.ORNContactCustomerServiceWrapperListener")
{
    /// <summary>
    /// The delegate is queued with AddRunnable, so it does not run inside the phone's call, and the
    /// phone's side does not wait for it.
    /// </summary>
    public void onComplete(bool success) => ORNBridge.AddRunnable(() =>
    {
        ORNBridgeLog.Info("OperationsHelper", "ORNOperationsCompleteCallback onComplete");
        done?.Invoke(success);
    });
}

/// <summary>
/// Sorts the phone's three kinds of notice messages to their delegates: a trigger and a remote
/// message lead to a new query, a closing panel to its close event.
/// </summary>
internal sealed class NoticeHubMessageListenerImpl(NoticeHubDidReceiveRemoteNotification? received, NoticeHubOnActionModulePreClose? closing,
    NoticeHubOnActionNotificationNoticeHubTrigger? trigger) : JavaProxy("com.orn.wrapper.sdk.module.operations.ORNNoticeHubInterface")
{
    public void onTrigger() => ORNBridge.AddRunnable(() => trigger?.Invoke());
    public void didReceivedRemoteNotifications(string? message) => ORNBridge.AddRunnable(() => received?.Invoke(message));
    public void modulePreClose(int module) => ORNBridge.AddRunnable(() => closing?.Invoke(module));
}
