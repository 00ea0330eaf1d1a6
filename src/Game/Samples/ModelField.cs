using System;
using System.Collections.Generic;
using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Draws thousands of copies of one model at the places of a list, in groups that are left out while no camera can see them.</summary>
public sealed class ModelField : Behaviour
{
    private const float GroupSize = 22;

    [Stored] private Mesh? mesh;
    [Stored] private Material? material;
    /// <summary>Four floats a copy: x, y, z and size.</summary>
    [Stored] private TextAsset? places;

    private readonly List<Group> groups = [];

    private sealed class Group
    {
        public readonly List<Matrix4x4> Placements = [];
        public Matrix4x4[] Matrices = [];
        public Bounds Bounds;
    }

    protected override void Awake()
    {
        if (places == null || mesh == null)
            return;
        var cells = new Dictionary<(int, int), Group>();
        foreach (var place in MemoryMarshal.Cast<byte, Vector4>(places.Bytes.AsSpan()))
        {
            var cell = ((int)MathF.Floor(place.x / GroupSize), (int)MathF.Floor(place.z / GroupSize));
            if (!cells.TryGetValue(cell, out var group) || group.Placements.Count == Draw.MaxCopies)
                groups.Add(cells[cell] = group = new Group());
            var at = new Vector3(place.x, place.y, place.z);
            // Copies of one model look alike until each is turned its own way.
            var turn = Quaternion.Euler(0, place.x * 97 % 360, 0);
            group.Bounds = group.Placements.Count == 0 ? new Bounds(at, Vector3.Zero) : group.Bounds;
            group.Bounds.Encapsulate(at);
            group.Placements.Add(Matrix4x4.TRS(at, turn, Vector3.One * place.w));
        }
        var reach = mesh.Bounds.Size.Length * 1.3f;
        foreach (var group in groups)
        {
            group.Bounds = new Bounds(group.Bounds.Center, group.Bounds.Size + Vector3.One * reach);
            group.Matrices = group.Placements.ToArray();
        }
    }

    protected override void LateUpdate()
    {
        if (mesh == null || material == null || Camera.Main is not { } camera)
            return;
        var seen = new Frustum(camera.CullingMatrix);
        foreach (var group in groups)
        {
            if (seen.Sees(group.Bounds))
                Draw.Instanced(mesh, 0, material, group.Matrices, group.Matrices.Length, layer: GameObject.Layer, leaveOutUnseen: true);
        }
    }
}
