using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets a key press the button or switch beside it, unless something lies over it or the player is writing.</summary>
public sealed class Shortcut : Behaviour
{
    [Stored] private KeyCode key;

    protected override void Update()
    {
        if (Input.TextArea is null && Input.KeyPressed(key) && EventSystem.Current is { } events && events.IsWithinReach(GameObject))
            events.Submit(GameObject);
    }
}
