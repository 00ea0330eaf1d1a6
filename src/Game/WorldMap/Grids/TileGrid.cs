using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.HexMap;
using Brimhold.Toolkit.Hud;
using Quarn.Runtime;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Pictures that lie on tiles of the map, at most one on each, in one mesh that a scene object shows. Changes are seen after
/// <see cref="RebuildMesh"/>.
/// </summary>
/// <param name="half">Half the size of a picture, in world units.</param>
public abstract class TileGrid(Vector2 half)
{
    /// <summary>By <see cref="KeyOf"/>.</summary>
    private protected readonly Dictionary<long, HUDVertex> _vertexList = [];
    private protected TileGridMesh? _hudMesh;
    private protected GameObject? _attachObj;

    public bool IsInit { get; private set; }

    /// <summary>The same for tiles that differ only beyond 16 bits.</summary>
    internal static long KeyOf(int q, int r) => (short)r << 16 | (ushort)q;

    /// <summary>The middle of a tile.</summary>
    internal static Vector3 PlaceOf(int q, int r) => WorldMapManager.Instance.HexPositionToWorldPosition((short)q, (short)r);

    /// <param name="obj">Has a mesh filter and a renderer, and goes with the grid.</param>
    public virtual void Init(GameObject obj, int atlasID)
    {
        _hudMesh = new TileGridMesh();
        _hudMesh.SetAtlasIDForMapHud(atlasID, 3);
        (_attachObj, IsInit) = (obj, true);
        obj.GetComponent<MeshFilter>()!.Mesh = _hudMesh.m_Mesh;
        obj.GetComponent<MeshRenderer>()!.SharedMaterial = _hudMesh.m_mat;
    }

    public virtual void RebuildMesh() => _hudMesh?.UpdateLogic();

    public void ClearAllVertex()
    {
        foreach (var picture in _vertexList.Values)
            HUDVertex.Drop(picture);
        _vertexList.Clear();
    }

    /// <summary>Ends the grid, with its scene object.</summary>
    public void Clear()
    {
        var shown = _attachObj;
        End();
        EngineObject.Destroy(shown);
    }

    public void SetVisible(bool value)
    {
        if (IsInit && _attachObj && _attachObj.ActiveSelf != value)
            _attachObj.SetActive(value);
    }

    /// <summary>Ends the grid and leaves the scene object.</summary>
    private protected void End()
    {
        ClearAllVertex();
        _hudMesh?.Release();
        (_hudMesh, _attachObj, IsInit) = (null, null, false);
    }

    /// <param name="spriteId">0 takes the tile's picture away.</param>
    /// <param name="alpha">Counts only for a picture that the tile doesn't show yet.</param>
    private protected void Add(int q, int r, int spriteId, float alpha)
    {
        if (!IsInit)
            return;
        var key = KeyOf(q, r);
        if (_vertexList.TryGetValue(key, out var before))
        {
            if (before.SpriteID == spriteId)
                return;
            Remove(q, r);
        }
        if (spriteId == 0)
            return;
        var picture = HUDVertex.QueryVertex();
        (picture.WorldPos, picture.hudMesh, picture.SpriteID) = (PlaceOf(q, r), _hudMesh, spriteId);
        picture.InitSprite(0, 0, true);
        picture.UpdateColorAlpha(alpha);
        picture.Offset = half;
        _hudMesh!.PushHUDVertex(picture);
        _vertexList.Add(key, picture);
    }

    private protected void Remove(int q, int r)
    {
        if (_vertexList.Remove(KeyOf(q, r), out var picture))
            HUDVertex.Drop(picture);
    }
}

/// <summary>One of the grids of <see cref="TileGridRender"/>.</summary>
public class TileGridRenderItem() : TileGrid(new Vector2(HexDiameter / 2 * HexImageRate, HexDiameter / 2))
{
    public const float HexDiameter = 8, HexImageRate = 0.8918919f;

    /// <inheritdoc cref="TileGrid.Add"/>
    public void AddTileData(int q, int r, int spriteId, float alpha) => Add(q, r, spriteId, alpha);

    public void RemoveTileData(int q, int r) => Remove(q, r);

    public void ClearData()
    {
        ClearAllVertex();
        _hudMesh?.CleanAllVertex();
    }
}

/// <summary>The grid of the fields.</summary>
public class FieldGridRender() : TileGrid(new Vector2(HexWidth * HexDiameter * Rate, HexDiameter * Rate))
{
    public static readonly int HexDiameter = 8;

    /// <summary>Of a hexagon that stands on a corner, in parts of its height.</summary>
    private const float HexWidth = 0.8660254f;

    /// <summary>A little more than half, so that neighbours leave no gap.</summary>
    private const float Rate = 0.52f;

    static FieldGridRender() => GameSession.Ending += Instance.Clear;

    public static FieldGridRender Instance { get; } = new();

    /// <summary>Ends a grid that is still there. Its scene object stays if it is to show the new one.</summary>
    public override void Init(GameObject obj, int atlasID)
    {
        if (ReferenceEquals(obj, _attachObj))
            End();
        else
            Clear();
        base.Init(obj, atlasID);
    }

    public void AddFieldData(int q, int r, int spriteId) => Add(q, r, spriteId, 1);

    public void RemoveFieldData(int q, int r) => Remove(q, r);
}
