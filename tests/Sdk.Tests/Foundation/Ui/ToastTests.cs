using Brimhold.Engine;
using ORN.Foundation.Wrappers.Helpers;
using Xunit;

namespace Brimhold.Sdk.Tests.Foundation.Ui;

public class ToastTests
{
    [Fact]
    public void AMessageTakesThePlaceOfTheOneBeforeAndFades()
    {
        using var stage = new PanelStage();
        ToastHelper.ShowToast("one");
        stage.Seconds(1);
        ToastHelper.ShowToast("two");
        stage.Seconds(1.5f);
        Assert.Equal("two", PanelStage.Find("Toast(Clone)")!.GetComponentInChildren<Text>()!.text);
        stage.Seconds(1);
        Assert.Null(PanelStage.Find("Toast(Clone)"));
        ToastHelper.ShowToast("three");
        stage.Seconds(0.5f);
        Assert.Equal("three", PanelStage.Find("Toast(Clone)")!.GetComponentInChildren<Text>()!.text);
        foreach (var sentence in new[] { "If you have paid, your goods will still arrive; please don't pay again.", "如果您已付款，货物会自动送到，请勿重复付款。" })
        {
            ToastHelper.ShowToast(sentence);
            stage.Seconds(3.5f); // there is time to read it
            Assert.NotNull(PanelStage.Find("Toast(Clone)"));
            stage.Seconds(2.5f);
            Assert.Null(PanelStage.Find("Toast(Clone)"));
        }
    }

    [Fact]
    public void ItLiesOnAScreenThatCanBeSeen()
    {
        using var stage = new Stage();
        var toasts = new ToastHelperEditor();
        toasts.ShowToast("alone");
        Assert.Equal("vexa_ui_canvas", Toast().Transform.Parent!.Name);
        stage.Frame(130);
        Assert.Null(GameObject.Find("vexa_ui_canvas"));

        var screen = UiStage.MakeCanvas("Screen", null);
        UiStage.MakeCanvas("Widget", screen.Transform);
        screen.Transform.GetChild(0).SetAsFirstSibling();
        toasts.ShowToast("on the screen");
        Assert.Equal("Screen", Toast().Transform.Parent!.Name);
        screen.GameObject.SetActive(false);
        toasts.ShowToast("still to be seen");
        Assert.Equal("vexa_ui_canvas", Toast().Transform.Parent!.Name);
        Assert.Equal("still to be seen", Toast().GetComponentInChildren<Text>()!.text);
        Assert.Equal(0, screen.Transform.GetChild(0).ChildCount);
        Assert.Equal(1, screen.Transform.ChildCount);

        static GameObject Toast() => GameObject.Find("vexa_toast_panel")!;
    }
}
