using System;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>One kind of cloud. Angles are in degrees.</summary>
[Serializable]
public class CloudInfo
{
    /// <summary>Gives the kind its mesh and its material.</summary>
    public GameObject? CloudObj;
    public Vector3 ScaleMin = Vector3.One;
    public Vector3 ScaleMax = Vector3.One;
    public Vector3 RotationMin;
    public Vector3 RotationMax;

    /// <summary>Above the clouds' plane.</summary>
    public float YMin;
    public float YMax;

    /// <summary>The kind's share of all clouds, rounded up.</summary>
    public float Weight = 1;

    /// <summary>What the clouds look like straight from above; without it they stay as they are.</summary>
    public GameObject? CloudObj_2D;
    public Vector3 Rotation_2D;

    /// <summary>x stretches the cloud's width, y its depth.</summary>
    public Vector3 Scale_2D = Vector3.One;

    internal Mesh? mesh, mesh_2D;
    internal Material? mat, mat_2D;

    internal (Mesh?, Material?) Look(bool is2D) => is2D && mesh_2D ? (mesh_2D, mat_2D) : (mesh, mat);

    internal void TakeLooks()
    {
        (mesh, mat) = LookOf(CloudObj);
        (mesh_2D, mat_2D) = LookOf(CloudObj_2D);
    }

    private static (Mesh?, Material?) LookOf(GameObject? model) => !model
        ? (null, null)
        : (model.GetComponentInChildren<MeshFilter>(true)?.Mesh, model.GetComponentInChildren<MeshRenderer>(true)?.SharedMaterial);
}
