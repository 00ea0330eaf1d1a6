using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Finds the ground below things.</summary>
public static class SceneTerrainUtil
{
    /// <summary>How far above a point the ground may be.</summary>
    private const float HIT_OFFSET_HEIGHT = 100;

    /// <param name="height">0 where no ground is found.</param>
    /// <param name="hitDistance">How far below the point it may be.</param>
    public static bool GetTerrainHeight(Vector3 position, out float height, float hitDistance)
    {
        position.y += HIT_OFFSET_HEIGHT;
        var found = PhysicsWorld.Raycast(position, Vector3.Down, out var hit, HIT_OFFSET_HEIGHT + hitDistance, LayerDefine.PhysicLayerMask);
        height = found ? hit.Point.y : 0;
        return found;
    }
}
