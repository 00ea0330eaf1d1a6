using System;
using System.IO;
using Brimhold.Engine;
using Brimhold.Game.ScriptApi;
using Brimhold.Game.Startup;
using Brimhold.Pack;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Brimhold.Toolkit.Ui;
using LiteDB;
using Quarn.Modular.Database;
using Quarn.Modular.Ioc;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;
using Xunit;

namespace Brimhold.Game.Tests.Startup;

public sealed class StartTests(PackedSample sample) : IClassFixture<PackedSample>
{
    [Fact]
    public void ThePlayerCanReturnToTheLoginScreenAgainAndAgain()
    {
        using var stage = new StartStage(sample);
        using var log = new LogLines();
        stage.WaitForLoginScreen();
        var settled = long.MaxValue;
        for (var round = 1; round <= 20; round++)
        {
            GameHelper.ReturnLoginScene();
            stage.Frame();
            stage.WaitForLoginScreen();
            stage.Frame(round % 2 * 10); // also while modules of the game are still being started
            for (var look = 0; round == 6 && look < 5; look++)
            {
                stage.Frame(20);
                settled = Math.Min(settled, MemoryInUse());
            }
        }
        // What another thread is just unpacking, such as the login screen's pictures, goes again.
        stage.WaitFor(() => MemoryInUse() < settled * 1.02 + 200_000, $"no more memory to be in use than the {settled} bytes after 6 rounds");
        Assert.Empty(log.Errors);
    }

