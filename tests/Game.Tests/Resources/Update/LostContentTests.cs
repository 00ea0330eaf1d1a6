using System;
using System.Collections.Generic;
using System.IO;
using System.Security.Cryptography;
using System.Text;
using Brimhold.Engine;
using Brimhold.Formats.Bundles;
using Brimhold.Game.Startup;
using Brimhold.Game.Tests.Startup;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Modular.Update;
using Quarn.Runtime.Util;
using Xunit;
using static Brimhold.Toolkit.Resources.UpdateEventType;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Resources;

/// <summary>Downloaded content that is lost, dropped or refused: the client must never take old files for new ones, nor wait for ever.</summary>
public class LostContentTests
{
    private static readonly Dictionary<string, string> withLands = new()
    {
        ["a/One.txt"] = "one",
        ["later/Far.txt"] = "far",
        ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" } }""",
    };

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AVersionWithoutItsRecordsDoesNotCount(bool damaged)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = "two" });
        stage.Release(new() { ["a/One.txt"] = "new one" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        stage.Client.Dispose();
        foreach (var file in Directory.GetFiles(stage.Data, "database*", SearchOption.AllDirectories))
        {
            if (damaged)
                File.WriteAllBytes(file, RandomNumberGenerator.GetBytes(20_000));
            else
                File.Delete(file);
        }

        var client = stage.Restart();
        Assert.Equal("one", client.Read("a.bundle", "One"));
        Assert.False(UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY));
        Assert.Equal(ASSET_CHECK_FINISH, client.Update());
        Assert.Equal("new one", client.Read("a.bundle", "One"));
        Assert.True(UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY));
    }

    [Fact]
    public void ARepairEndsTheUpdateThatRuns()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new() { ["a/One.txt"] = Convert.ToBase64String(RandomNumberGenerator.GetBytes(200_000)) });
        var client = stage.Client;
        client.Check();
        stage.Server.Faults.Add(RealmFault.Slow);
        client.Files.RunAssetsFileUpdate(AssetFileDownType.ASSET_TYPE_NOW);
        client.WaitUntil(() => client.Files.GetUpdateAssetDownSize() > 0);

        GameHelper.ClearCache();

        var end = DateTime.UtcNow.AddSeconds(0.3);
        client.WaitUntil(() => DateTime.UtcNow > end);
        Assert.Equal(ASSET_DOWNLOAD, client.Steps[^1]);
        Assert.False(Directory.Exists(UpdateConfig.UPDATE_ASSET_PATH));
        stage.Server.Faults.Clear();
        Assert.Equal(ASSET_CHECK_FINISH, stage.Restart().Update());
        Assert.NotEqual("one", stage.Client.Read("a.bundle", "One"));
    }

    [Fact]
    public void ARepairThatIsKilledIsFinishedByTheNextStart()
    {
        using var stage = new UpdateStage(withLands, "lands");
        stage.Release(new() { ["a/One.txt"] = "new one", ["later/Far.txt"] = "new far" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        stage.Server.Faults.Add(RealmFault.Stall, "far.bundle");
        GameHelper.GameGenParam = new GameGenParamConfig();
        UserDataManager.SetString(UpdateConfig.RES_VERSION_CHECK_KEY, GameHelper.GameGenParam.CSVersion);
        // Nothing after this failure is done, as if the program had ended there.
        stage.Client.Files.CheckAndCacheAssetbundle("far.bundle", (_, _) => throw new OperationCanceledException());
        Assert.Throws<OperationCanceledException>(GameHelper.ClearCache);
        Assert.False(UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY));

        stage.Restart();
        new GameObject("GameApp").AddComponent<GameMainTests.Root>().CheckCSVersion();
        Assert.False(Directory.Exists(UpdateConfig.UPDATE_ASSET_PATH));
        Assert.Equal("one", stage.Client.Read("a.bundle", "One"));
        Assert.Equal(GameHelper.GameGenParam.CSVersion, UserDataManager.GetString(UpdateConfig.RES_VERSION_CHECK_KEY));
    }

    [Fact]
    public void NothingOfARefusedReleaseIsFetched()
    {
        using var stage = new UpdateStage(withLands, "lands");
        var client = stage.Client;
        stage.Release(new() { ["a/One.txt"] = "new one", ["later/Far.txt"] = "new far" });
        client.Check();
        Assert.True(client.Files.IsNeedUpdateAssetbundle("far.bundle"));
        client.Files.SkipAssetsFileUpdate();
        Assert.False(client.Files.IsNeedUpdateAssetbundle("far.bundle"));
        Assert.Equal("far", client.Read("far.bundle", "Far"));

        // What an accepted release has left for later still comes, and it comes from there.
        Assert.Equal(ASSET_CHECK_FINISH, client.Update());
        stage.Release(new() { ["later/Far.txt"] = "newest far" });
        client.Check();
        client.Files.SkipAssetsFileUpdate();
        Assert.True(client.Fetch("far.bundle"));
        Assert.Equal("new far", client.Read("far.bundle", "Far"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // with so many blanks that it would fill the memory
    public void AFileListOfNoiseIsRefused(bool isLong)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new() { ["a/One.txt"] = "new one" });
        stage.Configure(config =>
        {
            var list = config.GetResModuleInfo("base")!.assetItem!;
            var bundle = new BundleWriter();
            var text = isLong ? new string(' ', 70_000_000) : Convert.ToBase64String(RandomNumberGenerator.GetBytes(500));
            bundle.Add("base", AssetKinds.Text, Encoding.Latin1.GetBytes(text), []);
            var file = new MemoryStream();
            bundle.Write(file);
            File.WriteAllBytes($"{stage.Published}/Android/{config.updateDir}/{list.name}", file.ToArray());
            (list.size, list.md5) = ((int)file.Length, Convert.ToHexStringLower(MD5.HashData(file.ToArray())));
        });
        Assert.Equal(ASSET_ERROR_CHECK, stage.Client.Update());
        Assert.Equal(UpdateFault.Release, stage.Client.Files.GetAssetsFileFault());
        Assert.False(UserDataManager.HasKey(UpdateConfig.RES_VERSION_KEY));
    }
}
