using System;
using System.Buffers.Binary;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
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

    /// <summary>The records of the object file as they are.</summary>
    private ushort[] objects = [];

    /// <summary>The surface file as it is: column by column.</summary>
    private byte[] surfaces = [];

    /// <summary>How many cells the tile file had.</summary>
    private int tilesRead;

    /// <summary>The cells that have their <see cref="HexGridData"/>.</summary>
    private readonly List<int> filled = [];

    /// <summary>How long a cell's record is in a tile file, by its type.</summary>
    private static readonly byte[] recordLengths = MakeRecordLengths();

    /// <summary>A record of a tile file. Its last two bytes mean something only for some types.</summary>
    private struct Tile
    {
        public ushort Province;
        public ushort Value;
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
        foreach (var at in filled)
        {
            _mapData!.TakeBack(_gridDatas[at]!);
            _gridDatas[at] = null;
        }
        filled.Clear();
        _mapData = null;
        tilesRead = 0;
        Array.Clear(objectsOf);
        Array.Clear(surfaces);
    }

    private static TextAsset? Load(string path)
    {
        TextAsset? file = null;
        ResLoadManager.Instance.LoadMapAssetAtPath(path, asset => file = asset as TextAsset, ResourceLoadMethod.Sync, typeof(TextAsset));
        return file;
    }

    private static byte[] MakeRecordLengths()
    {
        var lengths = new byte[256];
        Array.Fill(lengths, (byte)3);
        lengths[(int)TileType.NormalTile] = lengths[(int)TileType.City] = 5;
        return lengths;
    }

    /// <summary>Without a branch on the cell's type: on real land nobody can guess it, and a wrong guess costs more than the record.</summary>
    private void ReadTiles(ReadOnlySpan<byte> file, string path)
    {
        var at = TileFileHead;
        for (tilesRead = 0; tilesRead < tiles.Length && at + 3 <= file.Length; tilesRead++)
        {
            var type = file[at + 2];
            var next = at + recordLengths[type];
            if (next > file.Length)
                break;
            tiles[tilesRead] = new Tile
            {
                Province = BinaryPrimitives.ReadUInt16LittleEndian(file[at..]),
                Type = type,
                Value = BinaryPrimitives.ReadUInt16LittleEndian(file[(next - 2)..]),
            };
            at = next;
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
            (cell.tileType, cell.idProvince, cell.idRes) = ((TileType)tile.Type, tile.Province, HexGridData.LoadedRes);
            if (cell.tileType == TileType.City)
                cell.buildingData = tile.Value;
        }
        if (objectsOf[at] is > 0 and var list)
            (cell.protoList ??= []).AddRange(objects.AsSpan(list + 1, objects[list]));
        filled.Add(at);
        return _gridDatas[at] = cell;
    }
}
