using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Finds what lies under a pointer: among the graphics of a canvas, or among the colliders that a camera sees.</summary>
public abstract class Raycaster : Behaviour
{
    private static readonly List<Raycaster> active = [];

    /// <summary>All that take part at the moment, in the order in which they were switched on.</summary>
    public static IReadOnlyList<Raycaster> Active => active;

    /// <summary>The camera that the pointer looks through; null for a screen overlay.</summary>
    public abstract Camera? EventCamera { get; }

    /// <summary>Adds everything under the pointer to the list, which may hold hits of others already.</summary>
    public abstract void Raycast(PointerEvent pointer, List<PointerHit> hits);

    protected internal override void OnEnable() => active.Add(this);

    protected internal override void OnDisable() => active.Remove(this);

    internal static void Reset() => active.Clear();
}
