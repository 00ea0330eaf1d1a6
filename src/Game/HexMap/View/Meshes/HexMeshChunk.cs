using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Quarn.Base;

namespace HexTiles;

/// <summary>
/// Draws a set of cells as one flat mesh. Whoever adds or removes cells sees the new mesh in the next frame. It holds at most
/// as many cells as a block of <see cref="HexTileMap.ChunkSize"/> cells a side; with more it shows nothing.
/// </summary>
public class HexMeshChunk : Behaviour, IClear
{
    // All chunks are built in these, for as many cells as a chunk can have. Only the corners change from one to the next.
    private static Vector3[]? _vertices;
    private static int[] _triangles = [];
    private static Vector2[] _uv = [];

    private readonly List<HexCoords> tiles = [];
    private TileType _delegateType;
    private Func<TileType, Material?>? matDelegate;
    private Action<HexMeshChunk, TileType>? onRefreshEvent;
    private Mesh? mesh;

    /// <summary>Which block of cells this is, counted in chunks.</summary>
    public Vector2Int Index { get; private set; }

    protected HexTileMap? Map { get; private set; }

    /// <summary>The cells, in the order in which they are drawn.</summary>
    public IReadOnlyList<HexCoords> Tiles => tiles;

    /// <summary>Whether the cells have changed since the mesh was built.</summary>
    public bool Dirty { get; private set; }

    /// <summary>The kind of cells that the chunk shows. It chooses the material, where a function for that was given.</summary>
    public TileType DelegateType
    {
        get => _delegateType;
        set
        {
            _delegateType = value;
            if (matDelegate != null)
                Material = matDelegate(value);
        }
    }

    public Material? Material
    {
        get => GetComponent<MeshRenderer>()?.SharedMaterial;
        set => GetComponent<MeshRenderer>()!.SharedMaterial = value;
    }

    public static HexMeshChunk Create(Vector2Int index, HexTileMap? map, Transform parent) => Create<HexMeshChunk>(index, map, parent);

    protected static T Create<T>(Vector2Int index, HexTileMap? map, Transform parent) where T : HexMeshChunk
    {
        var made = new GameObject($"Chunk {index.x} - {index.y}", typeof(MeshFilter), typeof(MeshRenderer));
        made.Transform.SetParent(parent, false);
        var chunk = made.AddComponent<T>();
        chunk.Index = index;
        chunk.Map = map;
        chunk.OnCreate();
        return chunk;
    }

    /// <summary>Makes another chunk of the same kind at the same place.</summary>
    public virtual HexMeshChunk Clone() => Create(Index, Map, Transform.Parent!);

    public virtual void OnCreate()
    {
        var renderer = GetComponent<MeshRenderer>()!;
        renderer.ReceiveShadows = false;
        renderer.CastShadows = false;
        ApplyData(Index, TileType.NormalTile, null, null);
    }

    /// <summary>Makes this the chunk of another block of cells and shows it.</summary>
    /// <param name="onRefreshEvent">Fills in the cells whenever the mesh is built.</param>
    public void ApplyData(
        Vector2Int index, TileType dataType, Func<TileType, Material?>? matDelegate, Action<HexMeshChunk, TileType>? onRefreshEvent)
    {
        GameObject.Name = $"Chunk {index.x}-{index.y}";
        Index = index;
        Transform.LocalPosition = Vector3.Zero;
        Transform.LocalRotation = Quaternion.Identity;
        Transform.LocalScale = Vector3.One;
        this.matDelegate = matDelegate;
        DelegateType = dataType;
        this.onRefreshEvent = onRefreshEvent;
        Show();
    }

    public void Show()
    {
        GameObject.SetActive(true);
        Refresh();
    }

    public void Refresh()
    {
        onRefreshEvent?.Invoke(this, DelegateType);
        GenerateHexRectMesh();
    }

    /// <summary>Also forgets what was shown.</summary>
    public void Hide()
    {
        GameObject.SetActive(false);
        Clear();
    }

    public virtual void Clear()
    {
        mesh?.Clear();
        ClearTiles();
        Dirty = false;
        DelegateType = TileType.NormalTile;
        matDelegate = null;
        onRefreshEvent = null;
    }

    public void AddTile(HexCoords cell)
    {
        tiles.Add(cell);
        Dirty = true;
    }

    public void RemoveTile(HexCoords cell)
    {
        while (tiles.Remove(cell))
        {
        }
        Dirty = true;
    }

