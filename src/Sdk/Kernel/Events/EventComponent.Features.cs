/*
 * Gives single features their own reporting methods, which turn arguments into a JSON object and
 * pass it on. There are two ways out: Send uses an event name and level of its own, while SendLog
 * packs the object as text into an sdk.logs event, where the name is only the log_name. Private
 * helpers build the payloads that several events share, and Logged also writes payments to the
 * local log. The methods return nothing, so callers don't learn whether an event was taken.
 */
using System.Globalization;
using Newtonsoft.Json.Linq;
using ORN.Base.Foundation.Extensions;
using ORN.Core.Error;
using ORN.Foundation.Log;

namespace ORN.Core.Components;

/// <summary>The events of single features.</summary>
public partial class EventComponent
{
    /// <summary>
    /// The payload is built just like that of the signed event, so only the event name tells the
    /// two steps apart.
    /// </summary>
    public void LogAgreementSigningPresigned(string type, string? policies, string? adSDKList, string? guardianVerification) =>
        Send("sdk.agreementsigning.presigned", Crucial, Agreement(type, policies, adSDKList, guardianVerification));

    public void LogAgreementSigningSigned(string type, string? policies, string? adSDKList, string? guardianVerification) =>
        Send("sdk.agreementsigning.signed", Crucial, Agreement(type, policies, adSDKList, guardianVerification));

    /// <summary>
    /// A null message stays in the object as a JSON null; the key isn't left out.
    /// </summary>
    public void LogAgreementSigningConsentModeCheckApi(string code, string? message) =>
        Send("sdk.agreementsigning.consentmode.check.api", Crucial, new() { ["result"] = code, ["message"] = message });

    public void LogAgreementSigningConsentModeCheckResult(string code, string? message) =>
        Send("sdk.agreementsigning.consentmode.check.result", Crucial, new() { ["result"] = code, ["message"] = message });

    public void LogAgreementSigningConsentModeUserAction(string action) =>
        Send("sdk.agreementsigning.consentmode.user.action", Crucial, new() { ["action"] = action });

    /// <summary>
    /// The length travels as text inside data and is formatted without regard to the device's
    /// culture.
    /// </summary>
    public void LogCryptoForReceiveFile(long length) =>
        Crypto("receive_file", new() { ["length"] = length.ToString(CultureInfo.InvariantCulture) }, "");

    /// <summary>
    /// Parsing is reported in the form of an encryption event and differs from one only by the name
    /// parse_file.
    /// </summary>
    public void LogCryptoForParseFile(bool state, string? message, string version) => LogCryptoForEncrypt("parse_file", state, message, version);

    /// <summary>
    /// Success is 0 and failure is 1, as with exit codes: a state of true is sent as the text 0.
    /// </summary>
    public void LogCryptoForEncrypt(string encryptName, bool state, string? message, string version) =>
        Crypto(encryptName, new() { ["state"] = state ? "0" : "1", ["message"] = message }, version);

    /// <summary>
    /// Code and message both describe the underlying cause; the SDK's own error code isn't part of
    /// this event.
    /// </summary>
    public void LogSSOTokenFailedEvent(ORNError error, string tag, string traceId) => Send("sdk.account.ssotoken.failover.failed", Crucial, new()
    {
        ["sdk_module_name"] = tag,
        ["underlying_error_code"] = error.GetBaseErrorCode(),
        ["underlying_error_message"] = error.GetUnderlyingException().GetMessage(),
        ["trace_id"] = traceId,
    });

    /// <summary>
    /// Here 1 means yes, the reverse of the state in LogCryptoForEncrypt.
    /// </summary>
    public void LogCloudLoginedEvent(bool hasLogined) => Send("sdk.account.icloud.logined", Crucial, new() { ["type"] = hasLogined ? "1" : "0" });

    public void LogPushGuestIDToCloudCheckResultEvent(string guestID, string result, string currentLoginType) =>
        Send("sdk.account.push.icloud.check.result", Crucial, new() { ["guestid"] = guestID, ["check_result"] = result, ["current_login_type"] = currentLoginType });

    /// <summary>
    /// Pushing and pulling carry the same payload, so the direction shows only in the event name.
    /// </summary>
    public void LogPushGuestIDToCloudEvent(string guestID) => Send("sdk.account.icloud.guestid.pushed", Crucial, new() { ["guestid"] = guestID });
    public void LogPullGuestIDFromCloudEvent(string guestID) => Send("sdk.account.icloud.guestid.pull", Crucial, new() { ["guestid"] = guestID });

    /// <summary>
    /// The flag goes out as a JSON boolean, unlike the 0 and 1 texts of the crypto and cloud login
    /// events.
    /// </summary>
    public void LogPGSAuthenticatedState(string state, string scenes, bool canPop) =>
        Send("account.pgs.authenticated", Crucial, new() { ["state"] = state, ["scenes"] = scenes, ["can_pop"] = canPop });

    public void LogPGSInstallState(bool hasInstalled, string scenes) =>
        Send("account.pgs.installed", Crucial, new() { ["install"] = hasInstalled, ["scenes"] = scenes });

    public void LogPopPGSResult(bool result, string? exceptionCode, string? playerId, string scenes) => Send("account.pgs.tologin.result", Crucial, new()
    {
        ["pop"] = result,
        ["exception"] = exceptionCode,
        ["player_id"] = playerId,
        ["scenes"] = scenes,
    });

