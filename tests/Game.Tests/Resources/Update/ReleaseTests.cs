using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Pack;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using ICSharpCode.SharpZipLib.Zip;
using Quarn.Modular.Update;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public class ReleaseTests
{
    [Fact]
    public void ClientsAndReleasesAreNumberedInOneRow()
    {
        using var stage = new UpdateStage(new()
        {
            ["a/One.txt"] = "one",
            ["builtin/GameGenParamConfig.data.json"] = """{ "type": "GameGenParamConfig", "fields": { "CSVersion": "7" } }""",
        });
        Assert.Equal(("1.0.1", "1.0.1"), Versions(stage));
        Assert.True(Packer.Run(stage.Content.Path, stage.Packed, null, stage.Published).UpToDate);
        // Packed anew for another reason than the content.
        Packer.Run(stage.Content.Path, stage.Packed, AppContext.BaseDirectory, stage.Published);
        Assert.Equal(("1.0.1", "1.0.1"), Versions(stage));

        stage.Release(new() { ["a/One.txt"] = "new one" });
        Assert.Equal(("1.0.1", "1.0.2"), Versions(stage));
        stage.Release(new() { ["a/One.txt"] = "one" });
        Assert.Equal(("1.0.1", "1.0.3"), Versions(stage));

        // The content is that of the packed client again, but players have newer content meanwhile.
        Packer.Run(stage.Content.Path, stage.Packed, AppContext.BaseDirectory, stage.Published);
        Assert.Equal(("1.0.4", "1.0.4"), Versions(stage));
    }

    [Fact]
    public void ANewResourcePackComesAsOneArchive()
    {
        using var stage = new UpdateStage(new() { ["a/One.txt"] = "one" });
        stage.Release(new()
        {
            ["lands/x/Far.txt"] = "far",
            ["lands/y/Near.txt"] = "near",
            ["bundles.json"] = """{ "lands/x": { "bundle": "far.bundle", "pack": "lands" }, "lands/y": { "bundle": "near.bundle", "pack": "lands" } }""",
        });
        var config = ApplicationConfig.LoadConfigByPath($"{stage.Published}/applicationConfig.txt")!;
        using (var zip = new ZipFile($"{stage.Published}/Android/{config.updateDir}/{config.GetResModuleInfo("lands")!.zipItem!.name}"))
            Assert.Equal(["far.bundle", "near.bundle"], zip.Cast<ZipEntry>().Where(e => e is { IsFile: true, IsCrypted: true }).Select(e => e.Name));

        Assert.Equal(UpdateEventType.ASSET_CHECK_FINISH, stage.Client.Update());
        Assert.Equal(("far", "near"), (stage.Client.Read("far.bundle", "Far"), stage.Client.Read("near.bundle", "Near")));
    }

    /// <summary>Of the packed client, and of what the realm offers.</summary>
    private static (string, string) Versions(UpdateStage stage)
    {
        stage.Restart();
        var parameters = BuiltIn.Load<GameGenParamConfig>("GameGenParamConfig")!;
        Assert.Equal(parameters.CSVersion, parameters.InitResVersion);
        return (parameters.CSVersion, ApplicationConfig.LoadConfigByPath($"{stage.Published}/{Publisher.ConfigurationFile}")!.resVersion);
    }
}
