namespace Brimhold.Engine;

/// <summary>Something that lies under a pointer.</summary>
public struct PointerHit
{
    public GameObject? GameObject;
    public Raycaster? Raycaster;

    /// <summary>From the camera; 0 for a screen overlay.</summary>
    public float Distance;

    public int SortingLayer;
    public int SortingOrder;

    /// <summary>Only of scene colliders.</summary>
    public Vector3 WorldPosition;
    public Vector3 WorldNormal;

    public readonly Camera? Camera => Raycaster ? Raycaster.EventCamera : null;
}