    /// <summary>
    /// The errors of these four calls are log entries, to be looked for by log_name within sdk.logs
    /// and not as events of their own.
    /// </summary>
    public void LogPGSCallIsauthenticated(string info) => SendLog("pgs.error.account.pgs.call.isauthenticated", new() { ["exception"] = info });
    public void LogPGSCallRequestserversideaccess(string info) => SendLog("pgs.error.account.pgs.call.requestserversideaccess", new() { ["exception"] = info });
    public void LogPGSCallGetplayer(string info) => SendLog("pgs.error.account.pgs.call.getplayer", new() { ["exception"] = info });
    public void LogPGSCallSignin(string info) => SendLog("pgs.error.account.pgs.call.signin", new() { ["exception"] = info });

    public void LogAppConfigDataIncorrect(string appconfig, string meta, string url) =>
        SendLog("sdk.appconfig.data.incorrect", new() { ["appconfig"] = appconfig, ["meta"] = meta, ["url"] = url });

    /// <summary>
    /// Only what LogMask.Address makes of the URL is sent.
    /// </summary>
    public void LogWindowsWebViewOpen(string url) => SendLog("windowswebview.open", new() { ["url"] = LogMask.Address(url) });

    /// <summary>
    /// Unlike the start and the end of a payment, a failure is an event of its own, at level 4. It
    /// carries both the SDK's error and the underlying one, and a missing item or order id becomes
    /// empty text instead of null.
    /// </summary>
    public void LogPayFailEvent(string paymentType, string? itemId, string? orderId, ORNError error) => Send("sdk.payment.pay.failed", Important, Logged("fail", new()
    {
        ["payment_type"] = paymentType,
        ["transaction_item_id"] = itemId ?? "",
        ["transaction_order_id"] = orderId ?? "",
        ["sdk_error_code"] = error.GetCode(),
        ["sdk_error_message"] = error.GetMessage(),
        ["underlying_error_code"] = error.GetBaseErrorCode(),
        ["underlying_error_message"] = error.GetUnderlyingException().GetMessage(),
    }));

    /// <summary>
    /// To let a start be matched with its end, the caller has to pass the same traceId to both
    /// methods.
    /// </summary>
    public void LogPayStartEvent(string traceId, string paymentType, string itemId, string orderId, string? message) =>
        SendLog("sdk.payment.pay.start", Logged("start", Payment("start", traceId, paymentType, itemId, orderId, message)));

    /// <summary>
    /// The log is named finish, but pay_event says end, so a search for one word misses the other.
    /// </summary>
    public void LogPayEndEvent(string traceId, string paymentType, string itemId, string orderId, string? message) =>
        SendLog("sdk.payment.pay.finish", Logged("end", Payment("end", traceId, paymentType, itemId, orderId, message)));

    /// <summary>
    /// The payload is built here and not by Payment, because it has neither an order id nor a trace
    /// id and describes the offers instead.
    /// </summary>
    public void LogPaySubscriptionEvent(string paymentType, string itemId, string? offerFormServer, string? offerTokenFindFormLocal,
        string? offersFormLocal, string? linkProductID, bool changeable, bool isNormal) => SendLog("sdk.payment.pay.end.subscription", Logged("subscription", new()
        {
            ["pay_event"] = "subscription",
            ["payment_type"] = paymentType,
            ["item_id"] = itemId,
            ["offer_form_server"] = offerFormServer,
            ["offer_token_find_form_local"] = offerTokenFindFormLocal,
            ["offers_form_local"] = offersFormLocal,
            ["link_product_id"] = linkProductID,
            ["changeable"] = changeable,
            ["is_normal"] = isNormal,
        }));

    /// <summary>Support answers questions about payments by the player's log.</summary>
    private static JObject Logged(string what, JObject payment)
    {
        // Spares the serializing and masking when the log is off. The payload is returned in
        // either case, so the event doesn't depend on the log.
        if (UniformLogger.IsEnable())
            UniformLogger.Info(TAG, $"log payment pay {what} event:{LogMask.Body(payment.ToSimpleString())}");
        return payment;
    }

    private static JObject Agreement(string type, string? policies, string? adSDKList, string? guardianVerification)
    {
        // The type and the policies are there in each case, the other two only if they have
        // content. With null for all three optional values, the object has just type and an empty
        // policies.
        var value = new JObject { ["type"] = type, ["policies"] = policies ?? "" };
        if (!string.IsNullOrEmpty(adSDKList))
            value["ad_sdk_list"] = adSDKList;
        if (!string.IsNullOrEmpty(guardianVerification))
            value["guardian_verification"] = guardianVerification;
        return value;
    }

    /// <summary>
    /// The trace key is traceId here but trace_id in LogSSOTokenFailedEvent, so a query over both
    /// has to name both.
    /// </summary>
    private static JObject Payment(string what, string traceId, string paymentType, string itemId, string orderId, string? message) => new()
    {
        ["pay_event"] = what,
        ["traceId"] = traceId,
        ["payment_type"] = paymentType,
        ["item_id"] = itemId,
        ["order_id"] = orderId,
        ["message"] = message,
    };

    /// <summary>
    /// The details are serialized into one text field, so the event keeps the same three keys
    /// whatever the step reports. It goes out at level 2, the lowest of the four levels.
    /// </summary>
    private void Crypto(string name, JObject data, string version) =>
        Send("sdk.crypto", Basic, new() { ["name"] = name, ["data"] = data.ToSimpleString(), ["config-ver"] = version });
}
