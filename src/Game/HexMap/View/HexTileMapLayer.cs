/*
 * Turns the four corners of the view into a window of chunk indices, takes a pooled chunk for each
 * index that enters it and has cells of the layer's kind, and gives back those that leave. Showing
 * the layer forces a pass over the whole window; later view updates look only at indices new to
 * it, and hiding returns chunks and grid. A chunk gets its cells through ChunkRefreshHandle, which
 * it is handed together with its index. The grid object is loaded by callback instead, so it may
 * arrive after the layer has been hidden.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// Draws all cells of one kind, in chunks that come and go with the view. The layer of the normal cells also has the grid,
/// one object that follows the view's centre.
/// </summary>
public class HexTileMapLayer : HexMapLayer
{
    private const int PoolStart = 500, PoolMax = 2000, PoolTrim = 100;

    /// <summary>By how many chunks the window is larger than the view, on its lower sides only.</summary>
    private const int m_bufferRange = 1;

    /// <summary>The grid stays where it is until the view's centre is so many cells away.</summary>
    private const int GridStep = 3;

    private const float GridHeight = 0.07f, EditHeight = 0.02f;

    private readonly ObjectPool<Vector2Int, HexChunk> m_chunkPool = new();
    /// <summary>
    /// Holds the index of each filled slot in m_chunks, so that recycling needn't scan the whole
    /// table. The two must change together, as SetOneChunkFromPool and RecycleChunk do.
    /// </summary>
    private readonly List<Vector2Int> activeChunkIndics = [];
    private HexChunk?[,] m_chunks = new HexChunk?[0, 0];
    private Transform m_chunkRoot = null!, m_chunkPoolRoot = null!;
    /// <summary>
    /// The window of the last update, lower corner included, upper corner excluded. Both start at
    /// (0, 0), an empty window, so the first update treats all indices as new.
    /// </summary>
    private Vector2Int m_last_view_lf, m_last_view_ur;
    private Transform? GridRoot;
    private GameObject? _gridObj;
    private HexCoords _gridPos;
    private bool _bLoading;

    public TileType tileType { get; private set; }

    /// <summary>Chooses the material for each chunk.</summary>
    public Func<TileType, Material?>? ChunkMatDelegate { get; set; }

    /// <summary>How many chunks the map has along x and z.</summary>
    public int chunkResoX => m_chunks.GetLength(0);

    public int chunkResoZ => m_chunks.GetLength(1);

    /// <param name="name">Empty for that of the kind of cells.</param>
    public static HexTileMapLayer Create(TileType tileType, string? name, HexTileMap worldMap, float buffRange)
    {
        var layer = Create<HexTileMapLayer>(worldMap, "Layer - " + (string.IsNullOrEmpty(name) ? tileType.ToString() : name), buffRange);
        // Until this has run, the chunk table is 0 by 0 and ClampChunkIndex would throw, because
        // Math.Clamp rejects an upper bound of -1.
        layer.OnCreate(tileType);
        return layer;
    }

    private void OnCreate(TileType type)
    {
        tileType = type;
        // Shared by all kinds of cells, so a map that locks this type keeps the edit layers hidden
        // as well as the normal one.
        LayerType = LayerType.Grid;
        var isGrid = type == TileType.NormalTile;
        Transform.LocalPosition = new Vector3(0, isGrid ? GridHeight : EditHeight, 0);
        if (isGrid)
            GridRoot = AddChild(Transform, "grid_root").Transform;
        m_chunkRoot = AddChild(Transform, "Chunk Root").Transform;
        m_chunkPoolRoot = AddChild(Transform, "Chunk Pool").Transform;
        // Sized once from the map's resolution at this moment; the table doesn't follow later
        // changes of it.
        m_chunks = new HexChunk?[ChunksFor(WorldMapDesc.tileResoX), ChunksFor(WorldMapDesc.tileResoZ)];
        ChunkMatDelegate = GetChunkMaterial;
        m_chunkPool.Init(
            default, MakeChunk, PutAway, static chunk => chunk.GameObject.SetActive(true),
            static chunk => Utils.Destroy(chunk.GameObject), PoolStart, PoolMax, PoolTrim);
    }

    public override void SetVisible(bool isShow)
    {
        // The lock bars only showing; hiding goes through regardless.
        if (isShow && worldMap.IsLockInvisibleLayer(LayerType))
            return;
        // Set before the update below, because that may request the grid, and OnGridObject gives
        // the grid back if the layer isn't visible when it arrives.
        isVisible = isShow;
        if (isShow)
            UpdateChunksByCameraView(true);
        else
            Release();
        GameObject.SetActive(isShow);
    }

    public override void UpdateChunksByCameraView(bool bForce)
    {
        UpdateGridResObj();
        var view = MapTrapezoidManager.Instance;
        // The seen area needn't be a rectangle, so the window is the box around the chunks of all
        // four corners.
        var (a, b) = (GetChunkIndexByWorldPos(view.pointOnMap_lb), GetChunkIndexByWorldPos(view.pointOnMap_rb));
        var (c, d) = (GetChunkIndexByWorldPos(view.pointOnMap_lt), GetChunkIndexByWorldPos(view.pointOnMap_rt));
        var from = new Vector2Int(
            Math.Min(Math.Min(a.x, b.x), Math.Min(c.x, d.x)) - m_bufferRange,
            Math.Min(Math.Min(a.y, b.y), Math.Min(c.y, d.y)) - m_bufferRange);
        // The upper corner is excluded, which uses up the added chunk: corners in chunks 4 to 6
        // give 3 to 7, so 3, 4, 5 and 6 are shown.
        var to = new Vector2Int(
            Math.Max(Math.Max(a.x, b.x), Math.Max(c.x, d.x)) + m_bufferRange,
            Math.Max(Math.Max(a.y, b.y), Math.Max(c.y, d.y)) + m_bufferRange);
        for (var x = from.x; x < to.x; x++)
        {
            for (var z = from.y; z < to.y; z++)
            {
                // An index that was already in the last window is skipped even if its chunk was
                // found empty then; only a forced pass looks at it again.
                if (bForce || !IsInside(new Vector2Int(x, z), m_last_view_lf, m_last_view_ur))
                    ShowChunk(x, z);
            }
        }
        // Runs backwards because RecycleChunk removes the entry, which shifts those behind it.
        for (var i = activeChunkIndics.Count - 1; i >= 0; i--)
        {
            if (!IsInside(activeChunkIndics[i], from, to))
                RecycleChunk(i);
        }
        (m_last_view_lf, m_last_view_ur) = (from, to);
    }

    public override void MapUpdate(bool bForce) => m_chunkPool.Update();

    /// <summary>Shows the chunk, unless it has no cell of the layer's kind.</summary>
    public void ShowChunk(int x, int z)
    {
        // At the map's lower edge the window starts at -1, which becomes 0 here; the filled slot
        // then keeps chunk 0 from being taken twice.
        var index = ClampChunkIndex(new Vector2Int(x, z));
        if (m_chunks[index.x, index.y] == null && !IsChunkEmpty(index))
            SetOneChunkFromPool(index.x, index.y);
    }

    public HexChunk SetOneChunkFromPool(int x, int z)
    {
        var index = ClampChunkIndex(new Vector2Int(x, z));
        // A reference into the table, so the assignment below fills the slot itself.
        ref var chunk = ref m_chunks[index.x, index.y];
        if (chunk == null)
        {
            chunk = m_chunkPool.GetItem();
            chunk.Transform.SetParent(m_chunkRoot, false);
            activeChunkIndics.Add(index);
            // The chunk receives the material delegate as it is now; one set later reaches only
            // chunks taken from then on.
            chunk.ApplyData(index, tileType, ChunkMatDelegate, ChunkRefreshHandle);
        }
        return chunk;
    }

    /// <summary>Roads belong to the normal cells, but a chunk that has nothing else counts as empty there.</summary>
    public bool IsChunkEmpty(Vector2Int index)
    {
        var size = HexTileMap.ChunkSize;
        for (var x = index.x * size; x < (index.x + 1) * size; x++)
        {
            for (var z = index.y * size; z < (index.y + 1) * size; z++)
            {
                if (GetHexTileData(HexCoords.CreateFromOffset(x, z)) is { } data && data.tileType == tileType)
                    return false;
            }
        }
        return true;
    }

    public void RecycleAllActiveChunk()
    {
        for (var i = activeChunkIndics.Count - 1; i >= 0; i--)
            RecycleChunk(i);
    }

    public override void Release()
    {
        // The last window is kept, so after this only a forced update brings back the chunks that
        // still lie in it.
        RecycleAllActiveChunk();
        RecycleGridResObj();
    }

    public HexGridData? GetHexTileData(HexCoords cell) => mapData?.GetHexGridData(cell);

    public Material? GetChunkMaterial(TileType type) => type == TileType.NormalTile ? worldMap.NormalMaterial : null;

    /// <summary>The chunk that a place belongs to; for places outside the map the nearest one.</summary>
    public Vector2Int GetChunkIndexByWorldPos(Vector3 position) => GetChunkIndexByOffSet(worldMap.QuantizeVector3ToOffset(position));

    /// <summary>
    /// Division rounds towards zero, and clamping catches what is still negative, so offsets below
    /// 0 end up in chunk 0.
    /// </summary>
    public Vector2Int GetChunkIndexByOffSet(Vector2Int offset) =>
        ClampChunkIndex(new Vector2Int(offset.x / HexTileMap.ChunkSize, offset.y / HexTileMap.ChunkSize));

    public Vector2Int ClampChunkIndex(Vector2Int index) =>
        new(Math.Clamp(index.x, 0, chunkResoX - 1), Math.Clamp(index.y, 0, chunkResoZ - 1));

    protected override void OnDestroy() => RecycleGridResObj();

    /// <summary>
    /// Rounds up, so that a partly filled last chunk counts: with chunks of 10 cells, 20 cells give
    /// 2 and 21 give 3.
    /// </summary>
    private static int ChunksFor(int cells) => (cells - 1) / HexTileMap.ChunkSize + 1;

    private static bool IsInside(Vector2Int index, Vector2Int from, Vector2Int to) =>
        index.x >= from.x && index.x < to.x && index.y >= from.y && index.y < to.y;

    private HexChunk MakeChunk(Vector2Int index)
    {
        // Once the pool has an original, further chunks are clones of it; before that, one is
        // built from scratch.
        if (m_chunkPool.original is { } original)
            return (HexChunk)original.Clone();
        var first = HexChunk.Create(index, tileType, worldMap, m_chunkPoolRoot);
        first.GameObject.Name = "Original Chunk";
        return first;
    }

    private void PutAway(HexChunk chunk)
    {
        chunk.Transform.SetParent(m_chunkPoolRoot, false);
        chunk.Hide();
    }

    private void RecycleChunk(int place)
    {
        var index = activeChunkIndics[place];
        activeChunkIndics.RemoveAt(place);
        ref var chunk = ref m_chunks[index.x, index.y];
        m_chunkPool.Recycle(chunk!);
        // Empties the table's slot through the reference; otherwise ShowChunk would take the index
        // for shown and never fill it again.
        chunk = null;
    }

    private void ChunkRefreshHandle(HexMeshChunk chunk, TileType type)
    {
        chunk.ClearTiles();
        var (size, index) = (HexTileMap.ChunkSize, chunk.Index);
        for (var x = index.x * size; x < (index.x + 1) * size; x++)
        {
            for (var z = index.y * size; z < (index.y + 1) * size; z++)
            {
                var cell = HexCoords.CreateFromOffset(x, z);
                if (GetHexTileData(cell) is not { } data)
                    continue;
                // Roads are drawn along with the normal cells, though IsChunkEmpty doesn't count
                // them.
                if (data.tileType == type || (type == TileType.NormalTile && data.tileType == TileType.Road))
                    chunk.AddTile(cell);
            }
        }
    }

    private void UpdateGridResObj()
    {
        if (tileType != TileType.NormalTile)
            return;
        if (_gridObj == null)
            _createGridObject();
        else if (_gridPos.Distance(MapTrapezoidManager.Instance.HexCoordsOnMap_c) >= GridStep)
            PlaceGridObject(_gridObj);
    }

    private void _createGridObject()
    {
        // View updates go on while the grid loads, and without this each would request another
        // one. A layer hidden and shown again meanwhile uses the request still under way.
        if (_bLoading)
            return;
        _bLoading = true;
        var name = worldMap.CurrentProfile?.MapGridAssetName;
        ResLoadManager.Instance.LoadAssetFromPool(string.IsNullOrEmpty(name) ? "mapoutline" : name, true, OnGridObject);
    }

    private void OnGridObject(GameObject? made)
    {
        // Cleared before the checks, so that after a failed load the next view update tries again.
        _bLoading = false;
        if (made == null)
            return;
        if (!isVisible)
        {
            ResLoadManager.Instance.Recycle(made);
            return;
        }
        _gridObj = made;
        made.Transform.SetParent(GridRoot, false);
        made.Transform.LocalRotation = Quaternion.Identity;
        made.Transform.LocalScale = Vector3.One;
        PlaceGridObject(made);
        made.SetActive(true);
    }

    private void PlaceGridObject(GameObject grid)
    {
        // Remembers the cell for the distance check in UpdateGridResObj: a centre 2 cells from it
        // leaves the grid alone, 3 cells move it here again.
        _gridPos = MapTrapezoidManager.Instance.HexCoordsOnMap_c;
        grid.Transform.Position = worldMap.HexPositionToWorldPosition(_gridPos) + new Vector3(0, GridHeight, 0);
    }

    private void RecycleGridResObj()
    {
        if (_gridObj != null)
            ResLoadManager.Instance.Recycle(_gridObj);
        _gridObj = null;
    }
}
