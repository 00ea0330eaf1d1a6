using System;
using System.IO;
using System.Linq;
using System.Security.Cryptography;
using Brimhold.Realm;
using Brimhold.Toolkit.Resources;
using ICSharpCode.SharpZipLib.Zip;
using Quarn.Modular.Update;
using Xunit;
using static Brimhold.Toolkit.Resources.AssetFileDownType;
using static Brimhold.Toolkit.Resources.UpdateEventType;

namespace Brimhold.Game.Tests.Resources;

public class HotUpdateTests
{
    [Fact]
    public void ChangedContentIsDownloadedAndStaysAfterARestart()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = "two" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        Assert.Equal([APP_VER_CHECK_BEGIN, APP_VER_CHECK_FINISH, ASSET_CHECK_FINISH], stage.Client.Steps);

        stage.Release(new() { ["a/One.txt"] = "new one", ["c/Three.txt"] = "three" });
        stage.Client.Update();
        Assert.Equal(
            [APP_VER_CHECK_BEGIN, APP_VER_CHECK_FINISH, ASSET_CHECK_BEGIN, ASSET_CHECK_RESINFO, ASSET_NEED_UPDATE, ASSET_DOWNLOAD, ASSET_INSTALL, ASSET_CHECK_FINISH],
            stage.Client.Steps);

