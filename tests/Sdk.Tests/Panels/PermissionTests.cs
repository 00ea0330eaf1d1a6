using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Sdk.Panels;
using Brimhold.Sdk.Tests.Foundation.Ui;
using ORN.Base.Foundation.UI.Framework;
using Xunit;

namespace Brimhold.Sdk.Tests.Panels;

public sealed class PermissionTests : IDisposable, ORNOnRequestPermissionResultListener, ORNBehaviourLifeCycleInterface
{
    private const string First = "RationaleForShowSystemPermissionDialog", Second = "RationaleForGoSystemPermissionSettingsDialog";
    private const string Refuse = "ErrorTipDialog.Left", Allow = "ErrorTipDialog.Right";

    private readonly List<string> heard = [];
    private readonly ORNPlatformToolsImpl tools = new();
    private PanelStage stage = new();

    public void Dispose() => stage.Dispose();

    void ORNOnRequestPermissionResultListener.OnPermissionGranted() => heard.Add("granted");
    void ORNOnRequestPermissionResultListener.OnPermissionDenied() => heard.Add("denied");
    void ORNOnRequestPermissionResultListener.OnPermissionDeniedAndNoAsked() => heard.Add("denied for good");
    void ORNOnRequestPermissionResultListener.OnGotoPermissionSettingPage() => heard.Add("settings");
    void ORNBehaviourLifeCycleInterface.OnPrepared() { }
    void ORNBehaviourLifeCycleInterface.OnShow() => heard.Add("shown");
    void ORNBehaviourLifeCycleInterface.OnDismiss() => heard.Add("gone");

    /// <summary>Asks, and answers each dialog by two quick taps on a button.</summary>
    private string Ask(params string[] taps)
    {
        Open();
        foreach (var name in taps)
        {
            stage.Picture(name + "-" + Screen.Width + ORNBaseBehaviour.GetCurrentLanguage());
            var button = PanelStage.Find(name)!.GetComponent<Button>()!;
            button.Clicked.Raise();
            button.Clicked.Raise();
            stage.Seconds(0.5f);
        }
        stage.Ui.Stage.Until(() => heard.Count > 0 && heard[^1] is not ("shown" or "gone"));
        return string.Join(", ", heard);
    }

    private void Open()
    {
        heard.Clear();
        tools.ShowRequestPostNotificationsPermissionUI(this);
        stage.Seconds(0.5f);
    }

    [Theory]
    [InlineData("en", 720, 1280, false)]
    [InlineData("ar", 1280, 720, false)]
    [InlineData("ar", 720, 1280, true)]
    [InlineData("en", 1280, 720, true)]
    public void TheSystemAsksTwiceThenOnlyItsSettingsHelp(string language, int width, int height, bool isGames)
    {
        stage.Dispose();
        stage = new PanelStage(language, width, height);
        if (isGames)
            tools.SetDelegate(new Game(this));
        var shown = isGames ? "shown, gone, " : "";
        Assert.Equal(shown + "denied", Ask(First + ".Left"));
        Assert.Equal(shown + "denied", Ask(First + ".Right", Refuse));
        Assert.Equal(shown + "denied for good", Ask(First + ".Right", Refuse));
        Assert.Equal(shown + shown + "denied for good", Ask(First + ".Right", Second + ".Left"));
        Assert.False(tools.HasPostNotificationsPermission());
        Assert.Equal(shown + shown + "settings", Ask(First + ".Right", Second + ".Right", Allow));
        Assert.Equal("granted", Ask());
    }

    /// <summary>Closed by the back key it answers, too. A dialog without clips goes at once.</summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void GoingBackIsARefusal(bool hasClips)
    {
        var game = new Game(this);
        tools.SetDelegate(game);
        if (!hasClips)
            EngineObject.DestroyNow(game.First.GetComponentsInChildren<Animator>(true)[0]);
        Open();
        var dialog = GameObject.FindAll<ORNShowSystemPermissionDialogPanelBehaviour>()[0];
        dialog.Close();
        dialog.Close();
        Assert.Equal(hasClips, game.First.ActiveSelf);
        stage.Seconds(0.5f);
        Assert.Equal(["shown", "gone", "denied"], heard);
        Assert.False(game.First.ActiveSelf);
    }

    [Fact]
    public void ADialogThatCannotBeShownIsARefusal()
    {
        tools.SetDelegate(null);
        Assert.Equal("denied", Ask());
    }

    private sealed class Game(PermissionTests test) : ORNRequestPermissionUIDelegate
    {
        public GameObject First { get; } = Place(PermissionTests.First);

        private GameObject Second { get; } = Place(PermissionTests.Second);

        public override ORNRequestPermissionUIGameObjects? WillSetupUIGameObjects() => new(First, Second);
        public override void DidSetUpShowSystemPermissionDialogPanelObject(ORNShowSystemPermissionDialogPanelBehaviour panel) => panel.SetLifeCycle(test);
        public override void DidSetUpGotoSystemPermissionSettingsPanelObject(ORNGotoSystemPermissionSettingsPanelBehaviour panel) => panel.SetLifeCycle(test);

        private static GameObject Place(string name)
        {
            var made = EngineObject.Copy(BuiltIn.Load<GameObject>($"ORNSDK/Prefabs/AndroidPermission/{name}YellowG")!, GameObject.Find("Canvas")!.Transform);
            made.Transform.SetAsFirstSibling();
            return made;
        }
    }
}
