using System.Linq;
using Brimhold.Realm.Services;
using ORN.Modules.Translation.VO;
using Xunit;

namespace Brimhold.Sdk.Tests.Services;

public class TranslationTests
{
    private const string Path = "/common/translation/get";

    private static string Translate(PlayingStage stage, string text, string target)
    {
        var translator = stage.Kungfu.GetPreparedTranslator();
        translator.SetTargetLanguage(target);
        return stage.Ask(told => translator.TranslateText(
            new ORNTranslationSource(text), set => told($"{set.sourceLanguage ?? "?"}>{set.GetByIndex(0)?.sourceLanguage}:{set.GetByIndex(0)?.text ?? "none"}"), (error, list) => told($"{error.GetReadableUniqueCode()} {list[0].text}")));
    }

    [Fact]
    public void TextsAreTranslatedAndTheirLanguageIsTold()
    {
        using var stage = new PlayingStage();
        Assert.Equal("?>en:你好,朋友们!我需要木材 & \"金币\"", Translate(stage, "Hello, friends! I need wood & \"gold\"", "zh-CN"));
        Assert.Equal("?>zh:Thank you", Translate(stage, "谢谢", "en"));
        Assert.Equal("?>en:none", Translate(stage, "Zwz?", "th"));

        var translator = stage.Kungfu.GetPreparedTranslator();
        translator.SetTargetLanguage("th");
        Assert.Equal("a=ทอง b=ไม้ null", stage.Ask(told => translator.TranslateNamedTexts(
            [new("a", "gold"), new("b", "wood")], set => told(string.Concat(set.map!.Select(entry => $"{entry.Key}={entry.Value["t"]} ")) + (set.GetByIndex(0)?.text ?? "null")), null)));
    }

    [Theory]
    [InlineData("""{"error":{"code":0},"data":["text"]}""", "250103-5001")]
    [InlineData("""{"error":{"code":0}}""", "250103-5001")]
    [InlineData("""{"error":{"code":403,"message":"no"}}""", "250104-403")]
    [InlineData("""{"error":{"code":12,"message":"no"}}""", "250105-12")]
    public void AnswersThatHoldNoTranslationAreFailures(string answer, string code)
    {
        using var stage = new PlayingStage();
        stage.Services.SetNext(Path, new ServiceAnswer(200, answer));
        Assert.Equal(code + " hello", Translate(stage, "hello", "th"));
    }
}
