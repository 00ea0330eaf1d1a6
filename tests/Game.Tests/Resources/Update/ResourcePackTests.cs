using System.Linq;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public class ResourcePackTests
{
    [Fact]
    public void OneLanguageIsEnabledAndTheChoiceSurvivesReleasesAndRestarts()
    {
        using var stage = new UpdateStage(new()
        {
            ["words/en/Hello.txt"] = "hello",
            ["words/fr/Hello.txt"] = "bonjour",
            ["bundles.json"] = """
                { "words/en": { "bundle": "words.bundle", "variant": "en", "pack": "localize-en" }, "words/fr": { "bundle": "words.bundle", "variant": "fr", "pack": "localize-fr" } }
                """,
        });
        Assert.Equal(["base", "localize-en", "localize-fr"], stage.Client.Packs.GetAllResPackInfo().Select(p => p.name));
        Assert.True(stage.Client.Packs.EnableResPack("localize-en"));
        Assert.True(stage.Client.Packs.EnablePackAssetVariantByName("localize-fr"));
        Assert.False(stage.Client.Packs.EnableResPack("localize-de"));
        Assert.Equal("localize-fr", stage.Client.Packs.GetEnableResPackNameByType("localize"));
        Assert.Equal("bonjour", stage.Client.Read(stage.Client.Files.CheckAssetbundleName("words.bundle"), "Hello"));

        // A release brings another language, closes one, and leaves one out.
        stage.Configure(config =>
        {
            config.resVersion = "1.0.9";
            config.resModuleList.RemoveAll(p => p.name == "localize-en");
            config.resModuleList.Add(new() { name = "localize-de", type = "localize", bUse = true });
            config.resModuleList.Add(new() { name = "localize-xx", type = "localize", bBlock = true });
            config.resModuleList.Add(new() { name = "extras", bUse = true });
        });
        stage.Client.CheckVersion("1.0");
        stage.Client.Packs.UpdateResPackInfo();
        for (var start = 0; start < 2; start++)
        {
            var packs = stage.Client.Packs;
            Assert.Equal(["base", "extras", "localize-de", "localize-fr", "localize-xx"], packs.GetAllResPackInfo().Select(p => p.name).Order());
            Assert.Equal(["base", "extras", "localize-fr"], packs.GetEnableResPackInfo().Select(p => p.name).Order());
            Assert.False(packs.EnableResPack("localize-xx"));
            stage.Restart();
        }
        stage.Client.Packs.DisableResPack("localize-fr");
        Assert.Equal("", stage.Restart().Packs.GetEnableResPackNameByType("localize"));
    }
}
