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

    private Vector3[] positions = [];
    private Mesh? mesh;
    private int meshPoints;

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

    public Color StartColor { get => startColor; set => Recolor(ref startColor, value); }

    public Color EndColor { get => endColor; set => Recolor(ref endColor, value); }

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

    protected override void OnRelease()
    {
        DestroyNow(mesh);
        base.OnRelease();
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
        if (meshPoints != points.Length)
            BuildMesh();
        Face(camera);
        Add(list, mesh!, Matrix4x4.Identity, distance);
    }

    /// <summary>Puts the two edges beside each point, across the line as the camera sees it.</summary>
    private void Face(Camera camera)
    {
        var place = inWorld ? Matrix4x4.Identity : Transform.LocalToWorld;
        var eye = camera.Transform.Position;
        var ahead = camera.Transform.Forward;
        var last = points.Length - 1;
        for (var i = 0; i <= last; i++)
        {
            var point = place.MultiplyPoint3x4(points[i]);
            var along = place.MultiplyPoint3x4(points[Math.Min(i + 1, last)]) - place.MultiplyPoint3x4(points[Math.Max(i - 1, 0)]);
            var across = Vector3.Cross(along, camera.Orthographic ? ahead : point - eye).Normalized
                * (Maths.Lerp(startWidth, endWidth, (float)i / last) / 2);
            positions[i * 2] = point - across;
            positions[i * 2 + 1] = point + across;
        }
        mesh!.SetPositions(positions);
    }

    private void BuildMesh()
    {
        if (!mesh)
            mesh = new Mesh { Name = "Line" };
        mesh.Clear();
        meshPoints = points.Length;
        positions = new Vector3[meshPoints * 2];
        var uvs = new Vector2[positions.Length];
        var colors = new Color32[positions.Length];
        var triangles = new int[(meshPoints - 1) * 6];
        for (var i = 0; i < meshPoints; i++)
        {
            var part = (float)i / (meshPoints - 1);
            uvs[i * 2] = new Vector2(part, 0);
            uvs[i * 2 + 1] = new Vector2(part, 1);
            colors[i * 2] = colors[i * 2 + 1] = Color.Lerp(startColor, endColor, part);
        }
        for (var i = 0; i < triangles.Length / 6; i++)
        {
            ReadOnlySpan<int> two = [0, 1, 3, 3, 2, 0];
            for (var corner = 0; corner < 6; corner++)
                triangles[i * 6 + corner] = i * 2 + two[corner];
        }
        mesh.SetPositions(positions);
        mesh.SetUvs(0, uvs);
        mesh.SetColors(colors);
        mesh.SetTriangles(triangles);
    }

    private void Recolor(ref Color color, Color value)
    {
        color = value;
        meshPoints = 0;
    }
}
