/*
 * Holds, for one chunk, a sparse map from cell to the ids standing there, and reads and writes it
 * as a binary file. Init has to set the side of the chunk first, because lookups and Import check
 * cells against it. Each TileObjData that Import creates comes from the class pool and points back
 * to its chunk, so a later change to its ids marks both. Entries go back to the pool through
 * FreeAll, or when Import rejects or replaces them.
 */
using System.Collections.Generic;
using System.IO;
using System.Linq;
using Quarn.Base;
using Quarn.Runtime;
using Quarn.Runtime.Collections;

namespace HexTiles;

/// <summary>The tile object file of a data chunk: what stands on the cells. Those on which nothing stands have no entry.</summary>
public class TileObjChunkData : ChunkDocument
{
    /// <summary>
    /// Keyed by GetKey: column 5 in row 2 gives 2 * 65536 + 5 = 131077. An entry may stay here
    /// after its last id is removed, so presence alone doesn't mean that something stands on the
    /// cell.
    /// </summary>
    public readonly Dictionary<int, TileObjData> m_tileObjMap = [];
    public int m_chunkTileCnt;

    /// <inheritdoc cref="HexChunkData.CreateDefault"/>
    public static TileObjChunkData CreateDefault(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        var made = ClassPoolMgr.AutoCreate<TileObjChunkData>();
        made.Init(idxX, idxZ, chunkTileCnt, mapData);
        return made;
    }

    public static void Destroy(TileObjChunkData? data) => Recycle(data);

    /// <summary>The key of a cell within the chunk.</summary>
    public static int GetKey(int x, int z) => (z << 16) | x;

    public void Init(int idxX, int idxZ, int chunkTileCnt, HexMapData? mapData)
    {
        Begin(idxX, idxZ, mapData);
        FreeAll();
        m_chunkTileCnt = chunkTileCnt;
    }

    /// <returns>null for a cell on which nothing stands</returns>
    public TileObjData? GetTileObjData(int x, int z)
    {
        if (IsInside(x, z))
            return m_tileObjMap.GetValueOrDefault(GetKey(x, z));
        Log.Error("GetTileObjData range error from x={0} z={1}", x, z);
        return null;
    }

    public override IOResult Import(BinaryReader reader) => ReadToEnd(reader, from =>
    {
        // The byte and the two sides that Export writes are only read past; the range check uses
        // the side given to Init.
        from.ReadByte();
        from.ReadInt32();
        from.ReadInt32();
        for (var count = from.ReadInt32(); count > 0; count--)
        {
            var (x, z) = (from.ReadUInt16(), from.ReadUInt16());
            var tile = TileObjData.Create(this, x, z);
            // The ids are read even for a cell outside the chunk, or the next entry would start at
            // the wrong byte.
            tile.Import(from);
            if (!IsInside(x, z))
            {
                Log.Error("TileObjChunkData ({0}, {1}) has no cell x={2} z={3}", m_idxX, m_idxZ, x, z);
                ClassPoolMgr.Recycle(tile);
                continue;
            }
            // Add throws on a key that exists, so an earlier entry for the same cell is taken out
            // and pooled first; the last one wins.
            if (m_tileObjMap.Remove(GetKey(x, z), out var earlier))
                ClassPoolMgr.Recycle(earlier);
            m_tileObjMap.Add(GetKey(x, z), tile);
        }
    });

    public override IOResult Export(BinaryWriter writer)
    {
        writer.Write((byte)0);
        writer.Write(m_chunkTileCnt);
        writer.Write(m_chunkTileCnt);
        // The count has to leave out the same entries as the loop below, since Import reads
        // exactly that many.
        writer.Write(m_tileObjMap.Values.Count(static tile => !tile.IsEmpty()));
        foreach (var tile in m_tileObjMap.Values)
        {
            if (tile.IsEmpty())
                continue;
            writer.Write((ushort)tile.posX);
            writer.Write((ushort)tile.posY);
            tile.Export(writer);
        }
        return IOResult.OK;
    }

