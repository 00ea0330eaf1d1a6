using System;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Effects;

// How long an effect lasts, and any moment of it.
public abstract partial class EffectHelper
{
    /// <returns>Seconds; 0 for what never ends.</returns>
    public static float CalcEffectEndTime(GameObject go)
    {
        var end = 0f;
        foreach (var system in go.GetComponentsInChildren<ParticleSystem>(true))
        {
            if (system.Loop)
                return 0;
            var emission = system.Rate > 0 || system.RateOverDistance > 0 ? system.Duration : 0;
            end = Math.Max(end, emission + system.StartDelay + system.StartLifetime);
        }
        foreach (var animator in go.GetComponentsInChildren<Animator>())
        {
            foreach (var clip in animator.GetCurrentClips())
            {
                if (clip.IsLooping)
                    return 0;
                end = Math.Max(end, clip.Length);
            }
        }
        return end;
    }

    /// <summary>Lets an effect go on as if it had begun so many seconds ago.</summary>
    public static void PalyEffectAtTime(GameObject? go, float time)
    {
        if (!go || time <= 0)
            return;
        foreach (var system in go.GetComponentsInChildren<ParticleSystem>())
        {
            system.Simulate(time, withChildren: false);
            system.Play(false);
        }
    }
}
