using System;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Foundation.Log;

namespace Brimhold.Sdk.Payment;

/// <summary>Hears how a payment outside the store has ended.</summary>
public interface ORNGeneralPayResultListener
{
    void OnSuccess();
    void OnFailed(ORNError error);

    /// <param name="showRestrictionInfoAction">Tells the player of the limit.</param>
    void OnRestriction(ORNPurchaseRestrictionRuleImposedOn imposedOn, ORNUIGeneralAction showRestrictionInfoAction);
}

/// <summary>Keeps what the game's listener throws away from the payment.</summary>
public class ORNGeneralPayResultListenerProxy(ORNGeneralPayResultListener? proxy) : ORNGeneralPayResultListener
{
    public void OnSuccess() => Tell(listener => listener.OnSuccess());

    public void OnFailed(ORNError error)
    {
        EventComponent.LogError(error);
        Tell(listener => listener.OnFailed(error));
    }

    public void OnRestriction(ORNPurchaseRestrictionRuleImposedOn imposedOn, ORNUIGeneralAction showRestrictionInfoAction) =>
        Tell(listener => listener.OnRestriction(imposedOn, showRestrictionInfoAction));

    private void Tell(Action<ORNGeneralPayResultListener> call)
    {
        if (proxy == null)
            return;
        try
        {
            call(proxy);
        }
        catch (Exception e)
        {
            UniformLogger.GameCallbackError("ORNGeneralPayResultListener", e);
        }
    }
}
