using System;
using System.Collections.Generic;
using System.Reflection;

namespace Brimhold.Engine;

/// <summary>
/// One effect of a volume. Its parameters are public fields. A kind that isn't drawn itself, such as one that sets global
/// shader values, overrides <see cref="Override"/>.
/// </summary>
[Serializable]
public abstract class VolumeComponent
{
    private static readonly Dictionary<Type, FieldInfo[]> known = [];

    public bool active = true;

    private VolumeParameter[]? parameters;

    public VolumeParameter[] Parameters => parameters ??= FindParameters();

    /// <summary>The profile with this component has been loaded, or the component was added to it.</summary>
    protected internal virtual void OnEnable()
    {
    }

    /// <summary>The profile ends, or the component was removed from it.</summary>
    protected internal virtual void OnDisable()
    {
    }

    /// <summary>Blends the overrides of this component into what holds for the camera so far.</summary>
    /// <param name="state">A component of the same class.</param>
    /// <param name="t">How much the volume counts: 0 to 1.</param>
    public virtual void Override(VolumeComponent state, float t)
    {
        for (var i = 0; i < Parameters.Length; i++)
        {
            if (!Parameters[i].overrideState)
                continue;
            state.Parameters[i].overrideState = true;
            state.Parameters[i].Approach(Parameters[i], t);
        }
    }

    internal void CopyFrom(VolumeComponent other)
    {
        for (var i = 0; i < Parameters.Length; i++)
            Parameters[i].CopyFrom(other.Parameters[i]);
    }

    private VolumeParameter[] FindParameters()
    {
        if (!known.TryGetValue(GetType(), out var fields))
        {
            fields = Array.FindAll(GetType().GetFields(), f => typeof(VolumeParameter).IsAssignableFrom(f.FieldType));
            known.Add(GetType(), fields);
        }
        return Array.ConvertAll(fields, f => (VolumeParameter)f.GetValue(this)!);
    }
}
