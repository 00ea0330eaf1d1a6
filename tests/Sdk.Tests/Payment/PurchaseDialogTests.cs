using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using Xunit;

namespace Brimhold.Sdk.Tests.Payment;

public sealed class PurchaseDialogTests
{
    /// <summary>A game's panel may lie hidden in the scene, so that it wakes up only when it is shown.</summary>
    [Fact]
    public void EachQuestionIsAnsweredOnceAlsoWhenAnotherFollowsOrThePanelGoes()
    {
        using var stage = new Stage();
        var panel = new GameObject("Panel");
        panel.SetActive(false);
        Add<Text>(panel, "ORN.ProductName");
        Add<Text>(panel, "ORN.Price");
        var cancel = Add<Button>(panel, "ORN.Cancel");
        var ok = Add<Button>(panel, "ORN.PurchaseDialog.OK");
        var dialog = panel.AddComponent<ORNMockPurchaseDialog>();
        var heard = new List<string>();

        Ask("pouch");
        Assert.Equal("pouch", panel.GetComponentInChildren<Text>()!.text);
        Ask("chest");
        ok.Clicked.Raise();
        ok.Clicked.Raise();
        Assert.False(panel.ActiveSelf);
        Ask("beams");
        cancel.Clicked.Raise();
        Ask("grain");
        EngineObject.DestroyNow(panel);
        Assert.Equal(["pouch: no", "chest: yes", "beams: no", "grain: no"], heard);

        void Ask(string item)
        {
            dialog.Show(item, "￥6", () => heard.Add(item + ": yes"), () => heard.Add(item + ": no"));
            Assert.True(panel.ActiveSelf);
            stage.Frame();
        }
    }

    [Fact]
    public void WhileTheGameIsBeingReviewedThePriceIsInItsOwnCurrency()
    {
        using var stage = new Stage();
        var panel = new GameObject("Panel");
        var price = Add<Text>(panel, "ORN.Price");
        var payment = new MockGeneralPayment(new());
        payment.SetPurchaseDialog(panel.AddComponent<ORNMockPurchaseDialog>());
        payment.ShowPanel("7", new ORNGameItem { ID = "1001", priceCfg = new() { ["USD"] = "0.99", ["RMB"] = "6" } }, "", null);
        Assert.Equal("￥6", price.text);
    }

    private static T Add<T>(GameObject panel, string name) where T : Component
    {
        var part = new GameObject(name, typeof(RectTransform));
        part.Transform.SetParent(panel.Transform, false);
        return part.AddComponent<T>();
    }
}
