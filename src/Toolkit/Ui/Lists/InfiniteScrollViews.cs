using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace OpenScripts.GameApp.LODMap.Tools.InfiniteScrollView;

/// <summary>A grid in which one item at a time is selected, in view or not.</summary>
public class InfiniteScrollView3 : InfiniteScrollView2
{
    private int _SelectedItemId = -1;

    /// <summary>Tells an object whether its item is selected, whenever that or the item changes.</summary>
    public Action<GameObject, bool>? SetSelectedCallback;

    /// <param name="ItemId">-1 selects none.</param>
    public void SetSelectedItem(int ItemId)
    {
        if (ItemId == _SelectedItemId)
            return;
        var old = _SelectedItemId;
        _SelectedItemId = ItemId;
        if (old >= 0 && GetItem(old) is { } left)
            SetSelectedCallback?.Invoke(left, false);
        if (ItemId >= 0 && GetItem(ItemId) is { } chosen)
            SetSelectedCallback?.Invoke(chosen, true);
    }

    public void DoSetSelectedItem(GameObject item, int ViewId) => SetSelectedCallback?.Invoke(item, ViewId == _SelectedItemId);

    protected override void DoItemShow(GameObject item, int ViewId)
    {
        base.DoItemShow(item, ViewId);
        DoSetSelectedItem(item, ViewId);
    }
}

/// <summary>A grid in which any number of items are selected, in view or not.</summary>
public class InfiniteScrollView4 : InfiniteScrollView2
{
    private readonly List<int> SelectedIdList = [];

    /// <inheritdoc cref="InfiniteScrollView3.SetSelectedCallback"/>
    public Action<GameObject, bool>? SetSelectedCallback;

    public void SetItemSelectedStatus(int ItemId, bool Selected)
    {
        var place = CheckSelected(ItemId);
        if (Selected && place < 0)
            SelectedIdList.Add(ItemId);
        else if (!Selected && place >= 0)
            SelectedIdList.RemoveAt(place);
        else if (Selected)
            return;
        if (GetItem(ItemId) is { } item)
            DoGetItem(item, ItemId);
    }

    /// <returns>When the item was selected, counted from 0; -1 when it isn't.</returns>
    public int CheckSelected(int ItemId) => SelectedIdList.IndexOf(ItemId);

    public void ClearSelected()
    {
        var old = SelectedIdList.ToArray();
        SelectedIdList.Clear();
        foreach (var id in old)
        {
            if (GetItem(id) is { } item)
                DoGetItem(item, id);
        }
    }

    /// <summary>The list itself, in the order of selection.</summary>
    public List<int> GetSelectedIdList() => SelectedIdList;

    public void DoGetItem(GameObject item, int ViewId) => SetSelectedCallback?.Invoke(item, CheckSelected(ViewId) >= 0);

    protected override void DoItemShow(GameObject item, int ViewId)
    {
        base.DoItemShow(item, ViewId);
        DoGetItem(item, ViewId);
    }
}
