namespace Brimhold.Engine;

/// <summary>Names the mesh that the renderer on the same object draws.</summary>
public sealed class MeshFilter : Component
{
    [Stored] private Mesh? mesh;

    public Mesh? Mesh
    {
        get => mesh;
        set
        {
            mesh = value;
            GetComponent<MeshRenderer>()?.MeshChanged(value);
        }
    }

    protected override void OnRelease() => GetComponent<MeshRenderer>()?.MeshChanged(null);
}

/// <summary>Draws the mesh of the object's <see cref="MeshFilter"/>.</summary>
public sealed class MeshRenderer : Renderer
{
    private Mesh? mesh;

    protected internal override void OnSwitchedOn()
    {
        mesh = GetComponent<MeshFilter>()?.Mesh;
        base.OnSwitchedOn();
        Watch(mesh);
    }

    internal void MeshChanged(Mesh? next)
    {
        mesh = next;
        if (isOn)
            Watch(next);
        PlacementChanged(Transform);
    }

    private protected override Bounds ComputeBounds()
    {
        // A renderer that is off hears of no change.
        var shown = tableSlot >= 0 ? mesh : GetComponent<MeshFilter>()?.Mesh;
        return shown ? shown.Bounds.Transformed(Transform.LocalToWorld) : new Bounds(Transform.Position, default);
    }

    internal override void Collect(Camera camera, DrawList list, float distance)
    {
        if (mesh)
            Add(list, mesh, RendererTable.PlaceOf(this), distance);
    }
}
