using Brimhold.Engine;
using Quarn.Base;

namespace Quarn.Runtime.Driving.AStar;

/// <summary>One cell of a <see cref="Map2D{T}"/>.</summary>
public interface IMap2DPoint : IClear
{
    void Init(int pX, int pY);
    Vector2 Position { get; }
    int PositionX { get; }
    int PositionY { get; }
    bool IsObstacle { get; set; }
}

/// <summary>A rectangle of points, all made with it.</summary>
public class Map2D<T> where T : IMap2DPoint, new()
{
    private readonly T[,] m_PointGrid;

    public Map2D(int width, int height)
    {
        Width = width;
        Height = height;
        m_PointGrid = new T[width, height];
        for (var x = 0; x < width; x++)
        {
            for (var y = 0; y < height; y++)
            {
                m_PointGrid[x, y] = new T();
                m_PointGrid[x, y].Init(x, y);
            }
        }
    }

    public int Width { get; }
    public int Height { get; }

    /// <summary>null beyond the width or the height.</summary>
    public T? this[int x, int y] => x < Width && y < Height ? m_PointGrid[x, y] : default;

    public void SetBostacle(int x, int y, bool isBostacle) => m_PointGrid[x, y].IsObstacle = isBostacle;

    public void ClearAllBostacle()
    {
        foreach (var point in m_PointGrid)
            point.IsObstacle = false;
    }

    /// <summary>Clears what searches have left in the points; obstacles stay.</summary>
    public void Reset()
    {
        foreach (var point in m_PointGrid)
            point.Clear();
    }
}

/// <summary>A point with what the search knows of it.</summary>
public class AStarPoint : IMap2DPoint
{
    internal enum Stage : byte { New, Open, Closed }

    internal Stage stage;
    internal int order; // of being opened

    public AStarPoint? ParentPoint { get; set; }

    /// <summary>The sum of <see cref="mG"/> and <see cref="mH"/>.</summary>
    public float mF { get; set; }

    /// <summary>The cost from the start.</summary>
    public float mG { get; set; }

    /// <summary>The estimate to the goal.</summary>
    public float mH { get; set; }

    public int PositionX { get; set; }
    public int PositionY { get; set; }
    public Vector2 Position { get; set; }
    public bool IsObstacle { get; set; }

    public void Init(int pX, int pY)
    {
        PositionX = pX;
        PositionY = pY;
        Position = new Vector2(pX, pY);
    }

    public void Clear()
    {
        ParentPoint = null;
        mF = 0;
        mG = 0;
        mH = 0;
        stage = Stage.New;
    }
}
