/*
 * Checks text fields from the player's side: typing, cursor keys, selection, clipboard, filters,
 * and how editing begins and ends. Make puts a field on a UiStage and records its value changes,
 * after which tests either tap it or call BeginEditing. Input comes through the stage's Type,
 * Press and Tap, or straight into InputQueue where several events have to meet. While a field is
 * being edited it keeps keys from the game, which shows in Input.TextArea, the axes and
 * KeyPressed.
 */
using System.Collections.Generic;
using Xunit;

namespace Brimhold.Engine.Tests;

public class InputFieldTests
{
    /// <summary>
    /// Gathers what ValueChanged reports for the field from Make; other fields in a test aren't
    /// recorded. It starts empty, as xUnit makes a new instance for each test.
    /// </summary>
    private readonly List<string> changes = [];

    private InputField Make(UiStage ui)
    {
        var field = WidgetFactory.InputField(ui.Canvas.Transform, "hint");
        UiStage.Place(field, ui.Canvas.Transform, 0, 0, 300, 60);
        field.ValueChanged.Add(changes.Add);
        // Lets the layout settle, so that a tap can hit the field.
        ui.Frame();
        return field;
    }

    [Fact]
    public void TypingGoesToTheFieldThatWasTouched()
    {
        using var ui = new UiStage();
        var other = WidgetFactory.InputField(ui.Canvas.Transform);
        UiStage.Place(other, ui.Canvas.Transform, 0, 100, 300, 60);
        var field = Make(ui);
        // No field is being edited yet, so these letters go nowhere, and none of them may turn up
        // later.
        ui.Type("lost");
        ui.Tap(250, 30);
        Assert.NotNull(Input.TextArea);
        ui.Type("ab");
        // Letters that steer the map don't do so now.
        InputQueue.KeyDown(KeyCode.D);
        ui.Type("c");
        Assert.Equal(0, Input.RawAxis("Horizontal"));
        InputQueue.KeyUp(KeyCode.D);
        Assert.Equal("abc", field.text);
        // One report for each piece of text that arrives, not for each letter: "ab" comes as one.
        Assert.Equal(["ab", "abc"], changes);
        Assert.False(field.Placeholder!.enabled);

        ui.Tap(250, 130);
        ui.Type("x");
        Assert.Equal(("abc", "x"), (field.text, other.text));
        // Nothing stands at this place. The tap ends editing all the same.
        ui.Tap(250, 300);
        ui.Type("lost");
        Assert.Equal(("abc", "x"), (field.text, other.text));
        Assert.Null(Input.TextArea);
    }

    // "|" is the cursor, "[" the other end of the selection.
    public static readonly TheoryData<string, string, string> Keys = new()
    {
        { "one two|", "Backspace", "one tw|" },
        { "one two|", "Control+Backspace", "one |" },
        { "one |two", "Delete", "one |wo" },
        { "one |two", "Control+Delete", "one |" },
        { "[one| two", "Delete", "| two" },
        { "on|e two", "Home", "|one two" },
        { "on|e two", "Shift+End", "on[e two|" },
        { "[one| two", "Left", "|one two" },
        { "|one[ two", "Right", "one| two" },
        { "on|e two", "Control+Right", "one |two" },
        { "one t|wo", "Control+Shift+Left", "one |t[wo" },
        { "on|e", "Control+A", "[one|" },
        // A letter with an accent of its own, and a face made of two units, count as one step each.
        { "ae\u0301|b", "Backspace", "a|b" },
        { "a|\U0001F600b", "Right", "a\U0001F600|b" },
        { "a\U0001F600|b", "Backspace", "a|b" },
    };

    /// <summary>
    /// Reads the marked text into a field, presses the keys and writes the result back with the
    /// same marks. The names before the last "+" are modifiers and the last is the key, so they
    /// must be spelled as in KeyModifiers and KeyCode.
    /// </summary>
    [Theory, MemberData(nameof(Keys))]
    public void KeysEditTheText(string before, string keys, string after)
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.BeginEditing();
        field.text = before.Replace("|", "").Replace("[", "");
        // Each mark's place is counted with the other mark taken out, since neither is part of the
        // text. "on[e two|" gives cursor 7 and start 2.
        field.CursorPlace = before.Replace("[", "").IndexOf('|');
        if (before.Contains('['))
            field.SelectionStart = before.Replace("|", "").IndexOf('[');
        ui.Frame();

        var names = keys.Split('+');
        var modifiers = KeyModifiers.None;
        foreach (var name in names[..^1])
            modifiers |= System.Enum.Parse<KeyModifiers>(name);
        ui.Press(System.Enum.Parse<KeyCode>(names[^1]), modifiers);

