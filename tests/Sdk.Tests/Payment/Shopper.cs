using System;
using System.Collections.Generic;
using System.Linq;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using ORN.Core.Components;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Core.UI;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>A game with a shop, and a player who pays whatever the sample store asks him. Writes down all that the game hears.</summary>
internal sealed class Shopper : ORNPurchaseListener, IORNPurchaseOptionalListener, ORNSubscriptionListener, IDisposable
{
    private readonly IAPItemsCacheManager items = new();
    private readonly Action frame;
    private ORNInAppPurchaseClient client = new();
    private IAPPlatformClient? store;
    private List<ORNGameItem> shown = [];

    /// <param name="frame">Runs the game for a moment.</param>
    public Shopper(Action frame)
    {
        this.frame = frame;
        SampleStore.AskPlayer = (_, decide) =>
        {
            decide(Pays, NextAnswer);
            NextAnswer = SampleStoreAnswer.AtOnce;
            return () => { };
        };
    }

    /// <summary>Of the purchases that the player makes.</summary>
    public List<string> Heard { get; } = [];

    /// <summary>Of those that were left over.</summary>
    public List<string> Redelivered { get; } = [];

    public bool Pays { get; set; } = true;
    public SampleStoreAnswer NextAnswer { get; set; }

    private static ORNConfiguration Configuration => ComponentManager.DataCenterCmpt().Configuration;

    public void Dispose()
    {
        Close();
        SampleStore.AskPlayer = SampleStoreSheet.Show;
    }

    /// <summary>Opens the shop, as after a start of the program.</summary>
    public void Open(ORNPaymentType type = ORNPaymentType.GooglePlay)
    {
        Close();
        var isReady = false;
        store = new IAPPlatformClient(type, Configuration);
        store.Init(_ => new PaymentService().LoadItems("", "android", Configuration.GameId, (_, once, subscriptions, _) =>
        {
            items.Cache(once, subscriptions);
            store.QuerySkuDetails(items.GetInAppItemIds(), items.GetSubsItemIds(), (_, details) =>
            {
                items.FillPlatformPriceInfo(details);
                shown = [.. items.LoadAllGameItems()];
                client = new ORNInAppPurchaseClient();
                client.Initialize(Configuration, type, "android", items, store, this, () => isReady = true);
                client.SetPurchaseOptionalListener(this);
                client.SetSubscriptionListener(this);
            });
        }));
        Run(() => isReady);
        if (type != ORNPaymentType.Samsung)
            client.StartQueryPurchasesSchedule();
    }

    public void Close()
    {
        client.Destroy();
        store?.Destroy();
    }

    public void Buy(string item, string character = "Ann", ORNPurchaseRestriction? restriction = null)
    {
        var payload = new ORNPaymentPayload(character, 1);
        var wanted = shown.Find(one => one.ID == item)!;
        if (wanted.type == 2)
            client.SubscribeTo(wanted, restriction, payload);
        else
            client.Pay(wanted, 1, restriction, payload);
    }

    /// <summary>Begins to load the items anew, while the player still sees the former ones.</summary>
    /// <param name="isListed">The publisher's list has come, and the store's offers haven't.</param>
    public void Reload(bool isListed)
    {
        items.Reset();
        if (isListed)
            items.Cache([], [.. shown.Where(item => item.type == 2).Select(item => new ORNGameItem { ID = item.ID, type = 2 })]);
    }

    public void Run(Func<bool> done) => Engine.Tests.Stage.Until(frame, done);

    /// <summary>Waits for that many answers, and a while longer, in which nothing may follow.</summary>
    public string Answers(int count = 1)
    {
        Run(() => Heard.Count >= count);
        for (var i = 0; i < 20; i++)
            frame();
        var heard = string.Join(", ", Heard);
        Heard.Clear();
        return heard;
    }

    void ORNPurchaseListener.OnORNAquirePurchaseRestrictionAction(
        ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload) =>
        Heard.Add($"{restrictionRuleImposedOn.RuleType} {paymentPayload?.GetCharId()}");

    void ORNPurchaseListener.OnORNPurchaseSuccess(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) =>
        Heard.Add($"{purchase.sku} {result.deliveryState} {paymentPayload?.GetCharId()}".TrimEnd());

    void ORNPurchaseListener.OnORNPurchaseFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) =>
        Heard.Add($"{error.GetReadableUniqueCode()} {paymentPayload?.GetCharId()}".TrimEnd());

    void ORNPurchaseListener.OnORNPurchaseCanceled() => Heard.Add("cancelled");

    void ORNPurchaseListener.OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(
        ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload) => Heard.Add($"same {currentGameItem!.ID} {paymentPayload?.GetCharId()}");

    void IORNPurchaseOptionalListener.OnORNPurchaseRedeliveryFinished(
        ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload)
    {
        if (handleType == ORNIAPTransactionHandleType.Scheduler)
            Redelivered.Add($"{purchase.sku} {result.deliveryState}");
    }

    void IORNPurchaseOptionalListener.OnORNPurchaseRedeliveryFailed(
        ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload)
    {
        if (handleType == ORNIAPTransactionHandleType.Scheduler)
            Redelivered.Add($"{purchase!.sku} {error.GetReadableUniqueCode()}");
    }

    void ORNSubscriptionListener.OnORNAlreadySubscribed(ORNGameItem gameItem, ORNGameItem? insteadConsumableItem, ORNSubscriptionPayload? subscriptionPayload) =>
        Heard.Add($"subscribed {gameItem.ID} {insteadConsumableItem?.ID}");

    void ORNSubscriptionListener.OnORNSubscriptionShouldMakeRecurringPaymentsInstead(ORNGameItem gameItem, ORNSubscriptionPayload? subscriptionPayload) =>
        Heard.Add($"repeat {gameItem.ID}");
}
