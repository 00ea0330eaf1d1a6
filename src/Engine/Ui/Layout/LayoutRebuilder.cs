using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Lays rectangles out again: in the next layout phase, or now. Widths come before heights; measuring goes from the
/// children up, placing from the parents down. The layout phase passes over what is neither marked nor resized.
/// </summary>
public static class LayoutRebuilder
{
    private static List<RectTransform> queue = [];
    private static List<RectTransform>? spare;

    /// <summary>The rectangle or something that decides on its size has changed.</summary>
    public static void Mark(RectTransform? rect)
    {
        if (rect is null || rect.IsDestroyed || FindRoot(rect) is not { layoutQueued: false } root)
            return;
        root.layoutQueued = true;
        queue.Add(root);
    }

    /// <summary>Lays out the rectangle with all that is below it before returning.</summary>
    public static void RebuildNow(RectTransform? rect)
    {
        if (rect is { IsDestroyed: false })
            Rebuild(rect, true);
    }

    /// <returns>false when nothing was marked.</returns>
    internal static bool RunQueue()
    {
        if (queue.Count == 0)
            return false;
        // What a pass marks waits for the next round.
        var roots = queue;
        queue = spare ?? [];
        spare = null;
        foreach (var rect in roots)
            rect.layoutQueued = false;
        // An outer group may resize an inner one, so it goes first.
        if (roots.Count > 1)
            roots.Sort(static (a, b) => Depth(a).CompareTo(Depth(b)));
        foreach (var rect in roots)
        {
            if (rect.IsDestroyed || !rect.GameObject.ActiveInHierarchy)
                continue;
            try
            {
                Rebuild(rect, false);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"laying out \"{rect.Name}\"");
            }
        }
        roots.Clear();
        spare = roots;
        return true;
    }

    internal static void Reset()
    {
        foreach (var rect in queue)
            rect.layoutQueued = false;
        queue.Clear();
    }

    private static void Rebuild(RectTransform rect, bool everywhere)
    {
        Measure(rect, 0, everywhere);
        Place(rect, 0, everywhere);
        Measure(rect, 1, everywhere);
        Place(rect, 1, everywhere);
    }

    /// <summary>The outermost group that the rectangle's size matters to; itself if it only sizes itself, else null. Marks the way up.</summary>
    private static RectTransform? FindRoot(RectTransform rect)
    {
        rect.layoutStale = true;
        var root = Has(rect, false) ? rect : null;
        for (var at = rect.parent as RectTransform; at is not null && Has(at, true); at = at.parent as RectTransform)
        {
            at.layoutStale = true;
            root = at;
        }
        return root;
    }

    private static int Depth(RectTransform rect)
    {
        var depth = 0;
        for (var at = rect.parent; at is not null; at = at.parent)
            depth++;
        return depth;
    }

    private static bool Has(RectTransform rect, bool groupOnly)
    {
        var owner = rect.GameObject;
        for (var i = 0; i < owner.ComponentCount; i++)
        {
            var component = owner.ComponentAt(i);
            if (component is ILayoutController && !(groupOnly && component is ISelfLayoutController) && component.isOn)
                return true;
        }
        return false;
    }

    private static void Measure(RectTransform rect, int axis, bool everywhere)
    {
        var owner = rect.GameObject;
        if (!owner.ActiveInHierarchy || !(everywhere || rect.layoutStale))
            return;
        if (everywhere || Has(rect, true))
        {
            for (var i = 0; i < rect.ChildCount; i++)
            {
                if (rect.GetChild(i) is RectTransform child)
                    Measure(child, axis, everywhere);
            }
        }
        for (var i = 0; i < owner.ComponentCount; i++)
        {
            if (owner.ComponentAt(i) is not ILayoutElement element || !owner.ComponentAt(i).isOn)
                continue;
            if (axis == 0)
                element.CalculateHorizontal();
            else
                element.CalculateVertical();
        }
        // A group that leaves the size to its children asks for it next.
        Control(owner, axis, true);
    }

    private static void Place(RectTransform rect, int axis, bool everywhere)
    {
        var owner = rect.GameObject;
        if (!owner.ActiveInHierarchy)
            return;
        // Another width may also ask for another height.
        rect.layoutStale |= rect.Rect.Size[axis] != rect.laidOutSize[axis];
        if (!everywhere && !rect.layoutStale)
            return;
        // The rectangle's own size must be final before its children are placed in it.
        Control(owner, axis, true);
        rect.laidOutSize[axis] = rect.Rect.Size[axis];
        var grouped = Control(owner, axis, false);
        for (var i = 0; i < rect.ChildCount && (grouped || everywhere); i++)
        {
            if (rect.GetChild(i) is RectTransform child)
                Place(child, axis, everywhere);
        }
        rect.layoutStale = axis == 0;
    }

    private static bool Control(GameObject owner, int axis, bool self)
    {
        var found = false;
        for (var i = 0; i < owner.ComponentCount; i++)
        {
            if (owner.ComponentAt(i) is not ILayoutController controller || controller is ISelfLayoutController != self
                || !owner.ComponentAt(i).isOn)
                continue;
            found = true;
            if (axis == 0)
                controller.LayoutHorizontal();
            else
                controller.LayoutVertical();
        }
        return found;
    }
}
