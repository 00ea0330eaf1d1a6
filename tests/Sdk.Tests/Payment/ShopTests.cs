using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using System.Text.RegularExpressions;
using Brimhold.Realm;
using Brimhold.Sdk.Account;
using Brimhold.Sdk.Native;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Error;
using ORN.Core.UI;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>The shop as a game starts it, fills it and sells from it.</summary>
public sealed class ShopTests : IDisposable, ORNPaymentItemsListener, ORNGeneralPayResultListener
{
    private const string CardList = "/pay/hub/get_card_list", InStore = "1001 $0.99";

    private readonly AccountStage account = new();
    private readonly Shopper shopper;
    private readonly List<string> heard = [];
    private readonly List<List<ORNGameItem>> lists = [];

    // Half a minute of the game's time passes in a hundred frames.
    public ShopTests() => shopper = new Shopper(() => account.Kernel.Stage.Frame(1, 0.3f));

    private RealmFaults Faults => account.Kernel.Realm.Faults;
    private static ORNInAppPurchaseImpl Shop => ModulesManager.ShareInstance().GetInAppPurchase();

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        shopper.Dispose();
        account.Dispose();
    }

    void ORNPaymentItemsListener.OnPaymentItemsLoadFinished(ORNError error, List<ORNGameItem>? gameItems) => Hear(error.GetCode(), gameItems);
    void ORNPaymentItemsListener.OnLoadCachePaymentItemsFinished(List<ORNGameItem> gameItems) => Hear("early", gameItems);
    void ORNGeneralPayResultListener.OnSuccess() => heard.Add("paid");
    void ORNGeneralPayResultListener.OnFailed(ORNError error) => heard.Add(error.GetReadableUniqueCode());

    void ORNGeneralPayResultListener.OnRestriction(ORNPurchaseRestrictionRuleImposedOn imposedOn, ORNUIGeneralAction showRestrictionInfoAction) =>
        heard.Add(imposedOn.RuleType.ToString());

    private void Hear(string how, List<ORNGameItem>? items)
    {
        lists.Add(items ?? []);
        var first = items?.Find(item => item.ID == "1001");
        heard.Add($"{how}: {items?.Count} {first?.ID} {first?.GetPricing().GetPriceTag().GetText()}".TrimEnd());
    }

    /// <summary>Waits for that many answers, and some frames more, in which nothing may follow.</summary>
    private string Answers(int count = 1)
    {
        shopper.Run(() => heard.Count >= count);
        account.Kernel.Stage.Frame(10);
        var answers = string.Join(", ", heard);
        heard.Clear();
        return answers;
    }

    private string Open()
    {
        account.Start();
        Prepare();
        return Answers();
    }

    private void Prepare() => account.Kernel.Kungfu.PrepareInAppPurchase(shopper, error => heard.Add(error.GetReadableUniqueCode()), null);

    [Fact]
    public void AGamesListStaysAsItIsAndAllOfItCanBeBought()
    {
        Assert.Equal("0", Open());
        Assert.False(Shop.LoadItems(null, this));
        Assert.True(Shop.LoadItems(null, this));
        Assert.Equal("0: 6 " + InStore, Answers());
        Shop.LoadItems(["1001"], this);
        Assert.Equal(6, lists[0].Count);
        Assert.Equal("0: 6 " + InStore, Answers());
        Shop.Pay(lists[1].Find(item => item.ID == "1001")!, null, new ORNPaymentPayload("Ann", 1));
        Assert.Equal("1001 RequestAck Ann", shopper.Answers());
    }

    /// <summary>What the last time has brought counts meanwhile.</summary>
    [Theory]
    [InlineData("publisher", "early: 6 1001 $0.99, 0: 6 1001 $0.99")]
    [InlineData("store", "early: 6 1001 $0.99, 0: 6 1001 $0.99")]
    [InlineData("silent store", "early: 6 1001 $0.99, 0: 6 1001 $0.99")]
    public void TheShopOpensWhileOneOfItsPartnersFails(string who, string expected)
    {
        Open();
        Shop.LoadItems(null, this);
        Answers();
        if (who == "publisher")
            Faults.Add(RealmFault.Refuse, CardList, 2);
        else
            SampleStore.SetNextAnswer("querySkuDetails", who == "store" ? SampleStoreAnswer.Refused : SampleStoreAnswer.Never);
        Shop.LoadItems(null, this);
        Assert.Equal(expected, Answers(2));
    }

    [Fact]
    public void WithoutTheStoreTheGameHearsItOfEachPurchase()
    {
        SampleStore.SetNextAnswer("init", SampleStoreAnswer.Refused);
        Assert.Equal("120399--15", Open());
        Assert.False(Shop.IsAvailable());
        Shop.Pay(new ORNGameItem { ID = "1001" }, null, new ORNPaymentPayload("Ann", 1));
        Assert.Equal("120303 Ann", shopper.Answers());
    }

    /// <summary>A phone's store may need some seconds. The loading of the items tries it again.</summary>
    [Theory]
    [InlineData(SampleStoreAnswer.Refused, false, "120399--15", "0: 6 1001 $0.99")]
    [InlineData(SampleStoreAnswer.Refused, true, "0: 6 1001 $0.99", "0")]
    [InlineData(SampleStoreAnswer.Never, false, "", "0, 0: 6 1001 $0.99")]
    public void TheShopSellsAndDeliversAsSoonAsTheStoreHasStarted(SampleStoreAnswer how, bool loadsFirst, string first, string second)
    {
        account.Start();
        var store = SampleStore.Open()!;
        store.Sell(store.FindProduct("1002")!, AccountStage.Session.GetUserId(), null, null, SampleStoreAnswer.AtOnce); // left over
        Action[] steps = [Prepare, () => Shop.LoadItems(null, this)];
        foreach (var (step, expected) in (loadsFirst ? steps.Reverse() : steps).Zip([first, second]))
        {
            if (step == steps[0])
                SampleStore.SetNextAnswer("init", how);
            step();
            Assert.Equal(expected, Answers(expected.Length == 0 ? 0 : expected.Split(", ").Length));
        }
        Assert.True(Shop.IsAvailable());
        Shop.Pay(new ORNGameItem { ID = "1001" }, null, new ORNPaymentPayload("Ann", 1));
        Assert.Equal("1001 RequestAck Ann", shopper.Answers());
        shopper.Run(() => SampleStore.Sales.All(sale => sale.IsUsedUp));
    }

    [Fact]
    public void AnotherPlayersShopIsNotTouchedByTheFormersLoad()
    {
        Open();
        Faults.Add(RealmFault.Refuse, CardList);
        Shop.LoadItems(["1002"], this);
        Assert.Equal("early: 0", Answers());
        Pass(15); // by now it waits for some time before it tries again
        account.Switch("bert");
        Faults.Clear();
        Shop.LoadItems(null, this);
        Assert.Equal("0: 6 " + InStore, Answers());
        Pass(30);
        Assert.Empty(heard);
    }

    private void Pass(int seconds)
    {
        for (var i = 0; i < seconds * 4; i++)
            account.Kernel.Stage.Frame(1, 0.25f);
    }

    /// <summary>Both wait for the same question, whether a minor may buy.</summary>
    [Fact]
    public void TwoPaymentsWithAWalletKeepWhatIsTheirs()
    {
        Open();
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        var wallet = account.Kernel.Kungfu.GetPreparedAliPayment();
        foreach (var item in new[] { "1001", "1002" })
            wallet.Pay(new ORNGameItem { ID = item, title = item }, new() { Single = 1000 }, new ORNPaymentPayload("buyer of " + item, 1), this);
        Assert.Equal("120902-0, 120902-0", Answers(2)); // a desktop has no wallet
        var log = string.Concat(Directory.GetFiles(account.Kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        Assert.All(Regex.Matches(log, "返回订单号:(\\w+)"), order => Assert.True(account.Services.PaymentGateway.ReportPaid(order.Groups[1].Value)));
        Assert.Equal(["1001 buyer of 1001", "1002 buyer of 1002"], account.Services.PaymentGateway.Orders.Select(order => $"{order.Item} {order.Character}").Order());
    }

    private sealed class Wallet : ORNAlipayPaymentImpl
    {
        public static string Charge(ORNGameItem item) => FormatPrice(item);
    }

    [Theory]
    [InlineData("1299", "1299", "1,299")]
    [InlineData("12,345.60", "12345.6", "12,345.6")]
    public void WalletsAreToldANumberWhatPlayersReadIsAPrice(string price, string sent, string shown)
    {
        var item = new ORNGameItem { ID = "1001", priceCfg = new() { ["RMB"] = price } };
        Assert.Equal((sent, shown), (Wallet.Charge(item), item.GetPurchase().GetFormattedPrice()));
    }

    /// <summary>The wallet reads the order as JSON in a query.</summary>
    [Fact]
    public void AnOrderForAWalletCanHoldAnyTitle()
    {
        var pay = new AliPay(ComponentManager.DataCenterCmpt().Configuration, "7", "app");
        var order = pay.BuildOrderParamMap("1.5", "a \"b\" & c", "goodsbody", "no", "https://x/?y=1", "2026-01-02 03:04:05");
        Assert.Equal("""
            app_id=app&biz_content={"timeout_express":"30m","product_code":"QUICK_MSECURITY_PAY","total_amount":"1.5","subject":"a \"b\" & c","body":"goodsbody","out_trade_no":"no"}&charset=utf-8&method=alipay.trade.app.pay&notify_url=https://x/?y=1&sign_type=RSA&timestamp=2026-01-02 03:04:05&version=1.0
            """, AliPay.BuildOrderParam(order, false));
        Assert.EndsWith("&notify_url=https%3a%2f%2fx%2f%3fy%3d1&sign_type=RSA&timestamp=2026-01-02+03%3a04%3a05&version=1.0", AliPay.BuildOrderParam(order, true));
    }
}
