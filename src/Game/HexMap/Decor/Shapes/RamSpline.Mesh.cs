/*
 * Turns control points into a ribbon mesh. GenerateSpline drops repeated points, sets an edge
 * point on both sides of each remaining one, and runs a separate Catmull-Rom curve through the
 * middle, the right edge and the left edge. The sample lists share one index, so entry i of each
 * belongs to the same place along the ribbon. WriteVertices then spans rows between the two edges,
 * and WriteTriangles joins neighbouring rows; both take from the middle curve only its number of
 * samples. Lists and buffers are reused between runs, so the samples must be cleared before new
 * ones are added.
 */
using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace HexTiles;

// From control points to the mesh. "Up" is the ribbon's right edge in its direction, "down" its left one.
public partial class RamSpline
{
    /// <summary>Points of no width would stretch the texture to infinity.</summary>
    private const float LeastWidth = 0.01f;

    /// <summary>
    /// The control points that the curves really use, with w still the width. All segment numbers
    /// (pos) refer to this list.
    /// </summary>
    private readonly List<Vector4> pointsChecked = new(ControlPointCount);
    private readonly List<Quaternion> controlPointsOrientation = new(ControlPointCount);
    /// <summary>
    /// Control points of the two edges, half a width away from the middle. They exist so that each
    /// edge gets a smooth curve of its own.
    /// </summary>
    private readonly List<Vector3> controlPointsUp = new(ControlPointCount), controlPointsDown = new(ControlPointCount);

    // One entry for each sample along the curve.
    private readonly List<Vector3> points = [], pointsUp = [], pointsDown = [];
    private readonly List<float> widths = [];
    private readonly List<Quaternion> orientations = [];

    private readonly BetterList<int> triangleIndices = new();
    private readonly BetterList<Vector3> vertices = new(), normals = new();
    private readonly BetterList<Vector2> uvs = new(), uvs3 = new();
    /// <summary>
    /// Sizes for the largest planned ribbon, set once by Init. A PointCount above 0 also marks that
    /// Init has run.
    /// </summary>
    private int PointCount, maxVertCount, maxIndexCount;
    private Mesh? mesh;

    /// <summary>
    /// The fraction is cut off: a density of 0.2 gives 5 steps, 0.25 gives 4.
    /// </summary>
    private int StepsBetweenPoints => (int)(1 / traingleDensity);

    /// <summary>Makes the mesh from settings and control points and shows it. Fewer than two different points give an empty one.</summary>
    /// <param name="clearOffset">Forgets <see cref="pointOffset"/>.</param>
    public void GenerateSpline(List<RamSpline>? generatedSplines, bool clearOffset)
    {
        Init();
        FindDistinctPoints();
        if (!mesh)
            mesh = new Mesh { Name = Name };
        // Assigned before the check for too few points, so that an empty ribbon shows the emptied
        // mesh.
        if (GetComponent<MeshFilter>() is { } meshfilter)
            meshfilter.Mesh = mesh;
        if (pointsChecked.Count <= 1)
        {
            mesh.Clear();
            return;
        }
        // The calculations below only append. The side splines must come first, since the last two
        // calls read the edge points that they make.
        ClearSamples();
        CalculateCatmullRomSideSplines();
        CalculateCatmullRomSplineParameters();
        CalculateCatmullRomSpline(controlPointsUp, pointsUp);
        CalculateCatmullRomSpline(controlPointsDown, pointsDown);
        GenerateMesh(mesh, clearOffset);
    }

    /// <summary>Makes room once for a ribbon of the most control points.</summary>
    public void Init()
    {
        // Runs once per ribbon: later changes to vertsInShape or traingleDensity don't alter these
        // sizes. The writers therefore take the larger of the real need and these.
        if (PointCount > 0)
            return;
        // With 70 points and 5 steps this is 5 * 69 + 1 = 346 samples. Three vertices across then
        // make 1038 vertices and 345 * 2 * 6 = 4140 indices, six for each quad.
        PointCount = StepsBetweenPoints * (ControlPointCount - 1) + 1;
        maxVertCount = vertsInShape * PointCount;
        maxIndexCount = (PointCount - 1) * (vertsInShape - 1) * 6;
        points.EnsureCapacity(PointCount);
        pointsUp.EnsureCapacity(PointCount);
        pointsDown.EnsureCapacity(PointCount);
        widths.EnsureCapacity(PointCount);
        orientations.EnsureCapacity(PointCount);
    }