        var (cursor, start) = (field.CursorPlace, field.SelectionStart);
        var seen = field.text.Insert(cursor, "|");
        // The cursor mark is already in the string, so a start behind it has moved by one. With
        // cursor 4 and start 5 in "one two", "|" goes in at 4 and "[" at 6, which gives "one
        // |t[wo". Without a selection both places are equal and no "[" is written.
        if (start != cursor)
            seen = seen.Insert(start < cursor ? start : start + 1, "[");
        Assert.Equal(after, seen);
    }

    /// <summary>
    /// A refused character is skipped and the rest is still taken. A minus counts at the start
    /// only, a decimal has one point and an address one @. Alphanumeric refuses the accented letter
    /// that a name may have, and the name keeps both blanks around the dropped 3. A field of one
    /// line takes neither tab nor line break.
    /// </summary>
    [Theory]
    [InlineData(ContentType.Integer, "-12a-3.4", "-1234")]
    [InlineData(ContentType.Decimal, "1.2.3x", "1.23")]
    [InlineData(ContentType.Alphanumeric, "a b_c9é", "abc9")]
    [InlineData(ContentType.Name, "Zoë 3 O'Neil", "Zoë  O'Neil")]
    [InlineData(ContentType.Email, "a b@c@d.e", "ab@cd.e")]
    [InlineData(ContentType.Pin, "1a2", "12")]
    [InlineData(ContentType.Standard, "a\tb\nc", "abc")]
    public void TheContentTypeFiltersWhatIsTyped(ContentType type, string typed, string taken)
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.ContentType = type;
        field.BeginEditing();
        ui.Type(typed);
        Assert.Equal(taken, field.text);
    }

    [Fact]
    public void TheLastValidationDecidesAndTheLimitNeverSplitsACharacter()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.CharacterLimit = 4;
        // Refuses everything. Text still gets in, because the result of the handler added last is
        // the one that counts.
        field.Validation += (_, _, _) => '\0';
        field.Validation += (_, _, c) => c == 'x' ? '\0' : char.ToUpperInvariant(c);
        field.BeginEditing();
        // The x is refused and three letters are taken. The face needs two units where one is
        // left, so it is left out whole, and the d behind it is dropped too although it would fit.
        // Typed afresh, the d goes in and the field is full.
        ui.Type("axbc\U0001F600d");
        Assert.Equal("ABC", field.text);
        ui.Type("def");
        Assert.Equal("ABCD", field.text);
        // Text set by code is cut to the limit as well, but isn't reported in changes.
        field.SetSilently("12345");
        Assert.Equal("1234", field.text);
        Assert.Equal(["ABC", "ABCD"], changes);

        // Nor does a cursor that stood elsewhere in the text before.
        field.CursorPlace = 1;
        field.SetSilently("\U0001F600");
        ui.Type("e");
        Assert.Equal("\U0001F600E", field.text);
    }

    [Fact]
    public void TheClipboardTakesTheSelectionButNoPassword()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.text = "sword";
        field.BeginEditing();
        field.SelectAll();
        // Cutting empties the field and fills the clipboard. The first paste then goes into an
        // empty field and the second follows at the cursor.
        ui.Press(KeyCode.X, KeyModifiers.Control);
        Assert.Equal(("", "sword"), (field.text, Clipboard.Text));
        ui.Press(KeyCode.V, KeyModifiers.Control);
        ui.Press(KeyCode.V, KeyModifiers.Control);
        Assert.Equal("swordsword", field.text);

        field.ContentType = ContentType.Password;
        // The field now holds "swordsword", so a clipboard that still says "sword" shows that the
        // copy did nothing.
        field.SelectAll();
        ui.Press(KeyCode.C, KeyModifiers.Control);
        Assert.Equal("sword", Clipboard.Text);
        ui.Frame();
        // One dot for each of the ten characters; the label is brought up to date with the frame.
        Assert.Equal("••••••••••", field.Label!.text);
    }

    [Fact]
    public void OneMessageFollowsTheOther()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        var sent = new List<string>();
        // The handler clears the field and begins editing again while the submit is still being
        // dealt with. That new start must outlast the end of the old one, or "two" would be lost.
        field.Submitted.Add(t =>
        {
            sent.Add(t);
            field.text = "";
            field.BeginEditing();
        });
        ui.Tap(100, 30);
        ui.Type("one");
        ui.Press(KeyCode.Return);
        ui.Type("two");
        ui.Press(KeyCode.Return);
        Assert.Equal(["one", "two"], sent);
    }

    /// <summary>
    /// A handler of EditingEnded begins a field while another, or the same one, is just ending.
    /// After a key or a call from code the new field stays in use. After a press elsewhere it
    /// doesn't, because that press takes editing away from whichever field has it.
    /// </summary>
    [Theory]
    [InlineData("enter", "x")]
    [InlineData("escape", "x")]
    [InlineData("code", "x")]
    [InlineData("a press elsewhere", "")]
    public void WhoBeginsAFieldWhenOneHasEndedCanWriteInIt(string end, string typed)
    {
        using var ui = new UiStage();
        var next = WidgetFactory.InputField(ui.Canvas.Transform);
        UiStage.Place(next, ui.Canvas.Transform, 0, 100, 300, 60);
        var field = Make(ui);
        var ends = 0;
        // The handler reads this variable when it runs, so changing it in the loop redirects the
        // same handler from the other field to the field itself.
        var begun = next;
        field.EditingEnded.Add(_ =>
        {
            ends++;
            begun.BeginEditing();
        });
        // In the first round the letter goes to the other field, so both are empty when their turn
        // comes and one "x" is expected each time.
        foreach (var same in new[] { false, true })
        {
            (begun, ends) = (same ? field : next, 0);
            ui.Tap(100, 30);
            switch (end)
            {
                case "enter":
                    ui.Press(KeyCode.Return);
                    break;
                case "escape":
                    ui.Press(KeyCode.Escape);
                    break;
                case "code":
                    field.EndEditing();
                    break;
                default:
                    ui.Tap(250, 300);
                    break;
            }
            // Beginning again from within the handler must not report the end a second time.
            Assert.Equal(1, ends);
            ui.Type("x");
            Assert.Equal(typed, begun.text);
            // The arrow keys steer the map while nobody writes.
            Assert.Equal((typed != "", typed != ""), (begun.IsEditing, Input.TextArea is not null));
            // Ends the round with nothing being edited. In the second round the handler begins the
            // field again even here, and the press still wins.
            ui.Tap(250, 300);
            Assert.Null(Input.TextArea);
            Assert.False(begun.IsEditing);
        }
    }

    [Fact]
    public void EnterSubmitsAndEscapeTakesTheOldTextBack()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        var ends = new List<string>();
        field.Submitted.Add(t => ends.Add($"submitted {t}"));
        field.EditingEnded.Add(t => ends.Add($"ended {t}"));
        ui.Tap(100, 30);
        ui.Type("new");
        ui.Press(KeyCode.Return);
        ui.Tap(100, 30);
        ui.Type("er");
        ui.Press(KeyCode.Escape);
        // Return reports the end before the submit. Escape reports only an end, and with "new",
        // the text from before this round of editing.
        Assert.Equal(["ended new", "submitted new", "ended new"], ends);
        // Only the next one is the game's back key.
        Assert.False(Input.KeyPressed(KeyCode.Escape));
        // The field is no longer being edited, so the key is left to the game.
        ui.Press(KeyCode.Escape);
        Assert.True(Input.KeyPressed(KeyCode.Escape));

        // So is the first one when the player has changed nothing. What code has written meanwhile is none of his.
        ui.Frame(60);
        ui.Tap(100, 30);
        // A change by code while the field is open becomes the text to keep: Escape neither brings
        // back "new" nor is used up.
        field.SetSilently("known");
        ui.Press(KeyCode.Escape);
        Assert.True(Input.KeyPressed(KeyCode.Escape));
        Assert.Equal(("known", false), (field.text, field.IsEditing));
        field.SetSilently("new");

        field.LineType = LineType.MultiLineNewline;
        // Two taps close together select a word, and the Return would then replace "new". The
        // pause keeps this tap apart from the last.
        ui.Frame(60);
        ui.Tap(100, 30);
        ui.Press(KeyCode.Return);
        ui.Type("line");
        Assert.Equal("new\nline", field.text);
        Assert.True(field.IsEditing);
    }

    [Fact]
    public void ALongTextMovesWithTheCursor()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        ui.Tap(100, 30);
        // 110 characters, far more than fit, so the label holds just the part around the cursor
        // while the field keeps the whole.
        var words = string.Join(' ', System.Linq.Enumerable.Range(1, 40));
        ui.Type(words);
        Assert.EndsWith("39 40", field.Label!.text);
        Assert.True(field.Label.text.Length < 40);
        ui.Press(KeyCode.Home);
        Assert.StartsWith("1 2 3", field.Label.text);
        // A double click takes the word under it, also in the part that has been moved.
        ui.Press(KeyCode.End);
        // Near the right edge, where the last word stands after End. The place in the label has to
        // be turned into a place in the whole text, or an early word would be selected.
        ui.Tap(278, 30);
        ui.Tap(278, 30);
        Assert.Equal("40", field.SelectedText);
        ui.Type("!");
        Assert.EndsWith("39 !", field.text);
    }

    /// <summary>On a slow machine letters and keys arrive together.</summary>
    [Theory]
    [InlineData(KeyCode.End, "one\ntwo three!")]
    [InlineData(KeyCode.Home, "one\n!two three")]
    [InlineData(KeyCode.Up, "one!\ntwo three")]
    [InlineData(KeyCode.Down, "one\ntwo three!")]
    public void AKeyMeetsTheTextOfItsOwnFrame(KeyCode key, string expected)
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.LineType = LineType.MultiLineNewline;
        UiStage.Place(field, ui.Canvas.Transform, 0, 0, 300, 200);
        field.BeginEditing();
        // Typed on its own first; all that follows is queued without a frame in between, up to the
        // "!".
        ui.Type("one");
        InputQueue.KeyDown(KeyCode.Return);
        InputQueue.KeyUp(KeyCode.Return);
        InputQueue.Text("two three");
        // The key has to act on the text queued before it and ahead of the "!". Up from the end of
        // "two three" lands at the end of the shorter first line, and Down on the last line goes
        // to its end.
        InputQueue.KeyDown(key);
        InputQueue.KeyUp(key);
        ui.Type("!");
        Assert.Equal(expected, field.text);
    }

    /// <summary>A player without a pointer gets into a field and out again, and what he has written stays.</summary>
    [Fact]
    public void ArrowKeysLeadOnFromBothEndsOfALine()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        UiStage.Place(field, ui.Canvas.Transform, 0, 100, 300, 60);
        foreach (var (name, y) in new[] { ("above", 200), ("below", 0) })
            UiStage.Add<Image>(ui.Canvas, name, 100, y, 100, 60).GameObject.AddComponent<Button>();
        field.BeginEditing();
        ui.Type("ab");
        // In a single line Up first brings the cursor to the start, and only a press made there
        // leaves the field. So "c" lands before "ab", the next Up goes back to the start, and the
        // one after it chooses the button above.
        ui.Press(KeyCode.Up);
        ui.Type("c");
        Assert.Equal(("cab", true), (field.text, field.IsEditing));
        ui.Press(KeyCode.Up);
        ui.Press(KeyCode.Up);
        Assert.Equal(("above", false), (ui.Events.Selected?.Name, field.IsEditing));
        // Coming back by key begins editing with the cursor at the end. It is still there after
        // the "d", so one Down is enough to leave.
        ui.Press(KeyCode.Down);
        ui.Type("d");
        ui.Press(KeyCode.Down);
        Assert.Equal(("cabd", "below"), (field.text, ui.Events.Selected?.Name));
    }

    /// <summary>
    /// Eighty characters without a line break wrap into more lines than the height of 110 holds, so
    /// the label shows a part of them.
    /// </summary>
    [Fact]
    public void ManyLinesScrollWithTheCursorAndLoseNoCharacter()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        field.LineType = LineType.MultiLineNewline;
        UiStage.Place(field, ui.Canvas.Transform, 0, 0, 300, 110);
        field.BeginEditing();
        // Chinese wraps without blanks, so that every character of a full line counts.
        field.text = string.Concat(System.Linq.Enumerable.Repeat("山河城堡", 20));
        ui.Frame();
        ui.Press(KeyCode.Home, KeyModifiers.Control);
        var shown = field.Label!.text;
        Assert.StartsWith(shown, field.text);
        ui.Press(KeyCode.Down);
        // Down from the very start lands at the start of the second line, so the cursor's place is
        // the number of characters in a full line. The shown text must then be a whole number of
        // such lines.
        var second = field.CursorPlace;
        Assert.Equal(0, shown.Length % second);
        ui.Press(KeyCode.End, KeyModifiers.Control);
        // What is hidden above the shown part must be whole lines too; a remainder would mean
        // characters lost where the text is cut.
        Assert.Equal(0, (field.text.Length - field.Label.text.Length) % second);
        ui.Press(KeyCode.Up);
        // One line up in the same column is exactly one full line back, even when the last line
        // isn't full.
        Assert.Equal(field.text.Length - second, field.CursorPlace);
    }

    [Fact]
    public void AnInputMethodShowsItsUnfinishedCharacters()
    {
        using var ui = new UiStage();
        var field = Make(ui);
        ui.Tap(100, 30);
        ui.Type("a");
        InputQueue.Composition("ni");
        // While characters are being composed, Backspace belongs to the input method. The field's
        // own "a" must survive it.
        ui.Press(KeyCode.Backspace);
        Assert.Equal(("a", "ani"), (field.text, field.Label!.text));
        // The finished character takes the place of the composed letters, which were shown in the
        // label but never part of the text.
        ui.Type("你");
        Assert.Equal(("a你", "a你"), (field.text, field.Label.text));
    }
}
