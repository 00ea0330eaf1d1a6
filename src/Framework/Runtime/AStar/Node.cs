namespace Quarn.Runtime.Driving.AStar;

/// <summary>A cell of the caller's map. Cells without a node count as blocked.</summary>
public class Node
{
    /// <param name="mapWidth">Must be such that the ids of one map differ: the searches know nodes by them.</param>
    public Node(short x, short y, bool walkable, int mapWidth)
    {
        X = x;
        Y = y;
        Walkable = walkable;
        ID = y * mapWidth + x;
    }

    public short X { get; set; }
    public short Y { get; set; }
    public bool Walkable { get; set; }

    /// <summary>Cost from the start, as the last search of <see cref="AStar"/> has left it.</summary>
    public short GCost { get; set; }

    /// <summary>Estimate to the goal, as the last search of <see cref="AStar"/> has left it.</summary>
    public short HCost { get; set; }

    /// <summary>What entering the cell costs, in tenths: 10 is normal, 0 is free.</summary>
    public short TerrainCost { get; set; }

    public int ID { get; set; }

    /// <summary>The node before this one, as the last search of <see cref="AStar"/> has left it.</summary>
    public Node? Parent { get; set; }

    public int FCost => GCost + HCost;

    public void Clear()
    {
        GCost = 0;
        HCost = 0;
        Parent = null;
    }
}
