namespace Brimhold.Engine;

/// <summary>Names the mesh that the renderer on the same object draws.</summary>
public sealed class MeshFilter : Component
{
    [Stored] private Mesh? mesh;

    public Mesh? Mesh
    {
        get => mesh;
        set => mesh = value;
    }
}

/// <summary>Draws the mesh of the object's <see cref="MeshFilter"/>.</summary>
public sealed class MeshRenderer : Renderer;
