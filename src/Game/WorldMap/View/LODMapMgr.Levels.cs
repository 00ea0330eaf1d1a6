using System;
using System.Collections;
using System.Collections.Generic;
using System.Diagnostics;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;

namespace Brimhold.Game.WorldMap;

// Which level is shown, what of it is in view, and how one level follows another: the old one stays until the new one is there.
public partial class LODMapMgr
{
    /// <summary>Milliseconds of a frame that a refresh may take.</summary>
    private const float MostTime = 300;

    /// <summary>
    /// The same while a coarser level still covers the view: little, so that the frames stay even, and more with each second,
    /// because things made to be seen from afar stand in the way of a camera that has come close.
    /// </summary>
    private const float UnhurriedTime = 0.2f, HurryPerSecond = 10;

    /// <summary>Former levels that are still seen.</summary>
    private readonly List<MapLevelShow> _hidingLevelList = [];
    private readonly bool m_bUseCoroutine;
    private MapLevelShow? _curLevelShow;
    private MapLevelInfo? _curLevelInfo;
    private int _curLevelID;
    private Vector3 _lastCenterPosition = new(2147483648, 2147483648, 2147483648);

    /// <summary>Where a map that goes on at its other side begins anew: its size in whole blocks.</summary>
    private Vector2Int _BoundaryMax;
    private long m_fRefreshMapStartTime = Stopwatch.GetTimestamp(), levelChosenAt;
    private bool m_bRefreshMapDirty;
    private Routine? m_pRefreshMapCoroutine;

    // A routine that was stopped from within its own step still ends after the next one has begun.
    private int refreshTurn, lastRefreshTurn;

    /// <summary>What the camera saw when the present pass began.</summary>
    private readonly Vector2[] passBound = new Vector2[6];

    private bool IsRefreshing => refreshTurn != 0;

    public void Refresh() => RefreshMap();

    /// <summary>Brings the view up to date if the camera has moved far enough, or zoomed.</summary>
    public override void RefreshMap()
    {
        if (_delayRefresh || _mapLevelShowList.Count == 0)
            return;
        var position = _touchCamera.Transform.Position;
        if (!_zoomChanged && (position - _lastCenterPosition).SqrLength < _refreshDistance)
            return;
        _lastCenterPosition = position;
        RefreshView();
    }

    public bool IsRefreshMapDirty() => m_bRefreshMapDirty;

    /// <returns>Whole milliseconds since <see cref="UpdateRefreshMapCostTime"/>.</returns>
    public float GetRefreshMapCostMilliseconds() => MathF.Floor(Elapsed);

    public void UpdateRefreshMapCostTime() => m_fRefreshMapStartTime = Stopwatch.GetTimestamp();

    /// <summary>Whether the refresh has to go on in the next frame.</summary>
    internal bool IsFrameSpent() =>
        Elapsed >= (IsCovered ? UnhurriedTime + HurryPerSecond * (float)Stopwatch.GetElapsedTime(levelChosenAt).TotalSeconds : MostTime);

    private bool IsCovered
    {
        get
        {
            foreach (var former in _hidingLevelList)
            {
                if (former.LevelID > _curLevelID)
                    return true;
            }
            return false;
        }
    }

    private float Elapsed => (float)Stopwatch.GetElapsedTime(m_fRefreshMapStartTime).TotalMilliseconds;

    private void RefreshView()
    {
        if (!m_bUseCoroutine || IGameRoot.Running == null)
        {
            GetCurLayer();
            RefreshAtOnce();
            return;
        }
        m_bRefreshMapDirty = true;
        if (IsRefreshing)
            return;
        var turn = refreshTurn = ++lastRefreshTurn;
        var routine = IGameRoot.Running?.StartRoutine(CoroutineRefreshMap(turn));
        if (refreshTurn == turn)
            m_pRefreshMapCoroutine = routine;
        else
            routine?.Stop();
    }

    private void RefreshAtOnce()
    {
        if (_curLevelShow is not { } level)
            return;
        var bound = _touchCamera.ViewBound();
        level.RefreshMap(bound);
        var last = level.GetLayerCount() - 1;
        foreach (var hiding in _hidingLevelList)
        {
            if (IsStillFollowing(hiding, last))
                hiding.RefreshMap(bound, last);
        }
    }

    private void StopRefreshing()
    {
        refreshTurn = 0;
        m_bRefreshMapDirty = false;
        if (m_pRefreshMapCoroutine != null)
            IGameRoot.Running?.StopRoutine(m_pRefreshMapCoroutine);
        m_pRefreshMapCoroutine = null;
    }

    private IEnumerator CoroutineRefreshMap(int turn)
    {
        try
        {
            while (refreshTurn == turn && m_bRefreshMapDirty)
            {
                m_bRefreshMapDirty = false;
                UpdateRefreshMapCostTime();
                GetCurLayer();
                for (var pass = RefreshLevels(); refreshTurn == turn && pass.MoveNext();)
                {
                    yield return null;
                    UpdateRefreshMapCostTime();
                }
                if (refreshTurn != turn)
                    yield break;
                RefreshModifyNodes();
                CheckHidingLevel();
                // What has been asked for meanwhile is the next frame's work.
                if (m_bRefreshMapDirty)
                    yield return null;
            }
        }
        finally
        {
            if (refreshTurn == turn)
                refreshTurn = 0;
        }
    }