    private void ClearSamples()
    {
        controlPointsOrientation.Clear();
        controlPointsUp.Clear();
        controlPointsDown.Clear();
        points.Clear();
        pointsUp.Clear();
        pointsDown.Clear();
        widths.Clear();
        orientations.Clear();
    }

    private void FindDistinctPoints()
    {
        pointsChecked.Clear();
        for (var i = 0; i < controlPoints.Count; i++)
        {
            // Compares places only, not widths, and only with the point just before. Of a run of
            // equal places the first stays, with its width; a curve may still return to an earlier
            // place.
            if (i == 0 || (Vector3)controlPoints[i] != (Vector3)controlPoints[i - 1])
                pointsChecked.Add(controlPoints[i]);
        }
    }

    /// <summary>The edges beside each control point.</summary>
    private void CalculateCatmullRomSideSplines()
    {
        var last = pointsChecked.Count - 1;
        for (var i = 0; i <= last; i++)
        {
            // No segment starts at the last point, so it is taken as the end (t = 1) of the
            // segment before. With three points, i = 2 uses segment 1.
            var segment = SplineSegment.Of(pointsChecked, Math.Min(i, last - 1));
            var t = i == last ? 1 : 0;
            var position = segment.GetCatmullRomPosition(t);
            var orientation = OrientationAt(segment, Math.Min(i, last - 1), t);
            // The local x axis points to the right edge, so a turned control point tilts or swings
            // both edges about the middle.
            var side = orientation * new Vector3(pointsChecked[i].w / 2, 0, 0);
            controlPointsOrientation.Add(orientation);
            controlPointsUp.Add(position + side);
            controlPointsDown.Add(position - side);
        }
    }

    private void CalculateCatmullRomSplineParameters()
    {
        for (var pos = 0; pos < pointsChecked.Count - 1; pos++)
            CalculatePointParameters(pos);
    }

    private void CalculatePointParameters(int pos)
    {
        var segment = SplineSegment.Of(pointsChecked, pos);
        // Three control points with 5 steps give 6 + 5 = 11 samples, as the shared one is not
        // added twice.
        for (var k = FirstStep(pos); k <= StepsBetweenPoints; k++)
        {
            var t = k * traingleDensity;
            // Widths change linearly between the points, although the places follow a curve. The
            // lower limit matters because WriteVertices divides by them.
            widths.Add(Math.Max(Maths.Lerp(pointsChecked[pos].w, pointsChecked[pos + 1].w, t), LeastWidth));
            points.Add(segment.GetCatmullRomPosition(t));
            orientations.Add(OrientationAt(segment, pos, t));
        }
    }

    private void CalculateCatmullRomSpline(List<Vector3> through, List<Vector3> samples)
    {
        for (var pos = 0; pos < through.Count - 1; pos++)
            CalculatePointPosition(through, pos, samples);
    }

    private void CalculatePointPosition(List<Vector3> through, int pos, List<Vector3> samples)
    {
        var segment = SplineSegment.Of(through, pos);
        // Must take the same steps as CalculatePointParameters, or the edges would no longer match
        // widths and orientations by index.
        for (var k = FirstStep(pos); k <= StepsBetweenPoints; k++)
            samples.Add(segment.GetCatmullRomPosition(k * traingleDensity));
    }

    /// <summary>A segment's first sample is the last one of the segment before.</summary>
    private static int FirstStep(int pos) => pos == 0 ? 0 : 1;

