using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;
using Xunit;

namespace Brimhold.Game.Tests.Resources;

public sealed class VariantTests
{
    [Fact]
    public void TheEnabledLanguageDecidesWhichFileABundleIs()
    {
        using var stage = new UpdateStage(new()
        {
            ["words/en/Hello.txt"] = "hello",
            ["words/fr/Hello.txt"] = "bonjour",
            ["bundles.json"] = """
                { "words/en": { "bundle": "words.bundle", "variant": "en", "pack": "localize-en" },
                  "words/fr": { "bundle": "words.bundle", "variant": "fr", "pack": "localize-fr" } }
                """,
        });
        var client = stage.Client;
        client.Update();
        var loader = ResourceLoader.Create();
        string? Hello()
        {
            string? text = null;
            loader.LoadTextAsset("Hello", asset => text = asset?.Text, (int)ResourceLoadMethod.Sync);
            return text;
        }
        Assert.Null(Hello());
        Assert.True(client.Packs.EnableResPack("localize-en"));
        client.Files.CheckEnablePackAssetVariant();
        Assert.Equal("hello", Hello());
        Assert.Equal(("words.bundle.en", "other.bundle"), (client.Files.CheckAssetbundleName("words.bundle"), client.Files.CheckAssetbundleName("other.bundle")));

        Assert.True(client.Packs.EnablePackAssetVariantByName("localize-fr"));
        Assert.False(IoCRepository.Instance.Get<AssetBundleModule>()!.TryGetLoadedABType("words.bundle.en", out _, out _));
        Assert.Equal("bonjour", Hello());
        client.Files.EnablePackAssetVariantByName("fr", "localize-en"); // not enabled
        Assert.Equal("bonjour", Hello());
    }
}
