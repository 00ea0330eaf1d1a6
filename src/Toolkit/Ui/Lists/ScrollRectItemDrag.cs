using System;
using Brimhold.Engine;
using Quarn.Modular.UI;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Lets the player pull an item out of a list that scrolls up and down: a sideways drag makes a copy that follows the finger, any other
/// one scrolls the list.
/// </summary>
public class ScrollRectItemDrag : Behaviour, IPrepareDrag, IBeginDrag, IDrag, IEndDrag
{
    /// <summary>Kept for the scripts, like the next one; only the end of a drag is reported.</summary>
    public Action<int>? OnBeginDragCall;
    public Action<int>? OnDragCall;

    /// <summary>Called with <see cref="Index"/> when the copy is let go over <see cref="AreaTarget"/>.</summary>
    public Action<int>? OnEndDragCall;

    /// <summary>What the item shows; scripts set it.</summary>
    public int Index;

    /// <summary>What the copy is made from. Without it, every drag scrolls.</summary>
    public GameObject? NewItem;

    /// <summary>What the copy hangs in; the whole interface unless set.</summary>
    public Transform? NewItemRoot;

    public GameObject? AreaTarget;

    /// <summary>The nearest one around the item unless set.</summary>
    public ScrollView? Scorll;

    /// <summary>How many pixels a drag must be long before its direction counts.</summary>
    public float MinDrag = 5;

    private PointerEvent? drag;
    private Vector2 vec_Drag;
    private bool m_bIsDownUpDrag, m_bIsLeftRightDrag;
    private Transform? m_pItemClone;

    // A press anywhere in a list stops its glide.
    public void OnDragPrepared(PointerEvent e) => Scorll?.OnDragPrepared(e);

    public void OnDragBegan(PointerEvent e)
    {
        drag = e;
        m_bIsDownUpDrag = m_bIsLeftRightDrag = false;
        vec_Drag = default;
        Scorll?.OnDragBegan(e);
    }

    public void OnDragged(PointerEvent e)
    {
        if (!ItemPull.Decide(e, MinDrag, ref vec_Drag, ref m_bIsLeftRightDrag, ref m_bIsDownUpDrag))
            return;
        if (m_bIsLeftRightDrag && !m_pItemClone)
            CreateItem();
        if (m_pItemClone)
            MoveItem(e);
        else
            Scorll?.OnDragged(e);
    }

    public void OnDragEnded(PointerEvent e)
    {
        drag = null;
        Scorll?.OnDragEnded(e);
        if (!e.IsCancelled && m_pItemClone && AreaTarget && UIPlaces.Contains((RectTransform)AreaTarget.Transform, m_pItemClone.Position))
            OnEndDragCall?.Invoke(Index);
        ClearItem();
    }

    protected override void Start()
    {
        if (!NewItemRoot)
            NewItemRoot = UIRoot.Instance.Transform;
        if (!Scorll)
            Scorll = GetComponentInParent<ScrollView>();
    }

    protected override void OnDisable()
    {
        ClearItem();
        // A drag that still lasts pulls out no other copy.
        m_bIsDownUpDrag = true;
        m_bIsLeftRightDrag = false;
    }

    protected override void OnDestroy()
    {
        // An item that ends under the finger hears nothing more of the drag.
        if (drag is not null && Scorll)
            Scorll.OnDragEnded(drag);
        OnEndDragCall = null;
        NewItem = AreaTarget = null;
        NewItemRoot = null;
        Scorll = null;
    }

    private void CreateItem()
    {
        if (!NewItem)
            return;
        m_pItemClone = Copy(NewItem).Transform;
        m_pItemClone.SetParent(NewItemRoot);
        ItemPull.Show(m_pItemClone.GameObject);
    }

    private void MoveItem(PointerEvent e)
    {
        var place = UIPlaces.FromScreen(NewItemRoot as RectTransform, e.Position);
        m_pItemClone!.LocalPosition = new Vector3(place.x, place.y, 0);
    }

    private void ClearItem()
    {
        if (m_pItemClone)
            Destroy(m_pItemClone.GameObject);
        m_pItemClone = null;
    }
}
