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
            var (groundA, groundB) = (cameraA.Ground, cameraB.Ground);
            if (groundA == groundB)
                return groundA.Stack.IndexOf(cameraA) > groundA.Stack.IndexOf(cameraB);
            return groundA.Depth != groundB.Depth ? groundA.Depth > groundB.Depth : Camera.Active.IndexOf(groundA) > Camera.Active.IndexOf(groundB);
        }
        if (a.SortingLayer != b.SortingLayer)
            return a.SortingLayer > b.SortingLayer;
        if (a.SortingOrder != b.SortingOrder)
            return a.SortingOrder > b.SortingOrder;
        if (a.Raycaster is not GraphicRaycaster first || b.Raycaster is not GraphicRaycaster second)
            return a.Distance < b.Distance;
        var (canvasA, canvasB) = (first.SortingCanvas, second.SortingCanvas);
        if (canvasA == canvasB)
            return IsDrawnAfter(a.GameObject!.Transform, b.GameObject!.Transform);
        // A canvas is drawn as a whole, however its elements lie in space.
        var (distanceA, distanceB) = (canvasA.RootCanvas.DistanceFrom(cameraA), canvasB.RootCanvas.DistanceFrom(cameraB));
        return distanceA != distanceB ? distanceA < distanceB : canvasA.Layer.Place > canvasB.Layer.Place;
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
