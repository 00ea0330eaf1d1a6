using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Base;

namespace HexTiles;

/// <summary>
/// Draws the cells around the view's centre as one mesh that can be clicked, for a look at the map from far above.
/// Its arrays have room for all cells in range; what isn't needed is drawn as triangles without an area.
/// </summary>
public class MapViewChunk : Behaviour, IClear
{
    private readonly Dictionary<int, Vector3> _gridTileDict = [];
    private HexTileMap _map = null!;
    private HexMeshGenerator.HexMeshData _meshData = null!;
    private Mesh? mesh;
    private HexCoords _centerGrid;
    private bool _bDirty;
    private Vector3[] _vertices = [];
    private int[] _triangles = [];
    private Vector2[] _uvs = [];

    /// <param name="range">How far the cells reach from the centre.</param>
    public static MapViewChunk Create(HexTileMap map, Transform parent, int range)
    {
        var made = new GameObject("MapViewChunk", typeof(MeshFilter), typeof(MeshRenderer), typeof(MeshCollider));
        made.Transform.SetParent(parent);
        made.GetComponent<MeshRenderer>()!.SharedMaterial = HexTileMap.SurfaceMapview;
        var chunk = made.AddComponent<MapViewChunk>();
        chunk._map = map;
        chunk.onCreate(range);
        return chunk;
    }

    private void onCreate(int range)
    {
        _meshData = HexMeshGenerator.GenerateHexRectMesh(HexTileMap.tileDiameter);
        var _maxGridCount = (2 * range + 1) * (2 * range + 1);
        _vertices = new Vector3[_maxGridCount * _meshData.verts.Count];
        _triangles = new int[_maxGridCount * _meshData.tris.Count];
        _uvs = new Vector2[_maxGridCount * _meshData.uvs.Count];
        GetComponent<MeshFilter>()!.Mesh = mesh = new Mesh { IsDynamic = true };
    }

    /// <param name="position">The cell's centre in the world.</param>
    public void AddTile(int key, Vector3 position)
    {
        _gridTileDict[key] = Transform.InverseTransformPoint(position);
        _bDirty = true;
    }

    public void RemoveTile(int key)
    {
        _gridTileDict.Remove(key);
        _bDirty = true;
    }

    /// <summary>Forgets all cells. The mesh stays until another change or another centre.</summary>
    public void ResetTile() => _gridTileDict.Clear();

    /// <summary>Builds the mesh anew when its cells have changed or the view has another centre.</summary>
    public void Refresh(HexCoords center)
    {
        if (_map.CurrentProfile is not { ShowMapView: true })
        {
            GameObject.SetActive(false);
            return;
        }
        if (!_bDirty && center == _centerGrid)
            return;
        GameObject.SetActive(_gridTileDict.Count > 0);
        if (_gridTileDict.Count == 0)
            return;
        _centerGrid = center;
        FillArrays();
        mesh!.Clear();
        mesh.Name = "View-Chunk";
        mesh.SetPositions(_vertices);
        mesh.SetTriangles(_triangles);
        mesh.SetUvs(0, _uvs);
        GetComponent<MeshCollider>()!.Mesh = mesh;
        _bDirty = false;
    }

    public virtual void Clear()
    {
        _gridTileDict.Clear();
        _vertices = [];
        _triangles = [];
        _uvs = [];
    }

    protected override void OnDestroy()
    {
        Clear();
        EngineObject.Destroy(mesh);
    }

    private void FillArrays()
    {
        var (corners, indices) = (_meshData.verts, _meshData.tris);
        int vertex = 0, triangle = 0;
        foreach (var position in _gridTileDict.Values)
        {
            foreach (var index in indices)
                _triangles[triangle++] = index + vertex;
            _meshData.uvs.CopyTo(_uvs, vertex);
            foreach (var corner in corners)
                _vertices[vertex++] = position + corner;
        }
        _triangles.AsSpan(triangle).Fill(_triangles[triangle - 1]);
        _uvs.AsSpan(vertex).Fill(_uvs[vertex - 1]);
        _vertices.AsSpan(vertex).Fill(_vertices[vertex - 1]);
    }
}
