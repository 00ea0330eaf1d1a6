/*
 * Plays the services behind an OpenUpdateScene and checks what the scene shows, calls and stores
 * at the steps they report. The constructor binds the fakes before it adds the scene; CheckVersion
 * and CheckAssets then lead the scene to a check and return the callback it handed over, which the
 * test calls in place of the service. Outcomes are read from the recorded calls, the message box,
 * the exit code and the static IsHotUpdateing. Address parameters and configuration are shared
 * too, so the constructor renews the former and Dispose empties the latter.
 */
using System;
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Plateform;
using Quarn.Modular.Update;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Startup;

/// <summary>What the scene asks and does at the steps that the services report.</summary>
public sealed class UpdateSceneTests : IDisposable
{
    private readonly Stage stage = new();
    private readonly Fake<IApplicationService> application = Fake<IApplicationService>.Bind();
    private readonly Fake<IAssetsCheckService> assets = Fake<IAssetsCheckService>.Bind();
    private readonly UpdateScene scene;

    public UpdateSceneTests()
    {
        Fake<IResPackService>.Bind();
        Fake<IAssetBundleService>.Bind();
        Fake<IAssetLocalHelper>.Bind();
        // Caching or switching an address changes this object, so a fresh one lets each test begin
        // with the first address.
        GameHelper.GameGenParam = new GameGenParamConfig { AppVerUrlAddress = "https://one.example", SubAppVerUrlAddress = "https://two.example" };
        scene = new GameObject("UpdateScene").AddComponent<OpenUpdateScene>();
        scene.MsgBox = new GameObject("Box");
        scene.MsgBox.SetActive(false);
        scene.ProFill = new GameObject("Bar").AddComponent<Image>();
    }

    public void Dispose()
    {
        EngineObject.DestroyNow(scene.GameObject);
        TivGameProperty.Instance.InitAppConfigInfo("{}");
        stage.Dispose();
    }

    /// <summary>Leads to the check of the content, which then reports the steps.</summary>
    private Action<UpdateEventType> CheckAssets(string launchPanel)
    {
        TivGameProperty.Instance.InitAppConfigInfo($$"""{ "LaunchPanel": { {{launchPanel}} } }""");
        // The scene needs a finished version check and some frames before it asks for the content;
        // Last then takes the newest request, whose second argument is the callback.
        CheckVersion()(UpdateEventType.APP_VER_CHECK_FINISH);
        stage.Frame(10);
        return (Action<UpdateEventType>)assets.Calls.Last(c => c.Name == "RunAssetsFileCheck").Arguments[1]!;
    }

    private Action<UpdateEventType> CheckVersion()
    {
        scene.OnTivAppConfigLoaded(null);
        stage.Frame(10);
        // Last throws when no version check was requested, so whoever takes the callback has
        // already tested the request.
        return (Action<UpdateEventType>)application.Calls.Last(c => c.Name == "RunAppVerCheck").Arguments[2]!;
    }

    private int Count(string call) => assets.Calls.Count(c => c.Name == call);

    [Fact]
    public void AnAddressFromTheScriptsLocksNobodyOut()
    {
        var param = GameHelper.GameGenParam!;
        param.CacheUrlAddress("new example");
        Assert.Equal("https://one.example", param.GetUrlAddress());
        param.CacheUrlAddress("https://gone.example");
        var tried = new List<string>();
        for (var i = 0; i < 4; i++, param.SwitchUrlAddress())
            tried.Add(param.GetUrlAddress()[8..]);
        Assert.Equal(["gone.example", "one.example", "two.example", "one.example"], tried);
    }

    [Theory]
    [InlineData(3000, "5000", false)]
    [InlineData(6000, "5000", true)]
    [InlineData(1, "abc", true)]
    public void OnlyLargeDownloadsAreAskedFor(long kilobytes, string silent, bool asked)
    {
        // The service answers in bytes, while the setting counts kilobytes: 3000 * 1024 =
        // 3,072,000 stays below the limit and loads silently, 6,144,000 is asked for. A setting
        // that is no number, like "abc", permits no silent download, so even one kilobyte brings
        // the question.
        assets.Answers["GetNeedUpdateAssetSize"] = kilobytes * 1024;
        var report = CheckAssets($"\"silentHotUpdateSize\": \"{silent}\"");
        report(UpdateEventType.ASSET_NEED_UPDATE);
        Assert.Equal((asked, asked ? 0 : 1), (scene.MsgBox!.ActiveSelf, Count("RunAssetsFileUpdate")));
        Assert.Equal(!asked, UpdateScene.IsHotUpdateing);
        scene.OnClickOK();
        Assert.True(UpdateScene.IsHotUpdateing);
    }

    [Theory]
    [InlineData("0.0.1", false, false)]
    [InlineData("0.0.1", true, true)] // a download that the player has begun must end
    [InlineData("9.0.0", false, true)]
    public void WhoDeclinesARequiredUpdateLeaves(string required, bool begun, bool leaves)
    {
        assets.Answers["GetNeedUpdateAssetSize"] = 5_000_000L;
        // A silent size of 0 makes sure of the question. Declining closes the box and goes on when
        // the required version is 0.0.1 and no download has begun; in the other two cases the
        // program ends with 0 and the box stays.
        var report = CheckAssets($"\"silentHotUpdateSize\": \"0\", \"hotUpdateVersion\": \"9.0.0\", \"hotForceUpdateVersion\": \"{required}\"");
        // Set when false as well, because the flag is static and may still be true from another
        // test.
        UpdateScene.IsHotUpdateing = begun;
        report(UpdateEventType.ASSET_NEED_UPDATE);
        Assert.True(scene.MsgBox!.ActiveSelf);
        scene.OnClickCancle();
        // The exit code of a running program is null, which compares as unequal to 0.
        Assert.Equal(leaves, stage.Host.ExitCode == 0);
        Assert.Equal(leaves, scene.MsgBox.ActiveSelf);
    }

