using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shows its sprite as a disc or a ring, or as a part of one that begins at the right and runs against the clock.</summary>
public class CircleImage : BaseImage
{
    /// <summary>The share of the full turn that is drawn; only whole segments are.</summary>
    public float fillPercent = 1;

    /// <summary>A disc; otherwise a ring.</summary>
    public bool fill = true;

    /// <summary>The ring's width.</summary>
    public float thickness = 5;

    /// <summary>Of a full turn.</summary>
    public int segements = 20;

    // The outline as it was last drawn, for hits.
    private readonly List<Vector3> innerVertices = [];
    private readonly List<Vector3> outterVertices = [];

    public void SetGray() => UnityExtension.SetGray(this, true);

    public void SetNormal() => UnityExtension.SetGray(this, false);

    public bool IsGray() => UnityExtension.IsGray(this);

    /// <summary>Without a sprite the whole rectangle counts, otherwise what is drawn.</summary>
    public override bool Accepts(Vector2 screenPoint, Camera? camera)
    {
        if (overrideSprite is null)
            return true;
        if (!RectTools.ScreenToLocal(RectTransform, screenPoint, camera, out var local))
            return false;
        return (CountCrossings(innerVertices, local) + CountCrossings(outterVertices, local)) % 2 == 1;
    }

    protected override void Update()
    {
        var drawn = Math.Clamp(thickness, 0, Math.Max(0, RectTransform.Rect.width / 2));
        if (drawn == thickness)
            return;
        thickness = drawn;
        MarkVerticesDirty();
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        innerVertices.Clear();
        outterVertices.Clear();
        var count = (int)(fillPercent * segements);
        var rect = RectTransform.Rect;
        if (count <= 0 || rect.width <= 0 || rect.height <= 0)
            return;
        var radius = RectTransform.Pivot.x * rect.width;
        var step = 2 * MathF.PI / segements;
        var isClosed = fillPercent == 1;

        if (fill)
            AddPoint(builder, rect.Size, default);
        for (var i = 0; i < count; i++)
        {
            var (sin, cos) = MathF.SinCos(i * step);
            if (!fill)
                innerVertices.Add(AddPoint(builder, rect.Size, new Vector3(cos, sin, 0) * (radius - thickness)));
            outterVertices.Add(AddPoint(builder, rect.Size, new Vector3(cos, sin, 0) * radius));
        }
        if (fill)
            AddDisc(builder, count, isClosed);
        else
            AddRing(builder, count, isClosed);
    }

    private static void AddDisc(MeshBuilder builder, int count, bool isClosed)
    {
        for (var i = 1; i < count; i++)
            builder.AddTriangle(i, 0, i + 1);
        if (isClosed)
            builder.AddTriangle(count, 0, 1);
    }

    private static void AddRing(MeshBuilder builder, int count, bool isClosed)
    {
        for (var inner = 0; inner < 2 * count - 2; inner += 2)
        {
            builder.AddTriangle(inner + 1, inner, inner + 3);
            builder.AddTriangle(inner, inner + 2, inner + 3);
        }
        if (!isClosed)
            return;
        builder.AddTriangle(2 * count - 1, 2 * count - 2, 1);
        builder.AddTriangle(2 * count - 2, 0, 1);
    }

    private static int CountCrossings(List<Vector3> outline, Vector2 point)
    {
        var crossings = 0;
        for (var i = 0; i < outline.Count; i++)
        {
            var (a, b) = (outline[i], outline[(i + 1) % outline.Count]);
            if (a.y <= point.y == b.y <= point.y)
                continue;
            if (a.x + (point.y - a.y) / (b.y - a.y) * (b.x - a.x) > point.x)
                crossings++;
        }
        return crossings;
    }

    private Vector3 AddPoint(MeshBuilder builder, Vector2 size, Vector3 point)
    {
        var uv = OuterUv;
        builder.AddVertex(point, Color, new Vector2(
            (uv.x + uv.z) / 2 + point.x * (uv.z - uv.x) / size.x,
            (uv.y + uv.w) / 2 + point.y * (uv.w - uv.y) / size.y));
        return point;
    }
}
