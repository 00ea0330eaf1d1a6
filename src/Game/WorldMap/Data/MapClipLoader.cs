using System;
using System.Collections;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>
/// Loads the pieces that <see cref="MapClipTool"/> wrote when one of their cells is first asked for, and then the same land on the other
/// levels. Nothing here calls it: this map loads through <see cref="MapClipLoader2"/>. Its user gives the map to <see cref="MapInfoMgr"/>. Pieces are decoded over several frames by the shown map's scene.
/// </summary>
public class MapClipLoader
{
    private const int _taskNumMax = 10;

    /// <summary>Gets the map's id when a piece that was asked for has come.</summary>
    public Action<int>? OnLoaded;

    private int runNum;
    private int runNumMax = 500;
    private readonly Dictionary<ClipIndex, MapLayerClip> _clipDic = [];
    private readonly MapClipTool _MapClipTool = new();
    private readonly Dictionary<Vector2Int, Vector2Int> ClipParamList = [];

    /// <summary>Pieces that wait or load; those at the end have their turn first.</summary>
    private readonly List<ClipIndex> _requestList = [];

    /// <summary>The same for pieces that nobody has asked for yet. They wait until there is no request.</summary>
    private readonly List<ClipIndex> _autoList = [];
    private int _taskNum;
    private int cycle;

    /// <param name="callback">Gets null when the file is missing or damaged.</param>
    public void LoadMapInfo(int mapID, Action<MapInfo?> callback)
    {
        var path = "Assets" + _MapClipTool.GetMapFileName(mapID);
        ResourceMgr.GetInstance().LoadTextAsset(path, file =>
        {
            var map = MapFiles.Read<MapInfo>(path, file, SerializeClass.GetInstance().Read_MapInfo);
            ResourceMgr.GetInstance().UnloadSoon(file);
            callback(map);
        }, 2);
    }

    /// <summary>Gives a cell whose piece is there, and asks for the piece otherwise.</summary>
    /// <param name="levelCount">On so many levels the same land is loaded, too.</param>
    /// <param name="outClip">The cell's piece; null while it is missing.</param>
    public MapCellInfo? GetMapCellInfo(int mapID, int levelID, Vector2Int cellID, int levelCount, out MapLayerClip? outClip)
    {
        outClip = null;
        var param = GetClipParam(mapID, levelID);
        if (param.x < 1)
            return null;
        var index = new ClipIndex(mapID, levelID, _MapClipTool.GetClipID(cellID, param.y, param.x));
        if (_clipDic.TryGetValue(index, out outClip))
            return outClip.CellInfoList.GetValueOrDefault(new Vector2Short(cellID));
        AddLoadTask(index, levelCount);
        return null;
    }

    /// <returns>The edge of the map's pieces and the width of the level's cells; zero for an unknown map.</returns>
    public Vector2Int GetClipParam(int mapID, int levelID)
    {
        var key = new Vector2Int(mapID, levelID);
        if (!ClipParamList.TryGetValue(key, out var param) && InfoMgr.GetInstance().GetInfoMgr<MapInfoMgr>().GetMapInfo(mapID) is { } map)
            ClipParamList.Add(key, param = new(map.MapClipSize, map.LODList[levelID].DetailInfo.LayerList[0].CellWidth));
        return param;
    }

    public void AddLoadTask(ClipIndex index, int levelCount)
    {
        if (cycle != ResourceMgr.GetInstance().Cycle)
        {
            // What was under way when the map was left never answers.
            cycle = ResourceMgr.GetInstance().Cycle;
            _taskNum = 0;
            _requestList.Clear();
            _autoList.Clear();
        }
        if (_requestList.Contains(index))
            return;
        _requestList.Add(index);
        DoLoadTask();
        for (var level = 0; level < levelCount; level++)
        {
            var same = index with { levelID = level };
            if (level != index.levelID && !_requestList.Contains(same) && !_autoList.Contains(same) && !_clipDic.ContainsKey(same))
                _autoList.Add(same);
        }
    }

