using System;
using System.Collections.Generic;
using System.Linq;
using System.Text;
using Brimhold.Engine;
using Brimhold.Sdk.Foundation.Texts;

namespace ORN.Base.Foundation.Helper;

/// <summary>Fixes Arabic texts and breaks their lines where a reader expects it, for plain labels.</summary>
public static class TextFixer
{
    private const string TAG = "TextFixer";

    public static void FixLineText(Text? myTextArg, string? content)
    {
        if (myTextArg == null)
            return;
        if (string.IsNullOrEmpty(content))
        {
            myTextArg.text = "";
            return;
        }
        var display = new StringBuilder();
        foreach (var line in Split(content))
        {
            if (!BidiText.RunsToLeft(line))
            {
                display.Append(line).Append('\n');
                continue;
            }
            var fixedLine = ArabicFixer.Fix(line, false, false);
            // With its words turned round the line breaks after as many letters as it does for a reader.
            foreach ((var start, var end) in MeasureLines(myTextArg, string.Join(' ', fixedLine.Split(' ').Reverse())))
                display.Append(fixedLine.AsSpan(fixedLine.Length - end, end - start).TrimStart()).Append('\n');
        }
        var text = display.ToString().TrimEnd('\n');
        FoundationLog.Debug(TAG, "Text To Display:\n" + text);
        myTextArg.text = text;
    }

    /// <param name="links">What stands in the text, and what it is replaced by when the lines are done.</param>
    public static void FixLineTextForLink(Text? myTextArg, string? content, Dictionary<string, string> links)
    {
        if (myTextArg == null)
            return;
        if (string.IsNullOrEmpty(content))
        {
            myTextArg.text = "";
            return;
        }
        var display = new StringBuilder();
        foreach (var line in Split(content))
        {
            var fixedLine = ArabicFixer.Fix(line, false, false);
            var block = new StringBuilder();
            foreach ((var start, var end) in MeasureLines(myTextArg, fixedLine))
                block.Insert(0, $"{fixedLine[start..end]}\n");
            display.Append(block);
        }
        var text = display.ToString().TrimEnd('\n');
        foreach ((var key, var value) in links)
            text = text.Replace(key, value);
        FoundationLog.Debug(TAG, "fixedContent: " + text);
        myTextArg.text = text;
    }

    private static string[] Split(string content)
    {
        var lines = content.Split('\n');
        FoundationLog.Debug(TAG, $"Source Text {content} ({lines.Length}) lines. {content.Length} chars.");
        return lines;
    }

    private static List<(int Start, int End)> MeasureLines(Text label, string text)
    {
        var ends = VisualText.FindLineEnds(text, label.Generator, label.GetSettings(), label.RectTransform.Rect.Size);
        if (ends.Count > 1)
            FoundationLog.Debug(TAG, $"cachedTextGenerator ({ends.Count}) lines.");
        return ends.Select((end, i) => (i == 0 ? 0 : ends[i - 1] + 1, end + 1)).ToList();
    }
}
