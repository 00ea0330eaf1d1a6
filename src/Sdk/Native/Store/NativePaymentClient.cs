using System;
using System.IO;
using System.Linq;
using System.Text.Json;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;

namespace Brimhold.Sdk.Native;

/// <summary>
/// Where a phone has its store's own library. A desktop has no store: every request is refused. Where the settings name a sample store,
/// that one answers, and no money is involved.
/// </summary>
[JavaName("com.orn.wrapper.sdk.payment.flow.client.ORNPaymentClientProxy")]
public sealed class NativePaymentClient
{
    private readonly SampleStore? store;
    private Action? closeSheet;

    /// <param name="storeType">A phone doesn't have the other platform's store, and neither has the sample.</param>
    public NativePaymentClient(object? activity, int storeType) => store = storeType == (int)ORNPaymentType.IOS ? null : SampleStore.Open();

    public void init(bool hasFloatView, string? consoleApplicationId, string? deeplinkScheme, JavaProxy listener) =>
        Answer(SampleStore.TakeNextAnswer("init"), listener, "onInitialized", _ => [], []);

    public void querySkuDetails(JavaArrayList inAppIds, JavaArrayList subscriptionIds, JavaProxy listener)
    {
        var how = SampleStore.TakeNextAnswer("querySkuDetails");
        var ids = how == SampleStoreAnswer.ProductMissing ? [] : inAppIds.Items.Concat(subscriptionIds.Items).OfType<string>();
        Answer(how, listener, "onSkuDetailsResponse", store => [new JavaArrayList(store.FindProducts(ids))], [null]);
    }

    public void queryPurchases(JavaProxy listener) =>
        Answer(SampleStore.TakeNextAnswer("queryPurchases"), listener, "onQueryPurchasesFinished", store => [new JavaArrayList(store.FindOpen())], [null]);

    public void acknowledgePurchase(NativePurchase purchase, string? developerPayload, JavaProxy listener) =>
        Answer(SampleStore.TakeNextAnswer("acknowledgePurchase"), listener, "onAcknowledgeFinished", store =>
        {
            store.Acknowledge(purchase.OrderId);
            return [];
        }, []);

    public void consume(NativePurchase purchase, string? developerPayload, JavaProxy listener) =>
        Answer(SampleStore.TakeNextAnswer("consume"), listener, "onConsumeFinished", store => [store.Consume(purchase.OrderId)], [purchase]);

    /// <param name="orderNumber">Of an order that the publisher has created for this purchase; empty in most stores.</param>
    public void purchaseFlow(string productId, string type, string? offerToken, string? orderToken, string? oldPurchaseToken, int prorationMode, string? account,
        string? gameId, string? developerPayload, string? orderNumber, JavaProxy listener)
    {
        if (store?.FindProduct(productId) is not { } product)
        {
            Finish(SampleStoreAnswer.AtOnce, _ => throw new StoreException(StoreException.NotForSale));
            return;
        }
        MainThread.Post(() =>
        {
            closeSheet?.Invoke(); // the player is asked one question at a time
            closeSheet = SampleStore.AskPlayer(product, (pays, how) => Finish(how, store =>
                !pays ? throw new StoreException(StoreException.Cancelled)
                : how == SampleStoreAnswer.ProductMissing ? throw new StoreException(StoreException.NotForSale)
                : store.Sell(product, account, developerPayload, orderNumber, how)));
        });

        void Finish(SampleStoreAnswer how, Func<SampleStore, NativePurchase> sell) =>
            Answer(how, listener, "onPurchased", store => [new JavaArrayList([sell(store)])], [null]);
    }

    public bool onActivityResult(int requestCode, int resultCode, object? intent) => false;

    public void onNewIntent(object? intent)
    {
    }

    public void destroy() => MainThread.Post(() => closeSheet?.Invoke());

    /// <summary>What was done stays done, whether and however the client hears of it.</summary>
    private void Answer(SampleStoreAnswer how, JavaProxy listener, string method, Func<SampleStore, object?[]> work, object?[] failed)
    {
        object?[] answer;
        try
        {
            if (how == SampleStoreAnswer.Refused)
                throw new StoreException(StoreException.OutOfOrder);
            answer = [new NativeSuccess(), .. work(store ?? throw new StoreException(StoreException.NoStore))];
        }
        catch (StoreException e)
        {
            answer = [e, .. failed];
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException or JsonException)
        {
            EngineLog.Exception(e, "the sample store's purchases");
            answer = [new StoreException(StoreException.OutOfOrder), .. failed];
        }
        SampleStore.Send(how, () => listener.InvokeLater(method, answer));
    }
}

/// <summary>Why the store refuses, by its own codes.</summary>
public sealed class StoreException(string code) : Exception($"The store refuses with {code}")
{
    public const string Cancelled = "-3", NoStore = "-11", NotForSale = "-12", OwnedAlready = "-13", NotOwned = "-14", OutOfOrder = "-15";

    public string getCode() => code;
    public object? getUnderlyingException() => null;
}
