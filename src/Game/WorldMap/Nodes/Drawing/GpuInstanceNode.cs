using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>What copies look like. All nodes of one definition share it; both are null until its template has arrived.</summary>
public class GpuInstanceMesh
{
    public Mesh? mesh;
    public Material? mat;
}

/// <summary>Where a copy stands. Moves too small to be seen are left out.</summary>
public class GpuInstanceTransform
{
    private Vector3 position, rotation, scale;
    private Matrix4x4 matrix;

    public bool IsDirty { get; private set; }

    public Vector3 Position
    {
        get => position;
        set => Set(ref position, value);
    }

    /// <summary>Euler angles in degrees.</summary>
    public Vector3 Rotation
    {
        get => rotation;
        set => Set(ref rotation, value);
    }

    public Vector3 Scale
    {
        get => scale;
        set => Set(ref scale, value);
    }

    public Matrix4x4 Matrix4x4
    {
        get
        {
            if (IsDirty)
            {
                matrix = Engine.Matrix4x4.TRS(position, Quaternion.Euler(rotation), scale);
                IsDirty = false;
            }
            return matrix;
        }
    }

    private void Set(ref Vector3 vector, Vector3 value)
    {
        if (vector == value)
            return;
        vector = value;
        IsDirty = true;
    }
}

/// <summary>One copy.</summary>
public class GpuInstanceNode
{
    /// <summary>null while the copy waits for its mesh.</summary>
    public GpuInstanceMesh? GpuInstanceMesh;
    public readonly GpuInstanceTransform GpuInstanceTransform = new();

    /// <summary>The copy's own values by shader property; null until it has any.</summary>
    public Dictionary<int, float>? floatParams;

    /// <summary>Its place in the batch that it was last added to.</summary>
    internal int place;
}
