using Brimhold.Engine;

namespace GameApp.Dungeon;

/// <summary>What scripts do in a dungeon: its roles, the player's party, and what they want to hear of both.</summary>
public static class DungeonUtility
{
    private static DungeonManager Dungeon => DungeonManager.Instance;

    private static DungeonPlayerMovement Party => DungeonPlayerMovement.Instance;

    /// <inheritdoc cref="DungeonManager.AddRole"/>
    public static void AddRole(int id, string roleName, float size, int mapId, int matIndex, string? audioMove, float shadowScale) =>
        Dungeon.AddRole(id, roleName, size, mapId, matIndex, audioMove, shadowScale);

    public static void RemoveRole(int id)
    {
        if (DungeonManager.GetRoleType(id) == RoleType.OurSide)
            Party.RemoveRole(id);
        Dungeon.RemoveRole(id);
    }

    public static void SetRolePos(int id, float posX, float posY, float posZ) => Dungeon.SetRolePos(id, posX, posY, posZ);

    /// <inheritdoc cref="DungeonRoleEntity.SetRoleDir"/>
    public static void SetRoleDir(int id, float dirY) => Dungeon.SetRoleDir(id, dirY);

    public static void SetActive(int id, bool isActive) => Dungeon.SetActive(id, isActive);

    public static bool IsActive(int id) => Dungeon.IsActive(id);

    /// <inheritdoc cref="DungeonRoleEntity.NavMove"/>
    public static void RoleNavMove(int id, float posX, float posY, float posZ) => Dungeon.RoleNavMove(id, posX, posY, posZ);

    /// <inheritdoc cref="DungeonRoleEntity.StopNavMove"/>
    public static void StopNavMove(int id) => Dungeon.StopNavMove(id);

    /// <param name="eventId">1: a role has reached the end of its path; 2 and 3: the leader has entered or left a room.</param>
    /// <param name="func">Gets the role's or the room's number.</param>
    public static void RegisterFunc(int eventId, LuaFunction func) => Dungeon.RegisterFunc(eventId, func);

    public static void UnRegisterFunc(int eventId) => Dungeon.UnRegisterFunc(eventId);

    public static GameObject? GetRoleObj(int id) => Dungeon.GetRoleObj(id);

    public static Transform? GetRoleTransform(int id) => Dungeon.GetRoleTransform(id);

    /// <inheritdoc cref="DungeonPlayerMovement.SetLeader"/>
    public static void SetRoleAsLeader(int id)
    {
        if (DungeonManager.GetRoleType(id) == RoleType.OurSide)
            Party.SetLeader(id);
    }

    /// <summary>Removes all roles and ends the steering.</summary>
    public static void ExitWorld()
    {
        Party.ExitWorld();
        Dungeon.ExitWorld();
    }

    /// <inheritdoc cref="DungeonPlayerMovement.EnableMove"/>
    public static void EnablePlayerMovement(bool enable)
    {
        // Each connection begins by switching it off, in games that never saw a dungeon, too.
        if (enable || DungeonPlayerMovement.HasInstance())
            Party.EnableMove(enable);
    }

    /// <inheritdoc cref="DungeonManager.NeedNavigateFinishEvent"/>
    public static void NeedNavigateFinishEvent(bool enable) => Dungeon.NeedNavigateFinishEvent = enable;

    /// <inheritdoc cref="DungeonPlayerMovement.GatherTeam"/>
    public static void GatherTeam(float distance) => Party.GatherTeam(distance);
}
