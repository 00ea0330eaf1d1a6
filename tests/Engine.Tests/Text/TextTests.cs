/*
 * Draws labels, rich text and world text on a small Stage and checks the pixels, the generated
 * vertices or the glyph data. A test opens the Stage first, builds its objects, lets frames pass
 * and then takes a Picture, since a change to a label shows only after another frame. Some tests
 * push glyphs about in GlyphAtlas.Shared, which is static; they therefore wait for its Version or
 * for a rebuild event instead of counting on how full it is.
 */
using System;
using System.Collections.Generic;
using System.Linq;
using Xunit;

namespace Brimhold.Engine.Tests;

public class TextTests
{
    /// <summary>
    /// Anchors and pivot sit in the parent's lower left corner, so x and y are the distance of the
    /// 200 by 40 box from there. The canvas is looked up by name, so a second label in a test joins
    /// the canvas of the first.
    /// </summary>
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
    public void TextsStayRightWhenTheirGlyphsMoveToAnotherTexture()
    {
        using var stage = new Stage(220, 60);
        var label = Label("Iron Gate 城堡", 10, 10);
        stage.Frame(2);
        var before = Pixels(stage.Picture());
        // Without a bright pixel here, the comparisons below would also hold for a label that
        // shows nothing.
        Assert.Contains(before, pixel => pixel.r > 200);

        var version = GlyphAtlas.Shared.Version;
        // At x = 1000 this label lies far outside the 220 pixels of the stage, so its huge glyphs
        // fill the atlas without touching the picture.
        var crowd = Label("", 1000, 0, 200);
        // Each round asks for one more character until the atlas has a new Version. The picture is
        // compared in each round, so also in the frame in which the glyphs move.
        for (var c = '一'; GlyphAtlas.Shared.Version == version; c++)
        {
            crowd.text = c.ToString();
            stage.Frame();
            Assert.Equal(before, Pixels(stage.Picture()));
        }
        stage.Frame(2);
        Assert.Equal(before, Pixels(stage.Picture()));

        // Null counts as no text: the label must vanish, not throw.
        label.text = null!;
        stage.Frame();
        Assert.DoesNotContain(Pixels(stage.Picture()), pixel => pixel.r > 50);
    }

    [Fact]
    public void AnEnlargedPanelGetsLettersOfItsOwnSizeOnceItRests()
    {
        using var stage = new Stage(220, 60);
        var label = Label("Iron Gate", 10, 10, 32);
        stage.Frame(3);
        // The picture to reach: size 20 at a scale of 1.6 must end up like size 32 at scale 1,
        // because 20 * 1.6 = 32.
        var large = Pixels(stage.Picture());

        label.FontSize = 20;
        // The scale changes in each frame here, and while it does, Enlarged has to stay at 1.
        for (var scale = 1f; scale < 1.6f; scale += 0.1f)
        {
            label.Transform.LocalScale = new Vector3(scale, scale, 1);
            stage.Frame();
            Assert.Equal(1, label.GetSettings().Enlarged);
        }
        label.Transform.LocalScale = new Vector3(1.6f, 1.6f, 1);
        // The box shrinks to 125 by 25, which the scale of 1.6 brings back to 200 by 40 on the
        // screen, so both pictures place the text alike.
        label.RectTransform.SizeDelta /= 1.6f;
        stage.Frame(4);
        Assert.Equal(large, Pixels(stage.Picture()));

        label.Transform.LocalScale = Vector3.One;
        stage.Frame(4);
        Assert.Equal(1, label.GetSettings().Enlarged);
    }

    /// <summary>
    /// No frame is drawn in this test: the preferred sizes have to be worked out when they are
    /// asked for, and again after the text or the width has changed.
    /// </summary>
    [Fact]
    public void ALabelKnowsItsSizeBeforeItIsDrawn()
    {
        using var stage = new Stage();
        var label = Label("one two three", 0, 0);
        var width = label.PreferredWidth;
        var height = label.PreferredHeight;
        label.text = "one two three four";
        Assert.True(label.PreferredWidth > width);
        // Half the width of the shorter text can't hold the longer one in a line, so the height
        // must grow to about two lines or more.
        label.RectTransform.SizeDelta = new Vector2(width / 2, 40);
        Assert.True(label.PreferredHeight > height * 1.9f);
    }