    [Theory]
    [InlineData("""{ "LaunchPanel": { "hotUpdateVersion": "0.0.1", "hotForceUpdateVersion": "0.0.1" } }""")]
    [InlineData("""{ "HotUpdateConfig": [{ "hotVersion": "1.3.0" }] }""")] // the release before, which is still noted as the client's own
    public void ADownloadThatHasBegunIsFinishedAlsoWhenNoneIsOffered(string configuration)
    {
        TivGameProperty.Instance.InitAppConfigInfo(configuration);
        UpdateScene.IsHotUpdateing = true;
        // The real test is the request inside CheckVersion: neither configuration may keep the
        // scene from the version check while the flag is set.
        Assert.NotNull(CheckVersion());
    }

    /// <summary>The realm offers what the client was delivered with, and the connection is weak.</summary>
    [Fact]
    public void WhatAnUnfinishedUpdateHasLeftIsDroppedOnce()
    {
        application.Answers["GetVersion"] = GameHelper.GameGenParam!.InitResVersion = "1.0.7";
        UpdateScene.IsHotUpdateing = true;
        var file = Path.Combine(UpdateConfig.UPDATE_ASSET_PATH, "some.bundle");
        Download();
        var report = CheckAssets("");
        Assert.False(File.Exists(file));
        // Stands for what the new check had loaded before it failed. The second attempt must keep
        // it, or a weak connection would have to begin from nothing again.
        Download();
        report(UpdateEventType.ASSET_ERROR_DOWN);
        scene.OnClickOK();
        stage.Frame(10);
        Assert.Equal((2, true), (Count("RunAssetsFileCheck"), File.Exists(file)));

        void Download()
        {
            Directory.CreateDirectory(UpdateConfig.UPDATE_ASSET_PATH);
            File.WriteAllText(file, "");
        }
    }

    [Fact]
    public void EachNewAttemptAsksTheOtherAddress()
    {
        for (var i = 0; i < 3; i++)
        {
            // The click moves on to the other address but requests nothing itself; the
            // configuration loaded by the next CheckVersion does. Three rounds therefore give
            // three requests.
            CheckVersion()(UpdateEventType.APP_VER_ERROR_CHECK);
            Assert.True(scene.MsgBox!.ActiveSelf);
            scene.OnClickOK();
        }
        Assert.Equal(
            ["https://one.example", "https://two.example", "https://one.example"],
            application.Calls.Where(c => c.Name == "RunAppVerCheck").Select(c => c.Arguments[0]));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // having asked how large it is
    public void AnOptionalClientUpdateCanBeDeclined(bool agreedFirst)
    {
        var report = CheckVersion();
        report(UpdateEventType.APP_VER_NEED_MINTIP);
        if (agreedFirst)
        {
            scene.OnClickOK();
            // After an agreement to the optional update this step asks once more, and declining
            // still leads on to the content.
            report(UpdateEventType.APP_VER_NEED_UPDATE);
        }
        scene.OnClickCancle();
        Assert.Equal(1, Count("RunAssetsFileCheck"));
        Assert.False(scene.MsgBox!.ActiveSelf);
        Assert.Null(stage.Host.ExitCode);
    }

    [Fact]
    public void ADeclinedClientUpdateDoesNotComeBack()
    {
        var report = CheckVersion();
        report(UpdateEventType.APP_VER_NEED_MINTIP);
        scene.OnClickOK();
        scene.OnClickCancle();
        var reportAssets = (Action<UpdateEventType>)assets.Calls.Last(c => c.Name == "RunAssetsFileCheck").Arguments[1]!;
        reportAssets(UpdateEventType.ASSET_CHECK_BEGIN);
        report(UpdateEventType.APP_VER_NEED_UPDATE); // its size comes late
        Assert.False(scene.MsgBox!.ActiveSelf);
    }

    [Theory]
    [InlineData(UpdateFault.Connection, 1)]
    [InlineData(UpdateFault.Release, 2)]
    public void ANewAttemptAfterABrokenReleaseLooksForAnotherOne(UpdateFault fault, int versionChecks)
    {
        var report = CheckAssets("");
        assets.Answers["GetAssetsFileFault"] = fault;
        report(UpdateEventType.ASSET_ERROR_DOWN);
        scene.OnClickOK();
        stage.Frame(10);
        Assert.Equal(versionChecks, application.Calls.Count(c => c.Name == "RunAppVerCheck"));
        // A broken release sends the scene back to the version check, and the content follows when
        // that has finished; a broken connection repeats the content check directly.
        if (versionChecks == 2)
        {
            var answer = (Action<UpdateEventType>)application.Calls.Last(c => c.Name == "RunAppVerCheck").Arguments[2]!;
            answer(UpdateEventType.APP_VER_CHECK_BEGIN);
            answer(UpdateEventType.APP_VER_CHECK_FINISH);
            stage.Frame(10);
        }
        Assert.Equal(2, Count("RunAssetsFileCheck"));
    }

    [Fact]
    public void ARequiredClientUpdateCannot()
    {
        // Without APP_VER_NEED_MINTIP before it this step leaves no choice, so declining ends the
        // program.
        CheckVersion()(UpdateEventType.APP_VER_NEED_UPDATE);
        scene.OnClickCancle();
        Assert.Equal(0, stage.Host.ExitCode);
    }
}
