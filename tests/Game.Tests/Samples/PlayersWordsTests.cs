using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Game.Samples;
using Xunit;

namespace Brimhold.Game.Tests.Samples;

/// <summary>What players write in languages that run to the left.</summary>
public sealed class PlayersWordsTests : IDisposable
{
    private readonly Stage stage = new();

    public void Dispose() => stage.Dispose();

    [Theory]
    [InlineData("שלום abc", 900, "abc םולש")]
    [InlineData("one two", 900, "one two")]
    [InlineData("שלום לכם", 100, "םולש\nםכל")] // each line by itself
    public void AreDrawnAsTheyAreReadAndStayAsTheyWereWritten(string written, int width, string seen)
    {
        var words = Label<PlayersWords>(written, width);
        var expected = Label<Text>(seen, 900);
        stage.Frame(2);
        Assert.Equal(written, words.text);
        Assert.Equal(Places(expected), Places(words));

        static float[] Places(TextGraphic label) => [.. label.Generator.Characters.ToArray().Select(c => MathF.Round(c.CursorX, 1))];
    }

    private static T Label<T>(string text, int width) where T : Text
    {
        var canvas = new GameObject("Canvas").AddComponent<Canvas>();
        var label = new GameObject("Label");
        label.Transform.SetParent(canvas.Transform, false);
        var shown = label.AddComponent<T>();
        shown.RectTransform.Pivot = new Vector2(0, 1);
        shown.RectTransform.SizeDelta = new Vector2(width, 200);
        (shown.FontSize, shown.text) = (30, text);
        return shown;
    }
}
