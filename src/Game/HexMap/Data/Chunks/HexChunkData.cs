/*
 * Holds a tile file's cells as objects, so that they can be changed and written back.
 * CreateDefault takes an instance from the pool, and Init sizes the grid and places its cells.
 * That has to come before Import or Export, as both walk the grid that is there. Clear frees the
 * cells but leaves the grid for the next Init.
 */
using System.IO;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>The tile file of a data chunk: what each cell is and to which area it belongs.</summary>
public class HexChunkData : ChunkDocument
{
    /// <summary>By row and column within the chunk.</summary>
    public HexTileData[,]? m_tileMap;

    /// <param name="chunkTileCnt">Cells along one side; <see cref="CommonDefine.MapConfig.chunkDataTileCnt"/> for the files of a map.</param>
    public static HexChunkData CreateDefault(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        var made = ClassPoolMgr.AutoCreate<HexChunkData>();
        made.Init(idxX, idxZ, chunkTileCnt, mapData);
        return made;
    }

    public static void Destroy(HexChunkData? data) => Recycle(data);

    public void Init(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        Begin(idxX, idxZ, mapData);
        // With an unchanged size the old cells are used again and only get new positions.
        if (m_tileMap?.GetLength(0) != chunkTileCnt)
            m_tileMap = new HexTileData[chunkTileCnt, chunkTileCnt];
        for (var z = 0; z < chunkTileCnt; z++)
        {
            for (var x = 0; x < chunkTileCnt; x++)
            {
                var tile = m_tileMap[z, x] ??= new HexTileData { mChunkData = this };
                // Counted across the map: with 10 cells a side, column 3 of chunk 2 is column 23.
                tile.Position = HexCoords.CreateFromOffset(idxX * chunkTileCnt + x, idxZ * chunkTileCnt + z);
            }
        }
    }

    public HexTileData GetHexTileData(int x, int z) => m_tileMap![z, x];

    public override IOResult Import(BinaryReader reader) => ReadToEnd(reader, from =>
    {
        // Skips the head; the grid's own size decides how many cells are read.
        from.ReadByte();
        from.ReadInt32();
        from.ReadInt32();
        foreach (var tile in m_tileMap!)
            tile.Import(from);
    });

    public override IOResult Export(BinaryWriter writer)
    {
        writer.Write((byte)0);
        writer.Write(m_tileMap!.GetLength(0));
        writer.Write(m_tileMap.GetLength(1));
        // The last index runs fastest, so cells are written row by row, the order in which Import
        // reads them.
        foreach (var tile in m_tileMap)
            tile.Export(writer);
        return IOResult.OK;
    }

    public override void Clear()
    {
        foreach (var tile in m_tileMap ?? new HexTileData[0, 0])
            tile.Free();
        UnLoad();
    }

    private protected override string FileName(string idMap) => CommonDefine.PathConfig.GetHexChunkDataCfg(idMap, m_idxX, m_idxZ);
}
