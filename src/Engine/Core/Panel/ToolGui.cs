using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Labels and buttons for developers' tools, which describe them anew in every frame: what isn't asked for again is gone.
/// They stand below each other at the upper left of the screen.
/// </summary>
public sealed class ToolGui : Behaviour
{
    private const int Order = 31999;
    private const float RowHeight = 72;

    private sealed class Row(Text label, Button? button)
    {
        public readonly Text Label = label;
        public readonly Button? Button = button;
        public bool WasClicked;
    }

    private static ToolGui? current;

    private readonly List<Action<ToolGui>> passes = [];
    private readonly List<Row> labels = [], buttons = [];
    private int usedLabels, usedButtons;

    /// <summary>Calls the tool in every frame from now on.</summary>
    public static void Add(Action<ToolGui> pass)
    {
        if (!current)
            current = WidgetFactory.Screen("Tools", Order).GameObject.AddComponent<ToolGui>();
        current.passes.Add(pass);
    }

    public static void Remove(Action<ToolGui> pass)
    {
        if (!current)
            return;
        current.passes.Remove(pass);
        if (current.passes.Count == 0)
            Destroy(current.GameObject);
    }

    public void Label(string text)
    {
        if (usedLabels == labels.Count)
            labels.Add(new Row(WidgetFactory.Label(Transform, "", 30), null));
        Place(labels[usedLabels++], text);
    }

    /// <returns>Whether it has been clicked since the last frame.</returns>
    public bool Button(string text)
    {
        if (usedButtons == buttons.Count)
        {
            var made = WidgetFactory.Button(Transform, text);
            var added = new Row(made.GetComponentInChildren<Text>()!, made);
            made.Clicked.Add(() => added.WasClicked = true);
            buttons.Add(added);
        }
        var row = buttons[usedButtons++];
        Place(row, text);
        var clicked = row.WasClicked;
        row.WasClicked = false;
        return clicked;
    }

    protected internal override void LateUpdate()
    {
        usedLabels = usedButtons = 0;
        // A tool may leave while it is called.
        for (var i = passes.Count - 1; i >= 0; i--)
        {
            try
            {
                passes[i](this);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, "a developers' tool");
                passes.RemoveAt(i);
            }
        }
        for (var i = usedLabels; i < labels.Count; i++)
            labels[i].Label.GameObject.SetActive(false);
        for (var i = usedButtons; i < buttons.Count; i++)
            buttons[i].Button!.GameObject.SetActive(false);
    }

    private void Place(Row row, string text)
    {
        row.Label.text = text;
        var rect = row.Button ? row.Button.RectTransform : row.Label.RectTransform;
        rect.GameObject.SetActive(true);
        rect.AnchorMin = rect.AnchorMax = rect.Pivot = new Vector2(0, 1);
        rect.SizeDelta = new Vector2(row.Button ? 320 : 1000, RowHeight - 8);
        rect.AnchoredPosition = new Vector2(24, -24 - (usedLabels + usedButtons - 1) * RowHeight);
    }
}
