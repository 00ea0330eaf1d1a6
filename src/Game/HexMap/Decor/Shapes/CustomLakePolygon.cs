using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>Which end of a ribbon is meant.</summary>
public enum E_ConnectPosition
{
    Begining = 0,
    Ending = 1,
}

/// <summary>A flat area inside an outline: a lake, or a hole in the ground.</summary>
public class CustomLakePolygon : Component
{
    /// <summary>The outline in the object's space, counter-clockwise seen from above.</summary>
    public List<Vector3> points = [];

    /// <summary>The triangles that were made last, as numbers of <see cref="points"/>.</summary>
    [NotStored]
    public List<int> resultList = [];

    public bool receiveShadows;
    public bool shadowCastingMode;

    // For authoring tools, which carve the lake into the ground; the mesh needs none of them.
    public float traingleDensity = 0.2f;
    public float bankWidth = 2, tiltWidth = 2, lakeDepth = 2;
    public bool useOffset = true;
    public int randomSeed = 1;
    public float horizontalMinOffset, horizontalMaxOffset;
    public E_FrontFace m_frontFace = E_FrontFace.CounterClockwise;
    public int toolbarInt;

    /// <summary>Offsets of single vertices by hand: those to be saved, and those that came with a record.</summary>
    [NotStored]
    public Dictionary<int, Vector3> verticesOffsetListForWrite = [], verticesOffsetListForRead = [];

    /// <summary>Where a river's mouth meets the lake.</summary>
    [NotStored]
    public BetterList<Vector3> splinePoints = new();

    /// <summary>The rivers that end in the lake, and with which of their ends.</summary>
    public List<RamSpline> ConnectSplineList = [];
    public List<E_ConnectPosition> ConnectPositionList = [];

    [NotStored]
    public Triangulation? triangulation;

    [NotStored]
    public Mesh? currentMesh;

    public enum E_FrontFace
    {
        CounterClockwise = 0,
        Clockwise = 1,
    }

    public static CustomLakePolygon CreatePolygon(Material? material, List<Vector3> positions)
    {
        var owner = new GameObject("Custom Lake Polygon") { Layer = Layers.Water };
        var polygon = owner.AddComponent<CustomLakePolygon>();
        SplineManager.AddRenderer(owner, material);
        foreach (var position in positions)
            polygon.AddPoint(position);
        return polygon;
    }

    /// <summary>Forgets the outline and what came with it. The mesh stays.</summary>
    public void Clear()
    {
        points.Clear();
        splinePoints.ClearAnSetNull();
        ConnectSplineList.Clear();
        ConnectPositionList.Clear();
        verticesOffsetListForWrite.Clear();
        verticesOffsetListForRead.Clear();
    }

    public void AddPoint(Vector3 position) => points.Add(position);

    public void AddPointAfter(int i)
    {
        var outline = points.ConvertAll(static p => (Vector4)p);
        points.Insert(i + 1, (Vector3)SplineSegment.PointAfter(CollectionsMarshal.AsSpan(outline), i));
    }

    public void ChangePointPosition(int i, Vector3 position) => points[i] = position;

    public void RemovePoint(int i)
    {
        if (i < points.Count)
            points.RemoveAt(i);
    }

    /// <summary>Removes what comes after this point.</summary>
    public void RemovePoints(int fromID)
    {
        for (var i = points.Count - 1; i > fromID; i--)
            RemovePoint(i);
    }

    /// <summary>Moves the object to the middle of the outline, which stays where it is.</summary>
    public void CenterPivot()
    {
        var centre = Vector3.Zero;
        foreach (var point in points)
            centre += point;
        centre /= points.Count;
        for (var i = 0; i < points.Count; i++)
            points[i] -= centre;
        Transform.Position += centre;
    }

    public void GeneratePolygon() => EarsCutAlgorithmGeneratePolygon();

    /// <summary>Makes the mesh from the outline and shows it.</summary>
    /// <returns>false when the outline has less than four points, runs clockwise or crosses itself; the mesh is then the old one.</returns>
    public bool EarsCutAlgorithmGeneratePolygon()
    {
        if (points.Count < 4)
            return false;
        CenterPivot();
        triangulation = new Triangulation(points);
        if (triangulation.GetTriangles() is not { } sequence)
            return false;
        resultList = [.. sequence];
        if (GetComponent<MeshRenderer>() is { } renderer)
        {
            renderer.ReceiveShadows = receiveShadows;
            renderer.CastShadows = shadowCastingMode;
        }
        currentMesh = MakeMesh(sequence);
        ShowMesh(currentMesh);
        return true;
    }

    /// <summary>Takes the shape off the object.</summary>
    internal void DropMesh()
    {
        currentMesh = null;
        ShowMesh(null);
    }

    /// <summary>The outline's triangles run counter-clockwise, the mesh's clockwise, as front faces do.</summary>
    private Mesh MakeMesh(int[] sequence)
    {
        var vertices = new Vector3[sequence.Length];
        var triangles = new int[sequence.Length];
        for (var i = 0; i < sequence.Length; i++)
        {
            vertices[i] = points[sequence[i]];
            triangles[i] = (i % 3) switch { 1 => i + 1, 2 => i - 1, _ => i };
        }
        var mesh = new Mesh { Name = Name };
        mesh.SetPositions(vertices);
        mesh.SetTriangles(triangles);
        mesh.RecalculateNormals();
        return mesh;
    }

    private void ShowMesh(Mesh? mesh)
    {
        if (GetComponent<MeshFilter>() is { } meshfilter)
            meshfilter.Mesh = mesh;
        if (GetComponent<MeshCollider>() is { } collider)
            collider.Mesh = mesh;
    }

    /// <returns>The entry of <see cref="splinePoints"/> nearest to that end of the river; -1 when all are far away.</returns>
    public int CalculateNearestVertexIndex(RamSpline spline, E_ConnectPosition connectPos)
    {
        var end = (Vector3)(connectPos == E_ConnectPosition.Begining ? spline.controlPoints[0] : spline.controlPoints[^1]);
        end += spline.Transform.Position - Transform.Position;
        var nearest = -1;
        var least = 9999f;
        for (var i = 0; i < splinePoints.size; i++)
        {
            var way = splinePoints[i] - end;
            var distance = way.x * way.x + way.z * way.z;
            if (distance >= least)
                continue;
            least = distance;
            nearest = i;
        }
        return nearest;
    }
}

/// <summary>What an authoring tool keeps while it carves a lake into the ground: the area that it touches, and distances to the shore.</summary>
public class LakePolygonCarveData
{
    public float distSmooth;
    public float minX = float.MaxValue, maxX = float.MinValue, minZ = float.MaxValue, maxZ = float.MinValue;
    public float[,]? distances;
}
