using Brimhold.Engine;

namespace Brimhold.Game.Samples;

/// <summary>Gives a touch camera a push now and then, as a flick of a finger would, until somebody touches the scene.</summary>
[Needs(typeof(TouchCamera))]
public sealed class GlideTour : Behaviour
{
    /// <summary>World x and z, in units per second.</summary>
    [Stored] private Vector2[] pushes = [];
    [Stored] private float rest = 0.8f;
    [Stored] private float patience = 10;

    private TouchCamera view = null!;
    private float wait;
    private int next;

    protected override void Awake()
    {
        view = GetComponent<TouchCamera>()!;
        wait = rest;
        GetComponent<TouchInput>()!.FingerCame.Add(_ => wait = patience);
        view.WheelTurned.Add(_ => wait = patience);
    }

    protected override void Update()
    {
        if (pushes.Length == 0 || view.IsGliding || view.IsDragging || view.IsPinching || (wait -= Time.UnscaledDeltaTime) > 0)
            return;
        wait = rest;
        view.GlideVelocity = pushes[next++ % pushes.Length];
    }
}
