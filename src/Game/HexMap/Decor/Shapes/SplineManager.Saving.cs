/*
 * Copies drawn ribbons and outlines into binary records or units. Saving a ribbon also changes it,
 * since ChangePivot first moves its object and points and generates it again; an outline is saved
 * as it stands. The overloads for units build on each other: water and bank units go through the
 * one for holes, which goes through the one for roads, and a lake goes through the one for hole
 * polygons. The order of the binary writes is the format, and CreatePolygonFromBinaryFile relies
 * on it for outlines.
 */
using System.IO;
using Brimhold.Engine;

namespace HexTiles;

// What authoring tools keep of the ribbons and outlines that they have drawn.
public static partial class SplineManager
{
    /// <summary>Moves the object to the middle of its ribbon, which stays where it is.</summary>
    public static void ChangePivot(RamSpline spline)
    {
        // Without a mesh there is no middle to find, so object and points stay where they are.
        if (spline.GetComponent<MeshFilter>()?.Mesh is not { } mesh)
            return;
        var centre = mesh.Bounds.Center;
        spline.Transform.Position += centre;
        // Takes off the points what the object has gained. An unrotated object at x = 10 with
        // centre 2 and a point at 5 goes to 12 and 3, which is 15 in the world both times.
        for (var i = 0; i < spline.controlPoints.Count; i++)
            spline.controlPoints[i] -= centre;
        // The mesh was made from the old points and would now lie off by the centre, so it is made
        // again.
        spline.GenerateSpline(null, clearOffset: true);
    }

    public static string SaveSplineToFile(RamSpline sp)
    {
        ChangePivot(sp);
        return "";
    }

    public static void SaveSplineToBinaryFile(RamSpline sp, BinaryWriter writter)
    {
        // Has to come first, as it changes both the position and the points written below.
        ChangePivot(sp);
        Write(writter, sp.Transform.Position);
        writter.Write(sp.traingleDensity);
        writter.Write(sp.vertsInShape);
        writter.Write(sp.width);
        // The count goes ahead of the points, so that a reader knows how many groups of four
        // floats follow.
        writter.Write(sp.controlPoints.Count);
        foreach (var point in sp.controlPoints)
        {
            Write(writter, (Vector3)point);
            writter.Write(point.w);
        }
        writter.Write(sp.useOffset);
        writter.Write(sp.randomSeed);
        writter.Write(sp.horizontalMinOffset);
        writter.Write(sp.horizontalMaxOffset);
        writter.Write(sp.minVal);
        writter.Write(sp.maxVal);
    }

    /// <summary>
    /// A water unit stores what a hole strip does: position, points, rotations and width.
    /// </summary>
    public static void SaveSplineToProto(RamSpline sp, WaterUnitProto unitProto) => SaveHoleSplineToProto(sp, unitProto);

    public static void SaveSplineToProto(RamSpline sp, BankUnitProto unitProto) => SaveHoleSplineToProto(sp, unitProto);

    public static void SaveHoleSplineToProto(RamSpline sp, HoleSplineUnitProto unitProto)
    {
        SaveRoadSplineToProto(sp, unitProto);
        unitProto.width = sp.width;
    }

    public static void SaveRoadSplineToProto(RamSpline sp, RoadUnitProto unitProto)
    {
        // Before the copies, so that position and points belong to the same pivot.
        ChangePivot(sp);
        unitProto.position = sp.Transform.Position;
        // The unit gets lists of its own, so later edits of the ribbon don't reach it.
        unitProto.controlPoints = [.. sp.controlPoints];
        unitProto.controlPointsRotations = [.. sp.controlPointsRotations];
    }

    public static void SavePolygonToBinaryFile(CustomLakePolygon polygon, BinaryWriter writter)
    {
        Write(writter, polygon.Transform.Position);
        writter.Write(polygon.traingleDensity);
        writter.Write(polygon.bankWidth);
        writter.Write(polygon.tiltWidth);
        writter.Write(polygon.lakeDepth);
        writter.Write(polygon.points.Count);
        foreach (var point in polygon.points)
            Write(writter, point);
        writter.Write(polygon.useOffset);
        writter.Write(polygon.randomSeed);
        writter.Write(polygon.horizontalMinOffset);
        writter.Write(polygon.horizontalMaxOffset);
        // Each entry is an index and three floats. Loading puts them into
        // verticesOffsetListForRead, while saving takes them from verticesOffsetListForWrite.
        writter.Write(polygon.verticesOffsetListForWrite.Count);
        foreach (var (vertex, offset) in polygon.verticesOffsetListForWrite)
        {
            writter.Write(vertex);
            Write(writter, offset);
        }
    }

    public static void SavePolygonToToProto(CustomLakePolygon polygon, LakeUnitProto unitProto)
    {
        // The cast picks the overload for hole polygons. Without it this method would call itself
        // without end.
        SavePolygonToToProto(polygon, (HolePolygonUnitProto)unitProto);
        unitProto.traingleDensity = polygon.traingleDensity;
        unitProto.bankWidth = polygon.bankWidth;
        unitProto.tiltWidth = polygon.tiltWidth;
        unitProto.lakeDepth = polygon.lakeDepth;
        // Keys and values come out in the same order, so equal positions in the two lists belong
        // together, as CreatePolygonFromProto expects.
        unitProto.verticesOffsetIdx = [.. polygon.verticesOffsetListForWrite.Keys];
        unitProto.verticesOffsetList = [.. polygon.verticesOffsetListForWrite.Values];
    }

    public static void SavePolygonToToProto(CustomLakePolygon polygon, HolePolygonUnitProto unitProto)
    {
        unitProto.position = polygon.Transform.Position;
        unitProto.points = [.. polygon.points];
    }

    /// <summary>
    /// ReadVector reads the numbers back in this order.
    /// </summary>
    private static void Write(BinaryWriter writter, Vector3 value)
    {
        writter.Write(value.x);
        writter.Write(value.y);
        writter.Write(value.z);
    }
}
