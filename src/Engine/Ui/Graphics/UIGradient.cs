using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lays a gradient over the graphic beside it: 0 at its bottom (or left), 1 at its top (or right). It multiplies the graphic's own colour.</summary>
public class UIGradient : Behaviour, IMeshModifier
{
    private static readonly List<UiVertex> result = [];

    public Gradient gradient = new();
    [Stored] private RectAxis direction = RectAxis.Vertical;

    public RectAxis Direction
    {
        get => direction;
        set
        {
            direction = value;
            MarkDirty();
        }
    }

    public void ModifyMesh(List<UiVertex> triangles)
    {
        if (triangles.Count == 0 || gradient is null)
            return;
        var axis = (int)direction;
        var (min, max) = (float.PositiveInfinity, float.NegativeInfinity);
        foreach (var vertex in triangles)
        {
            min = Math.Min(min, vertex.Position[axis]);
            max = Math.Max(max, vertex.Position[axis]);
        }
        if (max <= min)
            return;
        // Colours change evenly between vertices, so every key within the graphic needs some at its place.
        foreach (var key in gradient.ColorKeys)
            Cut(triangles, axis, min + (max - min) * key.time);
        foreach (var key in gradient.AlphaKeys)
            Cut(triangles, axis, min + (max - min) * key.time);
        for (var i = 0; i < triangles.Count; i++)
        {
            var vertex = triangles[i];
            vertex.Color = (Color)vertex.Color * gradient.Evaluate((vertex.Position[axis] - min) / (max - min));
            triangles[i] = vertex;
        }
    }

    protected internal override void OnSwitchedOn() => MarkDirty();

    protected internal override void OnSwitchedOff() => MarkDirty();

    private void MarkDirty() => GetComponent<Graphic>()?.MarkVerticesDirty();

    /// <summary>Splits the triangles that a line crosses.</summary>
    private static void Cut(List<UiVertex> triangles, int axis, float place)
    {
        var result = UIGradient.result;
        result.Clear();
        for (var i = 0; i + 2 < triangles.Count; i += 3)
        {
            var (a, b, c) = (triangles[i], triangles[i + 1], triangles[i + 2]);
            // Turned until a is alone on its side of the line.
            for (var turn = 0; turn < 2 && !IsAlone(a, b, c, axis, place); turn++)
                (a, b, c) = (b, c, a);
            if (!IsAlone(a, b, c, axis, place))
            {
                result.AddRange([a, b, c]);
                continue;
            }
            var ab = Between(a, b, axis, place);
            var ac = Between(a, c, axis, place);
            result.AddRange([a, ab, ac, ab, b, c, c, ac, ab]);
        }
        triangles.Clear();
        triangles.AddRange(result);
    }

    private static bool IsAlone(in UiVertex a, in UiVertex b, in UiVertex c, int axis, float place)
    {
        var (da, db, dc) = (a.Position[axis] - place, b.Position[axis] - place, c.Position[axis] - place);
        return (da > 0 && db <= 0 && dc <= 0 && db + dc < 0) || (da < 0 && db >= 0 && dc >= 0 && db + dc > 0);
    }

    private static UiVertex Between(in UiVertex a, in UiVertex b, int axis, float place)
    {
        var t = (place - a.Position[axis]) / (b.Position[axis] - a.Position[axis]);
        return a with
        {
            Position = a.Position + (b.Position - a.Position) * t,
            Color = Color32.Lerp(a.Color, b.Color, t),
            Uv0 = a.Uv0 + (b.Uv0 - a.Uv0) * t,
            Uv1 = a.Uv1 + (b.Uv1 - a.Uv1) * t,
            Uv2 = a.Uv2 + (b.Uv2 - a.Uv2) * t,
            Uv3 = a.Uv3 + (b.Uv3 - a.Uv3) * t,
        };
    }
}
