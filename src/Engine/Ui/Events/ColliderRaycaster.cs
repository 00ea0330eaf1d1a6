using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>Lets pointers meet the colliders that the camera beside it sees, so that things in the scene get UI events, too.</summary>
[Needs(typeof(Camera))]
public class ColliderRaycaster : Raycaster
{
    [Stored] private int layers = PhysicsWorld.UsualLayers;

    private readonly List<RayHit> found = [];
    private Camera? camera;

    /// <summary>One bit for each layer; what the camera doesn't draw is left out anyway.</summary>
    public int Layers { get => layers; set => layers = value; }

    public override Camera? EventCamera => camera ??= GetComponent<Camera>();

    public override void Raycast(PointerEvent pointer, List<PointerHit> hits)
    {
        if (EventCamera is not { IsActiveAndEnabled: true } eye)
            return;
        var ray = eye.ScreenPointToRay(new Vector3(pointer.Position.x, pointer.Position.y, 0));
        PhysicsWorld.RaycastAll(ray, found, eye.Far, layers & eye.CullingMask);
        foreach (var hit in found)
        {
            if (!RaycastFilters.Accept(hit.Transform, pointer.Position, eye))
                continue;
            hits.Add(new PointerHit
            {
                GameObject = hit.Collider.GameObject,
                Raycaster = this,
                Distance = hit.Distance,
                WorldPosition = hit.Point,
                WorldNormal = hit.Normal,
            });
        }
    }
}
