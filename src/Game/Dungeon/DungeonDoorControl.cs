using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace GameApp.Dungeon;

/// <summary>The sides of a room, seen from above.</summary>
public enum DoorDefine
{
    RoomTop = 1,
    RoomRight = 2,
    RoomBottom = 3,
    RoomLeft = 4,
}

/// <summary>A room's door or wall on one side.</summary>
[Serializable]
public struct DoorStruct
{
    public DoorDefine key;
    public GameObject? go;
}

/// <summary>Opens a room's sides with doors or closes them with walls.</summary>
public class DungeonDoorControl : Behaviour
{
    private const int Closed = -1;

    public DoorStruct[] DoorDatas = [], WallDatas = [];

    private Dictionary<DoorDefine, GameObject?>? DoorDatasDict, WallDatasDict;

    /// <param name="dict">For each side that changes -1 for a wall, or anything else for a door.</param>
    public void SetDoorStatus(Dictionary<int, int>? dict)
    {
        foreach (var (side, state) in dict ?? [])
        {
            Find(Doors, side).CustomSetActive(state != Closed);
            Find(Walls, side).CustomSetActive(state == Closed);
        }
    }

    /// <param name="dir">A <see cref="DoorDefine"/>.</param>
    public Transform? GetDoorTransform(int dir) => Find(Doors, dir)?.Transform;

    /// <inheritdoc cref="GetDoorTransform"/>
    public Transform? GetWallTransform(int dir) => Find(Walls, dir)?.Transform;

    private Dictionary<DoorDefine, GameObject?> Doors => DoorDatasDict ??= Sort(DoorDatas);

    private Dictionary<DoorDefine, GameObject?> Walls => WallDatasDict ??= Sort(WallDatas);

    private static Dictionary<DoorDefine, GameObject?> Sort(DoorStruct[] parts)
    {
        var sorted = new Dictionary<DoorDefine, GameObject?>();
        foreach (var part in parts)
            sorted.TryAdd(part.key, part.go);
        return sorted;
    }

    private static GameObject? Find(Dictionary<DoorDefine, GameObject?> parts, int side) =>
        parts.TryGetValue((DoorDefine)side, out var found) && found ? found : null;
}
