using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Once per frame: places the canvases, tells who has changed its size, runs the layout, rebuilds dirty graphics
/// and hands the result to the cameras. It works on lists of what has changed, so a standing screen costs next to nothing.
/// </summary>
internal sealed class CanvasSystem : IDrawSource
{
    /// <summary>A layout that still changes after so many rounds fights with itself; the rest waits for the next frame.</summary>
    private const int MostRounds = 10;

    private const int TransparentQueue = 3000;

    private static readonly CanvasSystem source = new();
    private static readonly List<Canvas> active = [];
    private static readonly List<Canvas> roots = [];
    private static readonly ChangeList<RectTransform> resized = new();
    private static readonly ChangeList<Graphic> dirty = new();
    private static readonly ChangeList<ILateRebuild> late = new();
    private static bool rootsStale;
    private static bool updating;

    public static void Install(EngineHost host)
    {
        RenderSystem.Add(source);
        // Updates already see the new size in the frame in which the window has got it.
        host.OnPhase(FramePhase.Input, PlaceRoots);
        host.OnPhase(FramePhase.Layout, TintFades.Advance);
        host.OnPhase(FramePhase.Layout, Update);
        host.OnClose(Reset);
    }

    /// <summary>The layout phase of the frame. Called from within, it only measures and places.</summary>
    public static void Update()
    {
        RunLayout();
        if (updating)
            return;
        updating = true;
        try
        {
            var place = 0;
            foreach (var root in roots)
                root.Layer.Gather(ref place);
            // A text that fills the glyph texture makes others rebuild, too.
            for (var round = 0; round < 3 && dirty.Drain(static graphic => graphic.Rebuild(), static graphic => graphic.isOn); round++)
            {
            }
            late.Drain(static late => late.LateRebuild(), static late => late is not EngineObject { IsDestroyed: true });
            StencilMaterials.FollowSources();
            foreach (var root in roots)
                root.Layer.Refresh(root.Grid);
        }
        finally
        {
            updating = false;
        }
    }

    public void Collect(Camera? camera, DrawList list)
    {
        var sequence = 0;
        foreach (var root in roots)
        {
            if (!root.IsSeenBy(camera))
                continue;
            var common = new DrawItem
            {
                Matrix = root.Transform.LocalToWorld,
                // Within a canvas the order of the tree counts, whatever the materials would like.
                Queue = TransparentQueue,
                Distance = root.DistanceFrom(camera),
            };
            root.Layer.Collect(list, common, ref sequence);
        }
    }

    public static void QueueResize(RectTransform rect)
    {
        if (rect.resizeQueued)
            return;
        rect.resizeQueued = true;
        resized.Add(rect);
    }

    public static void QueueRebuild(Graphic graphic) => dirty.Add(graphic);

    public static void QueueLate(ILateRebuild late) => CanvasSystem.late.Add(late);

    public static void ChildrenChanged(Transform parent)
    {
        TreeChanged(parent);
        LayoutRebuilder.Mark(parent as RectTransform);
    }

    /// <summary>Something that is drawn below has come, gone or changed its order.</summary>
    public static void TreeChanged(Transform? from)
    {
        rootsStale = true;
        LayerOf(from)?.OrderChanged();
    }

    /// <summary>The layer that draws what is on the object: that of the nearest canvas with an order of its own.</summary>
    public static CanvasLayer? LayerOf(Transform? from)
    {
        Canvas? found = null;
        for (var at = from; at is not null; at = at.parent)
        {
            if (at is not RectTransform { canvas: { } canvas })
                continue;
            found = canvas;
            if (canvas.OverrideSorting)
                break;
        }
        return found?.Layer;
    }

    public static void Add(Canvas canvas)
    {
        active.Add(canvas);
        CanvasChanged(canvas);
    }

    public static void Remove(Canvas canvas)
    {
        active.Remove(canvas);
        roots.Remove(canvas);
        canvas.Layer.Close();
        CanvasChanged(canvas);
    }

    /// <summary>The canvas draws other things now, and the one around it may have to draw it.</summary>
    public static void CanvasChanged(Canvas canvas)
    {
        TreeChanged(canvas.Transform.parent);
        TreeChanged(canvas.Transform);
    }

    private static void PlaceRoots()
    {
        if (rootsStale)
            FindRoots();
        foreach (var root in roots)
            root.Place();
    }

    private static void FindRoots()
    {
        rootsStale = false;
        roots.Clear();
        foreach (var canvas in active)
        {
            if (canvas.IsRoot)
                roots.Add(canvas);
            else if (!canvas.OverrideSorting)
                canvas.Layer.Close();
        }
    }

    private static void RunLayout()
    {
        for (var round = 0; round < MostRounds; round++)
        {
            // Who hears of a new size may choose another scale.
            PlaceRoots();
            var resized = CanvasSystem.resized.Drain(TellResized, static rect => !rect.IsDestroyed);
            if (!LayoutRebuilder.RunQueue() && !resized)
                return;
        }
    }

    private static void TellResized(RectTransform rect)
    {
        rect.resizeQueued = false;
        var owner = rect.GameObject;
        if (!owner.ActiveInHierarchy)
            return;
        var size = rect.Rect.Size;
        if (!size.Equals(rect.laidOutSize))
            LayoutRebuilder.Mark(rect);
        if (size.Equals(rect.toldSize))
            return;
        rect.toldSize = size;
        for (var i = 0; i < owner.ComponentCount; i++)
        {
            if (owner.ComponentAt(i) is not Behaviour { isOn: true } behaviour)
                continue;
            if (behaviour is Graphic graphic)
                graphic.MarkVerticesDirty();
            else if (behaviour is RectMask mask)
                mask.MarkDirty();
            if (!behaviour.classInfo.Has(Hook.OnRectChanged))
                continue;
            try
            {
                behaviour.OnRectChanged();
            }
            catch (Exception e)
            {
                LifeCycle.Failed(e, behaviour, nameof(Behaviour.OnRectChanged));
            }
        }
    }

    private static void Reset()
    {
        RenderSystem.Remove(source);
        active.Clear();
        roots.Clear();
        resized.Drain(static rect => rect.resizeQueued = false, static _ => true);
        dirty.Clear();
        late.Clear();
        LayoutRebuilder.Reset();
        TintFades.Reset();
        StencilMaterials.Reset();
        Canvas.Reset();
    }
}
