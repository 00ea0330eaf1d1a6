namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will lead the player's party through dungeons.</summary>
public static class DungeonUtility
{
    public static void EnablePlayerMovement(bool enable)
    {
    }
}
