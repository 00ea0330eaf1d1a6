using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;

namespace GameApp.Dungeon;

/// <summary>Sits beside a collider that fills a room, and tells the scripts when the party's leader comes and goes. Its number is the room's.</summary>
public class DungeonRoomPropertyEntity : SceneObject
{
    protected override void Awake() => m_type = (byte)ObjectType.Dungeon;

    protected override void OnVolumeEntered(Collider other)
    {
        if (IsRole(other))
            Tell(LuaEventDefine.RoomTriggerEnterEvent);
    }

    protected override void OnVolumeLeft(Collider other)
    {
        // When somebody else takes the lead, nobody has gone.
        if (other.IsActiveAndEnabled && IsRole(other))
            Tell(LuaEventDefine.RoomTriggerExitEvent);
    }

    /// <summary>Of all roles only the leader has a collider that is on. Walls, gates and other rooms have theirs, too.</summary>
    private static bool IsRole(Collider other) => other.GetComponentInParent<DungeonRoleEntity>() is { } role && role.collider == other;

    private void Tell(LuaEventDefine moment)
    {
        if (DungeonManager.HasInstance())
            DungeonManager.Instance.CallFunc((int)moment, m_id);
    }
}

/// <inheritdoc/>
public class OpenDungeonRoomPropertyEntity : DungeonRoomPropertyEntity;
