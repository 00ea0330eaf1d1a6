using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>How a <see cref="Selectable"/> shows its state on its target graphic.</summary>
public enum StateTransition
{
    None,
    Color,
    Sprite,
}

/// <summary>Each colour multiplies the target graphic's own.</summary>
public struct StateColors()
{
    public Color normal = Color.White;
    public Color highlighted = new(0.93f, 0.93f, 0.93f);
    public Color pressed = new(0.76f, 0.76f, 0.76f);
    public Color selected = Color.White;
    public Color disabled = new(0.78f, 0.78f, 0.78f, 0.5f);
    public float fadeSeconds = 0.1f;
}

/// <summary>Without a sprite for a state the target image shows its own.</summary>
public struct StateSprites
{
    public Sprite? highlighted;
    public Sprite? pressed;
    public Sprite? selected;
    public Sprite? disabled;
}

/// <summary>Something that can be used: it shows whether the pointer is over it or presses it, and can be switched off.</summary>
[Needs(typeof(RectTransform))]
public class Selectable : Behaviour, IPointerEnter, IPointerExit, IPointerDown, IPointerUp, ISelect, IDeselect, IMove
{
    private enum State
    {
        Normal,
        Highlighted,
        Pressed,
        Selected,
        Disabled,
    }

    private static readonly List<Selectable> active = [];
    private static readonly Vector3[] corners = new Vector3[4];

    [Stored] private bool interactable = true;
    [Stored] private StateTransition transition = StateTransition.Color;
    [Stored] private StateColors colors = new();
    [Stored] private StateSprites sprites;
    [Stored] private Graphic? targetGraphic;

    private bool isPointerInside, isPressed, isSelected;
    private State? shown;

    public RectTransform RectTransform => (RectTransform)Transform;

    public bool Interactable
    {
        get => interactable;
        set
        {
            interactable = value;
            Refresh();
        }
    }

    public StateTransition Transition
    {
        get => transition;
        set
        {
            ShowState(State.Normal, true);
            transition = value;
            shown = null;
            Refresh(true);
        }
    }

    public StateColors Colors
    {
        get => colors;
        set
        {
            colors = value;
            shown = null;
            Refresh(true);
        }
    }

    public StateSprites Sprites
    {
        get => sprites;
        set
        {
            sprites = value;
            shown = null;
            Refresh(true);
        }
    }

    /// <summary>What shows the state; the graphic beside the component unless set.</summary>
    public Graphic? TargetGraphic
    {
        get => targetGraphic;
        set
        {
            ShowState(State.Normal, true);
            targetGraphic = value;
            shown = null;
            Refresh(true);
        }
    }

    protected bool IsPressed => isPressed;

    /// <summary>Whether it and every group above it may be used.</summary>
    public bool IsInteractable()
    {
        if (!interactable)
            return false;
        for (var at = Transform; at; at = at.Parent)
        {
            if (at is not RectTransform { group: { } group })
                continue;
            if (!group.Interactable)
                return false;
            if (group.IgnoreParentGroups)
                break;
        }
        return true;
    }

    /// <summary>Makes it the element that keys and typed text go to.</summary>
    public void Select()
    {
        if (EventSystem.Current is { IsSelecting: false } system)
            system.Select(GameObject);
    }

    public virtual void OnPointerEntered(PointerEvent e)
    {
        isPointerInside = true;
        Refresh();
    }

    public virtual void OnPointerLeft(PointerEvent e)
    {
        isPointerInside = false;
        Refresh();
    }

    public virtual void OnPressed(PointerEvent e)
    {
        if (e.Button != 0)
            return;
        if (IsInteractable())
            Select();
        isPressed = true;
        Refresh();
    }

    public virtual void OnReleased(PointerEvent e)
    {
        if (e.Button != 0)
            return;
        isPressed = false;
        Refresh();
    }

    public virtual void OnSelected(EventData e)
    {
        isSelected = true;
        Refresh();
    }

    public virtual void OnDeselected(EventData e)
    {
        isSelected = false;
        Refresh();
    }

    /// <summary>An arrow key goes on to the nearest element that way.</summary>
    public virtual void OnMoved(MoveEvent e)
    {
        var way = e.Direction switch
        {
            MoveDirection.Left => Vector3.Left,
            MoveDirection.Right => Vector3.Right,
            MoveDirection.Up => Vector3.Up,
            _ => Vector3.Down,
        };
        way = Transform.Rotation * way;
        var (next, list) = (FindNeighbour(way), GetComponentInParent<ScrollView>());
        if (list && next?.GetComponentInParent<ScrollView>() != list)
        {
            list.RevealNow(RectTransform);
            next = FindNeighbour(way);
        }
        next?.Select();
    }

    protected internal override void OnEnable()
    {
        active.Add(this);
        if (!targetGraphic)
            targetGraphic = GetComponent<Graphic>();
        shown = null;
        Refresh(true);
    }

    protected internal override void OnDisable()
    {
        active.Remove(this);
        isPointerInside = isPressed = isSelected = false;
        if (EventSystem.Current is { IsSelecting: false } system && system.Selected == GameObject)
            system.Select(null);
        ShowState(State.Normal, true);
    }

