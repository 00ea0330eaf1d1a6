using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text.Json;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Core.VO;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>What is paid is delivered: once, and to whoever has paid.</summary>
public sealed class PurchaseTests : IDisposable, IEventCollectionCompatProxy, ORNGameDelegate
{
    private const string Notify = "android/app/notify";

    private readonly AccountStage account = new();
    private readonly Shopper shopper;
    private readonly List<string> events = [];
    private readonly ORNGameCharacter character = new("0");
    private readonly string user;

    public PurchaseTests()
    {
        // Half a minute of the game's time passes in a hundred frames.
        shopper = new Shopper(() => account.Kernel.Stage.Frame(1, 0.3f));
        SampleStore.Delay = TimeSpan.FromMilliseconds(300);
        user = account.Start();
        shopper.Open();
    }

    private PaymentGateway Gateway => account.Services.PaymentGateway;
    private RealmFaults Faults => account.Kernel.Realm.Faults;

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        shopper.Dispose();
        SampleStore.Delay = TimeSpan.FromSeconds(8);
        account.Dispose();
    }

    /// <summary>Waits until the store has nothing left to deliver, and compares each order with the gateway's.</summary>
    private void AllIsDelivered(int count)
    {
        shopper.Run(() => SampleStore.Sales.All(sale => sale.IsUsedUp || sale.Purchase.ItemType == ORNIAPPurchase.Subscription));
        shopper.Run(() => Gateway.Orders.Count >= count && Gateway.Orders.All(order => order.Delivery > 0));
        Assert.Equal(count, SampleStore.Sales.Count);
        Assert.Equal(
            SampleStore.Sales.Select(sale => $"{sale.Purchase.OrderId} {sale.Purchase.Sku} {sale.Account}").Order(),
            Gateway.Orders.Select(order => $"{order.Number} {order.Item} {order.User}").Order());
    }

    [Theory]
    [InlineData(null, "1001 RequestAck Ann")]
    [InlineData(RealmFault.Refuse, "120308-120363 Ann")]
    [InlineData(RealmFault.Unheard, "120308-120363 Ann")]
    [InlineData(RealmFault.Twice, "120308-120363 Ann")]
    [InlineData(RealmFault.Processing, "1001 Processing Ann")]
    public void TheGatewayMayFail(RealmFault? fault, string heard)
    {
        Gateway.ProcessingTime = TimeSpan.FromSeconds(1);
        if (fault is { } kind)
            Faults.Add(kind, Notify, 1);
        shopper.Buy("1001");
        Assert.Equal(heard, shopper.Answers());
        AllIsDelivered(1);
        shopper.Buy("1001");
        Assert.Equal("1001 RequestAck Ann", shopper.Answers());
        AllIsDelivered(2);
    }

    [Theory]
    [InlineData("1001", SampleStoreAnswer.Late, "1001 RequestAck Ann", "")]
    [InlineData("2001", SampleStoreAnswer.Late, "2001 Delivered Ann", "")]
    [InlineData("1001", SampleStoreAnswer.Twice, "1001 RequestAck Ann", "")]
    [InlineData("1001", SampleStoreAnswer.Never, "1001 RequestAck Ann", "")]
    [InlineData("2001", SampleStoreAnswer.Never, "2001 Delivered Ann", "")]
    [InlineData("1001", SampleStoreAnswer.AnothersPurchase, "120329-0 Ann", "1001 RequestAck,1001 RequestAck")]
    [InlineData("2001", SampleStoreAnswer.AnothersPurchase, "120329-0 Ann", "2001 Delivered,2001 Delivered")]
    [InlineData("1001", SampleStoreAnswer.PaidLater, "1001 PendingDeliver Ann", "1001 RequestAck")]
    public void TheStoreMayAnswerBadly(string item, SampleStoreAnswer how, string heard, string redelivered)
    {
        SampleStore.Delay = TimeSpan.FromSeconds(3); // by then the queue has found the purchase
        shopper.NextAnswer = how;
        shopper.Buy(item);
        Assert.Equal(heard, shopper.Answers(heard.Length > 0 ? 1 : 0));
        AllIsDelivered(how == SampleStoreAnswer.AnothersPurchase ? 2 : 1);
        var count = redelivered.Split(',', StringSplitOptions.RemoveEmptyEntries).Length;
        shopper.Run(() => shopper.Redelivered.Count(line => !line.Contains("Pending")) >= count);
        Assert.Equal(redelivered, string.Join(',', shopper.Redelivered.Where(line => !line.Contains("Pending"))));
    }

    [Theory]
    [InlineData("acknowledgePurchase", "120308-120361 Ann")]
    [InlineData("consume", "1001 RequestAck Ann")]
    public void AStoreThatLosesARequestDoesNotKeepTheGoodsUntilTheNextStart(string request, string heard)
    {
        SampleStore.SetNextAnswer(request, SampleStoreAnswer.Never);
        shopper.Buy("1001");
        Assert.Equal(heard, shopper.Answers());
        AllIsDelivered(1);
    }

    [Theory]
    [InlineData("1001", "1001 RequestAck Ann")]
    [InlineData("2001", "2001 Delivered Ann")]
    public void AnItemCanBeBoughtAgainWhenTheStoreHasForgottenThatThePlayerDidNotWantIt(string item, string heard)
    {
        shopper.Pays = false;
        shopper.NextAnswer = SampleStoreAnswer.Never;
        shopper.Buy(item);
        shopper.Answers(0);
        shopper.Buy(item);
        Assert.Equal($"same {item} Ann", shopper.Answers());
        account.Kernel.Stage.Frame(200, 0.3f);
        shopper.Pays = true;
        shopper.Buy(item);
        Assert.Equal(heard, shopper.Answers());
        AllIsDelivered(1);
    }

    [Fact]
    public void TheStoreDoesNotOpenAfterTheGameHasLeftTheShop()
    {
        shopper.Buy("2001"); // the gateway is asked first
        shopper.Open();
        shopper.Buy("1001");
        Assert.Equal("1001 RequestAck Ann", shopper.Answers());
        AllIsDelivered(1);
    }

    [Fact]
    public void WhoPaysLongAfterHeBeganAnewGetsBoth()
    {
        var paysAtOnce = SampleStore.AskPlayer;
        Action<bool, SampleStoreAnswer>? decide = null;
        SampleStore.AskPlayer = (_, first) =>
        {
            decide = first;
            return () => { };
        };
        shopper.Buy("1001", "Ann");
        account.Kernel.Stage.Frame(200, 0.3f);
        SampleStore.AskPlayer = paysAtOnce;
        shopper.Buy("1001", "Bert");
        Assert.Equal("1001 RequestAck Bert", shopper.Answers());
        AllIsDelivered(1);
        decide!(true, SampleStoreAnswer.AtOnce);
        Assert.Equal("1001 RequestAck", shopper.Answers());
        AllIsDelivered(2);
        Assert.Equal(["Bert", "Ann"], Gateway.Orders.Select(order => order.Character));
    }

    [Fact]
    public void AnOrderThatIsAlwaysRefusedKeepsNoOtherWaiting()
    {
        Faults.Add(RealmFault.Refuse, Notify);
        shopper.NextAnswer = SampleStoreAnswer.AnothersPurchase; // the store has sold the item twice
        shopper.Buy("1001");
        shopper.Run(() => shopper.Redelivered.Count > 0);
        var sales = SampleStore.Sales;
        sales[0].Purchase.Signature = "forged";
        File.WriteAllBytes(account.Kernel.Stage.DataFolder + "/files/store/sales.json", JsonSerializer.SerializeToUtf8Bytes(sales));
        Faults.Clear();
        shopper.Run(() => SampleStore.Sales[1].IsUsedUp);
        Assert.Equal(sales[1].Purchase.OrderId, Assert.Single(Gateway.Orders).Number);
    }

    [Fact]
    public void PurchasesAtOnceKeepWhatIsTheirs()
    {
        SampleStore.Delay = TimeSpan.FromMilliseconds(500);
        shopper.NextAnswer = SampleStoreAnswer.Late;
        shopper.Buy("1001", "Ann");
        shopper.Buy("1002", "Bert");
        shopper.Buy("1001", "Carl");
        shopper.Buy("2001", "Dora");
        var heard = shopper.Answers(4).Replace("Delivered", "RequestAck").Split(", ").Order();
        Assert.Equal(["1001 RequestAck Ann", "1002 RequestAck Bert", "2001 RequestAck Dora", "same 1001 Ann"], heard);
        AllIsDelivered(3);
        Assert.Equal(["1001 Ann", "1002 Bert", "2001 Dora"], Gateway.Orders.Select(order => $"{order.Item} {order.Character}").Order());
    }

    /// <summary>The first player's gateway is down, and his goods come while the second one plays and buys the same.</summary>
    [Theory]
    [InlineData(SampleStoreAnswer.Late, "120308-120363 Ann")]
    [InlineData(SampleStoreAnswer.Never, "")]
    public void APurchaseStaysItsPlayersWhoeverPlaysMeanwhile(SampleStoreAnswer how, string heard)
    {
        Faults.Add(RealmFault.Refuse, Notify);
        shopper.NextAnswer = how;
        shopper.Buy("1001", "Ann");
        var other = account.Switch("bert").GetUserId();
        Assert.NotEqual(user, other);
        Assert.Equal(heard, shopper.Answers(heard.Length > 0 ? 1 : 0));
        Faults.Clear();
        shopper.Open(); // the program was ended, too
        AllIsDelivered(1);
        shopper.Buy("1001", "Bert");
        Assert.Equal("1001 RequestAck Bert", shopper.Answers());
        AllIsDelivered(2);
        Assert.Equal([$"{user} Ann", $"{other} Bert"], Gateway.Orders.Select(order => $"{order.User} {order.Character}"));
    }

    [Fact]
    public void SubscriptionsBeginOnceAndTheGameHearsHowEachPurchaseEnds()
    {
        shopper.Pays = false;
        shopper.Buy("1002");
        Assert.Equal("cancelled", shopper.Answers());
        shopper.Pays = true;
        Faults.Add(RealmFault.Unheard, "android/sub/notify", 1);
        shopper.Buy("2001");
        Assert.Equal("120308-120362 Ann", shopper.Answers());
        AllIsDelivered(1);
        shopper.Buy("2001");
        Assert.Equal("subscribed 2001 1005", shopper.Answers());
        shopper.Buy("1005"); // gives once what the subscription gives
        Assert.Equal("subscribed 1005 ", shopper.Answers());
        AllIsDelivered(1);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhileTheShopLoadsItsItemsNobodyPaysTwiceAndSubscriptionsCanBegin(bool isListed)
    {
        shopper.Reload(isListed);
        shopper.Buy("2001");
        Assert.Equal("2001 Delivered Ann", shopper.Answers());
        shopper.Buy("1005"); // gives once what the subscription gives
        Assert.Equal("subscribed 1005 ", shopper.Answers());
        AllIsDelivered(1);
    }

    [Fact]
    public void AMinorBuysUpToHisLimit()
    {
        var limit = new ORNPurchaseRestriction { Single = 0, Daily = 0, Monthly = 40 };
        shopper.Buy("1002", "Ann", limit); // 35 of its 40 yuan
        Assert.Equal("1002 RequestAck Ann", shopper.Answers());
        AllIsDelivered(1);
        shopper.Buy("1002", "Ann", limit);
        Assert.Equal("MONTH Ann", shopper.Answers());
        Faults.Add(RealmFault.Refuse, "/pay/hub/anti_addiction");
        shopper.Buy("1001", "Ann", limit);
        Assert.StartsWith("120319", shopper.Answers());
        AllIsDelivered(1);
    }

    /// <summary>As a code that the player has redeemed in the store itself. It belongs to whoever plays, once somebody does.</summary>
    [Theory]
    [InlineData("1001", ORNPaymentType.GooglePlay)]
    [InlineData("2001", ORNPaymentType.GooglePlay)]
    [InlineData("1001", ORNPaymentType.Samsung)]
    public void APurchaseOfWhichNobodyKnowsForWhomItIsWaitsForACharacter(string item, ORNPaymentType type)
    {
        Gateway.TrustsClients = true;
        var store = SampleStore.Open()!;
        store.Sell(store.FindProduct(item)!, user, null, null, SampleStoreAnswer.AtOnce);
        account.Kernel.Kungfu.Configuration.GameDelegate = this;
        shopper.Open(type);
        account.Kernel.Stage.Frame(400, 0.3f);
        Assert.Empty(Gateway.Orders);
        Assert.Empty(shopper.Heard.Concat(shopper.Redelivered));

        character.SetCharId("Ann");
        shopper.Run(() => Gateway.Orders.Count > 0 && SampleStore.Sales.All(sale => sale.IsUsedUp || item == "2001"));
        Assert.Equal("Ann", Assert.Single(Gateway.Orders).Character);
    }

    /// <summary>This store is asked for what was left over only when the game starts.</summary>
    [Fact]
    public void WithoutAQueueTheNextStartDeliversWhatWasLeftOver()
    {
        Gateway.TrustsClients = true;
        shopper.Open(ORNPaymentType.Samsung);
        Faults.Add(RealmFault.Refuse, "samsung/app/notify");
        Faults.Add(RealmFault.Unheard, "android/sub/notify", 1);
        shopper.Buy("2001");
        shopper.Answers();
        shopper.Buy("1001");
        Assert.Equal("120308-120363 Ann", shopper.Answers());
        Assert.Equal("2001", Assert.Single(Gateway.Orders).Item);
        Faults.Clear();
        shopper.Open(ORNPaymentType.Samsung);
        shopper.Run(() => Gateway.Orders.Count == 2 && SampleStore.Sales.Exists(sale => sale.IsUsedUp));
        Assert.Equal((1, 1), Gateway.Count(user)["1001"]);
        Assert.Empty(shopper.Heard);
    }

    [Fact]
    public void NoLogAndNoEventHoldsTheProofOfAPurchase()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.MetaLoaded, "{}");
        Faults.Add(RealmFault.Refuse, Notify, 1);
        shopper.Buy("1001");
        shopper.Buy("2001");
        shopper.Answers(2);
        AllIsDelivered(2);
        shopper.Buy("2001");
        shopper.Answers();

        var log = string.Concat(Directory.GetFiles(account.Kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        Assert.NotEmpty(events);
        foreach (var sold in SampleStore.Sales.Select(sale => sale.Purchase))
        {
            Assert.Contains(sold.OrderId!, log);
            string[] proofs = [sold.Token!, sold.Signature!, sold.OriginalJson!, sold.OriginalJson!.Replace("\"", "\\\"")];
            Assert.All(proofs, proof => Assert.All(events.Append(log), text => Assert.DoesNotContain(proof, text)));
        }
    }

    ORNGameCharacter ORNGameDelegate.GetGameCharacter() => character;
    ORNGameServer ORNGameDelegate.GetGameServer() => new(1);

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        events.Add(eventValue);
        return true;
    }
}