    [Fact]
    public void SpritesStandInTheLineAndAreAskedForByName()
    {
        using var stage = new Stage(220, 60);
        var asked = new List<string>();
        var isLoaded = false;
        var red = new Texture2D(10, 10);
        red.SetPixels32([.. Enumerable.Repeat(new Color32(255, 0, 0, 255), 100)]);
        red.Apply();
        // "gem" is there from the start, other names only once isLoaded is set. The hash has to
        // belong to the name, or the handler returns null.
        RichTextAssets.SpriteRequested += (hash, name) =>
        {
            asked.Add(name);
            return (name == "gem" || isLoaded) && hash == (int)NameHash.Of(name) ? Sprite.Create(red, new Rect(0, 0, 10, 10), default) : null;
        };
        var plain = Label("", 10, 10);
        // The rich text sits on the canvas object itself, so its line starts in the upper left
        // corner of the picture; the plain label only serves to create that canvas.
        var label = plain.GameObject.Transform.Parent!.GameObject.AddComponent<RichText>();
        label.FontSize = 30;
        label.text = "<sprite=gem>I<sprite=gem/><sprite=none>";
        stage.Frame(2);
        var picture = stage.Picture();
        Color32[] row = [.. Enumerable.Range(0, 80).Select(x => picture[x, 15])];
        // A sprite is as wide as the font size, so two of 30 give 60 pure red pixels, and both
        // ways to write the tag count.
        Assert.Equal(60, row.Count(c => c is { r: > 250, g: 0 }));
        // The letter stands between the sprites; its pixels have green besides red, which the
        // sprites lack.
        Assert.Contains(row[31..40], c => c is { r: > 200, g: > 200 });
        Assert.Equal(0, row[75].r);

        // Loaded meanwhile, a name that was unknown is there for the next layout; a known one isn't asked for again.
        asked.Clear();
        isLoaded = true;
        // A changed text forces the new layout in which the name is asked for again.
        label.text += "!";
        stage.Frame(2);
        Assert.Equal(["none"], asked);
        Assert.True(stage.Picture()[75, 15] is { r: > 250, g: 0 });
    }

    /// <summary>Also those that text fonts have one-coloured shapes for, and those that are written with several characters.</summary>
    [Theory]
    [InlineData("😀", 1)]
    [InlineData("⭐", 1)]
    [InlineData("❤\uFE0F", 1)]
    [InlineData("👍🏽", 1)]
    [InlineData("🇩🇪", 1)]
    [InlineData("👩‍👩‍👧", 1)]
    [InlineData("1\uFE0F⃣", 1)]
    [InlineData("🎉🎉", 2)]
    [InlineData("❤", 0)]
    [InlineData("1", 0)]
    public void EmojiAreColouredPictures(string text, int pictures)
    {
        using var stage = new Stage(220, 60);
        var label = Label($"a{text}b", 10, 10, 30);
        // Green has no red in it, so red in the picture can only come from a coloured glyph.
        label.Color = new Color(0, 1, 0, 1);
        stage.Frame(2);
        label.Generator.Populate($"a{text}b", label.GetSettings(), new Vector2(200, 40));
        // Four vertices make one quad. The letters a and b give two, and the text between them one
        // for each picture, or one plain glyph if it has none: two party poppers make 4 quads, a
        // plain "1" makes 3.
        Assert.Equal(2 + Math.Max(pictures, 1), label.Generator.Vertices.Length / 4);
        // The letters are green, and only a picture has other colours than the label's.
        Assert.Equal(pictures > 0, Pixels(stage.Picture()).Any(pixel => pixel.r > 100));
    }

    [Fact]
    public void EmojiOfSeveralCharactersAreFoundWhateverTheRuntimeHasTidiedUp()
    {
        using var stage = new Stage(220, 60);
        var label = Label("👩‍👩‍👧", 10, 10, 30);
        stage.Frame();
        foreach (var text in new[] { "👨‍👩‍👦", "👍🏽", "🇫🇷" })
        {
            // What the font's file may have lain in belongs to others now.
            GC.Collect();
            // 4 << 20 bytes are 4 MiB, so 80 MiB of 255s are written, and freed memory that is
            // handed out again loses its old content.
            for (var i = 0; i < 20; i++)
                Array.Fill(new byte[4 << 20], (byte)255);
            label.Generator.Populate(text, label.GetSettings(), new Vector2(200, 40));
            Assert.Equal(1, label.Generator.Vertices.Length / 4);
        }
    }

