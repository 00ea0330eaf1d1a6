using System;
using System.Text;

namespace Brimhold.Engine;

// Writing: keys, characters, the clipboard.
public partial class InputField
{
    private readonly StringBuilder typed = new();
    private int cursor;
    private int selectionStart;

    /// <summary>Where the next character goes; a press of the player ends the selection there.</summary>
    public int CursorPlace { get => cursor; set => PutCursor(value, false); }

    /// <summary>The other end of the selection; the same as <see cref="CursorPlace"/> when nothing is selected.</summary>
    public int SelectionStart
    {
        get => selectionStart;
        set
        {
            selectionStart = Math.Clamp(value, 0, content.Length);
            Show();
        }
    }

    public string SelectedText => content[Math.Min(cursor, selectionStart)..Math.Max(cursor, selectionStart)];

    public void SelectAll()
    {
        PutCursor(0, false);
        PutCursor(content.Length, true);
    }

    public virtual void OnSelectedUpdate(EventData e)
    {
        if (!IsEditing)
            return;
        e.IsUsed = true;
        var keys = Input.KeyEvents;
        for (var i = 0; i < keys.Length && IsEditing; i++)
        {
            if (keys[i].Key != KeyCode.None)
            {
                if (Input.Composition.Length == 0)
                    Press(keys[i]);
                continue;
            }
            typed.Clear();
            for (; i < keys.Length && keys[i].Key == KeyCode.None; i++)
                typed.Append(keys[i].Character);
            i--;
            Write(typed.ToString());
        }
    }

    /// <summary>Puts a text in the place of the selection, as far as the field takes it.</summary>
    protected virtual void Write(string added)
    {
        if (readOnly)
            return;
        var (from, to) = (Math.Min(cursor, selectionStart), Math.Max(cursor, selectionStart));
        var changed = new StringBuilder(content, 0, from, content.Length + added.Length).Append(content, to, content.Length - to);
        var place = from;
        for (var i = 0; i < added.Length;)
        {
            var end = char.IsHighSurrogate(added[i]) ? Math.Min(i + 2, added.Length) : i + 1;
            if (characterLimit > 0 && changed.Length + end - i > characterLimit)
                break;
            for (; i < end; i++)
            {
                var taken = Check(changed, place, added[i]);
                if (taken != '\0')
                    changed.Insert(place++, taken);
            }
        }
        Change(changed.ToString(), place);
    }

    /// <summary>A key that is no character: moving, deleting, copying.</summary>
    protected virtual void Press(KeyEvent key)
    {
        var extend = (key.Modifiers & KeyModifiers.Shift) != 0;
        var command = (key.Modifiers & (KeyModifiers.Control | KeyModifiers.System)) != 0 && (key.Modifiers & KeyModifiers.Alt) == 0;
        switch (key.Key)
        {
            case KeyCode.Left when cursor != selectionStart && !extend:
                PutCursor(Math.Min(cursor, selectionStart), false);
                break;
            case KeyCode.Right when cursor != selectionStart && !extend:
                PutCursor(Math.Max(cursor, selectionStart), false);
                break;
            case KeyCode.Left:
                PutCursor(Before(command), extend);
                break;
            case KeyCode.Right:
                PutCursor(After(command), extend);
                break;
            case KeyCode.Up:
                GoToLine(-1, extend, key.IsRepeat);
                break;
            case KeyCode.Down:
                GoToLine(1, extend, key.IsRepeat);
                break;
            case KeyCode.Home:
                PutCursor(command ? 0 : LayoutNow.LineStart(cursor), extend);
                break;
            case KeyCode.End:
                PutCursor(command ? content.Length : LayoutNow.LineEnd(cursor), extend);
                break;
            case KeyCode.Backspace:
                Delete(Before(command));
                break;
            case KeyCode.Delete:
                Delete(After(command));
                break;
            case KeyCode.Return or KeyCode.PadEnter when lineType == LineType.MultiLineNewline:
                Write("\n");
                break;
            case KeyCode.Return or KeyCode.PadEnter when !key.IsRepeat:
                // A field for one message after the other begins anew when it hears of the last one.
                EndEditing();
                Submitted.Raise(text);
                break;
            case KeyCode.Escape:
                // The game takes it for the way back, which leads only out of the field when it takes something back there.
                if (content != textBefore)
                    Input.UseKey(KeyCode.Escape);
                Change(textBefore, textBefore.Length);
                EndEditing();
                break;
            case KeyCode.A when command:
                SelectAll();
                break;
            case KeyCode.C when command:
                Copy();
                break;
            case KeyCode.X when command:
                Copy();
                if (cursor != selectionStart)
                    Delete(cursor);
                break;
            case KeyCode.V when command:
                Paste();
                break;
            case KeyCode.Insert when extend:
                Paste();
                break;
            case KeyCode.Insert when command:
                Copy();
                break;
        }
    }

    /// <summary>
    /// Where a single line begins and ends, the key leads on to what is above and below the field: players without a pointer have no other way out.
    /// </summary>
    private void GoToLine(int step, bool extend, bool isRepeat)
    {
        var place = LayoutNow.PlaceInNeighbourLine(cursor, step);
        if (place != cursor || cursor != selectionStart || extend || isRepeat || lineType == LineType.MultiLineNewline)
            PutCursor(place, extend);
        else
            EventSystem.Current?.Move(step < 0 ? MoveDirection.Up : MoveDirection.Down);
    }

    /// <summary>Moves the cursor. <paramref name="extend"/> keeps the other end of the selection where it is.</summary>
    private void PutCursor(int place, bool extend)
    {
        cursor = Math.Clamp(place, 0, content.Length);
        if (!extend)
            selectionStart = cursor;
        cursorMoved = Time.UnscaledTime;
        Show();
    }

    private int Before(bool word) => word ? TextSteps.PreviousWord(content, cursor) : TextSteps.Previous(content, cursor);

    private int After(bool word) => word ? TextSteps.NextWord(content, cursor) : TextSteps.Next(content, cursor);

    /// <summary>Removes the selection, or without one everything up to a place.</summary>
    private void Delete(int upTo)
    {
        if (readOnly)
            return;
        if (cursor != selectionStart)
            upTo = selectionStart;
        var (from, to) = (Math.Min(cursor, upTo), Math.Max(cursor, upTo));
        Change(content.Remove(from, to - from), from);
    }

    private void Copy()
    {
        // Who looks over a shoulder must not find a password in the clipboard either.
        if (cursor != selectionStart && !TextRules.IsHidden(contentType))
            Clipboard.Text = SelectedText;
    }

    private void Paste() => Write(Clipboard.Text.Replace("\r\n", "\n"));

    private char Check(StringBuilder present, int place, char character)
    {
        if (character == '\n' ? lineType != LineType.MultiLineNewline : char.IsControl(character))
            return '\0';
        if (Validation is { } validation)
            return validation(present.ToString(), place, character);
        if (contentType is ContentType.Standard or ContentType.Password)
            return character;
        return TextRules.Allows(contentType, present.ToString(), place, character) ? character : '\0';
    }

    private void Change(string changed, int place)
    {
        var isNew = changed != content;
        content = changed;
        PutCursor(place, false);
        if (isNew)
            ValueChanged.Raise(text);
    }
}
