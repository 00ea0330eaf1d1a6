using System;

namespace Brimhold.Engine;

/// <summary>Decides on a character before it comes into the text.</summary>
/// <returns>The character to take instead, 0 for none.</returns>
public delegate char CharacterCheck(string text, int place, char character);

/// <summary>A text that the player writes, with a cursor, a selection and the clipboard.</summary>
public partial class InputField : Selectable, IPointerClick, IPrepareDrag, IDrag, IEndDrag, IUpdateSelected, ISubmit, ICancel
{
    private const char Dot = '•';

    [Stored] private TextGraphic? label;
    [Stored] private Graphic? placeholder;
    [Stored] private LineType lineType;
    [Stored] private ContentType contentType;
    [Stored] private int characterLimit;
    [Stored] private bool readOnly;
    [Stored] private Color cursorColor = new(0.2f, 0.2f, 0.2f);
    [Stored] private Color selectionColor = new(0.25f, 0.55f, 0.95f, 0.4f);

    /// <summary>The text as it was written, whatever is shown of it.</summary>
    [Stored] protected string content = "";

    private string textBefore = "";

    /// <summary>Raised after each change of the text, by the player or by code.</summary>
    public UiEvent<string> ValueChanged { get; } = new();

    /// <summary>The enter key was pressed in a field that takes no new lines.</summary>
    public UiEvent<string> Submitted { get; } = new();

    /// <summary>The player has left the field.</summary>
    public UiEvent<string> EditingEnded { get; } = new();

    /// <summary>Takes the place of the content type's own rule. Of several the last one decides.</summary>
    public CharacterCheck? Validation { get; set; }

    public virtual string text { get => content; set => SetText(value, true); }

    /// <summary>Shows the text. Tags in it are not read.</summary>
    public TextGraphic? Label
    {
        get => label;
        set
        {
            RemoveCursor();
            label = value;
            Show();
        }
    }

    /// <summary>Seen while the text is empty.</summary>
    public Graphic? Placeholder
    {
        get => placeholder;
        set
        {
            placeholder = value;
            Show();
        }
    }

    public LineType LineType
    {
        get => lineType;
        set
        {
            lineType = value;
            Show();
        }
    }

    public ContentType ContentType
    {
        get => contentType;
        set
        {
            contentType = value;
            Show();
        }
    }

    /// <summary>The most UTF-16 units that the player can write; 0 sets no limit.</summary>
    public int CharacterLimit { get => characterLimit; set => characterLimit = Math.Max(0, value); }

    public bool ReadOnly { get => readOnly; set => readOnly = value; }

    public Color CursorColor { get => cursorColor; set => cursorColor = value; }

    public Color SelectionColor { get => selectionColor; set => selectionColor = value; }

    /// <summary>What the player types goes into this field.</summary>
    public bool IsEditing { get; private set; }

    /// <summary>Changes the text and what is seen of it, without an event.</summary>
    public void SetSilently(string? value) => SetText(value, false);

    /// <summary>Selects the field, so that the player can write at once.</summary>
    public void BeginEditing()
    {
        Select();
        // There are moments when it can't be selected, and then the player's letters would go elsewhere.
        if (EventSystem.Current is { IsSelecting: false } system && system.Selected == GameObject)
            StartEditing();
    }

    public void EndEditing()
    {
        StopEditing();
        // Who has heard of it may have begun the next field, or this one again.
        if (!IsEditing && EventSystem.Current is { IsSelecting: false } system && system.Selected == GameObject)
            system.Select(null);
    }

    public override void OnSelected(EventData e)
    {
        base.OnSelected(e);
        StartEditing();
    }

    public override void OnDeselected(EventData e)
    {
        base.OnDeselected(e);
        StopEditing();
    }

    /// <summary>Keeps the press from reaching what lies below.</summary>
    public virtual void OnClicked(PointerEvent e)
    {
    }

    /// <summary>Begins to write after the field was reached with the arrow keys.</summary>
    public virtual void OnSubmitted(EventData e) => BeginEditing();

    public virtual void OnCancelled(EventData e) => EndEditing();

    protected internal override void OnEnable()
    {
        base.OnEnable();
        Show();
    }

    protected internal override void OnDisable()
    {
        StopEditing();
        base.OnDisable();
    }

    protected internal override void OnRectChanged() => Show();

    private void StartEditing()
    {
        if (IsEditing || !IsActiveAndEnabled || !IsInteractable())
            return;
        IsEditing = true;
        textBefore = content;
        PutCursor(content.Length, false);
    }

    private void StopEditing()
    {
        if (!IsEditing)
            return;
        IsEditing = false;
        Input.TextArea = null;
        PutCursor(0, false);
        EditingEnded.Raise(text);
    }

    private void SetText(string? value, bool tell)
    {
        value = (value ?? "").Replace("\r\n", "\n").Replace('\r', '\n');
        if (lineType != LineType.MultiLineNewline)
            value = value.Replace('\n', ' ');
        if (characterLimit > 0 && value.Length > characterLimit)
            value = value[..(char.IsHighSurrogate(value[characterLimit - 1]) ? characterLimit - 1 : characterLimit)];
        if (value == content)
            return;
        // What the player hasn't written himself isn't taken back with what he has.
        if (content == textBefore)
            textBefore = value;
        content = value;
        // Not into the middle of a character of the new text.
        PutCursor(cursor == 0 ? 0 : TextSteps.Next(content, TextSteps.Previous(content, Math.Min(cursor, content.Length))), false);
        if (tell)
            ValueChanged.Raise(text);
    }
}
