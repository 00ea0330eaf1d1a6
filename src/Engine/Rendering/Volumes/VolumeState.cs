/*
 * Works out, for one camera at a time, the values that result from all active volumes. Blend
 * resets the stored components to their defaults, sorts the volumes by priority and lets each
 * component write its overrides into the stored one of its class. Find then hands out those
 * results, which hold only until the next Blend overwrites them.
 */
using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>What all volumes together mean for the camera that is being drawn.</summary>
internal sealed class VolumeState
{
    /// <summary>
    /// Keyed by exact class. Plain keeps the values of a fresh instance and is only read; Blended
    /// is reused for each camera.
    /// </summary>
    private readonly Dictionary<Type, (VolumeComponent Plain, VolumeComponent Blended)> known = [];
    private readonly List<Volume> order = [];

    /// <summary>Whether any volume that reaches the camera changes the picture.</summary>
    public bool HasEffects { get; private set; }

    /// <returns>null unless some volume has this effect switched on and changes something about it</returns>
    public T? Find<T>() where T : VolumeComponent => known.TryGetValue(typeof(T), out var found) && IsWanted(found.Blended) ? (T)found.Blended : null;

    public void Blend(Camera camera)
    {
        HasEffects = false;
        foreach (var (plain, blended) in known.Values)
        {
            // Also clears the override marks, so nothing from the previous camera counts.
            blended.CopyFrom(plain);
            blended.active = false;
        }
        SortVolumes(camera.VolumeMask);
        var place = camera.Transform.Position;
        foreach (var volume in order)
        {
            var weight = volume.WeightAt(place);
            if (weight <= 0 || !volume.Profile)
                continue;
            foreach (var component in volume.Profile.Components)
            {
                // The pattern skips null entries as well as inactive components.
                if (component is not { active: true })
                    continue;
                var state = StateOf(component.GetType());
                state.active = true;
                try
                {
                    component.Override(state, weight);
                }
                catch (Exception e)
                {
                    // A failing component is logged and the rest still blend; what it changed
                    // before the failure stays.
                    EngineLog.Exception(e, $"{component.GetType().Name} of volume \"{volume.Name}\"");
                }
                // Other kinds have done their work in Override and don't call for a picture pass.
                HasEffects |= state is PictureEffect && IsWanted(state);
            }
        }
    }

    private static bool IsWanted(VolumeComponent state)
    {
        if (!state.active)
            return false;
        foreach (var parameter in state.Parameters)
        {
            if (parameter.overrideState)
                return true;
        }
        return false;
    }

    private VolumeComponent StateOf(Type type)
    {
        if (known.TryGetValue(type, out var found))
            return found.Blended;
        var blended = (VolumeComponent)Activator.CreateInstance(type)!;
        known.Add(type, ((VolumeComponent)Activator.CreateInstance(type)!, blended));
        return blended;
    }

    private void SortVolumes(int mask)
    {
        order.Clear();
        foreach (var volume in Volume.Active)
        {
            if ((mask >> volume.GameObject.Layer & 1) == 0)
                continue;
            var at = order.Count;
            // Moves past strictly higher priorities only, so equals keep the order in which they
            // were switched on: 0, 5, 0 becomes 0, 0, 5. The highest is blended last and so has
            // the most say.
            while (at > 0 && order[at - 1].Priority > volume.Priority)
                at--;
            order.Insert(at, volume);
        }
    }
}
