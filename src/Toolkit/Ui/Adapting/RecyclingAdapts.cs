/*
 * Adapts recycling grids and lists in two steps, since their layout depends on the size of the
 * scroll view around them. ApplyConfig sets up the scroll view first. ApplyConfigFinish runs once
 * all items of the screen have their new layouts, so the viewport can be measured then; it sets up
 * the grid or list and moves the content back to its start. The scroll view is a separate field,
 * so either it or the component may be missing.
 */
using System;
using Brimhold.Engine;
using ScreenAdapt.ScreenAdaptItem.Base;

namespace Brimhold.Toolkit.Ui;

public struct RecyclingGridAdaptConfig
{
    public bool scrollVertical;
    public bool scrollHorizontal;
    public GridFixing gridFixedType;

    /// <summary>Only recorded: how many columns or rows there are follows from the room.</summary>
    public int gridCount;

    /// <summary>
    /// This, the item size and the padding only serve to work out the count; applying a layout
    /// doesn't write them to the grid.
    /// </summary>
    public Vector2 itemPadding;
    public Vector2 itemSize;
    public Padding padding;
}

/// <summary>Lets a recycling grid have as many columns or rows as the view has room for, and scroll across them.</summary>
public class RecyclingGridAdapt : AdaptBase<RecyclingGridAdaptConfig, RecyclingGrid>
{
    /// <summary>The one around the grid.</summary>
    public ScrollView? scroll;

    protected override void ApplyConfig(ref RecyclingGridAdaptConfig config)
    {
        if (!scroll)
            return;
        scroll.Vertical = config.scrollVertical;
        scroll.Horizontal = config.scrollHorizontal;
    }

    protected override void SaveProperty(ref RecyclingGridAdaptConfig config)
    {
        // Scroll view and grid are read independently: if one is missing, its fields keep their
        // earlier values.
        if (scroll)
            (config.scrollVertical, config.scrollHorizontal) = (scroll.Vertical, scroll.Horizontal);
        if (mComponent is not { } grid)
            return;
        config.gridFixedType = grid.Fixing;
        config.gridCount = grid.FixedCount;
        config.itemPadding = grid.Spacing;
        config.itemSize = grid.CellSize;
        config.padding = grid.Padding;
    }

    protected override void ApplyConfigFinish(bool isLandscape)
    {
        if (mComponent is not { } grid || !scroll)
            return;
        var config = isLandscape ? LandscapeConfig : PortraitConfig;
        var room = scroll.Viewport.Rect.Size;
        // A size of zero is the template's.
        var own = grid.Template ? ((RectTransform)grid.Template.Transform).Rect.Size : default;
        // Fixed columns are fitted into the width, anything else into the height, after the
        // padding of both sides is taken off.
        var count = config.gridFixedType == GridFixing.Columns
            ? Fitting(room.x - config.padding.Horizontal, config.itemSize.x > 0 ? config.itemSize.x : own.x, config.itemPadding.x)
            : Fitting(room.y - config.padding.Vertical, config.itemSize.y > 0 ? config.itemSize.y : own.y, config.itemPadding.y);
        grid.Fix(config.gridFixedType, count);
        // The old offset belonged to another number of columns or rows.
        scroll.Content?.AnchoredPosition = default;
    }

    /// <summary>
    /// A row of n items has only n - 1 gaps, so one gap is added to the room before dividing. With
    /// size 100 and gap 10, a room of 650 gives 660 / 110 = 6, and 649 gives 5. The result is at
    /// least 1, even if not one item fits or size and gap add up to nothing.
    /// </summary>
    private static int Fitting(float room, float size, float gap) =>
        size + gap > 0 ? (int)Math.Clamp(MathF.Floor((gap + room) / (gap + size)), 1, short.MaxValue) : 1;
}

public struct RecyclingListAdaptConfig
{
    public bool scrollVertical;
    public bool scrollHorizontal;
    public ListArrangement arrangeType;

    /// <summary>Of the scroll view's content.</summary>
    public Vector2 contentSize;
}

/// <summary>Lets a recycling list run down in one kind of window and sideways in the other.</summary>
public class RecyclingListAdapt : AdaptBase<RecyclingListAdaptConfig, RecyclingList>
{
    /// <inheritdoc cref="RecyclingGridAdapt.scroll"/>
    public ScrollView? scroll;

    /// <summary>
    /// The arrangement isn't touched here; it waits for ApplyConfigFinish.
    /// </summary>
    protected override void ApplyConfig(ref RecyclingListAdaptConfig config)
    {
        if (!scroll)
            return;
        scroll.Vertical = config.scrollVertical;
        scroll.Horizontal = config.scrollHorizontal;
        scroll.Content?.SetSize(RectAxis.Horizontal, config.contentSize.x);
        scroll.Content?.SetSize(RectAxis.Vertical, config.contentSize.y);
    }

    protected override void SaveProperty(ref RecyclingListAdaptConfig config)
    {
        // Without content the size is recorded as zero.
        if (scroll)
            (config.scrollVertical, config.scrollHorizontal, config.contentSize) = (scroll.Vertical, scroll.Horizontal, scroll.Content?.Rect.Size ?? default);
        if (mComponent is { } list)
            config.arrangeType = list.Arrangement;
    }

    protected override void ApplyConfigFinish(bool isLandscape)
    {
        if (mComponent is not { } list)
            return;
        // Set before the reload, so that the items are laid out in the new direction. A list that
        // isn't initialised yet only gets the arrangement.
        list.Arrangement = (isLandscape ? LandscapeConfig : PortraitConfig).arrangeType;
        if (list.IsInitialised)
            list.Reload();
        if (scroll)
            scroll.Content?.AnchoredPosition = default;
    }
}
