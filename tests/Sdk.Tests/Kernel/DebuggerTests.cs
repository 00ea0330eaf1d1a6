using System;
using System.IO;
using System.Linq;
using System.Reflection;
using System.Threading;
using Brimhold.Engine;
using Brimhold.Realm.Services;
using Newtonsoft.Json.Linq;
using ORN.Core;
using ORN.Debugger;
using ORN.Debugger.UI;
using ORN.Foundation.Log.Wrapper;
using Xunit;

namespace Brimhold.Sdk.Tests.Kernel;

public sealed class DebuggerTests : IDisposable
{
    private readonly KernelStage stage = new();

    public void Dispose()
    {
        // In a program the log stays on.
        ((ILogHelper)typeof(LogHelper).GetField("helper", BindingFlags.NonPublic | BindingFlags.Static)!.GetValue(null)!).Init("0", "");
        stage.Dispose();
        ORNSDKRunningTimeConfig.DEBUG_MODE = ORNSDKRunningTimeConfig.ENABLE_LOG = ORNSDKRunningTimeConfig.PAYMENT_ITEMS_LOG = false;
    }

    private static GameObject? Find(string name) => GameObject.Find(name);

    private static void Press(string name) => Find(name)!.GetComponent<Button>()!.Clicked.Raise();

    private void Open()
    {
        DORNGlobalGameObject.Open();
        stage.Stage.Frame(2);
        Press("FloaterPanel.Button");
        stage.Stage.Frame(3);
    }

    [Fact]
    public void TheFloatingButtonOpensWhatTheSDKKnowsWithoutItsKeys()
    {
        Open();
        Assert.NotNull(Find("Content.DisablePanel"));
        Assert.Null(Find("Content.BaseInfoPanel"));
        Press("Header.CloseButton");
        stage.Initialize();
        for (var i = 0; i < 2; i++)
        {
            Press("FloaterPanel.Button");
            stage.Stage.Frame(3);
            string[] values = [.. Find("Content.BaseInfoPanel")!.GetComponentsInChildren<Text>().Select(text => text.text)];
            Assert.Contains(SampleGame.Id, values);
            stage.Stage.Until(() => Find("Content.BaseInfoPanel")!.GetComponentsInChildren<Text>().Any(text => text.text == "NO"));
            Press("Menu.Button.ConfToml");
            stage.Stage.Frame();
            var settings = Find("TextInfoPanel.Content.Text")!.GetComponent<Text>()!.text;
            Assert.Contains("brimhold.example", settings);
            Assert.DoesNotContain(SampleGame.Key, settings);
            Press("Menu.Button.AppConf");
            Find("DORNMainPanel")!.GetComponent<DORNMainPanel>()!.SwitchContentInfo(7);
            Find("DORNMainPanel")!.GetComponent<DORNMainPanel>()!.RefreshUI();
            Assert.NotNull(Find("Content.AppConfPanel"));
            Press("Menu.Button.BaseInfo");
            Press("Header.CloseButton");
            Assert.Null(Find("DORNMainPanel"));
        }
    }

    /// <summary>A failed login is what one wants to read about, so nobody need have logged in.</summary>
    [Fact]
    public void TheLogArrivesWithTheConsoleInIt()
    {
        stage.Initialize();
        Open();
        EngineLog.Warn("The gate is stuck");
        var worker = new Thread(() => EngineLog.Write("A worker is tired"));
        worker.Start();
        worker.Join();
        stage.Stage.Frame(3);
        Press("Header.SendLogButton");
        Assert.False(Find("Header.SendLogButton")!.GetComponent<Button>()!.Interactable);
        stage.Stage.Until(() => !stage.Realm.Services.DebugRoom.Messages.IsEmpty);
        Assert.True(Find("Header.SendLogButton")!.GetComponent<Button>()!.Interactable);
        (var name, var file) = Assert.Single(stage.Realm.Services.Storage.Files);
        using var archive = new System.IO.Compression.ZipArchive(new MemoryStream(file));
        var log = new StreamReader(archive.Entries[0].Open()).ReadToEnd();
        Assert.Contains("The gate is stuck", log);
        Assert.Contains("A worker is tired", log);
        Assert.Contains($"Operation System      : {SystemInfo.OperatingSystem}", log);
        Assert.True(stage.Realm.Services.DebugRoom.Messages.TryDequeue(out var message));
        Assert.Contains(name, (string)JObject.Parse(message)["body"]!);
    }

    [Fact]
    public void WithTheDebugPlatformDownTheButtonCanBePressedAgain()
    {
        stage.Initialize();
        Open();
        KernelStage.Kill("*");
        for (var i = 0; i < 2; i++)
        {
            Press("Header.SendLogButton");
            stage.Stage.Until(() => Find("Header.SendLogButton")!.GetComponent<Button>()!.Interactable);
        }
        Assert.Empty(stage.Realm.Services.Storage.Files);
    }

    [Fact]
    public void AnArchiveThatIsGoneKeepsNoOtherFromBeingSent()
    {
        stage.Initialize();
        Open();
        var folder = Folders.PersistentData + "/sdk-log";
        File.WriteAllText(folder + "/log.1.zip", "earlier");
        File.CreateSymbolicLink(folder + "/log.2.zip", folder + "/gone");
        Press("Header.SendLogButton");
        stage.Stage.Until(() => !stage.Realm.Services.DebugRoom.Messages.IsEmpty);
        Assert.Equal(2, stage.Realm.Services.Storage.Files.Count);
    }

    [Fact]
    public void AttemptsGoOnWhileTheGamesTimeStandsStill()
    {
        Open();
        var isDone = false;
        Time.Scale = 0;
        try
        {
            DORNGlobalGameObject.ShareInstance()!.AddTimerTask(() => isDone = true, 0);
            stage.Stage.Until(() => isDone);
        }
        finally
        {
            Time.Scale = 1;
        }
    }

    [Theory]
    [InlineData(true, 5)]
    [InlineData(false, 8)]
    public void FactsStandInOneColumnOrInTwo(bool isPortrait, int cells)
    {
        var model = new DORNInfoPanelModel(isPortrait);
        model.AddGroupTitle("Group");
        for (var i = 0; i < 3; i++)
            model.AddKeyValue("key", "value", false);
        model.AddGroupEnd();
        Assert.Equal(cells, model.GetInfoList().Count);
    }
}
