using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Agreement;
using Brimhold.Sdk.Payment;
using Brimhold.Toolkit.Script;
using Plateform;
using Script.Game.Helpers;
using Xunit;

namespace Brimhold.Game.Tests.Platform;

/// <summary>What the scripts read of the shop, and which purchases go where.</summary>
public sealed class ShopTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly LuaHost lua = new();

    public void Dispose()
    {
        LuaEventMgr.Instance.RemoveAllListeners();
        GameUserInfoHelper.ShareInstance().Reset();
        ViewUtil.SetShowToast(null);
        lua.Dispose();
        stage.Dispose();
    }

    private sealed class Price(string text) : IORNGameItemPriceTag, IORNGameItemRawPrice
    {
        private string? currency = "USD";

        public string GetText() => text + currency;
        public void SetCurrency(string? currency) => this.currency = currency;
        public string GetCurrency() => "EUR";
        public double GetAmount() => 4.99;
    }

    [Fact]
    public void ItemsHaveTheFormThatScriptsRead()
    {
        var gems = new ORNGameItem { ID = "7", title = "Gems", point = 60, type = 1, category = 2, creditRate = 1.5, priceUSD = 4.99 };
        (gems.GetPricing().inStorePrice, gems.GetPricing().inStorePriceTag) = (new Price(""), new Price("4,99 "));
        var pass = new ORNGameItem { ID = "8", title = "Pass", type = 2 };
        pass.GetPricing().inStorePriceTag = new Price("9,99 ");
        PlatformPaymentHelper.ForgetLocalCurrency();
        PlatformPaymentHelper.SetGameItems([gems, pass]);
        PlatformPaymentHelper.SetGameItems([]); // keeps the former
        Assert.Equal("EUR", PlatformPaymentHelper.LocalCurrency);
        string Rest(string sc, string amount, string text, string usd) =>
            $"\"sc_id\":\"\"\"pc_credit_rate\":\"{sc}\"\"pc_amount\":\"{amount}\"\"priceText\":\"{text}\"\"price_usd\":\"{usd}\"\"promotionAvailable\":\"False\""
            + "\"promotionPriceText\":\"\"\"promotionNumberOfUnits\":\"0\"\"promotionUnit\":\"0\"";
        Assert.Equal(
            [
                "[", "{",
                "\"pc_id\":\"7\"\"pc_name\":\"Gems\"\"pc_point\":60\"pc_free_point\":0\"pc_type\":1\"pc_category\":2\"pc_flag\":0" + Rest("1.5", "4.99", "4,99 USD", "4.99") + "},",
                "{",
                "\"pc_id\":\"8\"\"pc_name\":\"Pass\"\"pc_point\":0\"pc_free_point\":0\"pc_type\":2\"pc_category\":0\"pc_flag\":0" + Rest("0", "-1", "9,99 USD", "0") + "}",
                "]", "",
            ],
            PlateformInterface.GetShopItemJsonStr().Split(Environment.NewLine));
    }

    [Fact]
    public void PurchasesNeedACharacterAndGoToItsServer()
    {
        List<string> told = [];
        ViewUtil.SetShowToast(told.Add);
        PlatformPaymentHelper.SetGameItems([new ORNGameItem { ID = "7", type = 1 }]);
        Register(LuaEventDefine.LUA_GetTivPurchseMessage, "function(code) return 'text ' .. code .. ' ' end");
        PlateformInterface.BuyGameItem(5, 1, 0);
        PlateformInterface.BuyGameItem(7, 1, 0);
        Assert.Null(PlatformPaymentHelper.GetPaymentPayload(0));
        Register(LuaEventDefine.LUA_GetUserIdAndServerId, "function() server = (server or 2) + 1 return 77, server, 'Elira' end");
        PlateformInterface.BuyGameItem(7, 1, 0); // the shop hasn't started
        Assert.Equal(["text 2 ", "text 71 155", "text 1 "], told);

        var payload = PlatformPaymentHelper.GetPaymentPayload(5)!;
        lua.Run("server = 7", "test"); // he moves on
        var later = PlatformPaymentHelper.GetPaymentPayload(0)!;
        Assert.Equal(("77", 8), (later.GetCharId(), later.GetServerId()));
        Assert.Equal("5", payload.GetVaules()["targetUserId"]);
        Assert.Empty(later.GetVaules());
    }

    [Fact]
    public void AgreementsAreListedByNameAddressAndKind() => Assert.Equal("Terms,a,1,Privacy,b,2,", AgreementSigningHelper.ToText(
    [
        new ORNAgreement { LocalizedName = "Terms", URL = "a", Type = 1 },
        new ORNAgreement { LocalizedName = "Privacy", URL = "b", Type = 2 },
        new ORNAgreement { LocalizedName = "Other", URL = "c", Type = 4 },
    ]));

    private void Register(LuaEventDefine number, string function) =>
        LuaEventMgr.Instance.RegisterFunc((int)number, (LuaFunction)lua.Run("return " + function, "test")[0]!);
}
