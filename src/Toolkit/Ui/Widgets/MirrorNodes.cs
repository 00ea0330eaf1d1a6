/*
 * Moves texts, pictures and elements to the other side of an axis. UIMirror calls OnMirror on the
 * first request and then only when the side changes, so the overrides here write a full state for
 * either value of the flag and never toggle. OnInit has to run first: the base sets cacheTran, and
 * some nodes note their usual pivot or scale there as the reference.
 */
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A text that begins at the other side.</summary>
public class UIMirrorText : UIMirror
{
    [Stored] private RectAxis _axis;

    private Text? text;
    private RichText? tmp_text;
    private Vector2 pivot;

    protected override void OnInit()
    {
        base.OnInit();
        tmp_text = GetComponent<RichText>();
        // A rich text wins, and a plain one is looked for only without it. With neither, OnMirror
        // still moves the pivot.
        if (!tmp_text)
            text = GetComponent<Text>();
        pivot = cacheTran.Pivot;
    }

    protected override void OnMirror(bool mirror)
    {
        var (plain, rich) = _axis == RectAxis.Horizontal
            ? mirror ? (TextAnchor.MiddleRight, RichTextAlignment.Middle | RichTextAlignment.Right | RichTextAlignment.Center)
                : (TextAnchor.MiddleLeft, RichTextAlignment.Middle | RichTextAlignment.Left | RichTextAlignment.Center)
            : mirror ? (TextAnchor.LowerCenter, RichTextAlignment.Bottom | RichTextAlignment.Middle | RichTextAlignment.Center)
                : (TextAnchor.UpperCenter, RichTextAlignment.Top | RichTextAlignment.Middle | RichTextAlignment.Center);
        if (text)
            text.Alignment = plain;
        if (tmp_text)
            tmp_text.Alignment = rich;
        // The axis is the index into the vector, so the other component keeps its value from
        // OnInit, while an initial 0.5 on this axis gives way to 0 or 1.
        pivot[(int)_axis] = mirror ? 1 : 0;
        cacheTran.Pivot = pivot;
    }
}

/// <summary>An element whose middle keeps its distances from a corner, but from another corner.</summary>
public class UIQuarterMirror : UIMirror
{
    public enum MirrorType
    {
        UpperLeft = 0,
        LowerLeft = 1,
    }

    [Stored] private RectAxis _axis;

    /// <summary>The usual corner.</summary>
    [Stored] private MirrorType mirrorType;

    /// <summary>From the sides to the element's middle.</summary>
    [Stored] private float insetW;
    [Stored] private float insetH;

    protected override void OnMirror(bool mirror)
    {
        if (mirrorType is not (MirrorType.UpperLeft or MirrorType.LowerLeft) || _axis is not (RectAxis.Horizontal or RectAxis.Vertical))
            return;
        var isRight = mirror && _axis == RectAxis.Horizontal;
        // Unequal means that one of the two holds: LowerLeft goes to the top when mirrored
        // vertically, while UpperLeft stays there when mirrored horizontally.
        var isTop = mirrorType == MirrorType.UpperLeft != (mirror && _axis == RectAxis.Vertical);
        var size = cacheTran.Rect.Size;
        // The inset reaches to the middle, so half the size comes off: 100 with a width of 60 puts
        // the edge at 70.
        cacheTran.PlaceByEdge(isRight ? RectEdge.Right : RectEdge.Left, insetW - size.x / 2, size.x);
        cacheTran.PlaceByEdge(isTop ? RectEdge.Top : RectEdge.Bottom, insetH - size.y / 2, size.y);
    }
}

/// <summary>An element that keeps its distance from a side, but from the opposite one.</summary>
public class UIRelativeMirror : UIMirror
{
    [Stored] private RectAxis _axis;
    [Stored] private float Inset;

    /// <summary>The usual side.</summary>
    [Stored] private RectEdge defaultEdge;

    /// <summary>Whether the pivot changes sides as well.</summary>
    [Stored] private bool mirrorPivot;

    private Vector2 cachePivot;

    protected override void OnInit()
    {
        base.OnInit();
        cachePivot = cacheTran.Pivot;
    }

    protected override void OnMirror(bool mirror)
    {
        var size = cacheTran.Rect.Size;
        if (_axis == RectAxis.Horizontal)
        {
            var inset = Inset;
            if (mirrorPivot)
            {
                // Starts from the noted pivot, not the present one, so 0.25 becomes 0.75 and later
                // exactly 0.25 again.
                cacheTran.Pivot = cachePivot with { x = mirror ? 1 - cachePivot.x : cachePivot.x };
                inset -= size.x * (1 - cachePivot.x);
            }
            // A usual side of Left gives Left, or Right when mirrored. Here any value but Left
            // counts as Right.
            cacheTran.PlaceByEdge(defaultEdge == RectEdge.Left != mirror ? RectEdge.Left : RectEdge.Right, inset, size.x);
            return;
        }
        if (mirrorPivot)
            cacheTran.Pivot = cachePivot with { y = mirror ? 1 - cachePivot.y : cachePivot.y };
        cacheTran.PlaceByEdge(defaultEdge == RectEdge.Top != mirror ? RectEdge.Top : RectEdge.Bottom, Inset, size.y);
    }
}

/// <summary>A picture that is turned over.</summary>
public class UIScaleMirror : UIMirror
{
    [Stored] private RectAxis _axis;

    private Vector3 cacheScale;
    private Vector3 scale;

    protected override void OnInit()
    {
        base.OnInit();
        cacheScale = scale = Transform.LocalScale;
    }

    protected override void OnMirror(bool mirror)
    {
        // Negates the noted scale, so 2 becomes -2 and returns to 2.
        scale[(int)_axis] = mirror ? -cacheScale[(int)_axis] : cacheScale[(int)_axis];
        Transform.LocalScale = scale;
    }
}
