using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Lets a key take something out of the scene and bring it back, unless the player is writing.</summary>
public sealed class KeySwitch : Behaviour
{
    [Stored] private KeyCode key;
    [Stored] private GameObject? target;

    protected override void Update()
    {
        if (target && Input.TextArea is null && Input.KeyPressed(key))
            target.SetActive(!target.ActiveSelf);
    }
}
