using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;
using Xunit;
using Assert = Xunit.Assert;

namespace Brimhold.Game.Tests.Ui;

public sealed class TextAdapterTests : IDisposable
{
    private readonly UiStage stage = new();

    public void Dispose()
    {
        RichTextHelper.ResetSpriteAssetRequest();
        stage.Dispose();
    }

    private Label Add<T>(UITextAdapter.TextType type) where T : TextGraphic
    {
        var label = UiStage.Add<T>(stage.Canvas, "Label", 0, 0, 200, 40);
        label.GameObject.SetActive(false);
        var made = label.GameObject.AddComponent<Label>();
        made.mTextType = type;
        return made;
    }

    [Fact]
    public void BothKindsOfLabelsAreWrittenAlike()
    {
        foreach (var node in new[] { Add<Text>(UITextAdapter.TextType.PlainText), Add<RichText>(UITextAdapter.TextType.RichText) })
        {
            node.text = "Hello"; // before it was ever shown
            node.color = Color.Red;
            var label = node.GetComponent<TextGraphic>()!;
            Assert.Equal(("Hello", Color.Red, 2), (label.text, label.Color, node.Written));
            Assert.Equal(label.PreferredWidth, node.Width);
            node.text = null!;
            Assert.Equal("", label.text);
            node.Deinit();
            Assert.Equal(("", Color.White), (node.text, node.color));
            Assert.Equal(Color.Red, label.Color);
        }
        var other = Add<RichText>(UITextAdapter.TextType.PlainText);
        other.text = "nowhere to go";
        Assert.Equal("", other.text);
    }

    [Fact]
    public void ScriptsProvideTheSpritesAndFindTheLinksOfRichTexts()
    {
        var asked = new System.Collections.Generic.List<string>();
        RichTextHelper.SetSpriteAssetRequest((_, name) =>
        {
            asked.Add("old " + name);
            return null;
        });
        RichTextHelper.SetSpriteAssetRequest((hash, name) =>
        {
            asked.Add($"{name} {hash == (int)NameHash.Of(name)}");
            return null;
        });
        var label = UiStage.Add<RichText>(stage.Canvas, "Label", 100, 100, 300, 40);
        label.text = "<sprite=coin><link=shop>Buy</link> now";
        stage.Frame();
        Assert.Equal(["coin True"], asked.Distinct());

        var start = label.Generator.Characters[label.text.IndexOf('B')].CursorX;
        var at = RectTools.WorldToScreen(null, label.RectTransform.TransformPoint(new Vector3(start + 3, label.RectTransform.Rect.YMax - 8, 0)));
        Assert.Equal("shop", RichTextHelper.FindIntersectingLink(label.Transform, at)?.Id);
        Assert.Null(RichTextHelper.FindIntersectingLink(label.Transform, new Vector2(390, 110)));
        Assert.Null(RichTextHelper.FindIntersectingLink(stage.Canvas.Transform, at));
    }

    private sealed class Label : UITextAdapter
    {
        public int Written { get; private set; }

        public float Width => mText!.preferredWidth;

        protected override void OnTextValid() => Written++;
    }
}
