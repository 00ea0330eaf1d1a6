using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>
/// The cells of one data chunk of the open map. Only what the files say is kept of all of them; a cell gets its
/// <see cref="HexGridData"/> when somebody asks for it.
/// </summary>
public class HexGridChunkData : IClear
{
    private const int TileFileHead = 1 + 4 + 4, SurfaceFileHead = 1, ObjectFileHead = 1 + 4 + 4 + 4;

    public int idX;
    public int idZ;

    private HexMapData? _mapData;
    private int _chunkTileCnt;

    // Row by row.
    private HexGridData?[] _gridDatas = [];
    private Tile[] tiles = [];

    /// <summary>For each cell where its list starts in <see cref="objects"/>, with its length; 0 when nothing stands there.</summary>
    private int[] objectsOf = [];

    /// <summary>The object file as it is, from its count on.</summary>
    private ushort[] objects = [];

    /// <summary>The surface file as it is: column by column.</summary>
    private byte[] surfaces = [];

    /// <summary>How many cells the tile file had.</summary>
    private int tilesRead;

    private struct Tile
    {
        public ushort Province;
        public ushort Building;
        public byte Type;
    }

    public static HexGridChunkData Create(int idX, int idZ, int chunkTileCnt, HexMapData mapData)
    {
        var made = ClassPoolMgr.AutoCreate<HexGridChunkData>();
        made.Init(idX, idZ, chunkTileCnt, mapData);
        return made;
    }

    public static void Destroy(HexGridChunkData? data)
    {
        if (data != null)
            ClassPoolMgr.Recycle(data);
    }

    public void Init(int idx, int idz, int chunkTileCnt, HexMapData mapData)
    {
        (idX, idZ, _chunkTileCnt, _mapData) = (idx, idz, chunkTileCnt, mapData);
        var cells = chunkTileCnt * chunkTileCnt;
        if (tiles.Length == cells)
            return;
        _gridDatas = new HexGridData[cells];
        tiles = new Tile[cells];
        objectsOf = new int[cells];
        surfaces = new byte[cells];
    }

    /// <param name="offsetX">The cell's column within the chunk.</param>
    /// <param name="offsetZ">The cell's row within the chunk.</param>
    public HexGridData GetHexGridData(int offsetX, int offsetZ)
    {
        var at = offsetZ * _chunkTileCnt + offsetX;
        return _gridDatas[at] ?? Fill(offsetX, offsetZ, at);
    }

    /// <summary>Reads the chunk's files. What is missing leaves its cells empty, and a file that ends too early those behind its end.</summary>
    public void ImportConfig()
    {
        if (_mapData == null)
            return;
        var map = _mapData.MapID;
        var (tilePath, surfacePath, objectPath) = (
            CommonDefine.PathConfig.GetHexChunkDataCfg(map, idX, idZ),
            CommonDefine.PathConfig.GetMapLandformChunkDataCfg(map, idX, idZ),
            CommonDefine.PathConfig.GetTileObjChunkDataCfg(map, idX, idZ));
        var (tileFile, surfaceFile) = (Load(tilePath), Load(surfacePath));
        if (tileFile != null && surfaceFile != null)
        {
            ReadTiles(tileFile.Bytes, tilePath);
            ReadSurfaces(surfaceFile.Bytes, surfacePath);
        }
        var objectFile = Load(objectPath);
        if (objectFile != null)
            ReadObjects(objectFile.Bytes, objectPath);
        ResLoadManager.Instance.UnLoadConfigAsset(tilePath, tileFile);
        ResLoadManager.Instance.UnLoadConfigAsset(surfacePath, surfaceFile);
        ResLoadManager.Instance.UnLoadConfigAsset(objectPath, objectFile);
    }

    public void Clear()
    {
        if (_mapData != null)
        {
            foreach (var cell in _gridDatas)
            {
                if (cell != null)
                    _mapData.TakeBack(cell);
            }
        }
        _mapData = null;
        tilesRead = 0;
        Array.Clear(_gridDatas);
        Array.Clear(objectsOf);
        Array.Clear(surfaces);
    }

