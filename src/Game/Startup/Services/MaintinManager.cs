using Brimhold.Engine;

namespace Brimhold.Game.Startup;

/// <summary>The panel that the player sees while the servers are closed: why, and how long still.</summary>
public class MaintinManager : Behaviour
{
    public void SetView()
    {
    }
}
