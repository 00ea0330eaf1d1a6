using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Colours a plain picture with a gradient in place of the picture's own colour. It shows only what lies between the first and the
/// last colour key. Texts and sliced pictures, which are more than one quad, stay as they are.
/// </summary>
public class UIGradientEx : Behaviour, IMeshModifier
{
    public enum Type
    {
        /// <summary>From bottom to top.</summary>
        Vertical = 0,
        /// <summary>From left to right.</summary>
        Horizontal = 1,
    }

    private const int QuadEntries = 6;

    public Type GradientType;

    /// <summary>Moves the colours along the gradient, not the keys' places in the picture.</summary>
    public float Offset;

    public Gradient gradient = new();

    public void ModifyMesh(List<UiVertex> triangles)
    {
        if (!IsActiveAndEnabled || triangles.Count != QuadEntries || gradient is null)
            return;
        // The corners from the lower left clockwise are the entries 0, 1, 2 and 4.
        var (first, second, third) = (triangles[0], triangles[1], triangles[3]);
        var (min, max) = (first.Position, first.Position);
        foreach (var vertex in triangles)
            (min, max) = (Vector3.Min(min, vertex.Position), Vector3.Max(max, vertex.Position));
        triangles.Clear();
        var (lastA, lastB) = (default(UiVertex), default(UiVertex));
        for (var i = 0; i < gradient.ColorKeys.Length; i++)
        {
            var t = Maths.Clamp01(gradient.ColorKeys[i].time);
            Color32 color = gradient.Evaluate(t - Offset);
            var (a, b) = GradientType == Type.Horizontal ? (first, second) : (first, third);
            if (GradientType == Type.Horizontal)
            {
                var x = min.x + (max.x - min.x) * t;
                var u = first.Uv0.x + (third.Uv0.x - first.Uv0.x) * t;
                Place(ref a, x, min.y, u, first.Uv0.y, color);
                Place(ref b, x, max.y, u, second.Uv0.y, color);
            }
            else
            {
                var y = min.y + (max.y - min.y) * t;
                var v = first.Uv0.y + (third.Uv0.y - first.Uv0.y) * t;
                Place(ref a, min.x, y, first.Uv0.x, v, color);
                Place(ref b, max.x, y, third.Uv0.x, v, color);
            }
            if (i > 0)
                triangles.AddRange([lastA, a, lastB, a, b, lastB]);
            (lastA, lastB) = (a, b);
        }
    }

    protected override void OnEnable() => GetComponent<Graphic>()?.MarkVerticesDirty();

    protected override void OnDisable() => GetComponent<Graphic>()?.MarkVerticesDirty();

    private static void Place(ref UiVertex vertex, float x, float y, float u, float v, Color32 color)
    {
        vertex.Position = new Vector3(x, y, 0);
        vertex.Uv0 = new Vector4(u, v, 0, 0);
        vertex.Color = color;
    }
}