        for (var start = 0; start < 2; start++)
        {
            var client = stage.Client;
            Assert.Equal(("new one", "two", "three"), (client.Read("a.bundle", "One"), client.Read("b.bundle", "Two"), client.Read("c.bundle", "Three")));
            Assert.Equal(ASSET_CHECK_FINISH, stage.Restart().Update());
            Assert.Equal(3, stage.Client.Steps.Count);
        }
        Assert.Empty(stage.Leftovers());
    }

    [Theory]
    [InlineData(RealmFault.Damage, "a.bundle", ASSET_ERROR_DOWN)]
    [InlineData(RealmFault.Short, "a.bundle", ASSET_ERROR_DOWN)]
    [InlineData(RealmFault.Cut, "a.bundle", ASSET_ERROR_DOWN)]
    [InlineData(RealmFault.Refuse, "a.bundle", ASSET_ERROR_DOWN)]
    [InlineData(RealmFault.Cut, "moduleinfo", ASSET_ERROR_CHECK)]
    [InlineData(RealmFault.Damage, "applicationConfig", APP_VER_ERROR_CHECK)]
    public void AFileThatDoesNotArriveIsTriedAgainAndThenReported(RealmFault fault, string file, UpdateEventType error)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new() { ["a/One.txt"] = string.Join(' ', Enumerable.Range(0, 20_000)) });

        stage.Server.Faults.Add(fault, file);
        Assert.Equal(error, stage.Client.Update());
        Assert.Equal("one", stage.Client.Read("a.bundle", "One"));
        if (fault != RealmFault.Cut)
            Assert.False(Directory.Exists($"{stage.Data}/files/update") && stage.Leftovers().Length > 0);

        stage.Server.Faults.Clear();
        if (error != APP_VER_ERROR_CHECK)
            stage.Server.Faults.Add(fault, file, 1);
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        Assert.EndsWith(" 19999", stage.Client.Read("a.bundle", "One"));
    }

    [Theory]
    [InlineData("try again")]
    [InlineData("restart")]
    [InlineData("another release")]
    public void WhatCameBeforeTheConnectionBrokeComesNoSecondTime(string next)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        var large = Convert.ToBase64String(RandomNumberGenerator.GetBytes(300_000));
        stage.Release(new() { ["a/One.txt"] = large });
        stage.Server.Faults.Add(RealmFault.Cut, "a.bundle");
        Assert.Equal(ASSET_ERROR_DOWN, stage.Client.Update());
        stage.Server.Faults.Clear();

        if (next == "restart")
            stage.Restart();
        if (next == "another release")
        {
            large = Convert.ToBase64String(RandomNumberGenerator.GetBytes(300_000));
            stage.Release(new() { ["a/One.txt"] = large });
            stage.Server.Faults.Add(RealmFault.Refuse, "a.bundle", 1); // costs the first attempt
        }
        else
        {
            // Whoever loaded it from its first byte would get another file.
            var path = Directory.GetFiles($"{stage.Published}/Android", "a.bundle", SearchOption.AllDirectories).Single();
            var bytes = File.ReadAllBytes(path);
            bytes.AsSpan(0, 50_000).Clear();
            File.WriteAllBytes(path, bytes);
        }
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        Assert.Equal(large, stage.Client.Read("a.bundle", "One"));
    }

    [Fact]
    public void TheClientWaitsForAnAbsentRealm()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new() { ["a/One.txt"] = "new one" });
        stage.StopRealm();
        Assert.Equal(APP_VER_ERROR_CHECK, stage.Client.Update());
        stage.StartRealm();
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
    }

    [Theory]
    [InlineData("", true)]
    [InlineData("missing", false)]
    [InlineData("different", false)]
    [InlineData("folder", false)]
    [InlineData("outside", false)]
    public void ArchivesMustHoldWhatTheListsSay(string fault, bool good)
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = "two" });
        stage.Release(new() { ["a/One.txt"] = "new one", ["b/Two.txt"] = "new two" });
        stage.Configure(config => Repack(stage, config, fault));

        Assert.Equal(good ? ASSET_CHECK_FINISH : ASSET_ERROR_INSTALL, stage.Client.Update());

        Assert.False(File.Exists($"{stage.Data}/files/outside.txt"));
        Assert.Equal(good ? "new two" : "two", stage.Restart().Read("b.bundle", "Two"));
    }

    /// <summary>Exchanges the archive of the changes, as a faulty release would have it: all sums are right.</summary>
    private static void Repack(UpdateStage stage, ApplicationConfig config, string fault)
    {
        var item = config.GetResModuleInfo("base")!.zipUpdateItem!;
        var release = $"{stage.Published}/Android/{config.updateDir}";
        using (var zip = new ZipOutputStream(File.Create($"{release}/{item.name}")) { Password = UpdateConfig.ZIP_PASSWORD })
        {
            if (fault == "folder")
                zip.PutNextEntry(new ZipEntry("folder/"));
            foreach (var name in new[] { "a.bundle", "b.bundle" })
            {
                if (fault == "missing" && name == "b.bundle")
                    continue;
                var bytes = File.ReadAllBytes($"{release}/{name}");
                if (fault == "different")
                    bytes[^1] ^= 1;
                zip.PutNextEntry(new ZipEntry(fault == "outside" ? "../outside.txt" : name));
                zip.Write(bytes);
            }
        }
        var archive = File.ReadAllBytes($"{release}/{item.name}");
        (item.size, item.md5) = (archive.Length, Convert.ToHexStringLower(MD5.HashData(archive)));
    }

    [Fact]
    public void FilesForLaterAreFetchedWhenTheyAreNeededAlsoAfterARestart()
    {
        using var stage = new UpdateStage(new()
        {
            ["a/One.txt"] = "one",
            ["later/Far.txt"] = "far",
            ["later2/Near.txt"] = "near",
            ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" }, "later2": { "bundle": "near.bundle", "pack": "lands" } }""",
        }, "lands");
        stage.Release(new() { ["a/One.txt"] = "new one", ["later/Far.txt"] = "new far", ["later2/Near.txt"] = "new near" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        // Another release without changes there doesn't make the client forget.
        stage.Release(new() { ["a/One.txt"] = "newer one" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Restart().Update());

        var client = stage.Restart();
        Assert.True(client.Files.IsNeedUpdateAssetbundle("far.bundle"));
        stage.Server.Faults.Add(RealmFault.Cut, "far.bundle", 2);
        Assert.False(client.Fetch("far.bundle"));
        Assert.True(client.Fetch("near.bundle"));
        Assert.True(client.Fetch("far.bundle"));
        Assert.Equal(("new far", "new near", "newer one"), (client.Read("far.bundle", "Far"), client.Read("near.bundle", "Near"), client.Read("a.bundle", "One")));
        Assert.False(stage.Restart().Files.IsNeedUpdateAssetbundle("far.bundle"));

        // In the game that follows an update, its steps are over.
        stage.Release(new() { ["later/Far.txt"] = "newest far" });
        client = stage.Client;
        Assert.Equal(ASSET_CHECK_FINISH, client.Update());
        client.Steps.Clear();
        Assert.True(client.Fetch("far.bundle"));
        Assert.Equal("newest far", client.Read("far.bundle", "Far"));
        Assert.Empty(client.Steps);
    }

    [Fact]
    public void FilesForLaterCanComeAllAtOnce()
    {
        using var stage = new UpdateStage(new() { ["later/Far.txt"] = "far", ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" } }""" }, "lands");
        stage.Release(new() { ["later/Far.txt"] = "new far" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update(ASSET_TYPE_ALL));
        Assert.Equal("new far", stage.Client.Read("far.bundle", "Far"));
        Assert.True(stage.Client.Files.GetNeedUpdateAssetSize(ASSET_TYPE_PLAY) > 0);

        // Or in the middle of the game, without a question.
        stage.Release(new() { ["later/Far.txt"] = "newest far" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        Assert.Equal("new far", stage.Client.Read("far.bundle", "Far"));
        stage.Client.Steps.Clear();
        stage.Client.Files.RunPlayDownAssetsFileUpdate(stage.Client.Steps.Add);
        stage.Client.WaitUntil(() => stage.Client.Steps[^1] == ASSET_CHECK_FINISH);
        Assert.Equal([ASSET_CHECK_BEGIN, ASSET_CHECK_RESINFO, ASSET_DOWNLOAD, ASSET_INSTALL, ASSET_CHECK_FINISH], stage.Client.Steps);
        Assert.Equal("newest far", stage.Client.Read("far.bundle", "Far"));
    }

    [Theory]
    [InlineData(true)] // a newer release with the old content
    [InlineData(false)] // the old release
    public void AHalfInstalledReleaseCanBeTakenBack(bool byNewer)
    {
        var large = Convert.ToBase64String(RandomNumberGenerator.GetBytes(300_000));
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = large });
        stage.Release(new() { ["a/One.txt"] = "broken", ["b/Two.txt"] = large + large });
        stage.Server.Faults.Add(RealmFault.Cut, "b.bundle");
        Assert.Equal(ASSET_ERROR_DOWN, stage.Client.Update());
        Assert.Equal("broken", stage.Client.Read("a.bundle", "One"));

        stage.Server.Faults.Clear();
        stage.Release(new() { ["a/One.txt"] = "one", ["b/Two.txt"] = large });
        if (!byNewer)
            stage.Configure(config => config.resVersion = "1.0.1");
        Assert.Equal(ASSET_CHECK_FINISH, stage.Restart().Update());
        Assert.Equal(("one", large), (stage.Client.Read("a.bundle", "One"), stage.Client.Read("b.bundle", "Two")));
    }

    [Fact]
    public void FilesForLaterStillComeWhenTheRealmGoesBackToAnOlderRelease()
    {
        using var stage = new UpdateStage(new() { ["later/Far.txt"] = "far", ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" } }""" }, "lands");
        stage.Release(new() { ["later/Far.txt"] = "new far" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        stage.Configure(config => (config.resVersion, config.updateDir) = ("1.0.0", "older"));
        Assert.Equal(ASSET_CHECK_FINISH, stage.Restart().Update());
        Assert.True(stage.Client.Fetch("far.bundle"));
        Assert.Equal("new far", stage.Client.Read("far.bundle", "Far"));
    }

    [Fact]
    public void FilesForLaterThatANewerReleaseNoLongerHasAreForgotten()
    {
        using var stage = new UpdateStage(new()
        {
            ["later/Far.txt"] = "far",
            ["later2/Near.txt"] = "near",
            ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" }, "later2": { "bundle": "near.bundle", "pack": "lands" } }""",
        }, "lands");
        stage.Release(new() { ["later/Far.txt"] = "new far", ["later2/Near.txt"] = "new near" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());
        File.Delete($"{stage.Content.Path}/later2/Near.txt");
        stage.Release(new() { ["bundles.json"] = """{ "later": { "bundle": "far.bundle", "pack": "lands" } }""" });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update(ASSET_TYPE_ALL));
        Assert.Equal("new far", stage.Client.Read("far.bundle", "Far"));
    }

    [Fact]
    public void HugeUpdatesAreAnnouncedInFull()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new()
        {
            ["lands/Far.txt"] = "far",
            ["seas/Deep.txt"] = "deep",
            ["bundles.json"] = """{ "lands": { "bundle": "far.bundle", "pack": "lands" }, "seas": { "bundle": "deep.bundle", "pack": "seas" } }""",
        });
        stage.Configure(config =>
        {
            foreach (var pack in new[] { "lands", "seas" })
                config.GetResModuleInfo(pack)!.zipItem!.size = int.MaxValue;
        });
        var client = stage.Client;
        client.Check();
        Assert.Equal(ASSET_NEED_UPDATE, client.Steps[^1]);
        Assert.InRange(client.Files.GetNeedUpdateAssetSize(ASSET_TYPE_NOW), 2L * int.MaxValue, 3L * int.MaxValue);
    }

    [Fact]
    public void TravellersNeedNotDownloadEverythingAgain()
    {
        using var stage = new UpdateStage(new()
        {
            ["a/One.txt"] = "one",
            ["lands/Far.txt"] = "far",
            ["bundles.json"] = """{ "lands": { "bundle": "far.bundle", "pack": "lands" } }""",
        });
        stage.Release(new() { ["a/One.txt"] = "new one", ["lands/Far.txt"] = Convert.ToBase64String(RandomNumberGenerator.GetBytes(100_000)) });
        Assert.Equal(ASSET_CHECK_FINISH, stage.Client.Update());

        using var zone = new PlayerZone("Asia/Tokyo");
        stage.Release(new() { ["a/One.txt"] = "newer one" });
        stage.Client.Check();
        Assert.InRange(stage.Client.Files.GetNeedUpdateAssetSize(ASSET_TYPE_NOW), 1, 50_000);
    }
}