    protected internal override void OnParentChanged() => Refresh();

    /// <summary>Brings the looks up to date after something that <see cref="IsInteractable"/> depends on has changed.</summary>
    protected void Refresh(bool instantly = false)
    {
        if (IsActiveAndEnabled)
            ShowState(StateNow(), instantly);
    }

    /// <summary>A group above them has changed what it allows.</summary>
    internal static void RefreshBelow(Transform top)
    {
        foreach (var selectable in active)
        {
            if (selectable.Transform.IsChildOf(top))
                selectable.Refresh();
        }
    }

    /// <summary>
    /// Where the arrow keys begin: what a screen is there for is large, and a reader begins at the upper left. The ways back are small
    /// or stand alone, a text field would keep the keys, and what surrounds others is a panel's shade.
    /// </summary>
    internal static GameObject? FindFirst(EventSystem system)
    {
        var open = active.FindAll(widget => widget is ISubmit and not InputField && widget.IsInteractable()
            && Array.Exists(widget.GetComponentsInChildren<Graphic>(), static part => part.Color.a > 0)
            && system.IsWithinReach(widget.GameObject)).ConvertAll(static widget => (Widget: widget, Place: widget.PlaceOnScreen()));
        open = open.FindAll(one => !open.Exists(other => one.Place.Contains(other.Place.Center) && !other.Widget.Transform.IsChildOf(one.Widget.Transform)));
        if (open.Count == 0)
            return null;
        var largest = open.Max(static one => one.Place.width * one.Place.height);
        return open.Where(one => one.Place.width * one.Place.height >= largest / 2)
            .OrderByDescending(one => open.Count(other => other.Widget.Transform.Parent == one.Widget.Transform.Parent))
            .ThenBy(static one => one.Place.Center.x - 4 * one.Place.Center.y).First().Widget.GameObject;
    }

    internal static void Reset() => active.Clear();

    private State StateNow()
    {
        if (!IsInteractable())
            return State.Disabled;
        if (isPressed)
            return State.Pressed;
        if (isPointerInside)
            return State.Highlighted;
        return isSelected ? State.Selected : State.Normal;
    }

    private void ShowState(State state, bool instantly)
    {
        if (shown == state || !targetGraphic)
            return;
        shown = state;
        switch (transition)
        {
            case StateTransition.Color:
                targetGraphic.TintTo(ColorOf(state), instantly ? 0 : colors.fadeSeconds, true);
                break;
            case StateTransition.Sprite when targetGraphic is Image image:
                image.OverrideSprite = SpriteOf(state);
                break;
        }
    }

    private Color ColorOf(State state) => state switch
    {
        State.Highlighted => colors.highlighted,
        State.Pressed => colors.pressed,
        State.Selected => colors.selected,
        State.Disabled => colors.disabled,
        _ => colors.normal,
    };

    private Sprite? SpriteOf(State state) => state switch
    {
        State.Highlighted => sprites.highlighted,
        State.Pressed => sprites.pressed,
        State.Selected => sprites.selected,
        State.Disabled => sprites.disabled,
        _ => null,
    };

    /// <summary>
    /// Near is better, and straight ahead is better than aside. What lies behind an open panel can't be pressed, and what surrounds this one,
    /// as the panel's shade does, isn't beside it. In its own list also what lies out of view is.
    /// </summary>
    private Selectable? FindNeighbour(Vector3 way)
    {
        var from = CentreOf(this);
        var list = GetComponentInParent<ScrollView>();
        Selectable? best = null;
        var bestScore = 0f;
        foreach (var other in active)
        {
            var there = CentreOf(other) - from;
            var ahead = Vector3.Dot(there, way);
            if (ahead <= 0 || other == this || !other.IsInteractable())
                continue;
            var score = ahead / there.SqrLength;
            if (score > bestScore && !other.Surrounds(from)
                && ((list && other.GetComponentInParent<ScrollView>() == list) || EventSystem.Current?.IsWithinReach(other.GameObject) == true))
                (best, bestScore) = (other, score);
        }
        return best;
    }

    private bool Surrounds(Vector3 place)
    {
        var point = Transform.InverseTransformPoint(place);
        return RectTransform.Rect.Contains(new Vector2(point.x, point.y));
    }

    private Rect PlaceOnScreen()
    {
        var camera = GetComponentInParent<Canvas>()?.EventCamera;
        var (min, max) = (new Vector2(float.MaxValue, float.MaxValue), new Vector2(float.MinValue, float.MinValue));
        RectTransform.GetWorldCorners(corners);
        foreach (var corner in corners)
        {
            var point = RectTools.WorldToScreen(camera, corner);
            (min, max) = (Vector2.Min(min, point), Vector2.Max(max, point));
        }
        return Rect.MinMax(min.x, min.y, max.x, max.y);
    }

    private static Vector3 CentreOf(Selectable selectable) => selectable.Transform.TransformPoint(Flat(selectable.RectTransform.Rect.Center));

    private static Vector3 Flat(Vector2 point) => new(point.x, point.y, 0);
}
