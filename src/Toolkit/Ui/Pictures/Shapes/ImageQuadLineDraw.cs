using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Draws a thick line with round ends through points, in the image's colour.</summary>
public class ImageQuadLineDraw : Image
{
    /// <summary>In the image's own units. Who changes it directly calls <see cref="ReDraw"/>.</summary>
    public List<Vector2> pointer = [];

    /// <summary>Half the line's width.</summary>
    public float radio = 30;

    /// <summary>Points on each round end besides its two corners, 0 to 179.</summary>
    public int headPointCount = 7;

    public void AddPointer(Vector2 point)
    {
        pointer.Add(point);
        ReDraw();
    }

    public void ReDraw() => MarkVerticesDirty();

    /// <summary>The target, turned about the origin.</summary>
    /// <param name="angle">Degrees against the clock.</param>
    public static Vector2 RotateVector2(float angle, Vector2 target, Vector2 origin)
    {
        var (sin, cos) = MathF.SinCos(angle * Maths.DegToRad);
        var arm = target - origin;
        return origin + new Vector2(arm.x * cos - arm.y * sin, arm.x * sin + arm.y * cos);
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        for (var i = 1; i < pointer.Count; i++)
            AddSegment(builder, pointer[i - 1], pointer[i]);
    }

    private void AddSegment(MeshBuilder builder, Vector2 start, Vector2 end)
    {
        var way = end - start;
        var side = way.Length > 0.00001f ? way / way.Length * radio : default;
        var left = start + new Vector2(-side.y, side.x);
        var right = start - new Vector2(-side.y, side.x);
        var first = AddPoint(builder, left);
        AddPoint(builder, right);
        AddPoint(builder, left + way);
        AddPoint(builder, right + way);
        builder.AddTriangle(first, first + 1, first + 2);
        builder.AddTriangle(first + 2, first + 3, first + 1);
        AddHead(builder, right, left, start);
        AddHead(builder, left + way, right + way, end);
    }

    /// <summary>A half disc about the centre, clockwise from one corner of the line to the other.</summary>
    private void AddHead(MeshBuilder builder, Vector2 from, Vector2 to, Vector2 centre)
    {
        var step = 180 / (Math.Clamp(headPointCount, 0, 179) + 1);
        var last = from;
        for (var angle = step; angle < 180; angle += step)
        {
            var next = RotateVector2(-angle, from, centre);
            AddTriangle(builder, last, next, centre);
            last = next;
        }
        AddTriangle(builder, last, to, centre);
    }

    private void AddTriangle(MeshBuilder builder, Vector2 a, Vector2 b, Vector2 c) =>
        builder.AddTriangle(AddPoint(builder, a), AddPoint(builder, b), AddPoint(builder, c));

    private int AddPoint(MeshBuilder builder, Vector2 point) => builder.AddVertex(new Vector3(point.x, point.y, 0), Color, default);
}
