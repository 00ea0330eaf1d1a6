using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Hud;

/// <summary>
/// Where pictures are in the world, and how large. All pictures of a title or number share one, so that moving it moves them without
/// touching any of them.
/// </summary>
internal sealed class HUDAnchor
{
    private HUDMesh?[] meshes = [];

    /// <summary>Of pictures that nobody uses.</summary>
    public static HUDAnchor None { get; } = new();

    /// <summary>Pictures with higher ones are drawn later.</summary>
    public int Rank;
    public Vector3 WorldPos;

    /// <summary>In pixels, added after scaling.</summary>
    public Vector2 Move;
    public float Scale = 1;

    /// <summary>The mesh is told of moves from now on.</summary>
    public void Join(HUDMesh mesh)
    {
        for (var i = 0; i < meshes.Length; i++)
        {
            if (ReferenceEquals(meshes[i], mesh))
                return;
            if (meshes[i] is not null)
                continue;
            meshes[i] = mesh;
            return;
        }
        // The atlas and the letters, mostly.
        Array.Resize(ref meshes, Math.Max(2, meshes.Length * 2));
        Join(mesh);
    }

    public void ForgetMeshes() => Array.Clear(meshes);

    /// <summary>To be called after every change.</summary>
    public void TellMeshes()
    {
        foreach (var mesh in meshes)
            mesh?.PlacesDirty();
    }

    public void Reset()
    {
        WorldPos = default;
        Move = default;
        Scale = 1;
    }
}
