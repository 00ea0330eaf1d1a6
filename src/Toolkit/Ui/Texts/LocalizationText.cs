using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// The label of the game's screens. It can show a text of the <see cref="LocalizationTable"/>, and it makes its letters smaller until
/// the text fits its rectangle.
/// </summary>
public class LocalizationText : Text
{
    private static readonly HashSet<LocalizationText> shown = [];

    static LocalizationText() => LocalizationTable.Reloaded.Add(static () =>
    {
        foreach (var label in shown)
            label.Changed();
    });

    /// <summary>The text's number in the table.</summary>
    public int key;

    /// <summary>Whether the table decides on the text. Writing another text ends that.</summary>
    public bool isLocalize;

    public override string text
    {
        get
        {
            if (isLocalize)
                content = LocalizationTable.GetLocalizationText(key) ?? "";
            return content;
        }
        set
        {
            isLocalize = false;
            base.text = value;
        }
    }

    public void OnLocalize()
    {
        if (!isLocalize)
            return;
        if (LocalizationTable.GetLocalizationText(key) is { } words)
            content = words;
        else
            EngineLog.Warn($"There is no text {key} for \"{Name}\"");
    }

    protected override void Awake()
    {
        // A label beside this one brings the words.
        if (GetComponent<StaticLabel>())
            isLocalize = false;
    }

    protected override void OnEnable() => shown.Add(this);

    protected override void OnDisable() => shown.Remove(this);

    protected override void Start() => OnLocalize();

    protected override void LayOut(TextGenerator generator)
    {
        var (shown, size) = (text, RectTransform.Rect.Size);
        var settings = GetSettings() with { BestFit = false };
        generator.Populate(shown, settings, size);
        // Lines below the rectangle are drawn, too, if the label may overflow.
        while (!Overflow && generator.VisibleCharacters < shown.Length && settings.FontSize > BestFitMinSize)
        {
            settings.FontSize--;
            generator.Populate(shown, settings, size);
        }
    }
}
