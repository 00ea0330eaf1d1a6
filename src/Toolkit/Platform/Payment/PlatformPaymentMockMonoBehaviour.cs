using System;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;

namespace Plateform;

/// <summary>Stands in for a store: a button for each way in which a purchase can end.</summary>
public class PlatformPaymentMockMonoBehaviour : Behaviour
{
    public Text? gameItemInfos;
    public Button? onORNPurchaseStartingFinished;
    public Button? onORNSubscriptionShouldMakeRecurringPaymentsInstead;
    public Button? OnORNPurchaseFinished;
    public Button? OnORNPurchaseFailedForPlatform;
    public Button? OnORNPurchaseFailedForGateWay;
    public Button? onORNPurchaseFailedForCancel;

    private Action? onORNPurchaseStartingFinishedAction;
    private Action? onORNSubscriptionShouldMakeRecurringPaymentsInsteadAction;
    private Action? onORNPurchaseFinishedAction;
    private Action? onORNPurchaseFailedForPlatformAction;
    private Action? onORNPurchaseFailedForGateWayAction;
    private Action? onORNPurchaseFailedForCancelAction;

    /// <param name="actions">One for each button, in their order.</param>
    [HiddenFromScripts]
    public void Show(ORNGameItem item, params Action?[] actions)
    {
        GameObject.SetActive(true);
        onORNPurchaseStartingFinishedAction = actions[0];
        onORNSubscriptionShouldMakeRecurringPaymentsInsteadAction = actions[1];
        onORNPurchaseFinishedAction = actions[2];
        onORNPurchaseFailedForPlatformAction = actions[3];
        onORNPurchaseFailedForGateWayAction = actions[4];
        onORNPurchaseFailedForCancelAction = actions[5];
        if (gameItemInfos)
            gameItemInfos.text = $"{item.ID}  |  {item.title}  |  {item.GetPricing().GetPriceTag()?.GetText()}";
    }

    protected override void Start()
    {
        Bind(onORNPurchaseStartingFinished, () => onORNPurchaseStartingFinishedAction);
        Bind(onORNSubscriptionShouldMakeRecurringPaymentsInstead, () => onORNSubscriptionShouldMakeRecurringPaymentsInsteadAction);
        Bind(OnORNPurchaseFinished, () => onORNPurchaseFinishedAction);
        Bind(OnORNPurchaseFailedForPlatform, () => onORNPurchaseFailedForPlatformAction);
        Bind(OnORNPurchaseFailedForGateWay, () => onORNPurchaseFailedForGateWayAction);
        Bind(onORNPurchaseFailedForCancel, () => onORNPurchaseFailedForCancelAction);
        GameObject.SetActive(false);
    }

    private void Bind(Button? button, Func<Action?> action) => button?.Clicked.Add(() =>
    {
        action()?.Invoke();
        GameObject.SetActive(false);
    });
}
