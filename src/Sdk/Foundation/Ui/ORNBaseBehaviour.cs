using Brimhold.Engine;

namespace ORN.Base.Foundation.UI.Framework;

public enum ORNKeyboardEvent
{
    None = 0,
    Escape = 1,
}

public delegate ORNKeyboardEvent ORNCustomKeyboardEventDelegate();

/// <summary>The base of the SDK's behaviours.</summary>
public class ORNBaseBehaviour : Behaviour
{
    /// <summary>Asked in every frame, in place of the keyboard, whether the player wants to go back.</summary>
    public static ORNCustomKeyboardEventDelegate? CustomKeyboardEventDelegate { get; set; }
}
