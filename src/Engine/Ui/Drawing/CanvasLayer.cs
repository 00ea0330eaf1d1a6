using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Everything that is drawn at one place of the drawing order: what lies below a root canvas, or below a nested one
/// that brings its own order, down to the next such canvas. It works on lists of what has changed since the last frame.
/// </summary>
internal sealed class CanvasLayer(Canvas canvas)
{
    /// <summary>An element at its place in the order; masks appear a second time, to be taken back.</summary>
    internal readonly record struct Entry(CanvasElement Element, bool Pops);

    private const int FewGliding = 8;
    private const float GlideRoom = 48;

    private static int visits;

    private readonly CanvasBatches batches = new();
    private readonly List<CanvasLayer> inner = [];
    private readonly List<RectMask> clips = [];
    private readonly List<CanvasElement> gliding = [];
    private List<Entry> entries = [];
    private List<Entry> previous = [];
    private List<CanvasElement> baking = [];
    private List<CanvasElement> baked = [];
    private bool orderStale = true, clipsStale, batchesStale;
    private float inheritedAlpha = 1;
    private int visit;

    public Canvas Canvas => canvas;

    /// <summary>Of layers with the same sorting order and distance, the one with the highest place is painted last.</summary>
    public int Place { get; private set; }

    /// <summary>Objects below have come, gone, moved in the order or changed what they pass on to their children.</summary>
    public void OrderChanged() => orderStale = true;

    public void ClipsChanged() => clipsStale = true;

    public void QueueBake(CanvasElement element)
    {
        if (element.BakeQueued)
            return;
        element.BakeQueued = true;
        baking.Add(element);
    }

    /// <summary>The element's material, texture or clip has changed: it may belong to another batch now.</summary>
    public void LookChanged(CanvasElement element)
    {
        batchesStale = true;
        QueueBake(element);
    }

    /// <summary>The canvas lies differently on the screen's pixels: glyphs need another size, pictures only another place.</summary>
    public void PixelsChanged()
    {
        foreach (var (element, _) in entries)
        {
            QueueBake(element);
            if (element.Fit == PixelFit.Pivot)
                element.Graphic?.MarkAllDirty();
        }
        foreach (var layer in inner)
            layer.PixelsChanged();
    }

    public int CountBatches()
    {
        var count = batches.Count;
        foreach (var layer in inner)
            count += layer.CountBatches();
        return count;
    }

    /// <summary>Walks the tree if it has changed. Graphics that look different now mark themselves dirty.</summary>
    public void Gather(ref int place)
    {
        if (orderStale)
            Walk();
        Place = place++;
        foreach (var layer in inner)
            layer.Gather(ref place);
    }

    /// <summary>Brings the meshes and batches up to date.</summary>
    public void Refresh(in PixelGrid grid)
    {
        if (clipsStale)
            UpdateClips(grid);
        // What has come to rest is to lie on whole pixels again.
        foreach (var element in gliding)
        {
            if (ReferenceEquals(element.Layer, this))
                QueueBake(element);
        }
        gliding.Clear();
        if (baking.Count > 0)
        {
            // Reading a place may make the element hear of its next change at once, so the list is taken out first.
            (baking, baked) = (baked, baking);
            foreach (var element in baked)
            {
                element.BakeQueued = false;
                if (ReferenceEquals(element.Layer, this))
                    Bake(element, grid);
            }
            baked.Clear();
        }
        if (batchesStale)
        {
            // A few that move need not cost a new order in every frame; many would, spread out, break up the batches.
            batches.Build(entries, gliding.Count <= FewGliding ? GlideRoom : 0);
            batchesStale = false;
        }
        foreach (var layer in inner)
            layer.Refresh(grid);
    }

    public void Collect(DrawList list, in DrawItem common, ref int sequence)
    {
        batches.Collect(list, common with
        {
            Layer = canvas.GameObject.Layer,
            SortingLayer = canvas.SortingLayer,
            SortingOrder = canvas.SortingOrder,
        }, ref sequence);
        foreach (var layer in inner)
            layer.Collect(list, common, ref sequence);
    }

    /// <summary>The canvas is switched off or becomes part of another layer.</summary>
    public void Close()
    {
        foreach (var entry in entries)
        {
            if (ReferenceEquals(entry.Element.Layer, this))
                Leave(entry.Element);
        }
        entries.Clear();
        inner.Clear();
        clips.Clear();
        gliding.Clear();
        batches.Clear();
        inheritedAlpha = 1;
        orderStale = true;
    }

