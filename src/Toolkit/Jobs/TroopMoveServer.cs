namespace Brimhold.Game.Battle;

/// <summary>Stand-in: will move the troops of the map along their ways.</summary>
public class TroopMoveServer : IJobServer
{
    public void OnLateUpdate()
    {
    }

    public void OnInit()
    {
    }

    public void OnDeInit()
    {
    }
}