    [Fact]
    public void TheStartSceneHasWhatScriptsAskFor()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        LuaHelper.GetUISceneSize(10, out var width, out var height);
        Assert.Equal((float)Screen.Width / Screen.Height, width / height, 0.01f);
        LuaHelper.BattleEngineConfigInit();
        Assert.True(Directory.Exists(Folders.PersistentData + "/config"));
        Assert.NotEqual("", GraphicQualitySetting.GetCPU());
    }

    /// <summary>A new client has forgotten which words are in use, but not the player's choice.</summary>
    [Fact]
    public void AChosenLanguageLastsThroughAnUpdateOfTheClient()
    {
        using var stage = new StartStage(sample);
        Global.DeviceLangType = LangType.CN;
        stage.WaitForLoginScreen();
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitForLoginScreen();
        Assert.Equal("localize-cn", IoCRepository.Instance.Get<IResPackService>()!.GetEnableResPackNameByType(UpdateConfig.RES_PACK_LOCALIZE_MODULE_NAME));
        Assert.Contains(LocalizationTable.GetLocalizationText(1)!, letter => letter > 0x2E7F);
    }

    [Fact]
    public void AnAbsentRealmIsToldAndTheGameStartsOnceItIsThere()
    {
        using var stage = new StartStage(sample, withRealm: false);
        stage.WaitFor(() => StartStage.Label("Try again") != null, "the question whether to try again");
        stage.StartRealm();
        stage.Touch("Try again");
        stage.WaitForLoginScreen();
    }

    [Fact]
    public void AnUpdateIsOfferedDownloadedAndShown()
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing);
        File.WriteAllText($"{changing.Content}/start/Notice.txt", "new"); // in the bundle of the update's own screen
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        stage.WaitFor(() => StartStage.Find("MsgBox"), "the offer");
        Assert.Contains("MB must be downloaded", StartStage.Find("MsgBox/Box/Message")!.GetComponent<Text>()!.text);
        StartStage.Click("MsgBox/Box/OK");
        stage.WaitForLoginScreen();
        Assert.Equal("Aye", LocalizationTable.GetLocalizationText(1));
        string? notice = null;
        ResPreLoader.goLoader.LoadTextAsset("Notice", asset => notice = asset?.Text, (int)ResourceLoadMethod.Sync);
        Assert.Equal("new", notice);
    }

    [Fact]
    public void AReleaseThatIsTakenBackWhileItIsInstalledLeavesNothingBehind()
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing);
        var configuration = $"{changing.Published}/{Publisher.ConfigurationFile}";
        var before = File.ReadAllBytes(configuration);
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        stage.Touch("Download");
        stage.WaitForLoginScreen();
        Assert.Equal("Aye", LocalizationTable.GetLocalizationText(1));

        // As if the program had been killed before the end was noted. The realm never offered what the client was delivered with.
        UserDataManager.DeleteKey(UpdateConfig.RES_VERSION_KEY);
        UpdateScene.IsHotUpdateing = true;
        File.WriteAllBytes(configuration, before);
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitForLoginScreen();
        Assert.NotEqual("Aye", LocalizationTable.GetLocalizationText(1));
        Assert.False(UpdateScene.IsHotUpdateing);
    }

    [Fact]
    public void TheStartHasItsWordsWhileNewOnesAreStillToCome()
    {
        using var changing = new PackedSample();
        var release = File.ReadAllText($"{changing.Content}/release.json");
        File.WriteAllText($"{changing.Content}/release.json", release.Insert(release.IndexOf('{') + 1, "\"laterPacks\": [\"localize-en\"],"));
        using var stage = new StartStage(changing);
        File.WriteAllText($"{changing.Content}/start/Notice.txt", "new");
        changing.Release("start/words/en/prefabTextConfig.txt", "1 | Aye");
        stage.Server.Faults.Add(RealmFault.Refuse, "words.bundle");
        stage.Touch("Download");
        stage.WaitForLoginScreen();

        stage.Server.Faults.Add(RealmFault.Short, "applicationConfig", 1);
        GameHelper.ReturnLoginScene();
        stage.Frame();
        stage.WaitFor(() => Array.Exists(GameObject.FindAll<Text>(), t => t.text.Contains("is damaged")), "words that the template doesn't have");
        stage.Touch("Try again");
        stage.WaitForLoginScreen();
    }

    [Fact]
    public void AReleaseWhoseScriptsFailIsToldAndCanBeReplaced()
    {
        using var changing = new PackedSample();
        using var stage = new StartStage(changing);
        var main = File.ReadAllText($"{changing.Content}/scripts/main.lua");
        changing.Release("scripts/main.lua", "error('unfinished')");
        stage.WaitFor(() => StartStage.Find("MsgBox"), "the offer");
        StartStage.Click("MsgBox/Box/OK");
        stage.WaitFor(() => StartStage.Find("SysMsgPopUI"), "the message");

        changing.Release("scripts/main.lua", main);
        StartStage.Click("SysMsgPopUI/Box/OK");
        stage.WaitForLoginScreen();
    }

    [Theory]
    [InlineData("start.bundle")]
    [InlineData("shader.bundle")]
    public void MissingFilesAreToldInsteadOfWaitingForEver(string file)
    {
        using var stage = new StartStage(sample, missing: file);
        stage.WaitFor(() => StartStage.Find("SysMsgPopUI"), "the message");
        Assert.Contains("missing", StartStage.Find("Message")!.GetComponent<Text>()!.text);
        File.Copy($"{sample.Client}/Android/{file}", $"{stage.Content}/Android/{file}");
        StartStage.Click("OK");
        stage.WaitForLoginScreen();
    }

    [Fact]
    public void ARecordThatCannotBeReadIsToldAndRepaired()
    {
        using var stage = new StartStage(sample);
        stage.WaitForLoginScreen();
        IoCRepository.Instance.Get<IDatabaseService>()!.InsertData(new BsonDocument { ["name"] = "a.bundle", ["size"] = "many" }, "assetsFileMgr");
        GameHelper.ReturnLoginScene();
        stage.WaitFor(() => StartStage.Find("SysMsgPopUI"), "the message");
        stage.Frame(60);
        Assert.False(UpdateScene.IsCreated());
        stage.Touch("Repair");
        stage.WaitForLoginScreen();
    }

    private static long MemoryInUse()
    {
        for (var i = 0; i < 3; i++)
        {
            GC.Collect();
            GC.WaitForPendingFinalizers();
        }
        return GC.GetTotalMemory(true);
    }
}
