using System;
using System.Linq;
using Brimhold.Sdk.Payment;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Core;
using ORN.Core.Configuration;
using ORN.Core.Error;
using ORN.Core.VO;
using ORN.Foundation.Helpers;
using ORN.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

/// <summary>For whom a purchase is, and how that is remembered until its goods have come.</summary>
public sealed class OrderTests : IDisposable
{
    private readonly PanelStage stage = new("en");
    private readonly ORNConfiguration configuration = new() { GameId = "game" };

    public void Dispose() => stage.Dispose();

    [Fact]
    public void ThePayloadNamesThePlayerAndTheGamesValuesCantReplaceThat()
    {
        const string Nobody = """{"u_id":"7","server_id":0,"cha_id":null,"game_item_id":null,"pm_type":"1","rmid":null}""";
        Assert.Equal(Nobody, new DefaultPayloadMaker("7", ORNIAPPurchase.InApp, configuration).InStorePayload());
        configuration.GameDelegate = new Game();
        Assert.Equal("""{"u_id":"7","server_id":3,"cha_id":"c 1","game_item_id":null,"pm_type":"5","rmid":"r"}""",
            IAPPayload.GenerateInAppItemPayload(configuration, "7", IAPPayload.OrderType.FraudRepay, "r", null));

        var custom = new ORNPaymentPayload("c2", 4);
        custom.SetValue("a", "b c");
        custom.SetValue("ip", "ignored");
        custom.SetValue("empty", "");
        const string Own = """{"u_id":"7","server_id":4,"cha_id":"c2","game_item_id":null,"pm_type":"1","rmid":null,"a":"b c"}""";
        var context = new PurchaseContext("trace", new ORNGameItem { ID = "9", type = 2 }, 1, "7", null, custom, configuration, null);
        Assert.Equal(Own, context.StandardPayload());
        Assert.Equal($$"""{"u_id":"7","game_id":"game","payload":"{{Own.Replace("\"", "\\\"")}}"}""", context.InStorePayload());
        custom.SetValue("u_id", "8");
        custom.SetValue("z", "later");
        Assert.Equal(Own, context.StandardPayload());

        var heard = ORNPaymentPayload.ToObject("""{"server_id":3,"cha_id":"c1","ip":"x","vip":2.5,"extra_id":null}""")!;
        Assert.Equal(("c1", 3, "x", ""), (heard.GetCharId(), heard.GetServerId(), heard.IP, heard.ExtraId));
        Assert.Equal("ip:x vip:2.5 extra_id:", string.Join(' ', heard.GetVaules().Select(pair => $"{pair.Key}:{pair.Value}")));
        Assert.Null(ORNPaymentPayload.ToObject("nonsense"));
    }

    [Fact]
    public void AnOrderIsRememberedEncipheredButNoneWithoutAnId()
    {
        var payload = new DefaultPayloadMaker("7", ORNIAPPurchase.InApp, new() { GameDelegate = new Game() }).StandardPayload();
        var storage = new IAPStorage();
        storage.CachePurchaseInfo(new PurchaseInfoCache("o1", "7", "game", payload));
        storage.CachePurchaseInfo(new PurchaseInfoCache("", "7", "game", payload));
        storage.SetFlag(IAPStorage.CommittedKeyPrefix + "o1", true);
        storage.SetFlag(IAPStorage.CommittedKeyPrefix, true);
        var known = new IAPStorage().GetUserIdOfPurchaseInfo("o1")!;
        Assert.Equal(("7", "game", payload, 3, "c 1"), (known.userId, known.gameId, known.payload, known.serverId, known.chaId));
        Assert.DoesNotContain("u_id", KeychainHelper.Read(IAPStorage.PayloadKeyPrefix + "o1"));
        Assert.Null(storage.GetUserIdOfPurchaseInfo(""));
        Assert.Null(storage.GetUserIdOfPurchaseInfo("o2"));
        Assert.Equal((true, false), (storage.ReadFlag(IAPStorage.CommittedKeyPrefix + "o1"), storage.ReadFlag(IAPStorage.CommittedKeyPrefix)));

        // Kept in the clear, and under the key's old form.
        LocalStorage.WriteString(LocalStorage.ConversionKey(IAPStorage.PayloadKeyPrefix + "o3"), """{"user_id":"8","payload":"{\"payload\":{\"server_id\":5}}"}""");
        Assert.Equal(("8", "", 5), (storage.GetUserIdOfPurchaseInfo("o3")!.userId, storage.GetUserIdOfPurchaseInfo("o3")!.gameId, storage.GetUserIdOfPurchaseInfo("o3")!.serverId));
        KeychainHelper.Delete(IAPStorage.PayloadKeyPrefix + "o3");
        Assert.Null(storage.GetUserIdOfPurchaseInfo("o3"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhatTheGameThrowsDoesntReachThePurchase(bool errorsAreThrownOn)
    {
        ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES = errorsAreThrownOn;
        try
        {
            var game = new BadListener();
            var purchase = new ORNIAPPurchase();
            new ORNPurchaseListenerProxy(game).OnORNPurchaseSuccess(default, purchase, new ORNPurchaseResult(), null);
            new ORNPurchaseOptionalListenerProxy(game).OnORNPurchaseRedeliveryFinished(default, purchase, new ORNPurchaseResult(), null);
            new ORNPurchaseOptionalListenerProxy(null).OnORNPurchaseRedeliveryFailed(ORNError.NoneError(), default, default, purchase, null);
            Assert.Equal(2, game.Calls);
        }
        finally
        {
            ORNSDKRunningTimeConfig.ERROR_LOG_DOWNGRADES = false;
        }
    }

    private sealed class Game : ORNGameDelegate
    {
        public ORNGameCharacter GetGameCharacter() => new("c 1");
        public ORNGameServer GetGameServer() => new(3);
    }

    private sealed class BadListener : ORNPurchaseListener, IORNPurchaseOptionalListener
    {
        public int Calls { get; private set; }

        public void OnORNPurchaseSuccess(ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) => Fail();
        public void OnORNPurchaseRedeliveryFinished(ORNIAPTransactionHandleType handleType, ORNIAPPurchase purchase, ORNPurchaseResult result, ORNPaymentPayload? paymentPayload) => Fail();
        public void OnORNPurchaseRedeliveryFailed(ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) => Fail();
        public void OnORNPurchaseFailed(ORNError error, ORNIAPTransactionHandleType handleType, ORNPurchaseFailureType type, ORNIAPPurchase? purchase, ORNPaymentPayload? paymentPayload) => Fail();
        public void OnORNPurchaseCanceled() => Fail();
        public void OnORNPurchaseFailedDueToThePendingPurchaseOfTheSameItem(ORNError error, ORNGameItem? currentGameItem, ORNPaymentPayload? paymentPayload) => Fail();

        public void OnORNAquirePurchaseRestrictionAction(
            ORNPurchaseRestrictionRuleImposedOn restrictionRuleImposedOn, ORN.Core.UI.ORNUIGeneralAction? showRestrictionAction, ORNPaymentPayload? paymentPayload) => Fail();

        private void Fail()
        {
            Calls++;
            throw new InvalidOperationException("on the game's side");
        }
    }
}