    public void ClearTiles()
    {
        tiles.Clear();
        Dirty = true;
    }

    public bool IsInRange(HexCoords cell)
    {
        var offset = cell.ToOffset();
        var size = HexTileMap.ChunkSize;
        return size * Index.x <= offset.x && offset.x < size * (Index.x + 1)
            && size * Index.y <= offset.y && offset.y < size * (Index.y + 1);
    }

    /// <summary>Whether the whole block lies outside these columns and rows.</summary>
    public bool IsOutRangeByOffset(int minX, int maxX, int minZ, int maxZ)
    {
        var size = HexTileMap.ChunkSize;
        return size * (Index.x + 1) < minX || maxX < size * Index.x || size * (Index.y + 1) < minZ || maxZ < size * Index.y;
    }

    /// <summary>Builds the mesh from the cells.</summary>
    public void GenerateHexRectMesh()
    {
        var mesh = OwnMesh();
        mesh.Clear();
        mesh.Name = "ChunkRect";
        Dirty = false;
        var diameter = HexTileMap.tileDiameter;
        var shape = HexMeshGenerator.GenerateHexRectMesh(diameter);
        var (corners, indices) = (shape.verts.Count, shape.tris.Count);
        var room = HexTileMap.ChunkSize * HexTileMap.ChunkSize;
        var vertices = _vertices ?? MakeBuffers(shape, room);
        if (tiles.Count < 1 || tiles.Count > room)
            return;

        var template = CollectionsMarshal.AsSpan(shape.verts);
        var next = 0;
        foreach (var cell in tiles)
        {
            var center = cell.GetPositionVector(diameter);
            foreach (var corner in template)
                vertices[next++] = center + corner;
        }
        mesh.SetPositions(vertices.AsSpan(0, next));
        mesh.SetTriangles(_triangles.AsSpan(0, tiles.Count * indices));
        mesh.SetUvs(0, _uv.AsSpan(0, tiles.Count * corners));
        mesh.RecalculateNormals();
    }

    /// <summary>Forgets what all chunks share, so that the next one is built for the layout and the sizes of that time.</summary>
    public static void ClearHexRectMesh()
    {
        _vertices = null;
        _triangles = [];
        _uv = [];
    }

    /// <summary>Shows a single hexagon instead, around the chunk's own place.</summary>
    /// <returns>a new, empty scene object</returns>
    public GameObject CreateSingleMesh(HexCoords cell)
    {
        var shape = HexMeshGenerator.GenerateHexMesh(cell, HexTileMap.tileDiameter);
        var mesh = OwnMesh();
        mesh.Clear();
        mesh.Name = "Chunk";
        mesh.SetPositions(CollectionsMarshal.AsSpan(shape.verts));
        mesh.SetTriangles(CollectionsMarshal.AsSpan(shape.tris));
        mesh.SetUvs(0, CollectionsMarshal.AsSpan(shape.uvs));
        mesh.RecalculateNormals();
        return new GameObject();
    }

    protected override void Update()
    {
        if (Dirty)
            Refresh();
    }

    protected override void OnDestroy() => EngineObject.Destroy(mesh);

    private static Vector3[] MakeBuffers(HexMeshGenerator.HexMeshData shape, int room)
    {
        var (corners, indices) = (shape.verts.Count, shape.tris.Count);
        _vertices = new Vector3[room * corners];
        _triangles = new int[room * indices];
        _uv = new Vector2[room * corners];
        for (var cell = 0; cell < room; cell++)
        {
            shape.uvs.CopyTo(_uv, cell * corners);
            for (var i = 0; i < indices; i++)
                _triangles[cell * indices + i] = shape.tris[i] + cell * corners;
        }
        return _vertices;
    }

    private Mesh OwnMesh()
    {
        if (mesh == null)
            GetComponent<MeshFilter>()!.Mesh = mesh = new Mesh();
        return mesh;
    }
}

/// <summary>The cells of one kind in one block of the map.</summary>
public class HexChunk : HexMeshChunk
{
    private TileType tileType;

    public static HexChunk Create(Vector2Int index, TileType tileType, HexTileMap map, Transform parent)
    {
        var chunk = Create<HexChunk>(index, map, parent);
        chunk.tileType = tileType;
        return chunk;
    }

    public override HexMeshChunk Clone() => Create(Index, tileType, Map!, Transform.Parent!);
}