    private void Walk()
    {
        orderStale = false;
        clipsStale = true;
        (entries, previous) = (previous, entries);
        entries.Clear();
        inner.Clear();
        clips.Clear();
        visit = ++visits;
        canvas.graphics.Clear();
        Walk(canvas.Transform, canvas, inheritedAlpha, 0, null);

        batchesStale |= entries.Count != previous.Count;
        for (var i = 0; i < previous.Count; i++)
        {
            var element = previous[i].Element;
            if (!batchesStale && !entries[i].Equals(previous[i]))
                batchesStale = true;
            if (element.Visit != visit && ReferenceEquals(element.Layer, this))
                Leave(element);
        }
        previous.Clear();
    }

    private void Walk(Transform at, Canvas nearest, float alpha, int maskDepth, RectMask? clip)
    {
        var masked = false;
        var rect = at as RectTransform;
        if (rect is not null)
        {
            if (rect.canvas is { } own && !ReferenceEquals(own, canvas))
            {
                if (!own.isOn)
                    return;
                if (own.OverrideSorting)
                {
                    own.Layer.Inherit(alpha);
                    inner.Add(own.Layer);
                    return;
                }
                nearest = own;
                own.graphics.Clear();
            }
            if (rect.group is { } group)
                alpha = (group.IgnoreParentGroups ? 1 : alpha) * group.Alpha;
            for (var element = rect.elements; element is not null; element = element.Next)
                Enter(element, nearest, alpha, maskDepth, clip);
            masked = rect.mask is not null && rect.elements is not null;
            if (masked)
                maskDepth++;
            if (rect.clip is { } edge)
            {
                edge.Outer = clip;
                clips.Add(edge);
                clip = edge;
            }
        }
        for (var i = 0; i < at.ChildCount; i++)
        {
            var child = at.GetChild(i);
            if (child.GameObject.ActiveInHierarchy)
                Walk(child, nearest, alpha, maskDepth, clip);
        }
        for (var element = masked ? rect!.elements : null; element is not null; element = element.Next)
            entries.Add(new Entry(element, true));
    }

    private void Enter(CanvasElement element, Canvas nearest, float alpha, int maskDepth, RectMask? clip)
    {
        entries.Add(new Entry(element, false));
        if (element.Graphic is not null)
            nearest.graphics.Add(element.Graphic);
        element.Visit = visit;
        element.ClipOwner = clip;
        if (!ReferenceEquals(element.Layer, this))
        {
            element.Layer?.Leave(element);
            element.Layer = this;
            element.BakeQueued = false;
            element.Graphic?.EnteredCanvas();
            QueueBake(element);
        }
        if (element.MaskDepth != maskDepth)
        {
            element.MaskDepth = maskDepth;
            element.Graphic?.MarkMaterialDirty();
        }
        if (element.InheritedAlpha != alpha)
        {
            element.InheritedAlpha = alpha;
            QueueBake(element);
        }
    }

    private void Leave(CanvasElement element)
    {
        batches.Release(element);
        element.Layer = null;
        element.BakeQueued = false;
    }

    private void Inherit(float alpha)
    {
        orderStale |= inheritedAlpha != alpha;
        inheritedAlpha = alpha;
    }

    private void UpdateClips(in PixelGrid grid)
    {
        clipsStale = false;
        // Outer ones come first in the list.
        foreach (var clip in clips)
            clip.UpdateArea(grid.ToCanvas);
        foreach (var entry in entries)
        {
            var element = entry.Element;
            var stamp = element.ClipOwner?.Stamp ?? 0;
            if (element.ClipStamp == stamp)
                continue;
            element.ClipStamp = stamp;
            if (element.Clippable is not { } clippable)
                continue;
            clippable.SetClipSoftness(element.ClipOwner?.Softness ?? default);
            clippable.SetClipRect(element.ClipOwner?.Area.ToRect() ?? default, stamp != 0);
        }
    }

    private void Bake(CanvasElement element, in PixelGrid grid)
    {
        var matrix = grid.ToCanvas * element.Transform.LocalToWorld;
        var glided = element.Glides;
        element.NotePlace(new Vector2(matrix.m03, matrix.m13));
        var grows = element.Fit == PixelFit.Pivot && element.NoteScale(matrix);
        if (element.Glides || grows)
            gliding.Add(element);
        // On whole pixels a slow movement would go in jerks.
        if (!element.Glides)
            grid.Fit(element, ref matrix);
        batchesStale |= glided && !element.Glides;
        var opaque = element.Bake(matrix, batches.Write(element, out var moved));
        batchesStale |= moved;
        element.IsFlat |= grid.IsParallel;
        var seen = element.VertexCount > 0 && element.Material is not null && (opaque || !element.MayVanish)
            && !(element.IsFlat && element.Cover.IsEmpty);
        if (seen != element.IsSeen)
        {
            element.IsSeen = seen;
            batchesStale = true;
        }
        else if (seen && !batchesStale)
        {
            batchesStale = !element.BatchedBounds.Encloses(element.Cover) || (element.MeshChanged && !batches.Patch(element));
        }
        element.MeshChanged = false;
    }
}
