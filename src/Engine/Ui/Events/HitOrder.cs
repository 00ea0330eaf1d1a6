using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Puts what is seen on top first: the reverse of the drawing order.</summary>
internal static class HitOrder
{
    public static void Sort(List<PointerHit> hits)
    {
        // There are few hits, and equal ones must keep their order, which the runtime's own sorting doesn't promise.
        for (var i = 1; i < hits.Count; i++)
        {
            var hit = hits[i];
            var at = i;
            for (; at > 0 && IsAbove(hit, hits[at - 1]); at--)
                hits[at] = hits[at - 1];
            hits[at] = hit;
        }
    }

    private static bool IsAbove(in PointerHit a, in PointerHit b)
    {
        if (a.Raycaster == b.Raycaster)
            return false;
        var (cameraA, cameraB) = (a.Camera, b.Camera);
        if (cameraA != cameraB)
        {
            if (!cameraA || !cameraB)
                return !cameraA;
            if (cameraA.Depth != cameraB.Depth)
                return cameraA.Depth > cameraB.Depth;
        }
        if (a.SortingLayer != b.SortingLayer)
            return a.SortingLayer > b.SortingLayer;
        if (a.SortingOrder != b.SortingOrder)
            return a.SortingOrder > b.SortingOrder;
        if (a.Raycaster is GraphicRaycaster first && b.Raycaster is GraphicRaycaster second && first.Canvas.RootCanvas == second.Canvas.RootCanvas)
            return IsDrawnAfter(a.GameObject!.Transform, b.GameObject!.Transform);
        return a.Distance < b.Distance;
    }

    /// <summary>A canvas draws parents before their children, and children in the order in which they stand.</summary>
    private static bool IsDrawnAfter(Transform a, Transform b)
    {
        if (a.IsChildOf(b))
            return true;
        if (b.IsChildOf(a))
            return false;
        while (!b.IsChildOf(a.Parent!))
            a = a.Parent!;
        while (b.Parent != a.Parent)
            b = b.Parent!;
        return a.SiblingIndex > b.SiblingIndex;
    }
}
