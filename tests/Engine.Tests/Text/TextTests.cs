using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public class TextTests
{
    private static Text Label(string text, float x, float y, int size = 20)
    {
        var canvas = GameObject.Find("Canvas") ?? new GameObject("Canvas", typeof(RectTransform), typeof(Canvas));
        var label = new GameObject("Label", typeof(RectTransform)).AddComponent<Text>();
        label.Transform.SetParent(canvas.Transform, false);
        label.RectTransform.AnchorMin = label.RectTransform.AnchorMax = label.RectTransform.Pivot = default;
        label.RectTransform.AnchoredPosition = new Vector2(x, y);
        label.RectTransform.SizeDelta = new Vector2(200, 40);
        label.text = text;
        label.FontSize = size;
        return label;
    }

    private static Color32[] Pixels(Picture picture) =>
        [.. from y in Enumerable.Range(0, picture.Height) from x in Enumerable.Range(0, picture.Width) select picture[x, y]];

    [Fact]
    public void Texts_stay_right_when_their_glyphs_move_to_another_texture()
    {
        using var stage = new Stage(220, 60);
        var label = Label("Iron Gate 城堡", 10, 10);
        stage.Frame(2);
        var before = Pixels(stage.Picture());
        Assert.Contains(before, pixel => pixel.r > 200);

        var version = GlyphAtlas.Shared.Version;
        var crowd = Label("", 1000, 0, 200);
        for (var c = '一'; GlyphAtlas.Shared.Version == version; c++)
        {
            crowd.text = c.ToString();
            stage.Frame();
            Assert.Equal(before, Pixels(stage.Picture()));
        }
        stage.Frame(2);
        Assert.Equal(before, Pixels(stage.Picture()));

        label.text = null!;
        stage.Frame();
        Assert.DoesNotContain(Pixels(stage.Picture()), pixel => pixel.r > 50);
    }

    [Fact]
    public void A_label_knows_its_size_before_it_is_drawn()
    {
        using var stage = new Stage();
        var label = Label("one two three", 0, 0);
        var width = label.PreferredWidth;
        var height = label.PreferredHeight;
        label.text = "one two three four";
        Assert.True(label.PreferredWidth > width);
        label.RectTransform.SizeDelta = new Vector2(width / 2, 40);
        Assert.True(label.PreferredHeight > height * 1.9f);
    }
}
