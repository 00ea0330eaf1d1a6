/*
 * Runs the payment client, price cache, purchase gateway and purchase scheduler against a sample
 * store whose player is scripted. The constructor starts the kernel and replaces the store's
 * dialog, so that a purchase is decided by the player field. Start returns a client that has
 * answered its initialisation, and Buy and Query then call it and run frames until the callback
 * has come. Callbacks write into the shared list heard, which Heard joins into one string and
 * empties, so a test compares whole strings and a surplus answer shows up in them. SampleStore and
 * the log switches are static, which is why Dispose has to put them back.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Kernel;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Configuration;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>The player's store, from the payment modules down to the sample store's file.</summary>
public sealed class StoreTests : IDisposable
{
    private readonly KernelStage kernel = new();
    private readonly List<string> heard = [];
    /// <summary>
    /// The scripted dialog reads this at the moment the store asks, so a test may change it after
    /// Start and before Buy.
    /// </summary>
    private (bool Pays, SampleStoreAnswer How) player = (true, SampleStoreAnswer.AtOnce);

    public StoreTests()
    {
        Assert.Equal("0", kernel.Initialize().GetCode());
        SampleStore.Delay = TimeSpan.FromMilliseconds(300);
        // Decides before it returns, so the action handed back has nothing left to do.
        SampleStore.AskPlayer = (_, decide) =>
        {
            decide(player.Pays, player.How);
            return () => { };
        };
    }

    /// <summary>
    /// Looked up in the running kernel at each use, so it depends on the constructor having
    /// initialised it first.
    /// </summary>
    private static ORNConfiguration Configuration => ComponentManager.DataCenterCmpt().Configuration;

    public void Dispose()
    {
        // These settings are static and would reach into the next test if they stayed. The dialog
        // and the delay of eight seconds are put back for the same reason.
        ORNSDKRunningTimeConfig.ENABLE_LOG = ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG = false;
        SampleStore.AskPlayer = SampleStoreSheet.Show;
        SampleStore.Delay = TimeSpan.FromSeconds(8);
        kernel.Dispose();
    }

    [Fact]
    public void WhatIsBoughtIsFoundAfterARestartAndUsedUpOnce()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG = true;
        Assert.Equal("0 1002", Buy(Start(), "1002"));
        // A second client shares no memory with the first, so the purchase it finds must have come
        // from the store's side.
        var store = Start(); // the client was killed
        var bought = Assert.Single(Query(store));
        Assert.Equal((ORNIAPPurchase.InApp, "1002", true, false), (bought.itemType, bought.sku, bought.isConsumable, bought.isAcknowledged));
        Assert.Equal("{\"u_id\":\"7\"}", bought.developerPayload);
        // An item that was bought but not used up cannot be bought again: -13 here, and "0 1002"
        // further down, once Consume has removed it.
        Assert.Equal("-13", Buy(store, "1002"));

        // The copy lacks three fields of the purchase. That Acknowledge and Consume still succeed
        // with it shows that they need none of the three.
        var copy = new ORNIAPPurchase(bought);
        Assert.Equal((false, null, null), (copy.isConsumable, copy.purchaseId, copy.purchaseDate));
        store.Acknowledge(copy, "", isSuccess => heard.Add("acknowledged " + isSuccess));
        Assert.Equal("acknowledged True", Heard());
        Assert.True(Assert.Single(Query(store)).isAcknowledged);
        // The first round uses the purchase up. The second finds nothing left and must report
        // False, yet still hand back the purchase it was given.
        for (var i = 0; i < 2; i++)
        {
            store.Consume(copy, "", (purchase, isSuccess) => heard.Add($"{purchase == copy} {isSuccess}"));
            Assert.Equal(i == 0 ? "True True" : "True False", Heard());
        }
        Assert.Empty(Query(store));
        Assert.Equal("0 1002", Buy(store, "1002"));

        var log = string.Concat(Directory.GetFiles(kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        // Shows that the log was written at all. Without it, the check that follows would also
        // pass on an empty log.
        Assert.Contains("Consume", log);
        Assert.All([bought.token!, bought.signature!, bought.originalJson!, bought.purchaseId!], proof => Assert.DoesNotContain(proof, log));
    }

    [Theory]
    [InlineData("")]
    [InlineData("[null]")]
    [InlineData("""[{"Purchase":null}]""")]
    [InlineData("\0\0\0\0")]
    public void ADamagedListOfSalesIsPutAsideAndTheStoreSellsOn(string list)
    {
        using var log = new LogLines();
        // The damaged list has to be in place before Start, so that the client meets it when it
        // opens the store.
        var file = kernel.Stage.DataFolder + "/files/store/sales.json";
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, list);
        var store = Start();
        Assert.Equal("0 1002", Buy(store, "1002"));
        Assert.Single(Query(store));
        // The unreadable text is kept unchanged beside the list, under the same name with
        // ".damaged" added, while selling begins with a new list.
        Assert.Equal(list, File.ReadAllText(file + ".damaged"));
        Assert.Contains(log.Errors, line => line.Contains("sales.json"));
    }

    [Fact]
    public void TheShopHasTheStoresPricesAndTheGatewayTakesWhatTheStoreHasSold()
    {
        var store = Start();
        var shop = new IAPItemsCacheManager();
        new PaymentService().LoadItems("7", "google_play", Configuration.GameId, (error, inApp, subs, _) =>
        {
            shop.Cache(inApp, subs);
            // The ids come from the cache, so Cache has to run before the prices are asked for.
            // The result is noted only in this inner callback, so Heard waits for both steps,
            // though the code it notes is that of LoadItems.
            store.QuerySkuDetails(shop.GetInAppItemIds(), shop.GetSubsItemIds(), (_, details) =>
            {
                shop.FillPlatformPriceInfo(details);
                heard.Add(error.GetCode());
            });
        });
        Assert.Equal("0", Heard());
        Assert.NotEmpty(shop.LoadAllGameItems());
        Assert.All(shop.LoadAllGameItems(), item => Assert.StartsWith("$", item.GetPricing().GetPriceTag().GetText()));
        var favour = Assert.Single(shop.GetSubsItems());
        Assert.Equal("$0.99", favour.GetPromotionPricing().GetInStorePromotionPriceTag()!.GetText());
        Assert.Equal(("favour", "1005"), (favour.GetPurchase().GetNormalOfferToken(), shop.GetAssociatedConsumeGameItem(favour.ID)!.ID));

        Assert.Equal("0 1002", Buy(store, "1002"));
        // The gateway gets the purchase as the store reports it, so the sale above has to come
        // first. RequestAck is the state it answers with for a sale not yet acknowledged.
        new PurchaseGatewayService().SubmitForGooglePlay(ORNPaymentType.GooglePlay, Query(store)[0], Configuration.GameId, "7", "1", "7", "{}",
            (error, state, _) => heard.Add($"{error.GetReadableUniqueCode()} {state}"));
        Assert.Equal("0 RequestAck", Heard());
    }

    [Theory]
    [InlineData(false, SampleStoreAnswer.AtOnce, "-3", 0)]
    [InlineData(true, SampleStoreAnswer.Late, "0 1001", 1)]
    [InlineData(true, SampleStoreAnswer.Twice, "0 1001", 1)]
    [InlineData(true, SampleStoreAnswer.Never, "", 1)]
    [InlineData(true, SampleStoreAnswer.Refused, "-15", 0)]
    [InlineData(true, SampleStoreAnswer.ProductMissing, "-12", 0)]
    [InlineData(true, SampleStoreAnswer.AnothersPurchase, "0 1001", 2)]
    [InlineData(true, SampleStoreAnswer.PaidLater, "0 1001 waiting", 1)]
    public void AStoreMayAnswerBadlyButEachRequestHearsOfItOnce(bool pays, SampleStoreAnswer how, string answer, int open)
    {
        // The row gives the text Buy must return and the number of sales the store then holds.
        // With Twice, a second answer let through would read "0 1001 0 1001". With Never, the
        // request hears nothing, yet one sale exists and Query must still find it.
        var store = Start();
        player = (pays, how);
        // With Never there is no answer to wait for, so Buy just runs its frames and returns an
        // empty string.
        Assert.Equal(answer, Buy(store, "1001", waits: how != SampleStoreAnswer.Never));
        Assert.Equal(open, SampleStore.Sales.Count);
        Assert.Equal(open, Query(store).Count);
        if (how == SampleStoreAnswer.AnothersPurchase)
            Assert.Equal(["{\"u_id\":\"7\"}", "{\"u_id\":\"1\"}"], Query(store).Select(purchase => purchase.developerPayload));
        // The sale is pending at first. Query runs frames itself, so repeating it gives the store
        // time to settle the payment.
        if (how == SampleStoreAnswer.PaidLater)
            kernel.Stage.Until(() => !Query(store)[0].IsPending());
    }

    [Fact]
    public void PricesAreAskedForOneAfterAnotherAndAFailureDoesNotHoldUpTheNext()
    {
        var store = Start();
        // Applies to the next price request, which is the first of the three. The other two are
        // made while it is still open and have to wait their turn.
        SampleStore.SetNextAnswer("querySkuDetails", SampleStoreAnswer.Late);
        store.QuerySkuDetails(["1001"], null, (_, details) =>
        {
            heard.Add("late " + details!.Count);
            // Thrown from inside the callback, to show that a failing caller does not stop the
            // requests behind it.
            throw new InvalidOperationException("on the game's side");
        });
        // A list holding only null counts as an empty question: it is answered without error, and
        // keeps its place in the order.
        store.QuerySkuDetails([null!], null, (error, _) => heard.Add("none " + error.GetCode()));
        store.QuerySkuDetails(["1002", "nobody"], ["2001"], (error, details) => heard.AddRange(details!.Select(item => $"{item.sku} {item.priceWithSymbol}")));
        // Four entries are due: one from each of the first two requests and two from the third,
        // because the unknown "nobody" is left out of the details.
        kernel.Stage.Until(() => heard.Count >= 4);
        Assert.Equal("late 1,none 0,1002 $4.99,2001 $2.99", string.Join(',', heard));
    }

    [Fact]
    public void WithoutAStoreTheStartSaysSo()
    {
        var store = new IAPPlatformClient(ORNPaymentType.IOS, Configuration);
        store.Init(error => heard.Add(error.GetReadableUniqueCode()));
        Assert.Equal("120399--11", Heard());
        Assert.False(store.IsAvailable);
        store = new IAPPlatformClient(ORNPaymentType.GooglePlay, Configuration);
        store.Init(error => heard.Add(error.GetReadableUniqueCode()));
        // No frame has run since Init, so the start is still open. It must nevertheless answer
        // once, with 120312, and leave the client unavailable.
        store.Destroy();
        Assert.Equal("120312", Heard());
        Assert.False(store.IsAvailable);
    }

    [Fact]
    public void PurchasesAreLookedForAtOnceAndNoLongerAfterTheStop()
    {
        var scheduler = new QueryPurchasesScheduler(Start());
        scheduler.Start((error, _) => heard.Add("first"));
        // Starting while already running has no effect. Otherwise Heard would return "first
        // second".
        scheduler.Start((error, _) => heard.Add("second"));
        Assert.Equal("first", Heard());
        scheduler.Stop();
        // Started and stopped with no frame between, so not even the immediate first look may
        // report.
        scheduler.Start((error, _) => heard.Add("again"));
        scheduler.Stop();
        kernel.Stage.Frame(20);
        Assert.Empty(heard);
    }

    private IAPPlatformClient Start()
    {
        var store = new IAPPlatformClient(ORNPaymentType.GooglePlay, Configuration);
        // The answer is taken out of heard here, so a test begins with an empty list.
        store.Init(error => heard.Add(error.GetCode()));
        Assert.Equal("0", Heard());
        Assert.True(store.IsAvailable);
        return store;
    }

    private string Buy(IAPPlatformClient store, string item, bool waits = true)
    {
        // Success reads as "0" and the items, with " waiting" after a pending one, as in "0 1001
        // waiting". A failure is its code alone. The payload names user 7, which tells this
        // purchase from another player's.
        store.PurchaseFlow(item, 1, ORNIAPPurchase.InApp, "", "", "", 6, "7", "game", "{\"u_id\":\"7\"}", "", (error, purchases) => heard.Add(
            error.IsNone() ? $"0 {string.Join(' ', purchases!.Select(purchase => purchase.sku + (purchase.IsPending() ? " waiting" : "")))}" : error.GetCode()));
        return Heard(waits);
    }

    private List<ORNIAPPurchase> Query(IAPPlatformClient store)
    {
        // Keeps its result apart from heard, so a query does not disturb what a test has collected
        // there.
        List<ORNIAPPurchase>? found = null;
        store.Query((error, purchases) => found = purchases);
        kernel.Stage.Until(() => found != null);
        return found!;
    }

    /// <summary>Waits for an answer, and a while longer, in which nothing may follow.</summary>
    private string Heard(bool waits = true)
    {
        if (waits)
            kernel.Stage.Until(() => heard.Count > 0);
        // Twenty more frames give a second answer the chance to arrive and spoil the joined
        // string.
        kernel.Stage.Frame(20);
        var all = string.Join(' ', heard);
        heard.Clear();
        return all;
    }
}
