using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime.Driving.AStar;

namespace Brimhold.Game.City;

// Sending people somewhere. moveWay is a MoveWay; actionName is what those in crowds play on their way.
public partial class NpcAIManager
{
    /// <summary>A free end of a way has this nowhere.</summary>
    private const float NoEnd = -1;

    /// <summary>A shorter way isn't worth going.</summary>
    private const float ShortestWay = 5;

    /// <summary>Along the middles of these cells, whatever lies there.</summary>
    public void Move(int id, List<Vector2Int>? path, int moveWay, string? actionName = null)
    {
        if (Role(id) is not { } role)
            return;
        if (path is not { Count: > 0 })
        {
            role.OnMoveEnd();
            return;
        }
        if (BeginPath(role) is not { } points)
            return;
        foreach (var cell in path)
            points.Add(TransformGridToPosition(cell.x, cell.y));
        role.Move(points, (MoveWay)moveWay, actionName);
    }

    /// <summary>Finds a way in the background and goes it. Where there is none, the walk ends.</summary>
    /// <param name="freeEndX">Where he goes after the last cell; -1 on any axis for nowhere.</param>
    public void MoveTo(
        int id, int startX, int startZ, int endX, int endZ, int moveWay, float freeEndX = NoEnd, float freeEndY = NoEnd, float freeEndZ = NoEnd,
        string? actionName = null)
    {
        if (Role(id) is not { } role)
            return;
        role.SetJobGuid(0);
        if (CellAt(startX, startZ) is not { } start || CellAt(endX, endZ) is not { } end)
        {
            role.OnMoveEnd();
            return;
        }
        var job = 0;
        job = AStarJobSystem.Instance.FindPath(
            id, _map2D!, start, end, _mapLength, _mapWidth, new Vector3(freeEndX, freeEndY, freeEndZ), moveWay, actionName,
            (worker, freeEnd, way, found, action) =>
            {
                // A search that had ended before it was given up still calls back.
                if (Role(worker) == role && (role.GetJobGuid() == job || role.GetJobGuid() == 0))
                    OnFindPathThread(worker, freeEnd, way, found, action);
            });
        if (job > 0)
            role.SetJobGuid(job);
        else
            role.OnMoveEnd();
    }

    /// <summary>Sends somebody along the way that was found for him.</summary>
    public void OnFindPathThread(int workerId, Vector3 freeEnd, int moveWay, List<Node>? vPaths, string? actionName)
    {
        if (vPaths is null || Role(workerId) is not { } role)
            return;
        if (role.GetJobGuid() == 0)
        {
            EngineLog.Write("临时解决国王乱跑问题,待解决AbortJob失效");
            return;
        }
        if (vPaths.Count == 0)
        {
            role.OnMoveEnd();
            return;
        }
        if (BeginPath(role) is not { } points)
            return;
        role.TurnBackFrom(IsBlocked);
        foreach (var cell in vPaths)
            points.Add(TransformGridToPosition(cell.X, cell.Y));
        if (freeEnd.x != NoEnd && freeEnd.y != NoEnd && freeEnd.z != NoEnd)
            points.Add(freeEnd);
        role.Move(points, (MoveWay)moveWay, actionName);
    }

    /// <summary>From cell to cell, whatever lies between.</summary>
    public void MoveToStraight(int id, int startX, int startZ, int endX, int endZ, int moveWay, string? actionName = null)
    {
        if (Role(id) is { } role)
            MoveStraight(role, TransformGridToPosition(startX, startZ), TransformGridToPosition(endX, endZ), moveWay, actionName);
    }

    /// <summary>From one point to another, if it is far enough.</summary>
    public void FreeMoveTo(
        int id, float startX, float startY, float startZ, float endX, float endY, float endZ, int moveWay, string? actionName = null)
    {
        if (Role(id) is not { } role)
            return;
        Vector3 start = new(startX, startY, startZ), end = new(endX, endY, endZ);
        if (Vector3.Distance(start, end) > ShortestWay)
            MoveStraight(role, start, end, moveWay, actionName);
        else
            role.OnMoveEnd();
    }

    /// <summary>Only looks for a way.</summary>
    /// <returns>The middles of its cells without the first one; null when there is no way.</returns>
    public List<Vector3>? FindPath(int startX, int startZ, int endX, int endZ)
    {
        if (CellAt(startX, startZ) is not { } start || CellAt(endX, endZ) is not { } end)
            return null;
        return AStar.Instance.FindPath(_map2D!, start, end, _mapLength, _mapWidth) is { Count: > 0 } found
            ? found.ConvertAll(cell => TransformGridToPosition(cell.X, cell.Y))
            : null;
    }

    private bool IsBlocked(Vector3 place)
    {
        var cell = TransformPositionToGrid(place);
        return CellAt((int)cell.x, (int)cell.y) is { Walkable: false };
    }

    private static void MoveStraight(InnerCityRole role, Vector3 start, Vector3 end, int moveWay, string? actionName)
    {
        if (BeginPath(role) is not { } points)
            return;
        points.Add(start);
        points.Add(end);
        role.Move(points, (MoveWay)moveWay, actionName);
    }

    /// <summary>Lets him stop and gives the list for his next way, which he uses again each time.</summary>
    private static List<Vector3>? BeginPath(InnerCityRole role)
    {
        var points = role.GetPaths(true);
        role.Stop();
        points?.Clear();
        return points;
    }
}
