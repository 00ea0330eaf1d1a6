using System.Linq;
using Brimhold.Engine;
using Brimhold.Sdk.Payment;
using ORN.Core.Components;
using ORN.Core.Components.Session;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

/// <summary>A developer before the panel that takes the place of other platforms and of the store.</summary>
public class MockTests
{
    private static GameObject Make(Transform? parent, string name, params GameObject[] children)
    {
        var made = new GameObject(name, typeof(RectTransform));
        made.Transform.SetParent(parent, false);
        foreach (var child in children)
            child.Transform.SetParent(made.Transform, false);
        return made;
    }

    private static GameObject Part<T>(string name) where T : Component => new(name, typeof(RectTransform), typeof(T));

    private static GameObject MakePanel() => Make(null, "Panel", Make(null, "DevTip"), Make(null, "Loading"),
        Make(null, "VirtualPlatformAccounts", Part<Text>("Type"), Part<Dropdown>("VirtualPlatformAccounts"), Part<Button>("OK"), Part<Button>("Close")),
        Make(null, "MockPayment", Part<Text>("ItemInfo"), Part<Dropdown>("MockSences"), Part<Button>("PayItem"), Part<Button>("Close")));

    private static void Click(GameObject panel, string path) => panel.Transform.Find(path)!.GetComponent<Button>()!.Clicked.Raise();

    [Fact]
    public void ARequestForATestAccountGetsOneAnswer()
    {
        using var stage = new PlayingStage();
        ComponentManager.ServiceCmpt().OnMetaLoaded(stage.Services.Configuration.Meta.ToJsonString());
        var panel = MakePanel();
        var mocker = stage.Kungfu.GetPreparedModuleMocker();
        Assert.Equal("0 none", Pick(null));

        mocker = new(panel);
        Assert.Equal("0 none", Pick("Close"));
        Assert.False(panel.ActiveSelf);
        Assert.Matches("^0 \\w+\\..+", Pick("OK"));
        Assert.Equal("Facebook 登录", panel.Transform.Find("VirtualPlatformAccounts/Type")!.GetComponent<Text>()!.text);
        Assert.Equal("DevTip", Assert.Single(Enumerable.Range(0, panel.Transform.ChildCount).Select(i => panel.Transform.GetChild(i).GameObject), child => child.ActiveSelf).Name);

        string Pick(string? button) => stage.Ask(told =>
        {
            mocker.GetVirtualPlatformAccountShower().GetVirtualPlatformToken(ORNLoginType.Facebook.Name, (error, token) => told($"{error.GetCode()} {token ?? "none"}"));
            if (button == null)
                return;
            stage.Until(() => panel.Transform.Find("VirtualPlatformAccounts")!.GameObject.ActiveInHierarchy);
            Click(panel, "VirtualPlatformAccounts/" + button);
        });
    }

    [Fact]
    public void APurchaseEndsAsTheDeveloperWants()
    {
        using var stage = new PlayingStage();
        var panel = MakePanel();
        var store = new Brimhold.Sdk.Services.ORNModuleMocker(panel).MockPaymentMonoBehaviour!;
        var heard = "";
        foreach (var (choice, button) in new[] { (2, "PayItem"), (0, "PayItem"), (4, "PayItem"), (1, "Close") })
        {
            store.Show(new ORNGameItem { ID = "7", title = "Hat", priceCfg = new() { ["USD"] = "1" } }, Say("limit"), Say("repeat"), Say("paid"), Say("store"), Say("gateway"), Say("no"));
            var list = panel.Transform.Find("MockPayment/MockSences")!.GetComponent<Dropdown>()!;
            list.Options = [.. Enumerable.Range(0, 5).Select(_ => new DropdownOption())];
            list.Value = choice;
            Click(panel, "MockPayment/" + button);
            Assert.False(panel.ActiveSelf);
        }
        Assert.Equal("gateway paid repeat no ", heard);

        System.Action Say(string text) => () => heard += text + " ";
    }
}
