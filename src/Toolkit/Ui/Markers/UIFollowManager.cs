using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>Places all elements that follow the scene, once in a frame, when everything else has its place; and keeps those that want it in order.</summary>
public class UIFollowManager : MonoSingleton<UIFollowManager>, ILateRebuild
{
    internal const int FirstOrder = 4001;

    private readonly List<UIFollow> following = [];

    /// <summary>From the largest <see cref="UIFollow.yAxis"/> down, which is from the farthest to the nearest.</summary>
    private readonly List<UIFollow> m_sortingOrders = [];

    private readonly Dictionary<long, UIFollow> m_hasFollow = [];

    public bool HasFollow(long id) => m_hasFollow.ContainsKey(id);

    /// <summary>Gives an element a canvas of its own, so that it can have a place in the drawing order.</summary>
    public void AddUIFollow(long id, UIFollow follow, bool bAutoInteract)
    {
        if (!m_hasFollow.TryAdd(id, follow))
            return;
        var owner = follow.GameObject;
        if (!follow.canvas)
        {
            follow.canvas = owner.GetComponent<Canvas>() ?? owner.AddComponent<Canvas>();
            follow.canvas.OverrideSorting = true;
        }
        if (!bAutoInteract)
            return;
        if (!follow.raycaster)
            follow.raycaster = owner.GetComponent<GraphicRaycaster>() ?? owner.AddComponent<GraphicRaycaster>();
        follow.raycaster.enabled = true;
    }

    /// <summary>The element can't be touched any more; it keeps its canvas and place.</summary>
    public void RemoveUIFollow(long id)
    {
        if (m_hasFollow.Remove(id, out var follow) && follow.raycaster)
            follow.raycaster.enabled = false;
    }

    public void RemoveFromSortingOrder(UIFollow ui)
    {
        if (PlaceOf(ui) is var place and >= 0)
            m_sortingOrders.RemoveAt(place);
    }

    /// <summary>Puts an element where its depth belongs. The others take their new places when it is their turn.</summary>
    public int GetSortingOrder(UIFollow ui)
    {
        var place = PlaceOf(ui);
        if (place < 0)
        {
            place = m_sortingOrders.Count;
            m_sortingOrders.Add(ui);
        }
        // The others are in order, so this one is the only one that can be out of place, and mostly not far.
        while (place > 0 && SortByyAxis(m_sortingOrders[place - 1], ui) > 0)
            Swap(place, --place);
        while (place + 1 < m_sortingOrders.Count && SortByyAxis(ui, m_sortingOrders[place + 1]) > 0)
            Swap(place, ++place);
        return ui.place = place;
    }

    public int SortByyAxis(UIFollow follow1, UIFollow follow2) => follow2.yAxis.CompareTo(follow1.yAxis);

    void ILateRebuild.LateRebuild()
    {
        if (CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera) is not { } scene
            || CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera) is not { } ui)
            return;
        RectTransform? parent = null;
        WorldToRect map = default;
        foreach (var follow in following)
        {
            if (!follow.HasPlace || follow.Transform.Parent is not RectTransform above)
                continue;
            // They mostly hang in one layer.
            if (!ReferenceEquals(above, parent))
                (parent, map) = (above, new WorldToRect(scene, ui, above));
            follow.Follow(map);
        }
    }

    internal void Follow(UIFollow follow) => following.Add(follow);

    internal void Unfollow(UIFollow follow) => following.Remove(follow);

    // The cameras may still move in this phase, and the layout comes after it.
    protected override void LateUpdate()
    {
        if (following.Count > 0)
            Canvas.RebuildLate(this);
    }

    private int PlaceOf(UIFollow ui) =>
        ui.place < m_sortingOrders.Count && ReferenceEquals(m_sortingOrders[ui.place], ui) ? ui.place : m_sortingOrders.IndexOf(ui);

    private void Swap(int a, int b)
    {
        (m_sortingOrders[a], m_sortingOrders[b]) = (m_sortingOrders[b], m_sortingOrders[a]);
        m_sortingOrders[a].place = a;
        m_sortingOrders[b].place = b;
    }
}
