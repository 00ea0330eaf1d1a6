using System;
using System.Collections.Generic;
using System.Text;
using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>Where one can walk in a room: a grid around the object, stored with it. Every change is kept in the stored form, too.</summary>
public class RoomMinimap : Behaviour
{
    public enum CellType
    {
        Building = 0,
        /// <summary>One can walk there.</summary>
        Empty = 1,
        Blocked = 2,
    }

    /// <summary>Of a cell's side: what a walker needs around him.</summary>
    private const float WalkerRadius = 0.4f;

    private const float WalkerHeight = 0.1f;

    private static readonly Vector2Int[] around = [new(0, 1), new(1, 0), new(0, -1), new(-1, 0), new(1, 1), new(1, -1), new(-1, -1), new(-1, 1)];
    private static readonly List<Collider> touched = [];

    /// <summary>World units along a cell's side.</summary>
    public float cellSize = 0.5f;

    /// <summary>Cells along the world's x and z.</summary>
    public Vector2Int mapSize = new(40, 40);

    /// <summary>The layers of what stands in the way.</summary>
    public int obstacleLayer = -1;

    /// <summary>Row by row, a <see cref="CellType"/> each. One of another length than the map is ignored.</summary>
    public int[] serializedGrid = [];

    // How authors' tools show the grid.
    public bool showMinimap = true;
    public Color buildingColor = new(0.5f, 0.5f, 0.5f, 0.5f);
    public Color walkableColor = new(0, 1, 0, 0.5f);
    public Color blockedColor = new(1, 0, 0, 0.5f);
    public Color gridLineColor = new(1, 1, 1, 0.5f);
    public float visualHeight = 0.1f;

    public int walkableCells, blockedCells;

    /// <summary>The corner of cell (0, 0) in the world.</summary>
    public Vector3 mapOrigin;

    private CellType[,]? cellGrid;

    /// <summary>Whoever adds this to a room chooses the size only afterwards.</summary>
    private CellType[,] Grid =>
        cellGrid is { } grid && grid.GetLength(0) == mapSize.x && grid.GetLength(1) == mapSize.y ? grid : cellGrid = new CellType[mapSize.x, mapSize.y];

    public void InitializeGrid()
    {
        if (serializedGrid.Length == mapSize.x * mapSize.y)
            DeserializeGrid();
        else
            cellGrid = new CellType[mapSize.x, mapSize.y];
        CalculateMapOrigin();
        UpdateStatistics();
    }

    /// <summary>Looks what stands in the room now.</summary>
    public void InitializeFromRoom()
    {
        CalculateMapOrigin();
        ScanRoom();
        Keep();
    }

    public void CalculateMapOrigin() => mapOrigin = Transform.Position - new Vector3(cellSize * mapSize.x / 2, 0, cellSize * mapSize.y / 2);

    public void ScanRoom() => Fill(cell => IsPositionWalkable(GridToWorldPosition(cell)) ? CellType.Empty : CellType.Blocked);

    public bool IsPositionWalkable(Vector3 worldPos)
    {
        PhysicsWorld.OverlapSphere(worldPos + new Vector3(0, WalkerHeight, 0), cellSize * WalkerRadius, touched, obstacleLayer);
        var isFree = touched.Count == 0;
        touched.Clear();
        return isFree;
    }

    /// <returns>The middle of the cell.</returns>
    public Vector3 GridToWorldPosition(Vector2Int cell) => mapOrigin + new Vector3(cellSize * cell.x + cellSize / 2, 0, cellSize * cell.y + cellSize / 2);

    public Vector2Int WorldToGridPosition(Vector3 worldPos) =>
        new(Maths.FloorToInt((worldPos.x - mapOrigin.x) / cellSize), Maths.FloorToInt((worldPos.z - mapOrigin.z) / cellSize));

    public bool IsValidGridPosition(Vector2Int cell) => (uint)cell.x < (uint)mapSize.x && (uint)cell.y < (uint)mapSize.y;

