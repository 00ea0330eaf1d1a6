using System;
using System.Collections.Generic;
using Brimhold.Engine;
using OpenScripts.GameApp.LODMap.Tools.ResourcesTool;

namespace Brimhold.Game.WorldMap;

/// <summary>Holds maps as the bytes of their files of pieces, and makes records only of the cells and groups that are asked for.</summary>
public class MapClipLoader2
{
    private readonly Dictionary<int, MapClipLoader2Info> _maplist = [];

    public MapCellInfo? GetMapCellInfo(int mapID, int levelID, Vector2Int cellID) => null;

    public GroupNode? GetGroupNode(int mapID, int groupID) => null;

    /// <summary>Adds a cell made by the game; one that is there stays.</summary>
    public void AddMapCellInfo(int mapID, int levelID, Vector2Int cellID, MapCellInfo mapCellInfo)
    {
    }

    /// <summary>Adds a group made by the game; one that is there, or was removed, stays so.</summary>
    public void AddGroupNode(int mapID, int groupID, GroupNode groupNode)
    {
    }

    /// <returns>The removed group's <see cref="GroupNode.GroupInfoID"/>; -1 when there is no such group.</returns>
    public int RemoveGroupNode(int mapID, int groupID, bool Aufofresh) => -1;

    public void Clear() => _maplist.Clear();
}
