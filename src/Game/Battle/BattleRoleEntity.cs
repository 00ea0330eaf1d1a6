namespace Brimhold.Game.Battle;

/// <summary>What the scene shows of a fighter. So far only that it can be picked.</summary>
public class BattleRoleEntity : SceneObject
{
    public bool canClick;
}
