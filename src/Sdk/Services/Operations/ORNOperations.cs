/*
 * Opens the way from the game to the publisher's panels and brings the phone's notice messages
 * back to the notice hub. Initialize comes first: it gives the phone's side the player and
 * registers the listeners. Actions done in the player's name go through PlayerIdentity.Refresh,
 * which asks for ids and token, stores them in the proxy and only then runs the action. Closed
 * panels travel the other way, as a number that becomes a notification for the hub.
 */
using System;
using Newtonsoft.Json.Linq;
using ORN.Bridge.Common;

namespace Brimhold.Sdk.Services;

public interface ORNOperations
{
    ORNTSHybrid TicketService();
    ORNLiveChat LiveChat();
    ORNPrimeMembership PrimeMembership();
    ORNGameCommunity GameCommunity();
    void Initialize(ORNOperationsInited? onInited);

    /// <param name="set">Panels open over the game, not in a window of their own.</param>
    void SetIntentModel(bool set);
    void ContactCustomerService(ORNOperationsCompleteDelegate? contactCustomerServiceDelegate);
    void OnGameIdChanged(string oldOne, string newOne);
    void OnUserIdChanged(string oldOne, string newOne);
    void DidUserLogin();
}

/// <inheritdoc cref="ORNOperations"/>
public sealed class ORNOperationsImpl : ORNOperations
{
    private const string TAG = "ORNOperationsImpl";

    /// <summary>
    /// One object implements all four panel interfaces, so the four getters return the same
    /// instance under different types.
    /// </summary>
    private readonly ServicePanels panels = new();

    public ORNTSHybrid TicketService() => panels;
    public ORNLiveChat LiveChat() => panels;
    public ORNPrimeMembership PrimeMembership() => panels;
    public ORNGameCommunity GameCommunity() => panels;

    public void Initialize(ORNOperationsInited? onInited)
    {
        // The token goes in empty because it is only delivered through a callback; each later
        // PlayerIdentity.Refresh puts the current one into the proxy.
        OperationsHelperForAndroid.Init(PlayerIdentity.Ask("config/game_id"), "", PlayerIdentity.Ask("user/user_id"), PlayerIdentity.Ask("appConf/cypher_string"),
            error => onInited?.Invoke(error));
        ORNBridgeLog.Debug(TAG, "InitNoticeHubImpl");
        ORNBridge.AddRunnable(() => OperationsHelperForAndroid.SetNoticeHubMessageListener(
            message =>
            {
                // The message serves only as a signal to ask the service again. Its content is not
                // used, and the log gets no more than its length.
                ORNBridgeLog.Debug(TAG, $"did receive notice hub message : {message?.Length} characters");
                ORNOperationsModule.Instance.GetNoticeHub().TriggerUserNoticeRefresh();
            },
            OnModulePreClose,
            () =>
            {
                // The hub is fetched when the message arrives, not when the listener is
                // registered, so after a restart of the SDK the message reaches the new hub.
                ORNOperationsModule.Instance.GetNoticeHub().TriggerUserNoticeRefresh();
                ORNBridgeLog.Info(TAG, "did receive notice hub message trigger");
            }));
    }

    public void SetIntentModel(bool set) => OperationsHelperForAndroid.SetIntentModel(set);

    /// <summary>
    /// The phone's side takes the player from the proxy, so the call has to wait until Refresh has
    /// updated it.
    /// </summary>
    public void ContactCustomerService(ORNOperationsCompleteDelegate? contactCustomerServiceDelegate) =>
        PlayerIdentity.Refresh(() => OperationsHelperForAndroid.ContactCustomerService(contactCustomerServiceDelegate));

    public void OnGameIdChanged(string oldOne, string newOne)
    {
    }

    /// <summary>
    /// The empty action is enough, as the update of the proxy inside Refresh is what counts. The
    /// new id is asked for again there, not taken from the parameter.
    /// </summary>
    public void OnUserIdChanged(string oldOne, string newOne) => PlayerIdentity.Refresh(() => { });

    /// <summary>
    /// The phone's side hears of the login only after the proxy holds the new player's ids and
    /// token; the other way round it could still read the former ones.
    /// </summary>
    public void DidUserLogin() => PlayerIdentity.Refresh(() =>
    {
        ORNBridgeLog.Debug(TAG, "User logined2");
        OperationsHelperForAndroid.OnLoginSuccess();
    });

    private static void OnModulePreClose(int module)
    {
        ORNBridgeLog.Info(TAG, $"did receive notice module message : {module}");
        // The number is an index into CloseEvents, so 0 to 2 are posted, and -1 or 3 is only
        // logged. For example, 1 posts the live chat's event, upon which the hub sets
        // LivechatNotice to 0. The array's order must therefore stay that of the phone's numbers.
        if (module >= 0 && module < ORNNoticeHubImpl.CloseEvents.Length)
            ORNBridge.NotificationCenter.Post(ORNNoticeHubImpl.CloseEvents[module], null);
        else
            ORNBridgeLog.Debug(TAG, $"did receive notice module message but not recognise : {module}");
    }
}

/// <summary>Tells the phone's side who is playing, before it does anything in his name.</summary>
internal static class PlayerIdentity
{
    /// <param name="name">Of a command that answers with a text.</param>
    public static string? Ask(string name) => ORNBridge.ExecuteCommonBridge("ornsdk://" + name, null, null) as string;

    /// <summary>Asks for the token with which web services know the player. It is empty when there is none.</summary>
    public static void RequestToken(string tag, Action<string> gotten) =>
        ORNBridge.ExecuteCommonBridge("ornsdk://user/user_ssotoken", new JObject { ["tag"] = tag }, answer => gotten(answer as string ?? ""));

    /// <param name="ready">Runs when the token has come, or it is clear that none comes.</param>
    public static void Refresh(Action ready)
    {
        string? userId = Ask("user/user_id"), gameId = Ask("config/game_id");
        RequestToken("OperationsProxyHelper", token =>
        {
            OperationsHelperForAndroid.UpdateProxyData(gameId, userId, token);
            ready();
        });
    }
}
