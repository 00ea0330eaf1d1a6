namespace Brimhold.Engine;

/// <summary>Moves particles after everything that they may hang on, and trails after the late updates.</summary>
internal static class EffectSystem
{
    public static StepList<ParticleSystem> Systems { get; } = new();

    public static StepList<TrailRenderer> Trails { get; } = new();

    public static void Install(EngineHost host)
    {
        host.OnPhase(FramePhase.Animate, Systems.Step);
        host.OnPhase(FramePhase.Layout, Trails.Step);
        host.OnClose(Reset);
    }

    private static void Reset()
    {
        Systems.Clear();
        Trails.Clear();
    }
}
