namespace Brimhold.Game.Render;

/// <summary>Stand-in: will play effects for a time.</summary>
public class EffectHelper
{
    /// <summary>Ends all effects that play.</summary>
    public static void Clear()
    {
    }
}