    private static TextAsset? Load(string path)
    {
        TextAsset? file = null;
        ResLoadManager.Instance.LoadMapAssetAtPath(path, asset => file = asset as TextAsset, ResourceLoadMethod.Sync, typeof(TextAsset));
        return file;
    }

    private void ReadTiles(ReadOnlySpan<byte> file, string path)
    {
        var at = TileFileHead;
        for (tilesRead = 0; tilesRead < tiles.Length; tilesRead++)
        {
            if (at + 3 > file.Length)
                break;
            ref var tile = ref tiles[tilesRead];
            tile.Province = BinaryPrimitives.ReadUInt16LittleEndian(file[at..]);
            tile.Type = file[at + 2];
            tile.Building = 0;
            at += 3;
            if (tile.Type is not ((byte)TileType.NormalTile or (byte)TileType.City))
                continue;
            if (at + 2 > file.Length)
                break;
            if (tile.Type == (byte)TileType.City)
                tile.Building = BinaryPrimitives.ReadUInt16LittleEndian(file[at..]);
            at += 2;
        }
        if (tilesRead < tiles.Length)
            Log.Error("{0} ends too early: it has {1} of {2} cells", path, tilesRead, tiles.Length);
    }

    private void ReadSurfaces(ReadOnlySpan<byte> file, string path)
    {
        file = file[Math.Min(SurfaceFileHead, file.Length)..];
        if (file.Length < surfaces.Length)
            Log.Error("{0} ends too early: it has {1} of {2} cells", path, file.Length, surfaces.Length);
        file[..Math.Min(file.Length, surfaces.Length)].CopyTo(surfaces);
    }

    private void ReadObjects(ReadOnlySpan<byte> file, string path)
    {
        if (file.Length < ObjectFileHead)
        {
            Log.Error("{0} ends too early", path);
            return;
        }
        var count = BinaryPrimitives.ReadInt32LittleEndian(file[(ObjectFileHead - 4)..]);
        var numbers = MemoryMarshal.Cast<byte, ushort>(file[ObjectFileHead..]);
        if (objects.Length < numbers.Length)
            objects = new ushort[numbers.Length];
        numbers.CopyTo(objects);
        var refused = 0;
        var at = 0;
        for (; count > 0; count--)
        {
            if (at + 3 > numbers.Length || at + 3 + numbers[at + 2] > numbers.Length)
            {
                Log.Error("{0} ends too early: {1} of its records are missing", path, count);
                break;
            }
            int x = numbers[at], z = numbers[at + 1], ids = numbers[at + 2];
            if (x >= _chunkTileCnt || z >= _chunkTileCnt)
                refused++;
            else if (ids > 0)
                objectsOf[z * _chunkTileCnt + x] = at + 2;
            at += 3 + ids;
        }
        if (refused > 0)
            Log.Error("{0} has {1} records for cells that the chunk doesn't have", path, refused);
    }

    private HexGridData Fill(int offsetX, int offsetZ, int at)
    {
        var cell = _mapData!.Lend();
        cell.InitTileData(idX * _chunkTileCnt + offsetX, idZ * _chunkTileCnt + offsetZ, idX, idZ, TileType.NormalTile);
        cell.surfaceMap = surfaces[offsetX * _chunkTileCnt + offsetZ];
        if (at < tilesRead)
        {
            var tile = tiles[at];
            (cell.tileType, cell.idProvince, cell.buildingData) = ((TileType)tile.Type, tile.Province, tile.Building);
            cell.idRes = HexGridData.LoadedRes;
        }
        if (objectsOf[at] is > 0 and var list)
            (cell.protoList ??= []).AddRange(objects.AsSpan(list + 1, objects[list]));
        return _gridDatas[at] = cell;
    }
}
