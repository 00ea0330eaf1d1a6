using System.Text;
using Brimhold.Engine;
using Brimhold.Toolkit.Ui;

namespace Brimhold.Game.Samples;

/// <summary>
/// A label for what players write, in any language. Labels draw from left to right what they are given; this one joins and turns Arabic
/// and Hebrew first, line by line. Its text stays as it was written.
/// </summary>
public sealed class PlayersWords : LocalizationText
{
    protected override void LayOut(TextGenerator generator)
    {
        var (written, size) = (text, RectTransform.Rect.Size);
        if (!BidiText.RunsToLeft(written))
        {
            base.LayOut(generator);
            return;
        }
        var settings = GetSettings() with { BestFit = false };
        while (true)
        {
            // Lines break where a reader expects it, so they are found before anything is turned.
            generator.Populate(written, settings with { Overflow = true }, size);
            var turned = Turn(written, generator);
            generator.Populate(turned, settings with { Wrap = false }, size);
            if (Overflow || generator.VisibleCharacters >= turned.Length || settings.FontSize <= BestFitMinSize)
                return;
            settings.FontSize--;
        }
    }

    private static string Turn(string written, TextGenerator generator)
    {
        var turned = new StringBuilder(written.Length + generator.Lines.Length);
        var start = 0;
        foreach (var paragraph in BidiText.Split(written))
        {
            var end = start + paragraph.Source.Length;
            var from = start;
            foreach (var line in generator.Lines)
            {
                if (line.Start <= from || line.Start >= end)
                    continue;
                Add(paragraph, from, line.Start);
                from = line.Start;
            }
            Add(paragraph, from, end);
            start = end + 1;
        }
        return turned.ToString();

        void Add(BidiParagraph paragraph, int from, int to)
        {
            if (turned.Length > 0)
                turned.Append('\n');
            foreach (var character in paragraph.GetLine(from - start, to - start))
                turned.Append(character.Character);
        }
    }
}
