using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace HexTiles;

/// <summary>
/// A ribbon along a smooth curve through control points: roads, rivers, banks, and the strips that cut holes into the ground.
/// Its buffers have room for <see cref="ControlPointCount"/> points from the start, so that a reused ribbon allocates nothing.
/// </summary>
/// <remarks>Settings and control points are set directly; <see cref="GenerateSpline"/> then makes the mesh.</remarks>
public partial class RamSpline : Component
{
    public const int ControlPointCount = 70;

    /// <summary>Vertices across the ribbon.</summary>
    public int vertsInShape = 3;

    /// <summary>For new control points that bring no width of their own.</summary>
    public float width = 4;

    /// <summary>The part of the way between two control points that lies between two samples; above 0.</summary>
    public float traingleDensity = 0.2f;

    /// <summary>How many widths long one repeat of the texture is.</summary>
    public float uvScale = 3;

    /// <summary>The first half of the vertices spreads over 0 to minVal of the width, the second over maxVal to 1.</summary>
    public float minVal = 0.5f, maxVal = 0.5f;

    /// <summary>The ribbon's height from its left edge (0) to its right one (1).</summary>
    public Curve? meshCurve;

    public bool uvRotation = true;
    public bool invertUVDirection;

    /// <summary>The normals come from elsewhere.</summary>
    public bool normalFromRaycast;

    public int snapMask = 1;
    public bool receiveShadows;
    public bool shadowCastingMode;

    /// <summary>Inner vertices are pushed sideways, by chance and by hand.</summary>
    public bool useOffset = true;

    public int randomSeed = 1;
    public float horizontalMinOffset, horizontalMaxOffset;

    /// <summary>So many samples share one entry of <see cref="pointOffset"/>.</summary>
    public int vertexCountPerHandler = 4;

    /// <summary>Offsets along x and z by hand. The key is the last sample of the stretch that they move.</summary>
    [NotStored]
    public Dictionary<short, Vector2> pointOffset = [];

    /// <summary>Places in the object's space; w is the ribbon's width there.</summary>
    public List<Vector4> controlPoints = new(ControlPointCount);

    /// <summary>Turns the ribbon about its curve. Points without an entry aren't turned.</summary>
    public List<Quaternion> controlPointsRotations = new(ControlPointCount);

    public static RamSpline CreateSpline(Material? splineMaterial, List<Vector4> positions, string name)
    {
        var owner = new GameObject(name) { Layer = Layers.Water };
        var spline = owner.AddComponent<RamSpline>();
        SplineManager.AddRenderer(owner, splineMaterial);
        foreach (var position in positions)
            spline.AddPoint(position);
        return spline;
    }

    /// <summary>Appends a point on the ground, as wide as the one before unless it says otherwise.</summary>
    public void AddPoint(Vector4 position)
    {
        if (position.w == 0)
            position.w = controlPoints.Count > 0 ? controlPoints[^1].w : width;
        position.y = 0;
        controlPointsRotations.Add(Quaternion.Identity);
        controlPoints.Add(position);
    }

    /// <summary>Half-way to the next point, or as far beyond the last one as that is from its neighbour.</summary>
    public void AddPointAfter(int i)
    {
        var point = SplineSegment.PointAfter(CollectionsMarshal.AsSpan(controlPoints), i);
        point.y = 0;
        controlPoints.Insert(i + 1, point);
        controlPointsRotations.Insert(i + 1, Quaternion.Identity);
    }

    public void ChangePointPosition(int i, Vector3 position) => ChangePointPosition(i, new Vector4(position.x, position.y, position.z));

    /// <summary>A width of 0 keeps the old one.</summary>
    public void ChangePointPosition(int i, Vector4 position)
    {
        if (position.w == 0)
            position.w = controlPoints[i].w;
        controlPoints[i] = position;
    }

    public void RemovePoint(int i)
    {
        if (i >= controlPoints.Count)
            return;
        controlPoints.RemoveAt(i);
        controlPointsRotations.RemoveAt(i);
    }

    /// <summary>Removes what comes after this point.</summary>
    public void RemovePoints(int fromID)
    {
        for (var i = controlPoints.Count - 1; i > fromID; i--)
            RemovePoint(i);
    }

    /// <summary>Ready for other control points: settings and buffers stay.</summary>
    public void Clear()
    {
        if (mesh)
            mesh.Clear();
        controlPoints.Clear();
        controlPointsRotations.Clear();
        ClearSamples();
    }
}
