using System;
using System.Collections.Generic;
using System.IO;
using System.Runtime.InteropServices;
using Brimhold.Engine;
using Brimhold.Formats;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Cuts a map into two files, from which single cells and groups can be read. The first holds the map without the cells and groups of
/// each level's first layer; the second holds those, behind a table that gives each cell's place in the file.
/// </summary>
public class MapClipTool2 : MapClipTool
{
    /// <summary>Column, row and the id of what stands there.</summary>
    private const int GroupSize = 6;

    public override string GetDirector(int mapID) => $"/Res/LODMap/MapInfo/MapClip_{mapID}_v4/";

    public override string GetMapFileName(int mapID) => $"{GetDirector(mapID)}LODMapInfo_{mapID}_v4.bytes";

    public string GetClipFileName(int mapID) => $"{GetDirector(mapID)}LODMapInfo_{mapID}_Clip_v4.bytes";

    public override string? GetClipFileName(int mapID, int levelID, Vector2Int clipID) => null;

    /// <summary>All pieces stand in one file.</summary>
    public override Vector2Int GetClipID(Vector2Int cellID, int cellWidth, int mapClipSize) => default;

    /// <summary>Reads the head of a file of pieces and holds it against the file's length.</summary>
    public MapClipToo2Info GetClipInfo(byte[] buf)
    {
        var info = new MapClipToo2Info();
        var offset = 0;
        BufferTools.ReadBuffer(buf, ref offset, ref info.LODCount);
        if (info.LODCount < 0 || info.LODCount > buf.Length / 12)
            throw new ArgumentOutOfRangeException(nameof(buf), $"{info.LODCount} levels can't be in it.");
        info.LevelBlockInfo = new Vector2Int[info.LODCount];
        info.LevelStartIndex = new int[info.LODCount];
        for (var level = 0; level < info.LODCount; level++)
        {
            BufferTools.ReadBuffer(buf, ref offset, ref info.LevelBlockInfo[level]);
            BufferTools.ReadBuffer(buf, ref offset, ref info.LevelStartIndex[level]);
        }
        BufferTools.ReadBuffer(buf, ref offset, ref info.GroupStartIndex);
        BufferTools.ReadBuffer(buf, ref offset, ref info.CellPosCount);
        info.CellStartIndex = offset;
        if (info.CellPosCount < 0 || info.CellPosCount > (buf.Length - offset) / sizeof(int) || info.GroupStartIndex < 0 || info.GroupStartIndex > buf.Length)
            throw new ArgumentOutOfRangeException(nameof(buf), "Its tables reach beyond its end.");
        return info;
    }

    /// <returns>null for a cell that holds nothing or lies outside the level. A damaged cell fails.</returns>
    public MapCellInfo? GetMapCellInfo(MapClipToo2Info clipInfo, byte[] buf, int levelID, Vector2Int cellID)
    {
        if ((uint)levelID >= (uint)clipInfo.LODCount)
            return null;
        var size = clipInfo.LevelBlockInfo[levelID];
        if ((uint)cellID.x >= (uint)size.x || (uint)cellID.y >= (uint)size.y)
            return null;
        var entry = clipInfo.LevelStartIndex[levelID] + cellID.x + (long)cellID.y * size.x;
        if (entry < 0 || entry >= clipInfo.CellPosCount)
            return null;
        var tableOffset = clipInfo.CellStartIndex + (int)entry * sizeof(int);
        var offset = 0;
        BufferTools.ReadBuffer(buf, ref tableOffset, ref offset);
        if (offset <= 0)
            return null;
        var cell = new MapCellInfo();
        ReadList(buf, ref offset, cell.Nodes);
        ReadList(buf, ref offset, cell.GroupIDList);
        return cell;
    }

    /// <returns>null when the file has no such group.</returns>
    public GroupNode? GetGroupNode(MapClipToo2Info clipInfo, byte[] buf, int groupID)
    {
        if (groupID < 0 || groupID >= (buf.Length - clipInfo.GroupStartIndex) / GroupSize)
            return null;
        var group = new GroupNode();
        var offset = clipInfo.GroupStartIndex + groupID * GroupSize;
        BufferTools.ReadBuffer(buf, ref offset, ref group.pos);
        BufferTools.ReadBuffer(buf, ref offset, ref group.GroupInfoID);
        return group;
    }

