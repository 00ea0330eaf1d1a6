using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Realm;
using Brimhold.Realm.Services;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Account;
using ORN.Core;
using ORN.Core.Components;
using ORN.Core.Components.VO;
using ORN.Core.Error;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>The publisher's payment services, and a realm that answers for them.</summary>
public sealed class GatewayTests : IDisposable, IEventCollectionCompatProxy
{
    private const string Game = SampleGame.Id, Payload = """{"u_id":"7","server_id":2,"cha_id":"Ann"}""";

    private readonly AccountStage account = new();
    private readonly List<string> heard = [], events = [];

    public GatewayTests() => Assert.Equal("0", account.Kernel.Initialize().GetCode());

    private PublisherServices Services => account.Services;

    public void Dispose()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = false;
        account.Dispose();
    }

    bool IEventCollectionCompatProxy.SendEvent(string eventName, int level, string eventValue)
    {
        events.Add(eventValue);
        return true;
    }

    private static ORNIAPPurchase Sold(string orderId, string item = "1002", string more = "")
    {
        var sold = $$"""{"orderId":"{{orderId}}","productId":"{{item}}"{{more}}}""";
        return new()
        {
            orderId = orderId,
            sku = item,
            originalJson = sold,
            signature = StoreSignature.Sign(sold),
            token = "token-" + orderId,
            purchaseToken = "purchase-token-" + orderId,
            purchaseId = "purchase-id-" + orderId,
        };
    }

    /// <summary>Waits for one answer, and for some frames in which no second may come.</summary>
    private string Answer()
    {
        account.Kernel.Stage.Until(() => heard.Count > 0);
        account.Kernel.Stage.Frame(10);
        var answer = Assert.Single(heard);
        heard.Clear();
        return answer;
    }

    private string Submit(ORNIAPPurchase purchase, ORNPaymentType store = ORNPaymentType.GooglePlay)
    {
        void Hear(ORNError error, ORNPaymentDeliveryState state, ORNIAPPurchase answered)
        {
            Assert.Same(purchase, answered);
            heard.Add($"{error.GetReadableUniqueCode()} {state}");
        }
        if (store == ORNPaymentType.IOS)
            new PurchaseGatewayService().SubmitForApple(purchase, Game, "7", "2", "Ann", Payload, true, Hear);
        else
            new PurchaseGatewayService().SubmitForGooglePlay(store, purchase, Game, "7", "2", "Ann", Payload, Hear);
        return Answer();
    }

    [Theory]
    [InlineData(null, "0 RequestAck", "0 Delivered")]
    [InlineData(RealmFault.Refuse, "121802-4000 None", "0 RequestAck")]
    [InlineData(RealmFault.Unheard, "121802-4000 None", "0 Delivered")]
    [InlineData(RealmFault.Twice, "121805-5001 None", "0 Delivered")]
    [InlineData(RealmFault.Processing, "0 Processing", "0 Processing")]
    public void AGatewayMayAnswerBadlyButTheGoodsComeOnce(RealmFault? fault, string first, string second)
    {
        Services.PaymentGateway.ProcessingTime = TimeSpan.FromSeconds(3);
        if (fault is { } kind)
            account.Kernel.Realm.Faults.Add(kind, "android/app/notify");
        var purchase = Sold("o1");
        Assert.Equal(first, Submit(purchase));
        account.Kernel.Realm.Faults.Clear();
        Assert.Equal(second, Submit(purchase));
        account.Kernel.Stage.Until(() => Services.PaymentGateway.Count("7")["1002"] == (1, 1));
        Assert.Equal("0 Delivered", Submit(purchase));
        purchase.signature = "forged";
        Assert.Equal("121804-3 None", Submit(purchase));
        Assert.Equal((1, 1), Services.PaymentGateway.Count("7")["1002"]);
    }


    [Theory]
    [InlineData(ORNPaymentType.Huawei, "o1", "0 Delivered")]
    [InlineData(ORNPaymentType.Bazaar, "o1", "0 Delivered")]
    [InlineData(ORNPaymentType.Samsung, "purchase-id-o1", "0 Delivered")]
    [InlineData(ORNPaymentType.Xiaomi, "purchase-token-o1", "0 Delivered")]
    [InlineData(ORNPaymentType.RuStore, "token-o1", "0 Delivered")]
    [InlineData(ORNPaymentType.IOS, "o1", "0 RequestAck")]
    public void EachStoreHasItsOwnProof(ORNPaymentType store, string number, string again)
    {
        Services.PaymentGateway.TrustsClients = true;
        Assert.Equal(["0 RequestAck", again], [Submit(Sold("o1"), store), Submit(Sold("o1"), store)]);
        Assert.Equal(number, Assert.Single(Services.PaymentGateway.Orders).Number);
    }

    [Theory]
    [InlineData(ORNPaymentType.Samsung)]
    [InlineData(ORNPaymentType.Xiaomi)]
    [InlineData(ORNPaymentType.RuStore)]
    [InlineData(ORNPaymentType.IOS)]
    public void WhatNoStoreConfirmsIsNotSold(ORNPaymentType store)
    {
        Assert.EndsWith("-3 None", Submit(Sold("o1"), store));
        GeneralPaymentGatewayService.GetApprovalAppNotify("wallet", "7", Game, "1002", "1", "CNY", Payload, error => heard.Add(error.GetCode()));
        Assert.NotEqual("0", Answer());
        Assert.Empty(Services.PaymentGateway.Orders);
    }

    [Fact]
    public void AnOrderHasFromOneToAHundredPieces()
    {
        foreach (var quantity in (string[])["-5", "0", "101", "2147483647", "99999999999", "\"many\""])
            Assert.Equal("121804-3 None", Submit(Sold("o1", more: $",\"quantity\":{quantity}")));
        Assert.Empty(Services.PaymentGateway.Orders);
        Assert.Equal("0 RequestAck", Submit(Sold("o1", more: ",\"quantity\":100")));
        Assert.Equal((100, 100), Services.PaymentGateway.Count("7")["1002"]);
    }

    [Fact]
    public void ASubscriptionBeginsOnceAndIsKnownAfterwards()
    {
        SubscriptionGatewayService gateway = new AndroidSubscriptionGatewayService();
        var sold = Sold("s1", "2001");
        var proof = new SubscriptionSubmitParam
        {
            userId = "7", gameId = Game, purchaseData = sold.originalJson, purchaseDataSignature = sold.signature, orderId = "s1", payload = Payload,
        };
        Assert.Equal("0 False", Ask());
        Assert.Equal("0 0", Check());
        Assert.Equal("0 Success 7 ", Notify());
        Assert.Equal("120504-120413 Fail  False 0", Notify());
        Services.SetNext("/pay/gateway/android/sub/notify", new ServiceAnswer(200, """{"error":{"code":3,"retryable":true,"retry_interval":30}}"""));
        Assert.Equal("120504-3 Fail  True 30", Notify());
        Assert.Equal("0 True", Ask());
        Assert.Equal("121204-120416 30 Ann", Check());
        Services.SetNext("/pay/gateway/trade/app/is_subscription_available", ServiceAnswer.Data(new { }));
        Assert.Equal("120603-5001 False", Ask());

        string Notify()
        {
            gateway.NotifySubscription(proof, new Listener(heard));
            return Answer();
        }
        string Ask()
        {
            gateway.IsSubscriptionAvailable(new() { userId = "7", gameId = Game, productId = "2001" }, new Listener(heard));
            return Answer();
        }
        string Check()
        {
            gateway.CheckSubscription("7", Game, "2001", "", "", (error, result) =>
            {
                var days = Math.Max(0, Math.Round(DateTimeOffset.FromUnixTimeSeconds(result!.expiresAt).Subtract(DateTimeOffset.UtcNow).TotalDays));
                heard.Add($"{error.GetReadableUniqueCode()} {days} {result.paymentPayload?.GetCharId()}".TrimEnd());
            });
            return Answer();
        }
    }

    [Fact]
    public void WhatIsSoldIsKnownWithoutTheServiceAfterTheFirstTime()
    {
        const string path = "/pay/hub/get_card_list";
        Services.SetNext(path, ServiceAnswer.Data(new { card_list = Array.Empty<object>() }));
        Assert.Equal("120103-5001   True", Load());
        const string sold = "1001,1002,1003,1004,1005 2001";
        Assert.Equal($"0 {sold} False", Load());
        Assert.Equal($"0 {sold} False", Load()); // nothing has changed since
        Services.SetNext(path, ServiceAnswer.Html, ServiceAnswer.OfStatus(304), ServiceAnswer.Refusal(1, "closed"));
        Assert.Equal($"0 {sold} True", Load());
        Assert.Equal($"0 {sold} False", Load()); // a network's own page isn't what the service has sent last
        Assert.Equal($"0 {sold} True", Load());

        Services.PaymentHub.Limits = [PurchaseLimit.User, PurchaseLimit.Quota];
        new ORNGeneralPaymentItemsLoader(ComponentManager.DataCenterCmpt().Configuration, "alipay")
            .Load((error, items, limit) => heard.Add($"{error.GetCode()} {items!.Count} {limit}"));
        Assert.Equal("0 6 5", Answer());

        string Load()
        {
            new PaymentService().LoadItems("7", "android", Game, (error, items, subscriptions, isKept) =>
                heard.Add($"{error.GetReadableUniqueCode()} {Ids(items)} {Ids(subscriptions)} {isKept}"));
            return Answer();
        }
        static string Ids(List<ORNGameItem>? items) => string.Join(',', (items ?? []).Select(item => item.ID));
    }

    /// <summary>The wallet checks the signature over the order's very text.</summary>
    [Fact]
    public void OrdersReachTheWalletAsTheyAre()
    {
        var service = new PaymentService();
        Services.SetNext("/pay/gateway/wechat/app/create", ServiceAnswer.Data(new { package = "two  words", sign = "s" }));
        service.GetWeChatOrder("7", Game, "1001", "Pouch", "1", "1", Payload, (error, isSuccess, order) => heard.Add($"{isSuccess} {order}"));
        Assert.Equal("""True {"package":"two  words","sign":"s"}""", Answer());

        Services.SetNext("/pay/gateway/alipay/app/create", ServiceAnswer.Data(new { sign = "a b/", orderNo = "n", notifyUrl = "u", orderInfo = "i" }), ServiceAnswer.Data(new { sign = "s" }));
        for (var i = 0; i < 2; i++)
        {
            service.GetAlipayOrder("7", Game, "1001", "", "", "1", "{}", Payload, (error, number, sign, address) => heard.Add($"{error.GetCode()} {number} {sign} {address}"));
            Assert.Equal(i == 0 ? "0 n a+b%2f u" : "121505   ", Answer());
        }

        service.GetSamsungOrdersSerialNumber("7", Game, "1001", Payload, (_, number, _, _) => heard.Add(number));
        var order = Answer();
        Assert.Equal([true, true, false], [Services.PaymentGateway.ReportPaid(order), Services.PaymentGateway.ReportPaid(order), Services.PaymentGateway.ReportPaid("?")]);
        Services.PaymentGateway.TrustsClients = true;
        GeneralPaymentGatewayService.GetApprovalAppNotify("wallet", "7", Game, "1001", "1", "CNY", Payload, error => heard.Add(error.GetCode()));
        Assert.Equal("0", Answer());
        Assert.Equal((2, 2), Services.PaymentGateway.Count("7")["1001"]);
    }

    /// <summary>With the limits of a minor who has spent 70 of his 100 yuan today, and 90 in this month.</summary>
    [Theory]
    [InlineData(0, 0, 0, "", "0 ")]
    [InlineData(5, 5, -1, "", "0 NOT_ALLOWED RMB 0 0 0")]
    [InlineData(0, 100, 400, "daily single", "0 DAILY RMB 100 70 30")]
    [InlineData(9.9f, 100, 400, "daily single monthly", "0 SINGLE RMB 9.9 90 310")]
    [InlineData(50, 100, 400, "daily monthly", "0 MONTH RMB 400 90 310")]
    [InlineData(50, -1, 400, "", "0 NULL RMB 400 90 310")]
    [InlineData(50, 100, 400, null, "121305 ")]
    public void AMinorMaySpendWhatHisLimitsLeave(float single, float daily, float monthly, string? met, string expected)
    {
        Services.SetNext("/pay/hub/anti_addiction", ServiceAnswer.Data(new
        {
            restriction = met == null ? null : new { daily = met.Contains("daily"), single = met.Contains("single"), monthly = met.Contains("monthly") },
            used_quota = new { daily = 70, monthly = 90 },
            remaining_quota = new { daily = 30, monthly = 310 },
        }));
        Process("1001", "", single, daily, monthly);
        Assert.Equal(expected, Answer());
    }

    [Fact]
    public void TheServiceAddsUpWhatAMinorSpends()
    {
        var user = account.Start();
        Assert.Equal("0 NULL RMB 40 0 40", Check("1002"));
        new PurchaseGatewayService().SubmitForGooglePlay(ORNPaymentType.GooglePlay, Sold("o1"), Game, user, "2", "Ann", Payload, (error, _, _) => heard.Add(error.GetCode()));
        Assert.Equal("0", Answer());
        Assert.Equal("0 NULL RMB 40 34.93 5.07", Check("999999"));
        Assert.Equal("0 MONTH RMB 40 34.93 5.07", Check("1001"));
        Assert.Equal("121305 ", Check("pouch"));

        string Check(string item)
        {
            Process(item, AccountStage.Session.GetSSOToken(), 0, 0, 40);
            return Answer();
        }
    }

    private void Process(string item, string token, float single, float daily, float monthly) =>
        new ORNPurchaseRestrictionProcessor(Game, "7", "android", new ORNGameItem { ID = item }, new ORNPurchaseRestriction { Single = single, Daily = daily, Monthly = monthly })
            .Process(token, ORNCurrency.Currency.RMB, (error, rule) => heard.Add(
                FormattableString.Invariant($"{error.GetCode()} {rule?.RuleType} {rule?.Currency} {rule?.Quota} {rule?.UsedQuote} {rule?.RemainingQuota}").TrimEnd() + (rule == null ? " " : "")));

    /// <summary>Whoever has a proof can bring it in another player's name.</summary>
    [Fact]
    public void NoLogAndNoEventHoldsTheProofOfAPurchase()
    {
        ORNSDKRunningTimeConfig.ENABLE_LOG = true;
        ComponentManager.EventCmpt().OnInit(ComponentManager.SharedInstance, new ComponentInitializationParameters { EventCollectionCompatProxy = this });
        ComponentManager.NotificationCenterCmpt().PostNotificationEasy(NotificationNames.MetaLoaded, """{}""");
        var purchase = Sold("seen");
        purchase.originalJson = "do-not-tell";
        purchase.signature = purchase.token = purchase.purchaseToken = purchase.purchaseId = "do-not-tell";
        foreach (var store in new[] { ORNPaymentType.GooglePlay, ORNPaymentType.Bazaar, ORNPaymentType.Samsung, ORNPaymentType.Xiaomi, ORNPaymentType.RuStore, ORNPaymentType.IOS })
        {
            Services.SetNext(PurchaseGatewayService.GetPaymentSubmitApi(store, "").Split('?')[0], new ServiceAnswer(401, """{"error":{"code":9,"message":"no"}}"""));
            Submit(purchase, store);
        }
        new AndroidSubscriptionGatewayService().NotifySubscription(
            new() { userId = "7", gameId = Game, purchaseData = "do-not-tell", purchaseDataSignature = "do-not-tell", orderId = "seen" }, new Listener(heard));
        Answer();
        new IOSSubscriptionGatewayService().CheckSubscription("7", Game, "2001", "do-not-tell", "", (error, _) => heard.Add(error.GetCode()));
        Answer();
        Services.SetNext("/pay/gateway/alipay/app/create", ServiceAnswer.Data(new { sign = "do-not-tell", orderNo = "seen", notifyUrl = "u", orderInfo = "i" }));
        new PaymentService().GetAlipayOrder("7", Game, "1001", "", "", "1", "{}", Payload, (error, number, _, _) => heard.Add(number));
        Assert.Equal("seen", Answer());

        var log = string.Concat(Directory.GetFiles(account.Kernel.Stage.DataFolder + "/files/sdk-log").Select(File.ReadAllText));
        Assert.Contains("seen", log);
        Assert.All(events.Append(log), text => Assert.DoesNotContain("do-not-tell", text));
    }

    private sealed class Listener(List<string> heard) : SubscriptionNotifiedListener, SubscriptionAvailableListener
    {
        public void OnResult(ORNError error, NotifySubscriptionResult result, RequestRetryProfile? requestRetryProfile) =>
            heard.Add($"{error.GetReadableUniqueCode()} {result.State} {result.UserId} " + (requestRetryProfile is { } retry ? $"{retry.IsRetryable} {retry.RetryInterval}" : ""));

        public void OnResult(ORNError error, bool isSubscribed, RequestRetryProfile? requestRetryProfile) => heard.Add($"{error.GetReadableUniqueCode()} {isSubscribed}");
    }
}
