using System.Collections.Generic;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>
/// Finds ways over a map of nodes at once, on the calling thread, and leaves its costs in the nodes.
/// No other search may use the map meanwhile.
/// </summary>
public class AStar : TSingleton<AStar>
{
    private readonly NodeSearch search = new();

    /// <param name="mapLength">Columns; the map's key for a cell is x + mapLength * y.</param>
    /// <param name="mapWidth">Rows.</param>
    /// <returns>The nodes from the first step to the goal, none of them when the start is the goal; null when there is no way.</returns>
    public List<Node>? FindPath(Dictionary<int, Node> map, Node startNode, Node endNode, int mapLength, int mapWidth)
    {
        foreach (ref readonly var old in search.Touched)
            old.Node.Clear();
        var path = new List<Node>();
        var found = search.Run(map, startNode, endNode, mapLength, mapWidth, path);
        foreach (ref readonly var entry in search.Touched)
        {
            entry.Node.GCost = entry.GCost;
            entry.Node.HCost = entry.HCost;
            entry.Node.Parent = entry.Parent;
        }
        return found ? path : null;
    }
}
