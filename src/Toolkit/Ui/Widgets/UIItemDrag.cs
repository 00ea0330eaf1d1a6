using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>An item of a list: drawn sideways it gives a copy that follows the finger, drawn up or down it moves the list.</summary>
public class UIItemDrag : Behaviour, IPrepareDrag, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>Called with <see cref="Index"/>.</summary>
    public Action<int>? onBeginDrag;
    public Action<int>? onDrag;
    public Action<int>? onEndDrag;

    public int Index;

    /// <summary>What the copy is made from, and what it hangs below. Without one the item itself moves, unless it belongs to a scroll view.</summary>
    public GameObject? NewItem;
    public Transform? NewItemRoot;

    /// <summary>Pixels after which the direction is known.</summary>
    public float MinDrag = 5;

    /// <summary>Whether the scroll view above takes part.</summary>
    public bool IsScroll;

    private PointerEvent? drag;
    private DragPlace place;
    private Vector3 grabbedAt;
    private Vector2 dragPos;
    private bool m_bIsDownUpDrag;
    private bool m_bIsLeftRightDrag;
    private RectTransform? m_pItemClone;
    private ScrollView? m_Scorll;

    // A press anywhere in a list stops its glide.
    public void OnDragPrepared(PointerEvent e)
    {
        if (m_Scorll)
            m_Scorll.OnDragPrepared(e);
    }

    public virtual void OnDragBegan(PointerEvent e)
    {
        drag = e;
        onBeginDrag?.Invoke(Index);
        dragPos = default;
        m_bIsDownUpDrag = m_bIsLeftRightDrag = false;
        if (m_Scorll)
            m_Scorll.OnDragBegan(e);
        var item = (RectTransform)Transform;
        place.Grab(item, e);
        if (RectTools.ScreenToWorld(item, e.Position, e.EnterCamera, out var pointer))
            grabbedAt = pointer - item.TransformPoint(item.Rect.Center);
    }

    public virtual void OnDragged(PointerEvent e)
    {
        if (!ItemPull.Decide(e, MinDrag, ref dragPos, ref m_bIsLeftRightDrag, ref m_bIsDownUpDrag))
            return;
        var item = (RectTransform)Transform;
        if (m_bIsLeftRightDrag && !m_pItemClone)
            m_pItemClone = CreateClone();
        if (m_pItemClone)
        {
            // Wherever the copy hangs, it lies where the item would.
            if (RectTools.ScreenToWorld(item, e.Position, e.PressCamera, out var pointer))
                m_pItemClone.Position = pointer - grabbedAt;
        }
        else if (m_Scorll)
            m_Scorll.OnDragged(e);
        else if (place.Follow(item, e, out var target))
            item.AnchoredPosition = target;
        onDrag?.Invoke(Index);
    }

    public virtual void OnDragEnded(PointerEvent e)
    {
        drag = null;
        onEndDrag?.Invoke(Index);
        if (m_Scorll)
            m_Scorll.OnDragEnded(e);
        RemoveClone();
    }

    protected override void Start()
    {
        if (IsScroll)
            m_Scorll = GetComponentInParent<ScrollView>();
    }

    protected override void OnDisable()
    {
        RemoveClone();
        // A drag that still lasts pulls out no other copy.
        m_bIsDownUpDrag = true;
        m_bIsLeftRightDrag = false;
    }

    protected override void OnDestroy()
    {
        // An item that ends under the finger hears nothing more of the drag.
        if (drag is not null && m_Scorll)
            m_Scorll.OnDragEnded(drag);
        onBeginDrag = onDrag = onEndDrag = null;
        NewItem = null;
        NewItemRoot = null;
        m_Scorll = null;
    }

    private RectTransform? CreateClone()
    {
        if (!NewItem)
            return null;
        var clone = Copy(NewItem, NewItemRoot);
        ItemPull.Show(clone);
        return clone.Transform as RectTransform;
    }

    private void RemoveClone()
    {
        if (m_pItemClone)
            Destroy(m_pItemClone.GameObject);
        m_pItemClone = null;
    }
}
