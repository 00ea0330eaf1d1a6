using System;
using System.Collections.Generic;
using System.Diagnostics.CodeAnalysis;

namespace Brimhold.Engine;

/// <summary>Marks an object whose colliders, also those of its children, a click can select.</summary>
public class Pickable : Behaviour
{
    [Stored] private Transform? target;

    /// <summary>What is told and moved when somebody picks this; the object itself unless set.</summary>
    [AllowNull]
    public Transform Target { get => target ? target : Transform; set => target = value; }
}

/// <summary>Selects objects of the scene, by code or by clicks while it listens, and lets a finger drag what is selected over the ground.</summary>
[Needs(typeof(TouchCamera))]
public class TouchPicking : Behaviour
{
    [Stored] private bool isListening = true;
    [Stored] private bool selectsSeveral;
    [Stored] private float snapUnit;
    [Stored] private float snapAngle;

    private readonly List<Collider> selected = [];
    private readonly List<Vector3> dragged = [];
    private TouchCamera view = null!;
    private Vector3 grabbed;
    private bool isDragging;

    /// <summary>Whether clicks select and drags move.</summary>
    public bool IsListening { get => isListening; set => isListening = value; }

    /// <summary>Whether a selection leaves the earlier ones as they are.</summary>
    public bool SelectsSeveral { get => selectsSeveral; set => selectsSeveral = value; }

    /// <summary>Dragged objects move in steps of this length; 0 moves them freely.</summary>
    public float SnapUnit { get => snapUnit; set => snapUnit = value; }

    /// <summary>Degrees by which the steps' directions are turned away from world x and z.</summary>
    public float SnapAngle { get => snapAngle; set => snapAngle = value; }

    /// <summary>Raised with what has been selected.</summary>
    public UiEvent<Transform> Selected { get; set; } = new();

    /// <summary>In the order of selection.</summary>
    public IReadOnlyList<Collider> Selection
    {
        get
        {
            selected.RemoveAll(static c => !c);
            return selected;
        }
    }

    public void Select(Collider collider)
    {
        if (!collider || Contains(collider))
            return;
        if (!selectsSeveral)
            DeselectAll();
        selected.Add(collider);
        Selected.Raise(TargetOf(collider));
    }

    public void Deselect(Collider collider) => selected.Remove(collider);

    public void DeselectAll() => selected.Clear();

    protected internal override void OnEnable()
    {
        view = GetComponent<TouchCamera>()!;
        var touch = GetComponent<TouchInput>()!;
        touch.Clicked.Add(Click);
        touch.DragStarted.Add(StartDrag);
        touch.Dragged.Add(Drag);
        touch.DragEnded.Add(EndDrag);
    }

    protected internal override void OnDisable()
    {
        var touch = GetComponent<TouchInput>()!;
        touch.Clicked.Remove(Click);
        touch.DragStarted.Remove(StartDrag);
        touch.Dragged.Remove(Drag);
        touch.DragEnded.Remove(EndDrag);
        isDragging = false;
    }

    private static Transform TargetOf(Collider collider) => collider.GetComponentInParent<Pickable>()?.Target ?? collider.Transform;

    private bool Contains(Collider collider) => ((List<Collider>)Selection).Contains(collider);

    private Collider? Find(Vector2 point)
    {
        var ray = GetComponent<Camera>()!.ScreenPointToRay(point);
        return PhysicsWorld.Raycast(ray, out var hit) && hit.Collider.GetComponentInParent<Pickable>() ? hit.Collider : null;
    }

    private void Click(TouchClick click)
    {
        if (!isListening)
            return;
        if (Find(click.Position) is not { } hit)
            DeselectAll();
        else if (selectsSeveral && Contains(hit))
            Deselect(hit);
        else
            Select(hit);
    }

    private void StartDrag(TouchDragStart drag)
    {
        if (!isListening || Find(drag.Position) is not { } hit || !Contains(hit))
            return;
        // The ground stays where it is while something is moved over it.
        view.IsDragging = false;
        isDragging = true;
        grabbed = view.GroundPoint(drag.Position);
        dragged.Clear();
        foreach (var collider in selected)
            dragged.Add(TargetOf(collider).Position);
    }

    private void Drag(TouchDrag drag)
    {
        // The selection may have been changed by code meanwhile.
        if (!isDragging || Selection.Count != dragged.Count)
            return;
        var way = view.GroundPoint(drag.Current) - grabbed;
        for (var i = 0; i < dragged.Count; i++)
            TargetOf(selected[i]).Position = Snap(dragged[i] + new Vector3(way.x, 0, way.z));
    }

    private void EndDrag(TouchDragEnd drag) => isDragging = false;

    private Vector3 Snap(Vector3 place)
    {
        if (snapUnit <= 0)
            return place;
        var turn = Quaternion.Euler(0, snapAngle, 0);
        var along = Quaternion.Inverse(turn) * place;
        along.x = MathF.Round(along.x / snapUnit) * snapUnit;
        along.z = MathF.Round(along.z / snapUnit) * snapUnit;
        return turn * along;
    }
}
