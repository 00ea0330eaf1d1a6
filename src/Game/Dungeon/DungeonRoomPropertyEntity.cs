using Brimhold.Engine;
using Brimhold.Game.Battle;

namespace GameApp.Dungeon;

/// <summary>Sits beside a collider that fills a room, and tells the scripts when the party's leader comes and goes. Its number is the room's.</summary>
public class DungeonRoomPropertyEntity : SceneObject
{
    protected override void Awake() => m_type = (byte)ObjectType.Dungeon;

    // Of all roles only the leader has a collider that is on.
    protected override void OnVolumeEntered(Collider other) => Tell(LuaEventDefine.RoomTriggerEnterEvent);

    protected override void OnVolumeLeft(Collider other)
    {
        // When somebody else takes the lead, nobody has gone.
        if (other.IsActiveAndEnabled)
            Tell(LuaEventDefine.RoomTriggerExitEvent);
    }

    private void Tell(LuaEventDefine moment)
    {
        if (DungeonManager.HasInstance())
            DungeonManager.Instance.CallFunc((int)moment, m_id);
    }
}

/// <inheritdoc/>
public class OpenDungeonRoomPropertyEntity : DungeonRoomPropertyEntity;
