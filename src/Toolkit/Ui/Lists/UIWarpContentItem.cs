using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A cell of a <see cref="UIWarpContent"/>, which adds it to each copy of its template.</summary>
public class UIWarpContentItem : Behaviour
{
    private static readonly Vector2 vec2 = new(0, 1);

    private int index;
    private UIWarpContent? warpContent;
    private Vector2 _defaultPos;
    private bool _startOffset;

    /// <summary>The index that the cell was made for. It never changes, so that scripts can tell the cells apart.</summary>
    internal int instanceIndex = -1;

    /// <summary>What the cell shows, from 0; -1 while it waits to be used again.</summary>
    public int Index { get => index; set => index = value; }

    public UIWarpContent? WarpContent { get => warpContent; set => warpContent = value; }

    /// <summary>The cell was filled just now, and needn't be filled again by the refresh that is going on.</summary>
    public bool IsInitRefresh { get; set; }

    /// <summary>Brings the cell to its place and has it filled.</summary>
    public void Refresh()
    {
        if (!warpContent)
            return;
        TakePlace(warpContent);
        if (index >= 0)
            warpContent.Fill(this);
        AdjustPosition();
    }

    /// <summary>Brings the cell to its row's place, which is another one when rows have come or gone before it.</summary>
    internal void FollowRow()
    {
        if (!warpContent || _defaultPos == warpContent.getLocalPositionByIndex(index))
            return;
        TakePlace(warpContent);
        AdjustPosition();
    }

    private void TakePlace(UIWarpContent warpContent)
    {
        var rect = (RectTransform)Transform;
        rect.Pivot = rect.AnchorMin = rect.AnchorMax = vec2;
        rect.AnchoredPosition = _defaultPos = warpContent.getLocalPositionByIndex(index);
        GameObject.Name = CellNames.Of(index);
        _startOffset = index >= 0;
    }

    /// <summary>Moves the cell aside, as far as the list's curve asks for at its present place in the view.</summary>
    public void AdjustPosition()
    {
        if (!_startOffset || !warpContent || !warpContent.useArc || !warpContent.scrollRect)
            return;
        var rect = (RectTransform)Transform;
        var view = warpContent.scrollRect.Viewport;
        // In the view's own units, whatever the canvas is scaled by.
        var place = (Vector2)view.InverseTransformPoint(rect.Position) - view.Rect.Center;
        var axis = warpContent.IsVertical ? 1 : 0;
        var half = view.Rect.Size[axis] / 2;
        var aside = half > 0 ? warpContent.OffsetAt(Math.Clamp(place[axis] / half, -1, 1)) : 0;
        var position = rect.AnchoredPosition;
        position[1 - axis] = _defaultPos[1 - axis] + aside;
        rect.AnchoredPosition = position;
    }

    /// <summary>Gives a script the cell's object and its number, from 1.</summary>
    public void Call(Action<GameObject, int>? func) => func?.Invoke(GameObject, index + 1);

    protected override void OnDestroy() => warpContent = null;
}