    private Quaternion OrientationAt(in SplineSegment segment, int pos, float t)
    {
        var ahead = segment.GetCatmullRomTangent(t).Normalized;
        var up = CalculateNormal(ahead, Vector3.Up).Normalized;
        // The blended rotation of the two control points stands on the right, so it turns the
        // ribbon in its own frame, after it has been aligned with the curve.
        return Quaternion.LookRotation(ahead, up) * Quaternion.Lerp(RotationOf(pos), RotationOf(pos + 1), t);
    }

    /// <summary>
    /// The part of up that is perpendicular to the tangent; for a level tangent of length 1 that is
    /// up itself.
    /// </summary>
    private static Vector3 CalculateNormal(Vector3 tangent, Vector3 up) => Vector3.Cross(tangent, Vector3.Cross(up, tangent));

    private Quaternion RotationOf(int point) => point < controlPointsRotations.Count ? controlPointsRotations[point] : Quaternion.Identity;

    private void GenerateMesh(Mesh mesh, bool clearOffset)
    {
        if (GetComponent<MeshRenderer>() is { } renderer)
        {
            renderer.ReceiveShadows = receiveShadows;
            renderer.CastShadows = shadowCastingMode;
            renderer.enabled = true;
        }
        if (clearOffset)
            pointOffset.Clear();

        // Other users of the generator must not notice.
        var random = GameRandom.State;
        // A fixed seed makes each rebuild with the same settings push the vertices equally far.
        GameRandom.Seed(randomSeed);
        WriteVertices();
        GameRandom.State = random;
        WriteTriangles();

        mesh.Clear();
        mesh.SetPositions(vertices.buffer);
        mesh.SetNormals(normals.buffer);
        mesh.SetUvs(0, uvs.buffer);
        mesh.SetUvs(2, uvs3.buffer);
        mesh.SetTriangles(triangleIndices.buffer);
    }

    private void WriteVertices()
    {
        int across = vertsInShape, samples = points.Count, count = across * samples;
        var room = Math.Max(count, maxVertCount);
        vertices.CleanPreWrite(room);
        normals.CleanPreWrite(room);
        uvs.CleanPreWrite(room);
        uvs3.CleanPreWrite(room);
        var places = vertices.buffer.AsSpan();
        var ups = normals.buffer.AsSpan();
        var coordinates = uvs.buffer.AsSpan();
        var wayAndPlace = uvs3.buffer.AsSpan();
        var left = CollectionsMarshal.AsSpan(pointsDown);
        var right = CollectionsMarshal.AsSpan(pointsUp);

        // The texture is stretched so that it repeats a whole number of times.
        float fulllength = 0, edge = 0;
        // Counts repeats along the left edge. With width 4 and uvScale 3 one repeat is 12 long, so
        // an edge of 40 gives 3.33, rounded to 3.
        for (var i = 1; i < samples; i++)
        {
            var step = Vector3.Distance(left[i], left[i - 1]);
            fulllength += step / (widths[i] * uvScale);
            edge += step;
        }
        var repeats = MathF.Round(fulllength);

        var parts = across <= 32 ? stackalloc float[across] : new float[across];
        var heights = across <= 32 ? stackalloc float[across] : new float[across];
        for (var j = 0; j < across; j++)
        {
            var s = j / (float)(across - 1);
            // Needs at least two vertices across. With four of them, minVal 0.2 and maxVal 0.8, s
            // = 0, 1/3, 2/3, 1 becomes 0, 0.13, 0.87, 1: the vertices gather near the edges.
            parts[j] = s < 0.5f ? s * 2 * minVal : 2 * ((s - 0.5f) * (1 - maxVal) + 0.5f * maxVal);
            heights[j] = meshCurve?.Evaluate(parts[j]) ?? 0;
        }

        float length = 0, walked = 0;
        for (var i = 0; i < samples; i++)
        {
            if (i > 0)
            {
                var step = Vector3.Distance(left[i], left[i - 1]);
                // Each step is scaled by repeats / fulllength, so that the sum ends at the whole
                // number.
                length += repeats * (step / (widths[i] * uvScale)) / fulllength;
                walked += step;
            }
            // The first and last rows stay in place, and SideOffset needs a following sample to
            // find the direction.
            var aside = i > 0 && i < samples - 1 ? SideOffset(i) : default;
            var up = orientations[i] * Vector3.Up;
            var rightmost = i * across + across - 1;
            // From right to left, because u below is measured from the rightmost vertex, which
            // must be written first.
            for (var j = across - 1; j >= 0; j--)
            {
                var id = i * across + j;
                var place = Vector3.Lerp(left[i], right[i], parts[j]);
                place.y += heights[j];
                if (j < across - 1)
                    place += aside;
                places[id] = place;
                if (!normalFromRaycast)
                    ups[id] = up;
                // Divided by width and uvScale like the length, so that the texture has about the
                // same scale both ways. A flat ribbon reaches 1 / uvScale at its left edge.
                var u = Vector3.Distance(place, places[rightmost]) / widths[i] / uvScale;
                (coordinates[id], wayAndPlace[id]) = (uvRotation, invertUVDirection) switch
                {
                    (true, false) => (new Vector2(1 - length, u), new Vector2(1 - walked / edge, parts[j])),
                    (true, true) => (new Vector2(length + 1, u), new Vector2(length / fulllength + 1, parts[j])),
                    (false, false) => (new Vector2(u, 1 - length), new Vector2(parts[j], 1 - length / fulllength)),
                    (false, true) => (new Vector2(u, length + 1), new Vector2(parts[j], length / fulllength + 1)),
                };
            }
        }

        // The mesh always gets the whole buffers: what isn't used repeats the last vertex.
        places[count..].Fill(places[count - 1]);
        ups[count..].Fill(ups[count - 1]);
        coordinates[count..].Fill(coordinates[count - 1]);
        wayAndPlace[count..].Fill(wayAndPlace[count - 1]);
    }

