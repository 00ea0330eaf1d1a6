/*
 * Measures what the effect pool costs when 90 effects are played and given back, against 90 plain
 * copies of the same object that are reparented and switched on and off. A second part leaves 90
 * fading effects running and prints how many bytes a frame allocates. EffectShelf stands in the
 * container as the asset service and hands out its one template, so it has to be bound before the
 * pool is set up.
 */
using System;
using System.Linq;
using Brimhold.Engine;
using Brimhold.Toolkit.Effects;
using Brimhold.Toolkit.Resources;
using Quarn.Modular.Ioc;

namespace Brimhold.Bench;

/// <summary>Effects that lie ready in the pool: played and given back, beside plain objects that are put in place and taken away in the same way.</summary>
public static class EffectBench
{
    private const int Count = 90, Settling = 400, Frames = 20;

    public static void Run()
    {
        using var host = new EngineHost(new HostOptions { Width = 64, Height = 64, Offscreen = true });
        Time.TargetFrameRate = 0;
        var pool = new AssetPoolModule();
        try
        {
            var shelf = new EffectShelf();
            IoCRepository.Instance.Bind<IAssetBundleService>(shelf);
            IoCRepository.Instance.Bind<IAssetLocalHelper>(shelf);
            pool.Init();
            // Comes after the bindings and before Start, so that what gets injected is already
            // there.
            IocHelper.InjectIocContext(pool);
            pool.Start();
            var hero = new GameObject("Hero").Transform;
            var away = new GameObject("Away").Transform;
            var bare = Enumerable.Range(0, Count).Select(_ => EngineObject.Copy(shelf.Template).Transform).ToArray();
            var numbers = new int[Count];

            Measure.Ratio($"{Count} effects from the pool, played and given back", () =>
            {
                // All 90 are played before the first is given back, so the pool has to supply 90
                // at once and can't pass a single one round.
                for (var i = 0; i < Count; i++)
                    numbers[i] = EffectHelper.PlayFollowEffect("Puff", false, 1, hero.GameObject);
                foreach (var number in numbers)
                    EffectHelper.ClearById(number);
            }, () =>
            {
                foreach (var effect in bare)
                {
                    // Put in place first and switched on after; the loop below goes the other way
                    // round, so that an object is only moved while it is off.
                    effect.SetParent(hero, false);
                    effect.GameObject.SetActive(true);
                }
                foreach (var effect in bare)
                {
                    effect.GameObject.SetActive(false);
                    effect.SetParent(away, false);
                }
            });

            // These are not given back by number but stay until Clear in the finally block.
            for (var i = 0; i < Count; i++)
                EffectHelper.PlayFollowEffect("Puff", false, 0, hero.GameObject);
            // 400 frames of 0.02 are 8 seconds, long enough for particles that live 1 second to
            // reach a steady number before anything is counted.
            for (var i = 0; i < Settling; i++)
                host.RunFrame(0.02f);
            var before = GC.GetAllocatedBytesForCurrentThread();
            for (var i = 0; i < Frames; i++)
                host.RunFrame(0.02f);
            // Counts this thread's allocations only. The division drops the remainder, so fewer
            // than 20 bytes over the 20 frames show as 0.
            Console.WriteLine($"{Count} effects that fade: {(GC.GetAllocatedBytesForCurrentThread() - before) / Frames} bytes allocated in a frame");
        }
        finally
        {
            // The effects are cleared while the pool still exists, and this also happens when a
            // measurement throws.
            EffectHelper.Clear();
            pool.Dispose();
        }
    }

    /// <summary>Has one effect, which fades in and follows its panel.</summary>
    private sealed class EffectShelf() : WorldMapViewBench.Shelf("")
    {
        /// <summary>
        /// Made once, together with the shelf, which therefore needs a running host.
        /// </summary>
        public GameObject Template { get; } = Make();

        public override void LoadAsset(string assetName, ResourceLoadMethod method, Action<EngineObject?>? callback, Type? resType = null) => callback?.Invoke(Template);

        private static GameObject Make()
        {
            var made = new GameObject("Puff");
            made.SetActive(false);
            var sparks = made.AddComponent<ParticleSystem>();
            (sparks.StartLifetime, sparks.GetComponent<ParticleRenderer>()!.SharedMaterial) = (1, new Material("Effects/Particle"));
            var fade = made.AddComponent<EffectFade>();
            // The fade takes 60 seconds, far more than the 8.4 that the settling and counted
            // frames last, so the effects are still fading in throughout the count.
            fade._alphaFadeInCurve = fade._scaleFadeInCurve = Curve.EaseInOut(0, 0, 60, 1);
            made.AddComponent<EffectController>().IsAutoFade = true;
            return made;
        }
    }
}