    public override void Clear()
    {
        FreeAll();
        UnLoad();
    }

    /// <summary>
    /// Empties the dictionary along with pooling its entries, so that no reused instance can still
    /// be reached through this chunk.
    /// </summary>
    private void FreeAll()
    {
        foreach (var tile in m_tileObjMap.Values)
            ClassPoolMgr.Recycle(tile);
        m_tileObjMap.Clear();
    }

    private bool IsInside(int x, int z) => (uint)x < m_chunkTileCnt && (uint)z < m_chunkTileCnt;

    private protected override string FileName(string idMap) => CommonDefine.PathConfig.GetTileObjChunkDataCfg(idMap, m_idxX, m_idxZ);
}

/// <summary>What stands on one cell, by the ids of <see cref="ResProto"/>. Changes mark the cell and its chunk as modified.</summary>
public class TileObjData : IClear, IBinaryStream
{
    public TileObjChunkData? mChunkData;
    public bool _bModify;

    /// <summary>The column and row within the chunk.</summary>
    public int posX;
    public int posY;

    private List<ushort>? _lstProto;

    public List<ushort> lstProto => _lstProto ??= [];

    public static TileObjData Create(TileObjChunkData? chunk, int x, int y)
    {
        var made = ClassPoolMgr.AutoCreate<TileObjData>();
        made.Init(x, y);
        // Set only after Init, whose Clear resets it to null.
        made.mChunkData = chunk;
        return made;
    }

    public void Init(int x, int y)
    {
        Clear();
        (posX, posY) = (x, y);
    }

    public void Clear()
    {
        lstProto.Clear();
        _bModify = false;
        mChunkData = null;
    }

    public bool IsEmpty() => _lstProto is not { Count: > 0 };

    /// <returns>false when it is there already</returns>
    public bool AddRes(ushort id)
    {
        if (FindRes(id))
            return false;
        // Appending keeps the order of arrival, so FrontRes and PopRes take the id that was added
        // first.
        lstProto.Add(id);
        return Modified();
    }

    public bool FindRes(ushort id) => _lstProto?.Contains(id) == true;

    /// <summary>
    /// Modified runs only if an id was really removed; its constant true then becomes the result.
    /// </summary>
    public bool RemoveRes(ushort id) => _lstProto?.Remove(id) == true && Modified();

    public bool RemoveAllRes()
    {
        if (IsEmpty())
            return false;
        lstProto.Clear();
        return Modified();
    }

    /// <returns>0 when nothing stands here</returns>
    public ushort FrontRes() => IsEmpty() ? (ushort)0 : lstProto[0];

    /// <inheritdoc cref="FrontRes"/>
    public ushort PopRes()
    {
        // Read before the removal: [7, 9] gives 7 and leaves [9]. An empty cell gives 0 and is not
        // marked.
        var id = FrontRes();
        if (!IsEmpty())
        {
            lstProto.RemoveAt(0);
            Modified();
        }
        return id;
    }

    /// <summary>A file without ids for the cell leaves the list as it is.</summary>
    public IOResult Import(BinaryReader reader)
    {
        int count = reader.ReadUInt16();
        if (count > 0)
            lstProto.Clear();
        // Ids go straight into the list, so loading neither checks for duplicates nor marks the
        // cell as modified.
        for (; count > 0; count--)
            lstProto.Add(reader.ReadUInt16());
        return IOResult.OK;
    }

    public IOResult Export(BinaryWriter writer)
    {
        writer.Write((ushort)(_lstProto?.Count ?? 0));
        foreach (var id in lstProto)
            writer.Write(id);
        return IOResult.OK;
    }

    private bool Modified()
    {
        _bModify = true;
        if (mChunkData != null)
            mChunkData.bModify = true;
        return true;
    }
}
