using Brimhold.Engine;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>Tells what a field for languages that run to the left shows, and where its cursor is.</summary>
public class InputFieldRTL : Behaviour
{
    internal const float CaretWidth = 1;

    private InputFieldRTLAdapter? adapter;

    public static string Clipboard { get => Brimhold.Engine.Clipboard.Text; set => Brimhold.Engine.Clipboard.Text = value; }

    /// <summary>null once an ordinary field has taken the adapter's place.</summary>
    public InputFieldRTLAdapter? InputFieldRtlAdapter => adapter ? adapter : adapter = GetComponent<InputFieldRTLAdapter>();

    public UiEvent<string>? onValueChanged => InputFieldRtlAdapter?.ValueChanged;

    /// <summary>Raised each time the cursor or the text has changed.</summary>
    public UiEvent onCaretPositionChangedEvent { get; } = new();

    /// <summary>The cursor's rectangle in the label's space, with its own width left free before it.</summary>
    public Rect CaretCursorInfo { get; private set; }

    public TextGraphic? textComponent { get => InputFieldRtlAdapter?.Label; set => InputFieldRtlAdapter?.Label = value; }

    /// <summary>What is seen, from left to right.</summary>
    public string VisualText => InputFieldRtlAdapter?.VisualText ?? "";

    /// <summary>Gives what is seen, takes what is typed.</summary>
    public string Text { get => VisualText; set => LogicalText = value; }

    /// <summary>In the order of typing.</summary>
    public string LogicalText { get => InputFieldRtlAdapter?.text ?? ""; set => InputFieldRtlAdapter?.text = value; }

    /// <summary>Counts in <see cref="LogicalText"/>.</summary>
    public int LogicalCaretPosition { get => InputFieldRtlAdapter?.CursorPlace ?? 0; set => InputFieldRtlAdapter?.CursorPlace = value; }

    public int CharacterLimit => InputFieldRtlAdapter?.CharacterLimit ?? 0;

    internal void MoveCaret(Rect caret)
    {
        CaretCursorInfo = new Rect(caret.x - CaretWidth, caret.y, CaretWidth, caret.height);
        onCaretPositionChangedEvent.Raise();
    }
}
