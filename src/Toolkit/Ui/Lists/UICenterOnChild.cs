using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets a scroll view come to rest with one of its items in the middle, or where the first item stands at the beginning.</summary>
public class UICenterOnChild : Behaviour, IBeginDrag, IEndDrag
{
    /// <summary>Where items come to rest.</summary>
    public enum CenterMode
    {
        /// <summary>In the middle of the view.</summary>
        centerOnChild,
        /// <summary>In the view's upper left corner.</summary>
        centerOnItem,
    }

    /// <summary>Closer than this counts as there.</summary>
    private const float Near = 0.01f;

    /// <summary>Hears of the item when the way to it begins, and when it is there.</summary>
    public Action<GameObject?>? onCenterCallBack;
    public Action<GameObject?>? onCenterFinshed;

    public ScrollView? scroll;

    /// <summary>The parent of the items.</summary>
    public Transform? content;
    public CenterMode centerMode;

    /// <summary>The share of the remaining way that is covered in a second.</summary>
    public float speed = 10;

    private Vector3 targetPos;
    private bool centering;
    private bool bIsInit;
    private bool isDragged;

    /// <summary>The view was hidden during a drag, whose end tells nothing any more.</summary>
    private bool hasLostDrag;

    /// <summary>The player has moved the content, and no item was centred since.</summary>
    private bool isAstray;

    /// <summary>The item that was centred last, or is on its way.</summary>
    public GameObject? centeredObject { get; private set; }

    /// <summary>The place where items come to rest, in the world.</summary>
    private Vector3 SnapPoint
    {
        get
        {
            var view = scroll!.RectTransform.Rect;
            if (centerMode == CenterMode.centerOnChild)
                return scroll.Transform.TransformPoint(new Vector3(view.Center.x, view.Center.y, 0));
            var item = content!.ChildCount > 0 && content.GetChild(0) is RectTransform first ? first.Rect.Size : default;
            return scroll.Transform.TransformPoint(new Vector3(view.XMin + item.x / 2, view.YMax - item.y / 2, 0));
        }
    }

    public void CenterOn(Transform? target)
    {
        Prepare();
        if (target && scroll && content)
            CenterOn(target, SnapPoint);
    }

    /// <summary>Centres the nearest active item.</summary>
    public void reCenter()
    {
        if (!scroll || !content)
            return;
        var point = SnapPoint;
        Transform? nearest = null;
        var shortest = float.PositiveInfinity;
        for (var i = 0; i < content.ChildCount; i++)
        {
            var child = content.GetChild(i);
            var way = ((Vector2)child.Position - (Vector2)point).SqrLength;
            if (!child.GameObject.ActiveInHierarchy || way >= shortest)
                continue;
            (nearest, shortest) = (child, way);
        }
        if (nearest)
            CenterOn(nearest, point);
    }

    public void OnDragBegan(PointerEvent e)
    {
        centering = hasLostDrag = false;
        targetPos = default;
        isDragged = true;
    }

    public void OnDragEnded(PointerEvent e)
    {
        isDragged = false;
        if (hasLostDrag)
        {
            hasLostDrag = false;
            return;
        }
        if (scroll)
            scroll.StopMovement();
        reCenter();
    }

    protected override void Start() => Prepare();

    protected override void OnDisable()
    {
        // Who is only switched off may be back before the drag ends.
        if (!isDragged || GameObject.ActiveInHierarchy)
            return;
        isDragged = false;
        hasLostDrag = isAstray = true;
    }

    protected override void Update()
    {
        if (scroll && scroll.FollowsWheel)
        {
            isAstray = true;
            centering = false;
            return;
        }
        if (isAstray)
        {
            isAstray = false;
            reCenter();
        }
        if (!centering || !content)
            return;
        var part = Math.Clamp(speed * Time.DeltaTime, 0, 1);
        var place = Vector2.Lerp((Vector2)content.LocalPosition, (Vector2)targetPos, part);
        var isThere = (place - (Vector2)targetPos).Length < Near;
        content.LocalPosition = isThere ? targetPos : new Vector3(place.x, place.y, 0);
        if (!isThere)
            return;
        centering = false;
        onCenterFinshed?.Invoke(centeredObject);
    }

    private void Prepare()
    {
        if (bIsInit)
            return;
        bIsInit = true;
        if (scroll)
            scroll.Movement = ScrollMovement.Unrestricted;
        if (content && content.GetComponent<LayoutGroup>())
            content.ForceRebuildLayoutImmediate();
        reCenter();
    }

    private void CenterOn(Transform target, Vector3 point)
    {
        centeredObject = target.GameObject;
        var space = content!.Parent;
        var way = space ? space.InverseTransformPoint(point) - space.InverseTransformPoint(target.Position) : point - target.Position;
        var place = content.LocalPosition;
        targetPos = new Vector3(place.x + (scroll!.Horizontal ? way.x : 0), place.y + (scroll.Vertical ? way.y : 0), 0);
        centering = true;
        isAstray = false;
        scroll.StopMovement();
        onCenterCallBack?.Invoke(centeredObject);
    }
}

/// <summary>On an item: a tap centres it.</summary>
public class UICenterOnClick : Behaviour, IPointerDown, IPointerUp
{
    private bool bIsClick;

    public void OnPressed(PointerEvent e) => bIsClick = true;

    public void OnReleased(PointerEvent e)
    {
        if (bIsClick && !e.IsDragging && !e.IsCancelled && GetComponentInParent<UICenterOnChild>() is { enabled: true } view)
            view.CenterOn(Transform);
        bIsClick = false;
    }
}
