/*
 * Lends out particle effects and takes them back, so that fewer need to be copied from the
 * template. Take hands out the one that has rested longest or makes one; Return shrinks it to
 * nothing and puts it at the end of the list with the time. EndOld has to be called regularly to
 * destroy those at rest for 60 seconds. Clear destroys what rests, but not what is lent out.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.WorldMap;

/// <summary>Particle effects that have ended, kept for the next ones. They are hidden by having no size.</summary>
internal sealed class FogEffectPool
{
    private const int Most = 64;
    private const double LongestRest = 60;

    private readonly record struct EffectPool(ParticleSystem? particleSystem, Transform rootTransform, double lastTime);

    /// <summary>The oldest first.</summary>
    private readonly LinkedList<EffectPool> idle = [];

    internal int Count => idle.Count;

    /// <returns>null when the template has no particles</returns>
    public ParticleSystem? Take(GameObject? template, Vector3 scale, Transform parent, out Transform? root)
    {
        ParticleSystem? particles = null;
        root = null;
        if (idle.First is { } oldest)
        {
            (particles, root) = (oldest.Value.particleSystem, oldest.Value.rootTransform);
            idle.RemoveFirst();
        }
        // The resting effect may have been destroyed meanwhile; what is left of it goes, and a new
        // one is made from the template.
        if (!particles || !root)
        {
            if (root)
                EngineObject.Destroy(root.GameObject);
            root = null;
            if (!template)
                return null;
            var made = EngineObject.Copy(template);
            made.Transform.SetPositionAndRotation(parent.Position, parent.Rotation);
            particles = made.GetComponentInChildren<ParticleSystem>(true);
            if (!particles)
            {
                EngineObject.Destroy(made);
                EngineLog.Error($"ParticleSystem not found in the prefab: {template.Name}");
                return null;
            }
            root = made.Transform;
        }
        root.SetParent(parent, false);
        root.LocalRotation = Quaternion.Identity;
        // Undoes the zero size from Return.
        root.LocalScale = scale;
        root.Position = Vector3.Zero;
        return particles;
    }

    public void Return(ParticleSystem? particles, Transform root, Transform keeper)
    {
        root.LocalScale = Vector3.Zero;
        // With 64 at rest, a further one is destroyed instead of kept.
        if (idle.Count >= Most)
        {
            EngineObject.Destroy(root.GameObject);
            return;
        }
        // Moves it away from the borrower, with whose object it would otherwise be destroyed.
        root.SetParent(keeper);
        idle.AddLast(new EffectPool(particles, root, Time.RealTime));
    }

    /// <summary>Ends those that nobody has needed for long.</summary>
    public void EndOld()
    {
        // Returns are added at the end, so times rise along the list and the first young one ends
        // the search.
        while (idle.First is { } oldest && Time.RealTime - oldest.Value.lastTime >= LongestRest)
        {
            End(oldest.Value);
            idle.RemoveFirst();
        }
    }

    public void Clear()
    {
        foreach (var effect in idle)
            End(effect);
        idle.Clear();
    }

    private static void End(in EffectPool effect)
    {
        if (effect.rootTransform)
            EngineObject.Destroy(effect.rootTransform.GameObject);
    }
}