    /// <summary>
    /// Writes a map that is held whole. In the files, groups are numbered from 0; a list beside them gives the ids that they had.
    /// </summary>
    public override void ClipMap(int mapID)
    {
        var map = LoadedMap(mapID);
        var levels = map.LODList.ConvertAll(level => level.DetailInfo.LayerList[0]);
        var info = new MapClipToo2Info { LODCount = levels.Count, LevelBlockInfo = new Vector2Int[levels.Count], LevelStartIndex = new int[levels.Count] };
        var numbers = new Dictionary<int, int>();
        var groups = new List<(int Id, GroupNode Place)>();
        for (var i = 0; i < levels.Count; i++)
        {
            var layer = levels[i];
            layer.ClipLoad = true;
            info.LevelStartIndex[i] = info.CellPosCount;
            info.LevelBlockInfo[i] = new(CellsAlong(map.BoundaryMin.x, map.BoundaryMax.x, layer), CellsAlong(map.BoundaryMin.y, map.BoundaryMax.y, layer));
            info.CellPosCount = checked(info.CellPosCount + info.LevelBlockInfo[i].x * info.LevelBlockInfo[i].y);
            foreach (var (id, group) in layer.GroupPosList)
            {
                // A group that stands on several levels keeps its place on the first.
                if (numbers.TryAdd(id, groups.Count))
                    groups.Add((id, group));
            }
        }
        info.CellPosList = new int[info.CellPosCount];

        CreateDirectory(mapID);
        WholeFile.Write(MapFiles.AssetFolder + GetClipFileName(mapID), file => WriteClips(file, info, levels, numbers, groups));
        SaveWithoutCells(mapID, map, levels);
        SaveGroupIDList(mapID, groups.ConvertAll(group => group.Id));
    }

    /// <summary>Writes the ids that a map's groups had before it was cut, in the order of their new numbers.</summary>
    public void SaveGroupIDList(int mapID, List<int> groupIDList)
    {
        var path = $"{MapFiles.AssetFolder}/Res/LODMapEditor/MapEditor/EditorRes/MapInfo/GroupIDList_{mapID}.bytes";
        Directory.CreateDirectory(Path.GetDirectoryName(path)!);
        var tool = new SerializeTool();
        WholeFile.Write(path, file => groupIDList.ForEach(id => tool.CustumSerializ_Write(file, id)));
    }

    private static void ReadList<T>(byte[] buf, ref int offset, List<T> list) where T : unmanaged
    {
        var count = 0;
        BufferTools.ReadBuffer(buf, ref offset, ref count);
        BufferTools.ReadList(buf, ref offset, count, list);
    }

    private static int CellsAlong(int min, int max, MapLayerInfo layer)
    {
        if (layer.CellWidth < 1)
            throw new InvalidDataException($"A layer's cells can't be {layer.CellWidth} wide.");
        return (int)MathF.Ceiling((max - MathF.Min(min, 0)) / layer.CellWidth) + 1;
    }

    private static void WriteClips(
        Stream file, MapClipToo2Info info, List<MapLayerInfo> levels, Dictionary<int, int> numbers, List<(int Id, GroupNode Place)> groups)
    {
        var tool = new SerializeTool();
        WriteHead();
        for (var i = 0; i < levels.Count; i++)
        {
            var size = info.LevelBlockInfo[i];
            foreach (var (at, cell) in levels[i].CellInfoList)
            {
                if (at.x < 0 || at.x >= size.x || at.y < 0 || at.y >= size.y)
                    continue;
                info.CellPosList[info.LevelStartIndex[i] + at.x + at.y * size.x] = checked((int)file.Position);
                tool.CustumSerializ_Write(file, cell.Nodes.Count);
                foreach (var node in cell.Nodes)
                    tool.CustumSerializ_Write(file, node);
                tool.CustumSerializ_Write(file, cell.GroupIDList.Count);
                foreach (var id in cell.GroupIDList)
                    tool.CustumSerializ_Write(file, numbers.GetValueOrDefault(id, -1));
            }
        }
        info.GroupStartIndex = checked((int)file.Position);
        foreach (var (_, group) in groups)
        {
            tool.CustumSerializ_Write(file, group.pos);
            tool.CustumSerializ_Write(file, group.GroupInfoID);
        }
        // Only now is it known where everything stands.
        file.Position = 0;
        WriteHead();

        void WriteHead()
        {
            tool.CustumSerializ_Write(file, info.LODCount);
            for (var i = 0; i < info.LODCount; i++)
            {
                tool.CustumSerializ_Write(file, info.LevelBlockInfo[i]);
                tool.CustumSerializ_Write(file, info.LevelStartIndex[i]);
            }
            tool.CustumSerializ_Write(file, info.GroupStartIndex);
            tool.CustumSerializ_Write(file, info.CellPosCount);
            file.Write(MemoryMarshal.AsBytes(info.CellPosList.AsSpan()));
        }
    }

    /// <summary>The map gets its cells and groups back however this ends.</summary>
    private void SaveWithoutCells(int mapID, MapInfo map, List<MapLayerInfo> levels)
    {
        var kept = levels.ConvertAll(layer => (layer.CellInfoList, layer.GroupPosList));
        try
        {
            foreach (var layer in levels)
                (layer.CellInfoList, layer.GroupPosList) = ([], []);
            SerializeClass.GetInstance().Save_MapInfo(MapFiles.AssetFolder + GetMapFileName(mapID), map);
        }
        finally
        {
            for (var i = 0; i < levels.Count; i++)
                (levels[i].CellInfoList, levels[i].GroupPosList) = kept[i];
        }
    }
}
