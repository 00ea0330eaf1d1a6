/*
 * Turns the outcomes of a payment into what the player sees. PurchaseOutcomes builds the listener
 * whose handlers do this: most go through Tell, which shows a toast, while a restriction is left
 * to the SDK's own notice and a purchase in place of a subscription to the scripts. Whichever way
 * is taken, the loading display is hidden first.
 */
using System.Globalization;
using System.Text;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Script;
using Quarn.Runtime;
using Script.Game.Helpers;

namespace Plateform;

// What players hear of their purchases.
public partial class TivLoginBehaviour
{
    private static PlatformPaymentHelper.OnPaymentListener PurchaseOutcomes() => new()
    {
        onSuccess = (_, _, _) => Tell(LanguageCode.Purchase_8),
        onFailed = (error, _, _, _) => Tell(LanguageCode.Purchase_9, " " + error.GetReadableUniqueCode()),
        onPaymentFailedDueToRestriction = (_, showRestriction) =>
        {
            ViewUtil.HideLoading();
            // The notice comes from the SDK, so no toast is added; the empty action means that
            // nothing follows it.
            showRestriction?.Invoke(static () => { });
        },
        onPaymentFailedDueToSubscriptionAlready = (_, _, payload) =>
        {
            Tell(LanguageCode.Purchase_24);
            Log.Info(SubscriptionPayloadString(payload));
        },
        onCancel = () => Tell(LanguageCode.Purchase_25),
        onShouldMakePurchaseInsteadOfSubscriptionFailed = (message, payload) =>
        {
            ViewUtil.HideLoading();
            // The scripts receive the message and decide what to show; here it is only passed on.
            LuaEventMgr.Instance.CallFunc((int)LuaEventDefine.LUA_PurchaseInsteadOfSubscription, message);
            Log.Info(SubscriptionPayloadString(payload));
        },
        onLastPaymentUncomplete = error => Tell(LanguageCode.Purchase_9, error.GetReadableUniqueCode()),
    };

    /// <summary>A payload in lines, for the log.</summary>
    public static string SubscriptionPayloadString(ORNSubscriptionPayload? subscriptionPayload)
    {
        if (subscriptionPayload == null)
            return "";
        var text = new StringBuilder().Append(CultureInfo.InvariantCulture, $"expiredAt:{subscriptionPayload.expiredAt}\n");
        // Without a payment the text ends after its first line, for example "expiredAt:5" and a
        // line break.
        if (subscriptionPayload.associatedPaymentPayload is not { } payment)
            return text.ToString();
        text.Append(CultureInfo.InvariantCulture, $"CharID:{payment.GetCharId()}\nServerId:{payment.GetServerId()}\n");
        // An entry with key a and value 1 becomes the line "value:a-1".
        foreach (var (key, value) in payment.GetVaules())
            text.Append($"value:{key}-{value}\n");
        return text.ToString();
    }

    private static void Tell(LanguageCode message, string code = "")
    {
        ViewUtil.HideLoading();
        // The code is appended just as it comes, so a caller who wants a space before it has to
        // pass one.
        ViewUtil.ShowToast(PlatformPaymentHelper.GetPurshceMsg(message) + code);
    }
}
