using System;

namespace Brimhold.Engine;

/// <summary>A ribbon through points, turned towards whoever looks at it. Its texture runs once from the first point to the last.</summary>
public sealed class LineRenderer : Renderer
{
    [Stored] private Vector3[] points = [];
    [Stored] private float startWidth = 1;
    [Stored] private float endWidth = 1;
    [Stored] private Color startColor = Color.White;
    [Stored] private Color endColor = Color.White;
    [Stored] private bool inWorld = true;

    private RibbonPoint[] ribbon = [];

    /// <summary>New points lie at the origin.</summary>
    public int PointCount
    {
        get => points.Length;
        set
        {
            Array.Resize(ref points, Math.Max(0, value));
            PlacementChanged(Transform);
        }
    }

    public float StartWidth { get => startWidth; set => startWidth = value; }

    public float EndWidth { get => endWidth; set => endWidth = value; }

    public Color StartColor { get => startColor; set => startColor = value; }

    public Color EndColor { get => endColor; set => endColor = value; }

    /// <summary>Whether the points are places in the world or belong to the object.</summary>
    public bool InWorld
    {
        get => inWorld;
        set
        {
            inWorld = value;
            PlacementChanged(Transform);
        }
    }

    public Vector3 GetPoint(int index) => points[index];

    public void SetPoint(int index, Vector3 point)
    {
        points[index] = point;
        PlacementChanged(Transform);
    }

    public void SetPoints(ReadOnlySpan<Vector3> values)
    {
        points = values.ToArray();
        PlacementChanged(Transform);
    }

    protected internal override void OnSwitchedOn()
    {
        if (!SharedMaterial)
            SharedMaterial = Canvas.DefaultMaterial;
        base.OnSwitchedOn();
    }

    private protected override Bounds ComputeBounds()
    {
        if (points.Length == 0)
            return new Bounds(Transform.Position, default);
        var box = new Bounds(points[0], default);
        foreach (var point in points)
            box.Encapsulate(point);
        if (!inWorld)
            box = box.Transformed(Transform.LocalToWorld);
        var width = Math.Max(startWidth, endWidth);
        return new Bounds(box.Center, box.Size + new Vector3(width, width, width));
    }

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (points.Length < 2)
            return;
        if (ribbon.Length != points.Length)
            ribbon = new RibbonPoint[points.Length];
        var place = inWorld ? Matrix4x4.Identity : Transform.LocalToWorld;
        for (var i = 0; i < ribbon.Length; i++)
        {
            var part = i / (points.Length - 1f);
            ribbon[i] = new RibbonPoint
            {
                Position = place.MultiplyPoint3x4(points[i]),
                Width = Maths.Lerp(startWidth, endWidth, part),
                Color = Color.Lerp(startColor, endColor, part),
                Along = part,
            };
        }
        AddRibbon(camera, list, ribbon, distance);
    }
}
