using Brimhold.Engine;

namespace Brimhold.Game.Ui;

/// <summary>Stand-in: will show the scripts' words for a key.</summary>
public class StaticLabel : Behaviour
{
    /// <summary>Forgets all labels, when the game returns to the login screen.</summary>
    public static void ResetData()
    {
    }
}