    public bool IsWalkable(Vector2Int cell) => GetCellType(cell) == CellType.Empty;

    /// <returns>null outside of the map.</returns>
    public CellType? GetCellType(Vector2Int cell) => IsValidGridPosition(cell) ? Grid[cell.x, cell.y] : null;

    public void SetCellType(Vector2Int cell, CellType type)
    {
        if (!IsValidGridPosition(cell))
            return;
        Grid[cell.x, cell.y] = type;
        Keep();
    }

    public void SetCellWalkable(Vector2Int cell, bool walkable) => SetCellType(cell, walkable ? CellType.Empty : CellType.Blocked);

    /// <summary>All cells that the area touches.</summary>
    public void SetAreaWalkable(Vector3 center, Vector3 size, bool walkable)
    {
        var (from, to) = (WorldToGridPosition(center - size / 2), WorldToGridPosition(center + size / 2));
        for (var x = Math.Max(from.x, 0); x <= Math.Min(to.x, mapSize.x - 1); x++)
        {
            for (var y = Math.Max(from.y, 0); y <= Math.Min(to.y, mapSize.y - 1); y++)
                Grid[x, y] = walkable ? CellType.Empty : CellType.Blocked;
        }
        Keep();
    }

    public List<Vector2Int> GetWalkableNeighbors(Vector2Int cell)
    {
        var found = new List<Vector2Int>(around.Length);
        foreach (var step in around)
        {
            var next = new Vector2Int(cell.x + step.x, cell.y + step.y);
            if (IsWalkable(next))
                found.Add(next);
        }
        return found;
    }

    public void SerializeGrid()
    {
        serializedGrid = new int[mapSize.x * mapSize.y];
        for (var i = 0; i < serializedGrid.Length; i++)
            serializedGrid[i] = (int)Grid[i % mapSize.x, i / mapSize.x];
    }

    /// <summary>What a shorter stored grid doesn't have is part of the building.</summary>
    public void DeserializeGrid()
    {
        cellGrid = new CellType[mapSize.x, mapSize.y];
        for (var i = 0; i < Math.Min(cellGrid.Length, serializedGrid.Length); i++)
            cellGrid[i % mapSize.x, i / mapSize.x] = (CellType)serializedGrid[i];
    }

    /// <returns>"x,y;x,y" of the blocked cells, a tab, and the same of those where one can walk.</returns>
    public string ExportBlockAndEmptyCells()
    {
        var text = new StringBuilder();
        List(CellType.Blocked);
        text.Append('\t');
        List(CellType.Empty);
        return text.ToString();

        void List(CellType wanted)
        {
            var isFirst = true;
            for (var x = 0; x < mapSize.x; x++)
            {
                for (var y = 0; y < mapSize.y; y++)
                {
                    if (Grid[x, y] != wanted)
                        continue;
                    text.Append(isFirst ? "" : ";").Append(x).Append(',').Append(y);
                    isFirst = false;
                }
            }
        }
    }

    public void UpdateStatistics()
    {
        walkableCells = 0;
        foreach (var cell in Grid)
            walkableCells += cell == CellType.Empty ? 1 : 0;
        blockedCells = Grid.Length - walkableCells;
    }

    public void ClearMap() => FillWith(CellType.Building);

    public void FillMap() => FillWith(CellType.Blocked);

    protected override void Awake() => InitializeGrid();

    private void FillWith(CellType type)
    {
        Fill(_ => type);
        Keep();
    }

    private void Fill(Func<Vector2Int, CellType> typeOf)
    {
        for (var x = 0; x < mapSize.x; x++)
        {
            for (var y = 0; y < mapSize.y; y++)
                Grid[x, y] = typeOf(new Vector2Int(x, y));
        }
    }

    private void Keep()
    {
        SerializeGrid();
        UpdateStatistics();
    }
}
