using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>A radar chart: one spoke for each value, the first one straight up and the next ones against the clock.</summary>
public class UIRadarImage : MaskableGraphic
{
    /// <summary>0 to 1. With fewer than three the graphic is a plain rectangle.</summary>
    [Stored] private List<float>? _datas;

    [Stored] private float _lineWidth = 4;
    [Stored] private Color _lineColor = Color.White;
    [Stored] private Color _bgColor = new(1, 1, 1, 0.5f);
    [Stored] private float _radius = 110;
    [Stored] private float _tweenTime = 0.5f;

    private float _perRadian;

    /// <summary>Shows other values, growing from the centre.</summary>
    public void RefeshRadarGraph(List<float>? datas)
    {
        _datas = datas;
        Tweens.Kill(Transform);
        Transform.LocalScale = Vector3.Zero;
        MarkAllDirty();
        Tweens.Scale(Transform, Vector3.One, _tweenTime);
    }

    protected override void BuildMesh(MeshBuilder builder)
    {
        if (_datas is not { Count: >= 3 } values)
        {
            base.BuildMesh(builder);
            return;
        }
        _perRadian = MathF.Tau / values.Count;
        DrawRadar(builder, values);
        DrawLine(builder, values);
    }

    private void DrawRadar(MeshBuilder builder, List<float> values)
    {
        for (var i = 0; i < values.Count; i++)
        {
            var (point, next) = GetVertex(values, i);
            DrawTriangle(builder, point, next);
        }
    }

    private void DrawTriangle(MeshBuilder builder, Vector2 point, Vector2 next)
    {
        var centre = builder.AddVertex(default, _bgColor, default);
        builder.AddTriangle(centre, builder.AddVertex(point, _bgColor, default), builder.AddVertex(next, _bgColor, default));
    }

    private void DrawLine(MeshBuilder builder, List<float> values)
    {
        for (var i = 0; i < values.Count; i++)
        {
            var (point, next) = GetVertex(values, i);
            GetQuad(builder, point, next, _lineColor, _lineWidth);
        }
    }

    /// <summary>The outer ends of a spoke and of the one after it.</summary>
    private (Vector2 Point, Vector2 Next) GetVertex(List<float> values, int index) => (PointOf(values, index), PointOf(values, (index + 1) % values.Count));

    private Vector2 PointOf(List<float> values, int index)
    {
        var (sin, cos) = MathF.SinCos(_perRadian * index + MathF.PI / 2);
        return new Vector2(cos, sin) * (values[index] * _radius);
    }

    private static void GetQuad(MeshBuilder builder, Vector2 startPos, Vector2 endPos, Color32 color, float width)
    {
        var way = endPos - startPos;
        var length = way.Length;
        // Points in one place, as those of two zeros, have nothing between them.
        var side = length > 0 ? new Vector2(way.x > 0 ? -way.y : way.y, MathF.Abs(way.x)) * (width / 2 / length) : default;
        builder.AddQuad(
            new UiVertex(startPos + side, color, default), new UiVertex(endPos + side, color, default),
            new UiVertex(endPos - side, color, default), new UiVertex(startPos - side, color, default));
    }
}
