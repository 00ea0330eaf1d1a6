/*
 * Swaps text and field components for their counterparts of the other direction, on the same
 * objects. The two ConvertChildren methods collect fields first and labels second, and hand each
 * to a method that picks the new type and the text to carry over. All of these end in one of the
 * two Replace methods, which destroy the old component, add the new one and copy its settings. The
 * one for fields calls back into the one for labels, so a field's label and placeholder turn with
 * it.
 */
using System;
using Brimhold.Engine;
using ORN.Core.UI;

namespace Brimhold.Sdk.Foundation.Texts;

/// <summary>
/// Turns the labels and fields of a panel round for languages that run to the left, and back. They are replaced on their objects, so
/// whoever holds one must look for it again afterwards.
/// </summary>
public static class NativeRTLHelper
{
    public static void ConvertChildrenToRtl(GameObject root)
    {
        // Fields and labels that are turned already are left out, so a second call doesn't mirror
        // their alignment back.
        foreach (var field in Array.FindAll(root.GetComponentsInChildren<InputField>(true), field => field is not InputFieldRTLAdapter))
            ReplaceInputFieldWithInputFieldRTLAdapter(field);
        // Not before: a field has replaced its own labels, however deep they lie in it.
        foreach (var label in Array.FindAll(root.GetComponentsInChildren<Text>(true), label => label is not (TextRTL or ORNHyperlinkText) && !IsInField(label)))
            ReplaceTxtWithTextRTL(label);
    }

    public static void ConvertChildrenToLtr(GameObject root)
    {
        foreach (var field in root.GetComponentsInChildren<InputFieldRTLAdapter>(true))
            ReplaceInputFieldRTLAdapterWithInputField(field);
        foreach (var label in Array.FindAll(root.GetComponentsInChildren<TextRTL>(true), label => !IsInField(label)))
            ReplaceTxtRTLWithText(label);
    }

    public static TextRTL ReplaceTxtWithTextRTL(Text label) => Replace<TextRTL>(label, label.text);

    /// <summary>
    /// Takes the logical text, so that the plain label gets the order of typing.
    /// </summary>
    public static Text ReplaceTxtRTLWithText(TextRTL label) => Replace<Text>(label, label.LogicalText);

    /// <summary>
    /// Anything but a plain Text, such as an image as placeholder, a label already turned or null,
    /// is handed back as it is.
    /// </summary>
    public static InputFieldRTLAdapter ReplaceInputFieldWithInputFieldRTLAdapter(InputField field) =>
        Replace<InputFieldRTLAdapter>(field, label => label is Text and not TextRTL ? ReplaceTxtWithTextRTL((Text)label) : label);

    public static InputField ReplaceInputFieldRTLAdapterWithInputField(InputFieldRTLAdapter field) =>
        Replace<InputField>(field, label => label is TextRTL turned ? ReplaceTxtRTLWithText(turned) : label);

    /// <summary>Left becomes right.</summary>
    public static TextAnchor TransformRTLAlignment(TextAnchor anchor) => anchor switch
    {
        TextAnchor.UpperLeft => TextAnchor.UpperRight,
        TextAnchor.UpperRight => TextAnchor.UpperLeft,
        TextAnchor.MiddleLeft => TextAnchor.MiddleRight,
        TextAnchor.MiddleRight => TextAnchor.MiddleLeft,
        TextAnchor.LowerLeft => TextAnchor.LowerRight,
        TextAnchor.LowerRight => TextAnchor.LowerLeft,
        _ => anchor,
    };

    /// <summary>
    /// Looks at the direct parent alone; a label deeper inside a field doesn't count as being in
    /// it.
    /// </summary>
    private static bool IsInField(Text label) => label.Transform.Parent is { } parent && parent.GetComponent<InputField>() is not null;

    private static T Replace<T>(Text old, string text) where T : Text
    {
        var owner = old.GameObject;
        // Collected while the old label is still on its object, for the references that are mended
        // at the end.
        var widgets = old.GetComponentsInParent<Selectable>(true);
        EngineObject.DestroyNow(old);
        var made = owner.AddComponent<T>();
        // The fields of a destroyed component stay readable.
        made.enabled = old.enabled;
        made.Font = old.Font;
        made.FontSize = old.FontSize;
        made.FontStyle = old.FontStyle;
        made.Color = old.Color;
        // Serves both directions, as mirroring twice restores the anchor: UpperLeft becomes
        // UpperRight and then UpperLeft again. Centred anchors stay.
        made.Alignment = TransformRTLAlignment(old.Alignment);
        made.BestFit = old.BestFit;
        made.BestFitMaxSize = old.BestFitMaxSize;
        made.BestFitMinSize = old.BestFitMinSize;
        made.Wrap = old.Wrap;
        made.Overflow = old.Overflow;
        made.LineSpacing = old.LineSpacing;
        made.SupportsTags = old.SupportsTags;
        made.RaycastTarget = old.RaycastTarget;
        // Only a material of its own is carried over; otherwise the new label keeps the default of
        // its own type.
        if (old.Material != old.DefaultMaterial)
            made.Material = old.Material;
        made.text = text;
        foreach (var widget in widgets)
        {
            // Compares identity, since the old label is destroyed by now. Without this, a widget
            // would go on pointing to the destroyed label.
            if (ReferenceEquals(widget.TargetGraphic, old))
                widget.TargetGraphic = made;
            if (widget is Dropdown list && ReferenceEquals(list.CaptionLabel, old))
                list.CaptionLabel = made;
            if (widget is DropdownItem item && ReferenceEquals(item.Label, old))
                item.Label = made;
        }
        return made;
    }

    private static T Replace<T>(InputField old, Func<Graphic?, Graphic?> turn) where T : InputField
    {
        var owner = old.GameObject;
        // Released first, so that the old field doesn't write into them any more.
        (var label, var placeholder, var target) = (old.Label, old.Placeholder, old.TargetGraphic);
        (old.Label, old.Placeholder) = (null, null);
        EngineObject.DestroyNow(old);
        var made = owner.AddComponent<T>();
        made.enabled = old.enabled;
        made.LineType = old.LineType;
        made.ContentType = old.ContentType;
        made.CharacterLimit = old.CharacterLimit;
        made.ReadOnly = old.ReadOnly;
        made.CursorColor = old.CursorColor;
        made.SelectionColor = old.SelectionColor;
        made.Validation = old.Validation;
        made.Interactable = old.Interactable;
        made.Transition = old.Transition;
        made.Colors = old.Colors;
        made.Sprites = old.Sprites;
        // Must come before the labels are turned: if the target is one of them, it is destroyed
        // there, and only a Selectable that already points to it is given the replacement.
        made.TargetGraphic = target;
        made.Label = turn(label) as TextGraphic;
        made.Placeholder = turn(placeholder);
        made.SetSilently(old.text);
        // Listeners move over only after the text is set, so filling the new field can't reach
        // them.
        made.ValueChanged.AddAll(old.ValueChanged);
        made.Submitted.AddAll(old.Submitted);
        made.EditingEnded.AddAll(old.EditingEnded);
        return made;
    }
}
