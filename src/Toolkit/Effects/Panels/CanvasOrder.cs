using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>
/// Keeps a canvas, and the effects on it, at a fixed distance above the canvas that it lies in, so that a panel draws them rightly
/// wherever it is opened.
/// </summary>
public class CanvasOrder : Behaviour
{
    /// <summary>The object's own unless set; its authored order is then the distance.</summary>
    public Canvas? m_pBindCanvas;

    /// <summary>Looked up anew each time unless set: a panel from the pool lies in another one every time.</summary>
    public Canvas? m_pParentCanvas;

    private readonly List<Renderer> m_pRenderer = [];
    private int m_nBindCanvasOrder;
    private int m_nParentCanvasOrder;
    private bool m_bInit;
    private bool isFresh;

    public void _Init()
    {
        if (m_bInit)
            return;
        m_bInit = true;
        if (m_pBindCanvas)
            return;
        m_pBindCanvas = GetComponent<Canvas>();
        if (!m_pBindCanvas)
            return;
        m_pBindCanvas.OverrideSorting = true;
        m_nBindCanvasOrder = m_pBindCanvas.SortingOrder;
    }

    /// <summary>Sorts everything as the canvas above is now. What is added below later keeps its own order until the next time.</summary>
    public void ReCalc()
    {
        _Init();
        var parent = m_pParentCanvas ? m_pParentCanvas : Above();
        if (!m_pBindCanvas || !parent)
            return;
        m_nParentCanvasOrder = parent.SortingOrder;
        var order = m_nParentCanvasOrder + m_nBindCanvasOrder;
        m_pBindCanvas.SortingOrder = order;
        m_pBindCanvas.SortingLayer = parent.SortingLayer;
        m_pBindCanvas.OverrideSorting = true;
        GameObject.GetComponentsInChildren(true, m_pRenderer);
        foreach (var renderer in m_pRenderer)
        {
            renderer.SortingLayer = parent.SortingLayer;
            renderer.SortingOrder = order;
        }
    }

    /// <param name="order">The new distance.</param>
    public void UpdateSortingOrder(int order)
    {
        _Init(); // which would replace the distance later
        m_nBindCanvasOrder = order;
        if (m_pBindCanvas)
            m_pBindCanvas.SortingOrder = order;
        ReCalc();
    }

    /// <summary>Takes the canvas's present order as the new distance.</summary>
    public void DynamicReCalc()
    {
        if (m_pBindCanvas)
            UpdateSortingOrder(m_pBindCanvas.SortingOrder);
    }

    protected override void OnEnable()
    {
        isFresh = true;
        if (m_bInit)
            ReCalc();
    }

    // What comes from the pool is put in its place only after it has been switched on.
    protected override void LateUpdate()
    {
        if (!isFresh)
            return;
        isFresh = false;
        ReCalc();
    }

    private Canvas? Above()
    {
        var above = Transform.Parent;
        return above ? above.GetComponentInParent<Canvas>(true) : null;
    }
}

/// <summary>What scripts call for effects.</summary>
public abstract class OpenEffectHelper : EffectHelper
{
    /// <summary>Sorts the nearest panel at or above the object anew.</summary>
    public static void CalcCanvasOrder(GameObject? go)
    {
        if (go && go.GetComponentInParent<CanvasOrder>(true) is { } order)
            order.ReCalc();
    }
}
