using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Tests.Resources;
using Brimhold.Toolkit.Script;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

/// <summary>Texts in two languages; the scripts know the word "coin" in both.</summary>
public sealed class LocalizationTests : IDisposable
{
    private readonly BundleStage stage = new();
    private readonly string folder = System.IO.Directory.CreateTempSubdirectory("brimhold-lua-").FullName;
    private readonly LuaHost lua;
    private readonly Transform canvas;

    public LocalizationTests()
    {
        stage.Content.Write("en/prefabTextConfig.txt", """
            # number | text | note
            //1 | commented out

              12 |  Hello[n]World | greeting
            7 | earlier
            7|later
            x | no number
            only one field
            8 |
            """);
        stage.Content.Write("cn/prefabTextConfig.txt", "12 | 你好");
        stage.Content.Write("bundles.json", """
            { "en": { "bundle": "words.bundle", "variant": "en", "pack": "localize-en" }, "cn": { "bundle": "words.bundle", "variant": "cn", "pack": "localize-cn" } }
            """);
        stage.Files.Variants["words.bundle"] = "words.bundle.en";
        stage.Start();
        LocalizationTable.ReloadLocalizationTab();
        lua = new LuaHost(folder);
        lua.Run("language = 'en'", "test");
        LuaEventMgr.Instance.RegisterFunc((int)LuaEventDefine.LUA_GetLanguageStr, (LuaFunction)lua.Run(
            "return function(key) return ({ coin = { en = 'Coin', cn = '金币' } })[key] and ({ en = 'Coin', cn = '金币' })[language] or 'n-i-l' end", "test")[0]!);
        canvas = new GameObject("Canvas", typeof(RectTransform), typeof(Canvas)).Transform;
    }

    public void Dispose()
    {
        LuaEventMgr.Instance.RemoveAllListeners();
        stage.Dispose();
        lua.Dispose();
        System.IO.Directory.Delete(folder, true);
    }

    private T Make<T>(Action<T>? prepare = null) where T : Component
    {
        var made = new GameObject("Label", typeof(RectTransform));
        made.SetActive(false);
        made.Transform.SetParent(canvas, false);
        var label = made.AddComponent<T>();
        prepare?.Invoke(label);
        made.SetActive(true);
        return label;
    }

    [Theory]
    [InlineData(12, "Hello\nWorld")]
    [InlineData(7, "later")]
    [InlineData(0, null)] // the line without a text came last
    [InlineData(8, "")]
    [InlineData(1, null)]
    public void TheTableIsReadLineByLine(int id, string? text) => Assert.Equal(text, LocalizationTable.GetLocalizationText(id));

    [Fact]
    public void LabelsChangeTheirLanguageAtOnce()
    {
        var label = Make<LocalizationText>(l => (l.key, l.isLocalize) = (12, true));
        var own = Make<LocalizationText>(l => (l.key, l.isLocalize) = (12, true));
        own.text = "Elira";
        var word = Make<LocalizationText>(l =>
        {
            (l.key, l.isLocalize) = (12, true);
            l.GameObject.AddComponent<UIStaticLabel>().LanguageCode = "coin";
        });
        stage.Frame();
        Assert.Equal(("Hello\nWorld", "Elira", "Coin"), (label.text, own.text, word.text));
        Assert.Equal(2, label.Generator.Lines.Length);

        stage.Files.Variants["words.bundle"] = "words.bundle.cn";
        lua.Run("language = 'cn'", "test");
        LocalizationTable.ReloadLocalizationTab();
        stage.Frame();
        Assert.Equal(("你好", "Elira", "金币"), (label.text, own.text, word.text));
        Assert.Equal((1, 3), (label.Generator.Lines.Length, label.Generator.Characters.Length)); // drawn anew

        // Without a readable table the texts stay.
        stage.Files.Missing.Add("words.bundle.fr");
        stage.Files.Variants["words.bundle"] = "words.bundle.fr";
        LocalizationTable.ReloadLocalizationTab();
        Assert.Equal("你好", label.text);
    }

    [Fact]
    public void TheNextGameReadsItsOwnTexts()
    {
        GameSession.End();
        stage.Files.Variants["words.bundle"] = "words.bundle.cn";
        Assert.Equal("你好", LocalizationTable.GetLocalizationText(12));
    }

    [Fact]
    public void MissingTextsAreToldOnce()
    {
        using var log = new LogLines();
        var label = Make<LocalizationText>(l => (l.key, l.isLocalize) = (99, true));
        var word = Make<Text>(t =>
        {
            t.text = "as drawn";
            t.GameObject.AddComponent<StaticLabel>().LanguageCode = "dragon";
        });
        stage.Frame(3);
        Assert.Equal(["dragon配置表不存在!", "There is no text 99 for \"Label\""], log.Lines);
        Assert.Equal(("", "as drawn"), (label.text, word.text));
    }

    [Fact]
    public void ALabelTakesTheLargestSizeThatFits()
    {
        var label = Make<LocalizationText>(l =>
        {
            l.RectTransform.SizeDelta = new Vector2(200, 70);
            (l.FontSize, l.BestFitMinSize) = (30, 20);
        });
        float SizeFor(string text)
        {
            label.text = text;
            stage.Frame();
            return label.Generator.FontSize;
        }
        Assert.Equal(30, SizeFor("Short"));
        var found = SizeFor("A banner over the old bridge at");
        Assert.InRange(found, 21, 29);
        Assert.Equal(label.text.Length, label.Generator.VisibleCharacters);
        // One size larger is too large.
        var check = new TextGenerator();
        check.Populate(label.text, label.GetSettings() with { FontSize = found + 1 }, label.RectTransform.Rect.Size);
        Assert.True(check.VisibleCharacters < label.text.Length);
        Assert.Equal(20, SizeFor(string.Concat(Enumerable.Repeat("A long tale ", 30))));
        Assert.Equal(30, label.FontSize);
    }

    [Theory]
    [InlineData("", false, false)]
    [InlineData("abc", false, false)]
    [InlineData("a中", true, true)]
    [InlineData(@"a\u4E2D", false, true)]
    [InlineData("中\\", true, true)] // a backslash at the end begins nothing
    public void ChineseIsRecognised(string text, bool plain, bool written) =>
        Assert.Equal((plain, written), (LocalizationTable.IsContainsChinese(text), LocalizationTable.PlainText_IsContainsChinese(text)));
}
