using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// What is shown of one cell. The nearer the cell, the more of what stands there; on a covered cell nothing stands.
/// </summary>
public class GridShowUnit : IClear
{
    /// <summary>Among the things on a cell it stands for nothing.</summary>
    public const ushort Empty_ResProtoId = 1499;

    private readonly Dictionary<ushort, ResObject> _gridObjLod2Dict = [];
    private ResObject? resource;
    private HexGridData? _gridData;
    private MapViewChunk? _viewChunk;
    private Transform? _parent;
    private bool _bFinishLoadLod1, _bFinishLoadLod2;
    private int status;

    /// <summary>The data chunk that has the cell.</summary>
    public int idX { get; private set; }

    public int idZ { get; private set; }

    /// <summary>Column and row in one number, see <see cref="Utils.MakeBitInt(int, int)"/>.</summary>
    public int XYKey { get; private set; }

    public HexCoords HexPos { get; private set; }

    /// <summary>The cell's centre in the world, wherever the map has moved.</summary>
    public Vector3 Pos => HexTileMap.Instance!.HexPositionToWorldPosition(HexPos);

    public MapLodType LodType { get; private set; } = MapLodType.MAP_LOD_3;

    private bool IsCovered => (status & HexTileStatus.TILE_STATUS_COVER) != 0;

    private bool IsLeftOut => (status & HexTileStatus.TILE_STATUS_MAP_VIEW) != 0;

    /// <param name="viewChunk">Null on maps that can't be seen from far above.</param>
    /// <param name="x">The cell's column.</param>
    /// <param name="y">The cell's row.</param>
    /// <param name="idx">The data chunk's column.</param>
    /// <param name="idy">The data chunk's row.</param>
    /// <param name="status">The cell's marks, see <see cref="HexTileStatus"/>.</param>
    public static GridShowUnit Create(Transform parent, MapViewChunk? viewChunk, int x, int y, int idx, int idy, int status)
    {
        var unit = ClassPoolMgr.AutoCreate<GridShowUnit>();
        unit.Init(parent, viewChunk, x, y, idx, idy, status);
        return unit;
    }

    public static void Destroy(GridShowUnit? unit)
    {
        if (unit != null)
            ClassPoolMgr.Recycle(unit);
    }

    public void Init(Transform parent, MapViewChunk? viewChunk, int x, int y, int idx, int idy, int status)
    {
        (_parent, _viewChunk, this.status) = (parent, viewChunk, status);
        (idX, idZ, XYKey) = (idx, idy, Utils.MakeBitInt(x, y));
        HexPos = HexCoords.CreateFromOffset(x, y);
    }

    public void ApplyData(HexGridData? data) => _gridData = data ?? _gridData;

    public void SetLodType(MapLodType type)
    {
        if (type == LodType)
            return;
        LodType = type;
        RefreshViewChunk();
        RefreshObjects();
    }

    public void RefreshStatus(int status)
    {
        var changed = this.status ^ status;
        this.status = status;
        if ((changed & HexTileStatus.TILE_STATUS_MAP_VIEW) != 0)
            RefreshViewChunk();
        if ((changed & HexTileStatus.TILE_STATUS_COVER) != 0)
            RefreshObjects();
    }

    /// <summary>Whether the cell lies outside these columns and rows.</summary>
    public bool GridIsOutRangle(int minX, int maxX, int minY, int MaxY) =>
        HexPos.X < minX || HexPos.X > maxX || HexPos.Z < minY || HexPos.Z > MaxY;

    public virtual void Clear()
    {
        if (!IsLeftOut && _viewChunk != null)
            _viewChunk.RemoveTile(XYKey);
        DestroyResource();
        DestroyTileObjects();
        (_gridData, _parent, _viewChunk) = (null, null, null);
        (idX, idZ, status) = (0, 0, 0);
        LodType = MapLodType.MAP_LOD_3;
    }

    private void RefreshViewChunk()
    {
        if (_viewChunk == null)
            return;
        if (IsLeftOut || LodType == MapLodType.MAP_LOD_3)
            _viewChunk.RemoveTile(XYKey);
        else
            _viewChunk.AddTile(XYKey, Pos);
    }

    private void RefreshObjects()
    {
        if (!IsCovered && LodType == MapLodType.MAP_LOD_1)
            ShowResource();
        else
            DestroyResource();
        if (!IsCovered && LodType != MapLodType.MAP_LOD_3)
            ShowTileObjects();
        else
            DestroyTileObjects();
    }

    private void ShowResource()
    {
        if (_gridData == null || _bFinishLoadLod1)
            return;
        // 0 and 1 stand for no resource.
        if (_gridData.idRes > 1 && !_gridData.IsAreaSelectBlock())
        {
            if (DataBase.Instance.GetResProto(_gridData.idRes) is not { } proto)
                return;
            resource = Show(proto);
        }
        _bFinishLoadLod1 = true;
    }

    private void DestroyResource()
    {
        _bFinishLoadLod1 = false;
        ResObject.Destroy(resource);
        resource = null;
    }

    private void ShowTileObjects()
    {
        if (_bFinishLoadLod2)
            return;
        _bFinishLoadLod2 = true;
        if (_gridData == null || _gridData.IsEmptyTileObj())
            return;
        foreach (var id in _gridData.protoList!)
        {
            if (id != Empty_ResProtoId && !_gridObjLod2Dict.ContainsKey(id) && DataBase.Instance.GetResProto(id) is { } proto)
                _gridObjLod2Dict[id] = Show(proto);
        }
    }

    private void DestroyTileObjects()
    {
        _bFinishLoadLod2 = false;
        foreach (var thing in _gridObjLod2Dict.Values)
            ResObject.Destroy(thing);
        _gridObjLod2Dict.Clear();
    }

    private ResObject Show(ResProto proto)
    {
        var made = ResObject.Create(proto, _parent, _gridData);
        made.SetPos(Pos);
        made.SetActive(true);
        return made;
    }
}