    /// <summary>All layers of the present level, then the last layer of those that it replaces.</summary>
    private IEnumerator RefreshLevels()
    {
        if (_curLevelShow is not { } level)
            yield break;
        // The camera's own array follows it, and a later layer of this level would have to show what is seen from much further away.
        _touchCamera.ViewBound().CopyTo(passBound, 0);
        var bound = passBound;
        for (var pass = level.RefreshMapCoroutine(this, bound); pass.MoveNext();)
            yield return null;
        var last = level.GetLayerCount() - 1;
        for (var i = 0; i < _hidingLevelList.Count; i++)
        {
            if (!IsStillFollowing(_hidingLevelList[i], last))
                continue;
            for (var pass = _hidingLevelList[i].RefreshMapCoroutine(this, bound, last); pass.MoveNext();)
                yield return null;
        }
    }

    /// <summary>
    /// Whether a layer of a former level goes on with the camera. A finer level than the present one doesn't: seen from further away,
    /// it would have to show half the map in all detail.
    /// </summary>
    private bool IsStillFollowing(MapLevelShow former, int layerID) => former.LevelID > _curLevelID && former.GetVisible(layerID);

    /// <summary>Chooses the level for the present zoom, the last one that begins no further away.</summary>
    private void GetCurLayer()
    {
        if (!_zoomChanged)
            return;
        _zoomChanged = false;
        var levels = _mapInfo!.LODList;
        var id = -1;
        while (id + 1 < levels.Count && _zoom >= levels[id + 1].Distance)
            id++;
        if (id < 0 || levels[id] == _curLevelInfo)
            return;
        MeasureWrap(levels[id]);
        HideLevel(_curLevelShow);
        _curLevelInfo = levels[id];
        _curLevelShow = _mapLevelShowList[id];
        _curLevelID = id;
        levelChosenAt = Stopwatch.GetTimestamp();
        OnLODChanged?.Invoke(id);
        if (_curLevelShow != null)
            ShowLevel(_curLevelShow);
    }

    private void MeasureWrap(MapLevelInfo level)
    {
        var map = _mapInfo!;
        if (map.Seamless != 1 || level.DetailInfo.LayerList.Count == 0)
            return;
        var width = int.MaxValue;
        foreach (var layer in level.DetailInfo.LayerList)
            width = Math.Min(width, Math.Max(layer.CellWidth, 1));
        _BoundaryMax = new(Whole(map.BoundaryMin.x, map.BoundaryMax.x), Whole(map.BoundaryMin.y, map.BoundaryMax.y));

        int Whole(int min, int max) => min + width * (int)MathF.Ceiling((float)(max - min) / width);
    }

    private void HideLevel(MapLevelShow? level)
    {
        if (level == null)
            return;
        if (level.GetVisible())
            _hidingLevelList.Add(level);
        else
            level.Hide();
    }

    private void ShowLevel(MapLevelShow level)
    {
        level.ShowLayer();
        level.Show();
        _hidingLevelList.Remove(level);
    }

    /// <summary>Lets each layer of the former levels go once the present level's has loaded.</summary>
    private void CheckHidingLevel()
    {
        if (_hidingLevelList.Count == 0 || _curLevelShow is not { } level)
            return;
        var finished = true;
        for (var layer = level.GetLayerCount() - 1; layer >= 0; layer--)
        {
            if (level.GetLoadingCount(layer) != 0)
            {
                finished = false;
                continue;
            }
            foreach (var hiding in _hidingLevelList)
                hiding.HideLayer(layer);
            level.ShowLayer(layer);
        }
        if (!finished)
            return;
        foreach (var hiding in _hidingLevelList)
        {
            // The former level may have more layers than this one.
            hiding.HideLayer();
            hiding.Hide();
        }
        _hidingLevelList.Clear();
    }

    /// <summary>The far corners of a layer's view move outwards, and the near ones towards the camera.</summary>
    private void RefreshLandCameraBoundDifference()
    {
        foreach (var (id, level) in _mapLevelShowList)
        {
            var layers = _mapInfo!.LODList[id].DetailInfo.LayerList;
            for (var layer = 0; layer < layers.Count; layer++)
            {
                var info = layers[layer];
                if (info is { LandDistance: <= 0, DistanceMin: 0, DistanceMax: 0 })
                    continue;
                var d = _touchCamera.ViewBoundDifference(new Plane(Vector3.Up, info.LandDistance));
                var (farLeft, farRight, nearRight, nearLeft) = (d[6], d[7], d[8], d[9]);
                d[0] += ExtendLine(nearLeft, farLeft, info.DistanceMax);
                d[1] += ExtendLine(nearRight, farRight, info.DistanceMax);
                d[2] += ExtendLine(farRight, nearRight, info.DistanceMin);
                d[3] += ExtendLine(farLeft, nearLeft, info.DistanceMin);
                level.RefreshLandCameraBoundDifference(layer, d);
            }
        }
    }
}
