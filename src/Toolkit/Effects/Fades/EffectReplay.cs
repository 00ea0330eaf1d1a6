using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

/// <summary>Lets all that moves in an effect begin anew.</summary>
internal static class EffectReplay
{
    /// <param name="hiddenToo">Whether particle systems of inactive objects play, too, once these are shown.</param>
    public static void Below(GameObject effect, bool hiddenToo)
    {
        foreach (var system in effect.GetComponentsInChildren<ParticleSystem>(hiddenToo))
            Begin(system);
        foreach (var player in effect.GetComponentsInChildren<ClipPlayer>(true))
            player.Play();
        foreach (var animator in effect.GetComponentsInChildren<Animator>())
            Begin(animator);
    }

    public static void Begin(ParticleSystem system)
    {
        // One that still plays would only go on, and a burst at its beginning would be over.
        system.Stop();
        system.Clear();
        system.Play();
    }

    public static void Begin(Animator animator)
    {
        if (animator.GetCurrentState().Hash is var state and not 0)
            animator.Play(state, 0, 0);
    }
}
