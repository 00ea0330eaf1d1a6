using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using ORN.Base.Foundation.Helper;

namespace ORN.Base.Foundation.UI.Framework;

/// <summary>Sets the text of its object in the way that the language wants it.</summary>
public class ORNCustomizedText : Behaviour
{
    internal const string ThaiFont = "ORNSDK/Fonts/ORNSDK-Font-Thai";

    private const string TAG = "FixThaiText";

    private readonly Dictionary<string, string> fontNames = new() { ["th"] = "Thonburi" };

    private Text Label => GetComponent<Text>() ?? GameObject.AddComponent<Text>();

    public void SetTextCustom(string? textValue) => SetTextCustom(ORNUIFramework.Instance.GetCurrentLanguage(), textValue);

    public void SetTextCustomCurrentLanguageWithKey(string key) => SetTextCustom(ORNUIFramework.Instance.GetI18NString(key));

    public void SetTextCustom(string? currentLanguage, string? textValue)
    {
        FoundationLog.Debug(TAG, "currentLanguage:" + currentLanguage);
        var label = Label;
        if (currentLanguage != null && fontNames.TryGetValue(currentLanguage, out var name) && IOSSystemVersionHelper.IsAbove(13))
        {
            FoundationLog.Debug(TAG, $"font {name}");
            FoundationLog.Debug(TAG, $"font fontSize {label.FontSize}");
            FoundationLog.Debug(TAG, $"font alignment {label.Alignment}");
            if (BuiltIn.Load<Font>(ThaiFont) is { } font)
                label.Font = font;
            FoundationLog.Debug(TAG, $"font alignment {label.Alignment}");
        }
        label.text = textValue ?? "";
    }

    public void SetTextColor(Color color)
    {
        if (GetComponent<Text>() is { } label)
            label.Color = color;
    }

    public void SetFontStyle(FontStyle style) => Label.FontStyle = style;

    public Font? GetTextFont() => Label.Font;

    public void SetTextArbAlignment() =>
        Label.Alignment = ORNUIFramework.Instance.GetCurrentLanguage() == "ar" ? TextAnchor.UpperRight : TextAnchor.UpperLeft;

    /// <summary>Puts the present text into visual order, once its place is known. Not for a label that does so by itself.</summary>
    public IEnumerator RebuildLayout()
    {
        FoundationLog.Debug(TAG, "RebuildLayout");
        yield return new WaitFrameEnd();
        TextFixer.FixLineText(Label, Label.text);
    }

    /// <param name="links">What stands in the text, and what it is replaced by when the lines are done.</param>
    public IEnumerator RebuildLayoutForLink(Dictionary<string, string> links)
    {
        FoundationLog.Debug(TAG, "RebuildLayoutForLink");
        yield return new WaitFrameEnd();
        TextFixer.FixLineTextForLink(Label, Label.text, links);
    }
}
