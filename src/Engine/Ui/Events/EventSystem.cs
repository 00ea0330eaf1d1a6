using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Brings pointer, wheel and keys to the elements on the screen. Of several in the scenes, the first one works.</summary>
public partial class EventSystem : Behaviour
{
    private static readonly List<EventSystem> active = [];

    [Stored] private GameObject? firstSelected;
    [Stored] private int dragThreshold = 10;

    private readonly EventData plain = new();
    private readonly EventData typing = new();
    private readonly MoveEvent move = new();
    private readonly PointerEvent probe = new();

    private FocusRing? ring;

    /// <summary>null while no scene has brought one.</summary>
    public static EventSystem? Current => active.Count > 0 ? active[0] : null;

    /// <summary>The element that keys and typed text go to.</summary>
    public GameObject? Selected { get; private set; }

    /// <summary>What an arrow key selects while nothing within reach is; without it the interface chooses.</summary>
    public GameObject? FirstSelected { get => firstSelected; set => firstSelected = value; }

    /// <summary>The player has pressed an arrow key since he last used a pointer, so he must see what is selected.</summary>
    public bool SteersWithKeys { get; private set; }

    /// <summary>A selection is being changed right now; its handlers can't start another.</summary>
    public bool IsSelecting { get; private set; }

    /// <summary>How many pixels a pointer moves before its press becomes a drag.</summary>
    public int DragThreshold { get => dragThreshold; set => dragThreshold = value; }

    /// <param name="target">null selects nothing.</param>
    public void Select(GameObject? target)
    {
        if (IsSelecting)
        {
            EngineLog.Error($"\"{target?.Name}\" can't be selected while the selection is being changed");
            return;
        }
        if (target == Selected)
            return;
        IsSelecting = true;
        try
        {
            EventKinds.Deselect.Send(Selected, Plain());
            Selected = target;
            EventKinds.Select.Send(target, Plain());
        }
        finally
        {
            IsSelecting = false;
        }
    }

    /// <summary>Presses an element for a key.</summary>
    public void Submit(GameObject element)
    {
        Clicked.Raise(element);
        EventKinds.Submit.Send(element, Plain());
    }

    /// <summary>Asks all active raycasters and fills the caller's list anew, topmost hit first.</summary>
    public void Raycast(PointerEvent pointer, List<PointerHit> hits)
    {
        hits.Clear();
        // A filter may switch raycasters off.
        for (var i = 0; i < Raycaster.Active.Count; i++)
            Raycaster.Active[i].Raycast(pointer, hits);
        HitOrder.Sort(hits);
    }

    /// <summary>Whether the pointer could press an element: some part of it is in view, and nothing lies over that.</summary>
    public bool IsWithinReach(GameObject? element)
    {
        if (!element)
            return false;
        foreach (var graphic in element.GetComponentsInChildren<Graphic>())
        {
            if (graphic.RaycastTarget && graphic.Canvas is { } canvas
                && IsOnTop(element.Transform, RectTools.WorldToScreen(canvas.EventCamera, graphic.Transform.TransformPoint(graphic.RectTransform.Rect.Center))))
                return true;
        }
        return false;
    }

    /// <summary>Whether the pointer would meet an object, or what belongs to it, at this place.</summary>
    internal bool IsOnTop(Transform element, Vector2 place)
    {
        if (!new Rect(0, 0, Screen.Width, Screen.Height).Contains(place))
            return false;
        probe.Position = place;
        Raycast(probe, hits);
        var isOnTop = hits.Count > 0 && hits[0].GameObject is { } top
            && (top.Transform.IsChildOf(element) || top.GetComponent<IEventRelay>()?.LeadsTo(element, place) == true);
        hits.Clear();
        return isOnTop;
    }

    protected internal override void OnEnable() => active.Add(this);

    protected internal override void OnDisable()
    {
        active.Remove(this);
        ReleaseAll();
    }

    /// <summary>The events phase of the frame.</summary>
    internal static void Process()
    {
        if (Current is not { } current)
            return;
        current.ProcessPointers();
        if (current.IsActiveAndEnabled)
            current.ProcessKeys();
        else
            current.ReleaseAll();
        current.MarkSelected();
    }

    internal bool IsMarkedBy(FocusRing other) => ReferenceEquals(ring, other);

    internal static void Reset()
    {
        active.Clear();
        Raycaster.Reset();
        Selectable.Reset();
    }

    /// <summary>Does what an arrow key does.</summary>
    internal void Move(MoveDirection direction)
    {
        SteersWithKeys = true;
        var before = Selected;
        if (LeadsOn(before))
        {
            move.IsUsed = false;
            move.Direction = direction;
            EventKinds.Move.Send(before, move);
        }
        else if ((IsWithinReach(firstSelected) ? firstSelected : Selectable.FindFirst(this)) is { } first)
            Select(first);
        if (Selected && Selected != before)
            Selected.GetComponentInParent<ScrollView>()?.Reveal((RectTransform)Selected.Transform);
    }

    private void ProcessKeys()
    {
        // Not the plain one: a handler that selects something else uses that again, and the keys would go there, too.
        typing.IsUsed = false;
        EventKinds.UpdateSelected.Send(Selected, typing);
        if (typing.IsUsed)
            return;
        foreach (var key in Input.KeyEvents)
        {
            switch (key.Key)
            {
                case KeyCode.Return or KeyCode.PadEnter when !key.IsRepeat && IsWithinReach(Selected):
                    Input.UseKey(key.Key); // which may stand for another button, too
                    Submit(Selected!);
                    break;
                case KeyCode.Escape:
                    // Within an open list, say, one of its rows is selected.
                    EventKinds.Cancel.SendUp(Selected, Plain());
                    break;
                case KeyCode.Left:
                    Move(MoveDirection.Left);
                    break;
                case KeyCode.Up:
                    Move(MoveDirection.Up);
                    break;
                case KeyCode.Right:
                    Move(MoveDirection.Right);
                    break;
                case KeyCode.Down:
                    Move(MoveDirection.Down);
                    break;
            }
        }
    }

    /// <summary>Puts a ring around what the enter key would press. What scripts select in the place of a marked element is marked, too.</summary>
    private void MarkSelected()
    {
        Transform? marked = null;
        if (SteersWithKeys && IsWithinReach(Selected))
            marked = Selected!.GetComponent<TrackHandle>() is { Handle: { IsDestroyed: false } handle } ? handle : Selected.Transform;
        if (ring && ring.Transform.Parent == marked)
            return;
        if (ring)
            DestroyNow(ring.GameObject);
        ring = marked ? FocusRing.Create(marked) : null;
    }

    /// <summary>Whether the arrow keys go on from an element. What was only scrolled out of view comes back.</summary>
    private bool LeadsOn(GameObject? element) =>
        element && IsWithinReach(element.GetComponentInParent<ScrollView>() is { } list ? list.GameObject : element);

    private EventData Plain()
    {
        plain.IsUsed = false;
        return plain;
    }
}