    /// <summary>Starts the next load unless enough are running.</summary>
    public void DoLoadTask()
    {
        if (_taskNum >= _taskNumMax)
            return;
        var list = _requestList.Count > 0 ? _requestList : _autoList;
        if (list.Count > 0)
            LoadClip(list[^1]);
    }

    public void LoadClip(ClipIndex clipIndex)
    {
        _taskNum++;
        var path = "Assets" + _MapClipTool.GetClipFileName(clipIndex.mapID, clipIndex.levelID, clipIndex.clipID);
        ResourceMgr.GetInstance().LoadTextAsset(path, file =>
        {
            ResourceMgr.GetInstance().UnloadSoon(file);
            if (file != null && SceneMgr.GetInstance().GetWorldScene() is { } scene && scene != null)
                scene.CustomStartCoroutine(Read_MapLayerClip(file.Bytes, new MapLayerClip(), clipIndex));
            else
                EndTask(clipIndex);
        }, 2);
    }

    /// <summary>Decodes a piece, so many records in each frame, and stores it.</summary>
    public IEnumerator Read_MapLayerClip(byte[] buf, MapLayerClip aValue, ClipIndex clipIndex)
    {
        var isWhole = false;
        try
        {
            yield return null;
            var offset = 0;
            for (var cells = ReadCount(buf, ref offset); cells > 0; cells--)
            {
                Vector2Short at = default;
                BufferTools.ReadBuffer(buf, ref offset, ref at);
                var cell = new MapCellInfo();
                for (var nodes = ReadCount(buf, ref offset); nodes > 0; nodes--)
                {
                    CellNodePosInfo node = default;
                    BufferTools.ReadBuffer(buf, ref offset, ref node);
                    cell.Nodes.Add(node);
                    if (IsPauseDue())
                        yield return null;
                }
                for (var groups = ReadCount(buf, ref offset); groups > 0; groups--)
                {
                    cell.GroupIDList.Add(ReadCount(buf, ref offset));
                    if (IsPauseDue())
                        yield return null;
                }
                aValue.CellInfoList[at] = cell;
            }
            for (var places = ReadCount(buf, ref offset); places > 0; places--)
            {
                var groupID = ReadCount(buf, ref offset);
                var group = new GroupNode();
                BufferTools.ReadBuffer(buf, ref offset, ref group.pos);
                BufferTools.ReadBuffer(buf, ref offset, ref group.GroupInfoID);
                aValue.GroupPosList[groupID] = group;
                if (IsPauseDue())
                    yield return null;
            }
            isWhole = true;
        }
        finally
        {
            // A damaged piece, or one whose map was left meanwhile, must not keep its place among the running loads.
            if (!isWhole)
                EndTask(clipIndex);
        }
        AddClip(clipIndex, aValue);
    }

    /// <summary>Stores a piece, which replaces an earlier one, and ends its load.</summary>
    public void AddClip(ClipIndex clipIndex, MapLayerClip clip)
    {
        _clipDic[clipIndex] = clip;
        var isRequested = _requestList.Contains(clipIndex);
        EndTask(clipIndex);
        if (isRequested)
            OnLoaded?.Invoke(clipIndex.mapID);
    }

    /// <param name="m">So many records are decoded before the next frame gets its turn.</param>
    public void SetRunNumMax(int m) => runNumMax = m;

    private static int ReadCount(byte[] buf, ref int offset)
    {
        var value = 0;
        BufferTools.ReadBuffer(buf, ref offset, ref value);
        return value;
    }

    private bool IsPauseDue()
    {
        if (++runNum < runNumMax)
            return false;
        runNum = 0;
        return true;
    }

    private void EndTask(ClipIndex clipIndex)
    {
        _requestList.Remove(clipIndex);
        _autoList.Remove(clipIndex);
        _taskNum = Math.Max(0, _taskNum - 1);
        DoLoadTask();
    }
}
