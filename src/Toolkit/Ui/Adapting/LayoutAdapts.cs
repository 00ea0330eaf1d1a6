/*
 * Pairs a plain struct of settings with an adapter that copies them between the struct and a
 * component. AdaptBase holds two such structs, picks the one for the window's shape and passes it
 * by reference: SaveProperty fills it from the component, ApplyConfig writes it back. The two
 * methods of an adapter must cover the same settings, or a turn of the window would leave some
 * behind. Everything here is done in ApplyConfig, as none of these adapters needs the later
 * ApplyConfigFinish step.
 */
using Brimhold.Engine;
using ScreenAdapt.ScreenAdaptItem.Base;

namespace Brimhold.Toolkit.Ui;

// The kinds of components that can have one layout for wide windows and one for tall ones. Their settings are applied in the order
// of the fields.

public struct RectTransformAdaptConfig
{
    /// <summary>Whether <see cref="isActive"/> counts.</summary>
    public bool useIsActive;
    public bool isActive;
    public Vector2 anchorMin;
    public Vector2 anchorMax;
    public Vector2 sizeDelta;
    public Vector3 localPosition;
    /// <summary>
    /// Only x and y are used: a save writes 0 to z, and applying drops it. The depth comes from
    /// localPosition.
    /// </summary>
    public Vector3 anchoredPosition;
    public Vector3 localEulerAngles;
    public Vector3 localScale;
    public Vector2 pivot;
}

public class RectTransformAdapt : AdaptBase<RectTransformAdaptConfig, RectTransform>
{
    protected override void ApplyConfig(ref RectTransformAdaptConfig config)
    {
        if (mComponent is not { } rect)
            return;
        // This switches the whole object, not just the component. The settings below are written
        // even when it has just been switched off, so it has the right layout when it is shown
        // again.
        if (config.useIsActive)
            GameObject.SetActive(config.isActive);
        rect.AnchorMin = config.anchorMin;
        rect.AnchorMax = config.anchorMax;
        rect.SizeDelta = config.sizeDelta;
        rect.LocalPosition = config.localPosition;
        // Written after LocalPosition, so this has the last word on x and y where the two
        // disagree.
        rect.AnchoredPosition = new Vector2(config.anchoredPosition.x, config.anchoredPosition.y);
        rect.LocalEulerAngles = config.localEulerAngles;
        rect.LocalScale = config.localScale;
        rect.Pivot = config.pivot;
    }

    /// <summary>
    /// Fills the base's stored struct through the reference. Without a component the struct keeps
    /// what it had.
    /// </summary>
    protected override void SaveProperty(ref RectTransformAdaptConfig config)
    {
        if (mComponent is not { } rect)
            return;
        // The object's own switch, whatever its parents are set to. It is recorded even while
        // useIsActive is off, and a save leaves useIsActive itself alone, so that choice survives
        // saving again.
        config.isActive = GameObject.ActiveSelf;
        config.anchorMin = rect.AnchorMin;
        config.anchorMax = rect.AnchorMax;
        config.sizeDelta = rect.SizeDelta;
        config.localPosition = rect.LocalPosition;
        config.anchoredPosition = new Vector3(rect.AnchoredPosition.x, rect.AnchoredPosition.y, 0);
        config.localEulerAngles = rect.LocalEulerAngles;
        config.localScale = rect.LocalScale;
        config.pivot = rect.Pivot;
    }
}

public struct TransformAdaptConfig
{
    public bool isActive;
    public Vector3 localPosition;
    public Vector3 localEulerAngles;
    public Vector3 localScale;
}

public class TransformAdapt : AdaptBase<TransformAdaptConfig, Transform>
{
    /// <summary>
    /// Needs a layout that has been saved: an untouched struct has isActive false and a scale of
    /// zero, which would hide the object. The first save of either layout fills both, so they start
    /// out equal.
    /// </summary>
    protected override void ApplyConfig(ref TransformAdaptConfig config)
    {
        // Unlike in RectTransformAdapt, no flag guards this, so each turn of the window sets the
        // object's active state, overriding what other code chose.
        GameObject.SetActive(config.isActive);
        Transform.LocalPosition = config.localPosition;
        Transform.LocalEulerAngles = config.localEulerAngles;
        Transform.LocalScale = config.localScale;
    }

    protected override void SaveProperty(ref TransformAdaptConfig config)
    {
        config.isActive = GameObject.ActiveSelf;
        config.localPosition = Transform.LocalPosition;
        config.localEulerAngles = Transform.LocalEulerAngles;
        config.localScale = Transform.LocalScale;
    }
}

public struct GridLayoutGroupAdaptConfig
{
    public Padding padding;
    public Vector2 cellSize;
    public Vector2 spacing;
    public GridCorner startCorner;
    public RectAxis startAxis;
    public TextAnchor childAlignment;
    public GridConstraint constraint;
    /// <summary>
    /// Stored and applied as it is, not worked out from the room as RecyclingGridAdapt does.
    /// </summary>
    public int constraintCount;
}

public class GridLayoutGroupAdapt : AdaptBase<GridLayoutGroupAdaptConfig, GridGroup>
{
    protected override void ApplyConfig(ref GridLayoutGroupAdaptConfig config)
    {
        if (mComponent is not { } grid)
            return;
        grid.Padding = config.padding;
        grid.CellSize = config.cellSize;
        grid.Spacing = config.spacing;
        grid.StartCorner = config.startCorner;
        grid.StartAxis = config.startAxis;
        grid.ChildAlignment = config.childAlignment;
        grid.Constraint = config.constraint;
        grid.ConstraintCount = config.constraintCount;
    }

    /// <summary>
    /// Reads the same eight settings that ApplyConfig writes; a new one has to be added to the
    /// struct and to both methods.
    /// </summary>
    protected override void SaveProperty(ref GridLayoutGroupAdaptConfig config)
    {
        if (mComponent is not { } grid)
            return;
        config.padding = grid.Padding;
        config.cellSize = grid.CellSize;
        config.spacing = grid.Spacing;
        config.startCorner = grid.StartCorner;
        config.startAxis = grid.StartAxis;
        config.childAlignment = grid.ChildAlignment;
        config.constraint = grid.Constraint;
        config.constraintCount = grid.ConstraintCount;
    }
}

public struct ScrollRectConfig
{
    public bool vertical;
    public bool horizontal;
}

public class ScrollRectAdapt : AdaptBase<ScrollRectConfig, ScrollView>
{
    /// <summary>
    /// Sets only the directions in which the view may scroll. The content's size and position stay
    /// as they are.
    /// </summary>
    protected override void ApplyConfig(ref ScrollRectConfig config)
    {
        if (mComponent is not { } scroll)
            return;
        scroll.Vertical = config.vertical;
        scroll.Horizontal = config.horizontal;
    }

    protected override void SaveProperty(ref ScrollRectConfig config)
    {
        if (mComponent is not { } scroll)
            return;
        config.vertical = scroll.Vertical;
        config.horizontal = scroll.Horizontal;
    }
}
