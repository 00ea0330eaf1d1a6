using System;
using System.Linq;
using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>
/// A text field for languages that run to the left. Its text, limit and events are those of any field: they hold what was typed, in the
/// order of typing. Only what is seen, the cursor and the arrow keys go by the order in which one reads.
/// </summary>
public class InputFieldRTLAdapter : InputField
{
    private readonly FieldLayoutRTL layout = new();
    private InputFieldRTL? inputFieldRTL;

    public InputFieldRTL InputFieldRtl => inputFieldRTL ? inputFieldRTL : inputFieldRTL = GetComponent<InputFieldRTL>() ?? GameObject.AddComponent<InputFieldRTL>();

    /// <summary>What is seen, from left to right.</summary>
    internal string VisualText => layout.DrawnText;

    protected override FieldLayout MakeLayout() => layout;

    protected override void UpdateView()
    {
        base.UpdateView();
        if (Label is TextRTL label)
            label.Show(layout.DrawnText);
        else if (Label)
            Label.text = layout.DrawnText;
        // The lines are broken where they were measured.
        if (Label)
            Label.Wrap = false;
        InputFieldRtl.MoveCaret(layout.CursorAt(CursorPlace, InputFieldRTL.CaretWidth));
    }

    protected override void Write(string added) => base.Write(string.Concat(added.Where(IsValidChar)));

    protected override void Press(KeyEvent key)
    {
        var pastes = key.Key == KeyCode.V && (key.Modifiers & (KeyModifiers.Control | KeyModifiers.System)) != 0
            && (key.Modifiers & (KeyModifiers.Shift | KeyModifiers.Alt)) == 0;
        var place = Math.Min(CursorPlace, SelectionStart);
        if (key.Key is KeyCode.Left or KeyCode.Right && FieldLayoutRTL.RunsLeftAt(text, CursorPlace))
            key = key with { Key = key.Key == KeyCode.Left ? KeyCode.Right : KeyCode.Left };
        base.Press(key);
        // What is pasted comes behind the cursor.
        if (pastes)
            CursorPlace = place;
    }

    /// <summary>Half a surrogate pair says nothing about the whole character.</summary>
    private bool IsValidChar(char c) =>
        c == '\n' || char.IsSurrogate(c) || (!char.IsControl(c) && (Label && Label.Font ? Label.Font : Font.Default).HasCharacter(c));
}