    [Fact]
    public void ATextInTheWorldIsHiddenByWhatStandsBeforeIt()
    {
        using var stage = new Stage(100, 100);
        var camera = new GameObject("Camera").AddComponent<Camera>();
        camera.Orthographic = true;
        camera.OrthographicSize = 1;
        camera.ClearMode = CameraClear.Color;
        camera.Background = Color.Black;
        camera.Transform.Position = new Vector3(0, 0, -10);
        var text = new GameObject("Level").AddComponent<WorldText>();
        text.text = "▮";
        text.Size = 2;
        stage.Frame(2);
        Assert.Equal(255, stage.Picture()[50, 50].r);

        var wall = new GameObject("Wall", typeof(MeshFilter), typeof(MeshRenderer));
        wall.GetComponent<MeshFilter>()!.Mesh = Mesh.Quad;
        var black = new Material("Unlit/Color");
        // Whatever the variable is called, the wall is blue; what counts is that its red is 0
        // while the text's is 255.
        black.SetColor("_Color", Color.Blue);
        wall.GetComponent<MeshRenderer>()!.SharedMaterial = black;
        // The camera looks from z = -10 at the text at z = 0, so -1 puts the wall between them and
        // 1 puts it behind the text.
        wall.Transform.Position = new Vector3(0, 0, -1);
        stage.Frame();
        Assert.Equal(0, stage.Picture()[50, 50].r);
        wall.Transform.Position = new Vector3(0, 0, 1);
        stage.Frame();
        Assert.Equal(255, stage.Picture()[50, 50].r);
    }

    [Fact]
    public void CharactersCanBePlacedByHandAndTellWhenTheyMove()
    {
        using var stage = new Stage();
        var font = Font.Default;
        font.RequestCharacters("Ag", 40);
        Assert.True(font.TryGetCharacter('g', out var before, 40));
        Assert.True(before is { Advance: > 15 and < 30, MinY: < 0, MaxY: > 15 });
        Assert.False(font.TryGetCharacter('\uE123', out _, 40));

        Font? moved = null;
        Font.TextureRebuilt += f => moved = f;
        // Runs until the rebuild event has set moved; at size 250 each new character takes much
        // room in the texture.
        for (var c = '一'; moved is null; c++)
            font.RequestCharacters(c.ToString(), 250);
        Assert.Same(font, moved);
        Assert.Same(GlyphAtlas.Shared.Texture, font.Material.GetTexture("_MainTex"));
        Assert.True(font.TryGetCharacter('g', out var after, 40));
        // The glyph may lie elsewhere now, so its texture coordinates must be fetched again.
        // Turned back into pixels, they still have to give the old width.
        Assert.Equal(before.MaxX - before.MinX, (after.UvTopRight.x - after.UvBottomLeft.x) * GlyphAtlas.Shared.Texture.Width, 0.01f);
    }

    [Fact]
    public void AFontAssetTellsShadersWhereItsGlyphsLie()
    {
        var asset = new FontAsset { Name = "hud", PointSize = 40, Padding = 3 };
        var (l, dot) = (asset.Find('l')!, asset.Find('.')!);
        // Indices are given in the order in which glyphs are first asked for.
        Assert.Equal(l.Index + 1, dot.Index);
        Assert.Same(l, asset.Find('l'));
        Assert.True(l.Height > 25 && dot.Height < 10 && l.BearingY == l.Height);
        // Mapping holds one pixel for each glyph, row after row: with a width of 64, index 70
        // would be pixel (6, 1). Its r and g are the glyph's corner in the atlas, b and a its
        // width and height.
        var place = asset.Mapping.GetPixel(dot.Index % asset.Mapping.Width, dot.Index / asset.Mapping.Width);
        Assert.Equal(dot.Width, place.b);
        // Two pixels outside the corner is still within the padding of 3, which must stay empty.
        Assert.Equal(0, asset.Atlas.GetPixel((int)place.r - 2, (int)place.g - 2).a);
        Assert.True(asset.Atlas.GetPixel((int)(place.r + place.b / 2), (int)(place.g + place.a / 2)).a > 0.9f);

        // Another font's characters are found by the same textures, and an outline lies around the white of the letter.
        var outlined = new FontAsset { PointSize = 40, Padding = 4, Outline = 2 }.Find('.')!;
        // The count goes on across font assets, so an index is enough to find a glyph of either.
        Assert.Equal(dot.Index + 1, outlined.Index);
        place = asset.Mapping.GetPixel(outlined.Index % asset.Mapping.Width, outlined.Index / asset.Mapping.Width);
        var (middle, edge) = (asset.Atlas.GetPixel((int)(place.r + place.b / 2), (int)(place.g + place.a / 2)), asset.Atlas.GetPixel((int)(place.r + place.b / 2), (int)place.g - 1));
        Assert.True(middle is { r: > 0.9f, a: > 0.9f } && edge is { r: < 0.1f, a: > 0.9f });
    }
}