    /// <summary>How far the vertices of this sample are pushed, but for the right edge.</summary>
    private Vector3 SideOffset(int sample)
    {
        // Without a positive horizontalMaxOffset the offsets by hand are ignored too.
        if (!useOffset || horizontalMaxOffset <= 0)
            return default;
        var ahead = pointsDown[sample + 1] - pointsDown[sample];
        // Points away from the right edge: ahead (0, 0, 1) gives (-1, 0, 0). The absolute value
        // keeps it on that side even when the range is negative.
        var aside = new Vector3(-ahead.z, 0, ahead.x).Normalized * Math.Abs(GameRandom.Range(horizontalMinOffset, horizontalMaxOffset));
        // With 4 samples per handler, samples 4 to 7 all give key 7. A missing key means no
        // offset.
        var handler = (short)(sample - sample % vertexCountPerHandler + vertexCountPerHandler - 1);
        var byHand = pointOffset.GetValueOrDefault(handler);
        return aside + new Vector3(byHand.x, 0, byHand.y);
    }

    private void WriteTriangles()
    {
        int across = vertsInShape, segments = points.Count - 1;
        triangleIndices.CleanPreWrite(Math.Max(segments * (across - 1) * 6, maxIndexCount));
        var indices = triangleIndices.buffer.AsSpan();
        var at = 0;
        for (var k = 0; k < segments; k++)
        {
            for (var l = 0; l < across - 1; l++)
            {
                // a and b are the same column in this row and the next. With three across, the
                // first quad is (0, 3, 4) and (4, 1, 0), clockwise from above.
                int a = k * across + l, b = a + across;
                (indices[at], indices[at + 1], indices[at + 2]) = (a, b, b + 1);
                (indices[at + 3], indices[at + 4], indices[at + 5]) = (b + 1, a + 1, a);
                at += 6;
            }
        }
        // The rest becomes triangles with three equal corners, which cover no area. Without this,
        // old indices could still draw parts of a longer ribbon.
        if (at > 0)
            indices[at..].Fill(indices[at - 1]);
    }
}
