/*
 * Keeps one landform byte per cell of a chunk and moves that grid between memory and its surface
 * file. CreateDefault takes an instance from the class pool and Init sizes the grid, which must
 * happen before Import or Export, since both take their loop bounds from the array. SetMapLandform
 * raises bModify on a real change, and Clear lowers it and zeroes the grid.
 */
using System;
using System.IO;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>The surface file of a data chunk: what the ground of each cell looks like.</summary>
public class MapLandformChunkData : ChunkDocument
{
    /// <summary>A <see cref="MapLandformType"/> by row and column within the chunk.</summary>
    public byte[,]? m_tileSurfaceMap;

    /// <inheritdoc cref="HexChunkData.CreateDefault"/>
    public static MapLandformChunkData CreateDefault(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        var made = ClassPoolMgr.AutoCreate<MapLandformChunkData>();
        made.Init(idxX, idxZ, chunkTileCnt, mapData);
        return made;
    }

    public static void Destroy(MapLandformChunkData? data) => Recycle(data);

    public void Init(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        Begin(idxX, idxZ, mapData);
        // A missing array yields null here, which differs from any side, so one is created; an
        // array of the right side is kept with its bytes.
        if (m_tileSurfaceMap?.GetLength(0) != chunkTileCnt)
            m_tileSurfaceMap = new byte[chunkTileCnt, chunkTileCnt];
    }

    /// <summary>
    /// Outside the grid, or before there is one, this logs an error and answers GreenLand rather
    /// than throwing.
    /// </summary>
    public MapLandformType GetMapLandform(int x, int z)
    {
        if (IsInside(x, z))
            return (MapLandformType)m_tileSurfaceMap![z, x];
        Log.Error("GetTileSurface range error from x={0} z={1}", x, z);
        return MapLandformType.GreenLand;
    }

    /// <returns>whether something has changed</returns>
    public bool SetMapLandform(int x, int z, MapLandformType type)
    {
        if (!IsInside(x, z))
        {
            Log.Error("SetMapLandform range error from x={0} z={1}", x, z);
            return false;
        }
        if (m_tileSurfaceMap![z, x] == (byte)type)
            return false;
        m_tileSurfaceMap[z, x] = (byte)type;
        return bModify = true;
    }

    // The file runs column by column, other than the tile file.
    public override IOResult Import(BinaryReader reader) => ReadToEnd(reader, from =>
    {
        // The leading byte is skipped; Export writes 0 there. With a side of 300, 1 + 300 * 300 =
        // 90001 bytes are read.
        from.ReadByte();
        var n = m_tileSurfaceMap!.GetLength(0);
        for (var x = 0; x < n; x++)
        {
            for (var z = 0; z < n; z++)
                m_tileSurfaceMap[z, x] = from.ReadByte();
        }
    });

    public override IOResult Export(BinaryWriter writer)
    {
        writer.Write((byte)0);
        var n = m_tileSurfaceMap!.GetLength(0);
        for (var x = 0; x < n; x++)
        {
            for (var z = 0; z < n; z++)
                writer.Write(m_tileSurfaceMap[z, x]);
        }
        return IOResult.OK;
    }

    public override void Clear()
    {
        bModify = false;
        if (m_tileSurfaceMap != null)
            Array.Clear(m_tileSurfaceMap);
        UnLoad();
    }

    /// <summary>
    /// A negative index becomes a huge unsigned number, and comparing with a missing array's null
    /// is false, so both count as outside.
    /// </summary>
    private bool IsInside(int x, int z) => (uint)x < m_tileSurfaceMap?.GetLength(1) && (uint)z < m_tileSurfaceMap?.GetLength(0);

    private protected override string FileName(string idMap) =>
        CommonDefine.PathConfig.GetMapLandformChunkDataCfg(idMap, m_idxX, m_idxZ);
}
