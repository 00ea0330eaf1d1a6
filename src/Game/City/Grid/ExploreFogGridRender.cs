using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.WorldMap;
using Brimhold.Toolkit.Resources;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;
using Quarn.Runtime.Driving.Time;

namespace Brimhold.Game.City;

/// <summary>
/// Fog over a grid of tiles, as one plane. A pixel for each tile says how thick it is; areas of tiles change together, over 20 frames
/// while the fog is seen and at once while it isn't.
/// </summary>
public class ExploreFogGridRender
{
    private const int FadeSteps = 20;
    private const float AlphaStep = 0.025f, Height = 1, PlaneSize = 10;

    // Only the red is kept.
    private static readonly Color _transparentColor = new(0.5f, 1, 1), _disappearColor = new(0, 1, 1), _opaqueColor = new(1, 1, 1);

    private static ExploreFogGridRender? _exploreFogGridRender;

    static ExploreFogGridRender() => GameSession.Ended += () =>
    {
        _exploreFogGridRender?.Clear();
        _exploreFogGridRender = null;
    };

    /// <summary>An area on its way to another state.</summary>
    private sealed class AnimateData(int id, E_AnimationType type)
    {
        public readonly int fogId = id;
        public readonly E_AnimationType animType = type;
        public int repeatCount = FadeSteps;
    }

    private readonly Dictionary<int, ExploreFogGridItem> _gridItemDict = [];

    /// <summary>By the timers that drive them.</summary>
    private readonly Dictionary<int, AnimateData> _animateDataDict = [];
    private bool _bIsInit;
    private bool _bVisible = true;
    private int _mapWidth, _mapHeight;
    private GameObject? _parent, _fogGo;
    private Texture2D? _maskTexture;
    private Dictionary<int, List<int>> _fogData = [];

    public static ExploreFogGridRender Instance => _exploreFogGridRender ??= new ExploreFogGridRender();

    internal Texture2D? Mask => _maskTexture;

    /// <summary>Lays the fog. Until <see cref="Clear"/> further calls only add tiles.</summary>
    /// <param name="fogData">The tiles of each area, numbered row by row.</param>
    /// <param name="statusData">Their states, see <see cref="E_AnimationType"/>.</param>
    /// <param name="gridSize">World units along a tile's side.</param>
    public void Init(Dictionary<int, List<int>> fogData, Dictionary<int, int> statusData, float gridSize, int mapWidth, int mapHeight)
    {
        if (!_bIsInit)
        {
            _maskTexture = new Texture2D(mapWidth, mapHeight, TextureFormat.R8) { Name = "ExploreFogMask" };
            (_fogData, _mapWidth, _mapHeight, _bIsInit) = (fogData, mapWidth, mapHeight, true);
            MakePlane(gridSize);
        }
        foreach (var (id, tiles) in fogData)
        {
            foreach (var index in tiles)
            {
                int q = index % mapWidth, r = index / mapWidth;
                if (AddTileData(id, q, r, false) is not { } tile)
                    continue;
                switch ((E_AnimationType)statusData[id])
                {
                    case E_AnimationType.Opaque:
                        SetTextureColor(tile, _opaqueColor);
                        break;
                    case E_AnimationType.Transparent:
                        SetTextureColor(tile, _transparentColor);
                        break;
                }
            }
        }
        _maskTexture!.Apply();
    }

    /// <summary>Adds a tile to an area. How thick the fog is there stays.</summary>
    /// <param name="isEdge">Accepted; makes no difference.</param>
    /// <returns>null for a tile that the area has, or that lies outside of the grid</returns>
    public ExploreFogVertex? AddTileData(int id, int q, int r, bool isEdge)
    {
        if (!_bIsInit || (uint)q >= (uint)_mapWidth || (uint)r >= (uint)_mapHeight)
            return null;
        if (!_gridItemDict.TryGetValue(id, out var area))
            _gridItemDict.Add(id, area = new ExploreFogGridItem(id));
        var key = TileGrid.KeyOf(q, r);
        if (area._vertexList.ContainsKey(key))
            return null;
        var tile = ExploreFogVertex.QueryVertex();
        tile.WorldPos = NpcAIManager.Instance.TransformGridToPosition(q, r);
        tile.uv = new Vector2((float)q / _mapWidth, (float)r / _mapHeight);
        area._vertexList.Add(key, tile);
        return tile;
    }

    /// <summary>Takes a tile out of its area. The fog there stays as it is.</summary>
    public void RemoveTileData(int id, int q, int r)
    {
        if (_gridItemDict.TryGetValue(id, out var area) && area._vertexList.Remove(TileGrid.KeyOf(q, r), out var tile))
            ExploreFogVertex.ReleaseVertex(tile);
    }

    /// <summary>Takes all tiles out of an area.</summary>
    public void ClearVertex(int id, bool isRemoveKey = true)
    {
        if (!_gridItemDict.TryGetValue(id, out var area))
            return;
        foreach (var tile in area._vertexList.Values)
            ExploreFogVertex.ReleaseVertex(tile);
        area._vertexList.Clear();
        if (isRemoveKey)
            _gridItemDict.Remove(id);
    }

    public void ClearAllVertex()
    {
        foreach (var id in _gridItemDict.Keys)
            ClearVertex(id, false);
        _gridItemDict.Clear();
    }

