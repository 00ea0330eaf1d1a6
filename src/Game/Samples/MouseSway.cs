using System;
using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>
/// On a machine that can't be tilted, turns what is below it a little towards the mouse. A camera there passes around what stands in the middle.
/// </summary>
public sealed class MouseSway : Behaviour
{
    /// <summary>For the way from the middle of the window to its edge.</summary>
    [Stored] private float degrees = 4;

    /// <summary>In which most of the way is made.</summary>
    [Stored] private float seconds = 0.3f;

    private float turned;

    protected override void Update()
    {
        if (Input.Acceleration != default)
            return;
        var wanted = Math.Clamp(Input.Pointer.x / Screen.Width * 2 - 1, -1, 1) * degrees;
        turned = Maths.Lerp(turned, wanted, 1 - MathF.Exp(-Time.UnscaledDeltaTime / seconds));
        Transform.LocalEulerAngles = new Vector3(0, -turned, 0);
    }
}
