using System;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;

namespace Brimhold.Sdk.Services;

/// <summary>Stands in for a store: the developer chooses how a purchase ends.</summary>
public class ORNMockPaymentMonoBehaviour : ModuleMockMonoBehaviour
{
    private Dropdown? mockSences;

    /// <summary>In the order of the list's entries.</summary>
    private Action?[] endings = [];
    private Action? onORNPurchaseFailedForCancelAction;

    /// <summary>Calls one of the actions, unless the list stands at another entry.</summary>
    public void Show(ORNGameItem currentItem, Action? onORNPurchaseRestriction, Action? onORNSubscriptionShouldMakeRecurringPaymentsInstead,
        Action? onORNPurchaseFinished, Action? onORNPurchaseFailedForPlatform, Action? onORNPurchaseFailedForGateWay, Action? onORNPurchaseFailedForCancel)
    {
        endings =
        [
            onORNPurchaseFinished, onORNPurchaseFailedForPlatform, onORNPurchaseFailedForGateWay, onORNPurchaseRestriction,
            onORNSubscriptionShouldMakeRecurringPaymentsInstead,
        ];
        onORNPurchaseFailedForCancelAction = onORNPurchaseFailedForCancel;
        SetVisible(true);
        HideParentChildrenExceptSelf();
        mockSences = Find<Dropdown>("MockSences");
        Bind("PayItem", () => Close(mockSences && mockSences.Value < endings.Length ? endings[mockSences.Value] : null));
        Bind("Close", () => Close(onORNPurchaseFailedForCancelAction));
        if (Find<Text>("ItemInfo") is { } gameItemInfos)
            gameItemInfos.text = $"商品：{currentItem.title}( ID : {currentItem.ID})          商品价格：{currentItem.GetPurchase().GetPlatformCurrencyPrice()}";
    }

    public void Dismiss() => SetVisible(false);

    /// <summary>The action may show the next item.</summary>
    private void Close(Action? action)
    {
        Dismiss();
        action?.Invoke();
    }
}
