using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;
using Brimhold.Toolkit.Script;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Finds a place on the screen, near a given point, that no element of the main panel covers. It tries one point in a frame, further and
/// further out, and tells the scripts when it has found one.
/// </summary>
public class RaycastUIMgr : MonoSingleton<RaycastUIMgr>
{
    private const int TOTAL_POINTS = 70;

    /// <summary>How much wider the spiral gets with each turn, in pixels.</summary>
    private const int RADIAL_STEP = 40;

    /// <summary>From one point to the next the spiral turns by <see cref="RADIAL_STEP"/> / this, in radians.</summary>
    private const int CIRCUM_STEP = 40;

    /// <summary>Pixels along the upper and the lower edge where no place counts as free.</summary>
    private const float Bars = 120;

    /// <summary>How much room there must be on both sides, in pixels.</summary>
    public float offset = 50;

    /// <summary>By the kind of point that the scripts ask for.</summary>
    private readonly Dictionary<int, Search> pointTypeListDict = [];

    // In the order of the first request. An answer may begin another search.
    private readonly List<Search> searches = [];

    private readonly List<PointerHit> results = [];
    private readonly PointerEvent eventData = new();
    private Raycaster? mainUIRaycaster;

    private sealed class Search(int pointType)
    {
        public readonly int PointType = pointType;
        public readonly Queue<Vector3> Points = new(TOTAL_POINTS + 1);
        public Vector3? Asked;
    }

    private static Camera? uiCamera => CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);

    private Vector2 offsetLT => new(-offset, offset);

    private Vector2 offsetRB => new(offset, -offset);

    /// <summary>Starts a search around a point of the interface. Asking for the same point again changes nothing.</summary>
    /// <param name="pointType">Each kind has a search of its own.</param>
    public void CalNotOverlayUIPos(int pointType, Vector3 worldPos)
    {
        if (uiCamera is not { } camera)
            return;
        if (!pointTypeListDict.TryGetValue(pointType, out var search))
            searches.Add(pointTypeListDict[pointType] = search = new Search(pointType));
        if (search.Asked is { } asked && asked.Equals(worldPos))
            return;
        search.Asked = worldPos;
        search.Points.Clear();
        var centre = camera.WorldToScreen(worldPos);
        centre.x = Math.Clamp(centre.x, offset + 10, Math.Max(offset + 10, Screen.Width - 10 - offset));
        centre.y = Math.Clamp(centre.y, Bars, Math.Max(Bars, Screen.Height - Bars));
        search.Points.Enqueue(centre);
        for (var i = 0; i < TOTAL_POINTS; i++)
        {
            var angle = (float)i * RADIAL_STEP / CIRCUM_STEP;
            var radius = angle * RADIAL_STEP / MathF.Tau;
            search.Points.Enqueue(centre + new Vector3(radius * MathF.Cos(angle), radius * MathF.Sin(angle), 0));
        }
    }

    /// <param name="pointer">Pixels from the lower left.</param>
    public bool IsPosOverlayUI(Vector2 pointer) =>
        pointer.x < offset + 10 || pointer.x > Screen.Width - 10 - offset || pointer.y < Bars || pointer.y > Screen.Height - Bars
        || IsPointerOverUILayer(pointer) || IsPointerOverUILayer(pointer + offsetLT) || IsPointerOverUILayer(pointer + offsetRB);

    public bool IsPointerOverUILayer(Vector2 pointer)
    {
        results.Clear();
        eventData.Position = pointer;
        if (mainUIRaycaster)
            mainUIRaycaster.Raycast(eventData, results);
        foreach (var hit in results)
        {
            if (hit.GameObject is { IsDestroyed: false } met && met.Layer == Layers.UI)
                return true;
        }
        return false;
    }

    /// <returns>null when there is no active one.</returns>
    public Raycaster? GetMainUIRaycaster()
    {
        foreach (var raycaster in Raycaster.Active)
        {
            if (raycaster.Name == "MainPanel")
                return mainUIRaycaster = raycaster;
        }
        return null;
    }

    protected override void Update()
    {
        for (var i = 0; i < searches.Count; i++)
        {
            var search = searches[i];
            if (!search.Points.TryDequeue(out var point))
                continue;
            GetMainUIRaycaster(); // the panel may have been built anew
            if (uiCamera is { } camera && !IsPosOverlayUI(new Vector2(point.x, point.y)))
            {
                search.Points.Clear();
                LuaEventMgr.Instance.CallFunc(
                    (int)LuaEventDefine.LUA_NotOverlayUIPos, camera.ScreenToWorld(point), search.PointType, search.Asked!.Value);
            }
        }
    }
}
