using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;

namespace Brimhold.Game.Samples;

/// <summary>On a machine that can't be tilted, the mouse moves the layers of the picture instead.</summary>
[Needs(typeof(MainCityUIEffect))]
public sealed class MouseTilt : Behaviour
{
    /// <summary>Steps for the width of the window, and the most in one frame.</summary>
    private const float StepsAcross = 110, Fastest = 5;

    /// <summary>The picture would jump back from farther away.</summary>
    private const float Farthest = 46;

    private MainCityUIEffect layers = null!;
    private float way;

    protected override void Awake() => layers = GetComponent<MainCityUIEffect>()!;

    protected override void Update()
    {
        if (Input.Gravity != default || layers.Horizontal is not { } tilt)
            return;
        way = Math.Clamp(way + Input.PointerDelta.x / Screen.Width * StepsAcross, -Fastest, Fastest);
        var steps = (int)way;
        way -= steps;
        if (steps > 0 && tilt.mCurrentValue < Farthest)
            tilt.TransToAdd(steps);
        else if (steps < 0 && tilt.mCurrentValue > -Farthest)
            tilt.TransToReduce(-steps);
    }
}
