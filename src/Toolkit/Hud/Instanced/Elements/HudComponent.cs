/*
 * Keeps a component's look in stored fields and passes it on to a list of snippets, which stand
 * for its instances in the batch. ResizeDataSnippet sets how many there are, gives new ones the
 * present look and asks the parent canvas for a reorder; OnReorder then hands them over. The
 * properties store a value before they pass it on, whereas the Set methods reach only the snippets
 * that exist at the time.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>A text, picture or number of a canvas. Scripts find it by its name. Positions count a hundred units for one of the world.</summary>
[Serializable]
public class HudComponent : HudComponentBase
{
    /// <summary>Quads in one instance.</summary>
    public const int quadCount = 9;

    public bool m_Show = true;
    public string m_Name = "";
    public Vector2 m_Position;
    public float m_Angle;
    public Color m_Color = Color.White;
    private readonly List<HudDataSnippet> dataSnippets = [];
    /// <summary>
    /// Null until SetShow is called; from then on it outranks m_Show for snippets added later.
    /// </summary>
    private bool? isShown;

    public string name => m_Name;

    public Vector2 position
    {
        get => m_Position;
        set
        {
            // Stored even while there are no snippets, since ResizeDataSnippet places new ones by
            // it.
            m_Position = value;
            SetPosition(value);
        }
    }

    /// <summary>In degrees.</summary>
    public float angle
    {
        get => m_Angle;
        set
        {
            m_Angle = value;
            SetAngle(value);
        }
    }

    public Color color
    {
        get => m_Color;
        set
        {
            m_Color = value;
            SetColor(value);
        }
    }

    public int SnippetCount => dataSnippets.Count;

    public void SetPosition(Vector2 position)
    {
        foreach (var snippet in dataSnippets)
        {
            // Snippets count in world units: 250 here becomes 2.5 there.
            snippet.SetPosition(position / 100);
            snippet.WriteParamData();
        }
    }

    public void SetAngle(float angle)
    {
        foreach (var snippet in dataSnippets)
        {
            snippet.SetAngle(angle);
            snippet.WriteParamData();
        }
    }

    public void SetColor(Color color)
    {
        foreach (var snippet in dataSnippets)
        {
            snippet.SetColor(color);
            snippet.WriteParamData();
        }
    }

    public void SetEnable(bool enable)
    {
        foreach (var snippet in dataSnippets)
            snippet.SetEnable(enable);
    }

    /// <summary>What the component gets later, such as a longer text, is hidden and shown with it.</summary>
    public void SetShow(bool show)
    {
        isShown = show;
        foreach (var snippet in dataSnippets)
            snippet.SetShow(show);
    }

    /// <summary>
    /// Adds and removes at the end, so the snippets that stay keep their index and state. The count
    /// must not be negative; an unchanged one costs no reorder.
    /// </summary>
    public void ResizeDataSnippet(int count)
    {
        if (dataSnippets.Count == count || parent is null)
            return;
        while (dataSnippets.Count < count)
        {
            var added = new HudDataSnippet(this);
            added.Init(isShown ?? m_Show, parent.transId);
            // OnEnable may have run before this snippet existed, so the state comes from the
            // parent.
            added.SetEnable(parent.IsActiveAndEnabled);
            added.SetColor(m_Color);
            added.SetPosition(m_Position / 100);
            added.SetAngle(m_Angle);
            dataSnippets.Add(added);
        }
        while (dataSnippets.Count > count)
        {
            dataSnippets[^1].SetShow(false); // until the batch has dropped it
            dataSnippets.RemoveAt(dataSnippets.Count - 1);
        }
        parent.TriggerReorder();
    }

    /// <summary>
    /// As uint, -1 becomes 4294967295, so one comparison turns away negative indices too.
    /// </summary>
    public HudDataSnippet? GetDataSnippet(int index) => (uint)index < (uint)dataSnippets.Count ? dataSnippets[index] : null;

    public override void OnReorder()
    {
        // Of three snippets, 2 goes first and 0 last, so 0 is drawn over the others.
        for (var i = dataSnippets.Count - 1; i >= 0; i--)
            dataSnippets[i].OnReorder();
    }

    public override void Destroy()
    {
        base.Destroy();
        dataSnippets.Clear();
    }

    internal override void ForgetSlots()
    {
        foreach (var snippet in dataSnippets)
            snippet.ForgetSlots();
    }

    protected override void OnEnable() => SetEnable(true);

    protected override void OnDisable() => SetEnable(false);
}