    /// <summary>Takes the fog away.</summary>
    public void Clear()
    {
        // Fog that was hidden when its map was left is seen on the next.
        (_bIsInit, _bVisible) = (false, true);
        ClearAllVertex();
        // Fades would go on in areas of the same numbers.
        foreach (var timer in _animateDataDict.Keys)
            RemoveTimer(timer);
        _animateDataDict.Clear();
        // At once, or fog that is laid in the same frame would find the old container and go with it.
        EngineObject.DestroyNow(_parent);
        EngineObject.DestroyNow(_maskTexture);
        (_parent, _fogGo, _maskTexture) = (null, null, null);
    }

    /// <summary>Shows or hides all of the fog.</summary>
    /// <param name="id">Accepted; makes no difference.</param>
    public void SetVisible(int id, bool value)
    {
        _bVisible = value;
        if (_fogGo)
            _fogGo.SetActive(value);
    }

    /// <summary>Thins the fog over an area. While it is seen, it can't get thicker.</summary>
    /// <param name="startPos">Accepted; makes no difference.</param>
    public void ChangeFogState(int id, Vector3 startPos, E_AnimationType animType)
    {
        if (!_gridItemDict.TryGetValue(id, out var area))
            return;
        foreach (var (timer, fade) in _animateDataDict)
        {
            if (fade.fogId != id)
                continue;
            // All timers go when another server's world is entered.
            if (_bVisible && fade.animType == animType && TimerManager.Instance.GetTimer(timer) != null)
                return;
            StopFade(timer);
            break;
        }
        if (!_bVisible)
        {
            SetState(area, animType);
            return;
        }
        if (animType is E_AnimationType.Transparent or E_AnimationType.Disappear)
        {
            var before = animType == E_AnimationType.Transparent ? _opaqueColor.r : _transparentColor.r;
            foreach (var tile in area._vertexList.Values)
                tile.VertexAlpha = before;
        }
        _animateDataDict.Add(TimerManager.Instance.AddTimer(0, OnFade, FadeSteps), new AnimateData(id, animType));
    }

    /// <summary>Whether no area had this tile when the fog was laid.</summary>
    public bool IsEdge(int checkIndex)
    {
        foreach (var tiles in _fogData.Values)
        {
            if (tiles.Contains(checkIndex))
                return false;
        }
        return true;
    }

    public void releaseVertex(ExploreFogVertex? v) => ExploreFogVertex.ReleaseVertex(v);

    private static Color ColorOf(E_AnimationType state) => state switch
    {
        E_AnimationType.Disappear => _disappearColor,
        E_AnimationType.Transparent => _transparentColor,
        _ => _opaqueColor,
    };

    private static void RemoveTimer(int timer)
    {
        if (TimerManager.HasInstance())
            TimerManager.Instance.RemoveTimer(timer);
    }

    private void MakePlane(float gridSize)
    {
        _parent = WorldLayers.Create("ExploreFogContainer");
        _parent.Transform.Position = new Vector3(0, Height, 0);
        _fogGo = new GameObject("FogPlane");
        var place = _fogGo.Transform;
        place.SetParent(_parent.Transform, false);
        place.LocalScale = new Vector3(gridSize * _mapWidth / PlaneSize, 1, gridSize * _mapHeight / PlaneSize);
        place.Position = new Vector3(gridSize / 2 * _mapWidth, Height, gridSize / 2 * _mapHeight);
        _fogGo.AddComponent<MeshFilter>().Mesh = Mesh.Plane;
        var renderer = _fogGo.AddComponent<MeshRenderer>();
        _fogGo.SetActive(_bVisible);
        ResPreLoader.goLoader.LoadAsset("VerticalFogMat", found =>
        {
            if (found is not Material material || !renderer)
                return;
            renderer.SharedMaterial = material;
            renderer.Material!.SetTexture("_MaskTex", _maskTexture);
        }, ResourceLoadMethod.Sync);
    }

    private void SetState(ExploreFogGridItem area, E_AnimationType state)
    {
        var color = Enum.IsDefined(state) ? ColorOf(state) : Color.Black;
        foreach (var tile in area._vertexList.Values)
            SetTextureColor(tile, color);
        _maskTexture!.Apply();
        if (state == E_AnimationType.Disappear)
            ClearVertex(area.Id);
    }

    private void OnFade(int timer)
    {
        if (!_animateDataDict.TryGetValue(timer, out var fade))
            return;
        if (!_gridItemDict.TryGetValue(fade.fogId, out var area))
        {
            StopFade(timer);
            return;
        }
        var target = ColorOf(fade.animType);
        var goesOn = false;
        foreach (var tile in area._vertexList.Values)
        {
            if (tile.VertexAlpha < target.r + 0.0001f)
                continue;
            tile.VertexAlpha = MathF.Max(tile.VertexAlpha - AlphaStep, target.r);
            SetTextureColor(tile, target with { r = tile.VertexAlpha });
            goesOn |= tile.VertexAlpha >= target.r + 0.0001f;
        }
        _maskTexture!.Apply();
        if (--fade.repeatCount >= 0 && goesOn)
            return;
        StopFade(timer);
        if (fade.animType == E_AnimationType.Disappear)
            ClearVertex(fade.fogId);
    }

    private void StopFade(int timer)
    {
        _animateDataDict.Remove(timer);
        RemoveTimer(timer);
    }

    private void SetTextureColor(ExploreFogVertex tile, Color color) => _maskTexture!.SetPixel(
        Maths.FloorToInt(tile.uv.x * _mapWidth + 0.5f), Maths.FloorToInt(tile.uv.y * _mapHeight + 0.5f), color);
}
