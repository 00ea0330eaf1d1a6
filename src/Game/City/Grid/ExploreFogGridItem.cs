using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.City;

/// <summary>What covers an area. The last two leave less of it each.</summary>
public enum E_AnimationType
{
    Opaque = 1,
    Transparent = 2,
    Disappear = 3,
}

/// <summary>A tile of the exploration fog. They come from a pool and go back to it.</summary>
public class ExploreFogVertex
{
    private static ExploreFogVertex? s_InvalidList;
    private static int s_nInvalidCount;
    private static int s_nVertexID;

    public ExploreFogVertex? m_pNext;
    private readonly int m_nID = ++s_nVertexID;

    public Vector3 WorldPos;

    /// <summary>The tile's corner, in parts of the grid.</summary>
    public Vector2 uv;

    /// <summary>How thick the fog is. What a tile had when it went back to the pool stays.</summary>
    public float VertexAlpha = 1;

    private ExploreFogVertex()
    {
    }

    public int ID => m_nID;

    public static ExploreFogVertex QueryVertex()
    {
        if (s_InvalidList is not { } head)
            return new ExploreFogVertex();
        s_InvalidList = head.m_pNext;
        head.m_pNext = null;
        s_nInvalidCount--;
        return head;
    }

    public static void ReleaseVertex(ExploreFogVertex? p)
    {
        if (p == null)
            return;
        (p.WorldPos, p.uv) = (default, default);
        p.m_pNext = s_InvalidList;
        s_InvalidList = p;
        s_nInvalidCount++;
    }

    public override int GetHashCode() => m_nID;
}

/// <summary>An area of tiles that are explored together.</summary>
public class ExploreFogGridItem(int id)
{
    public readonly int Id = id;

    /// <summary>By the tile's place, r above the lowest 16 bits and q in them.</summary>
    public readonly Dictionary<long, ExploreFogVertex> _vertexList = [];
}
