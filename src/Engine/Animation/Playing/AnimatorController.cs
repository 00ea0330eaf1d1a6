using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine;

/// <summary>What an <see cref="Animator"/> can play and what leads from one state to the next.</summary>
public sealed class AnimatorController : DataAsset
{
    [Stored] private AnimatorParameter[] parameters = [];
    [Stored] private AnimatorLayer[] layers = [];

    private ControllerLayer[]? prepared;
    private int[]? parameterHashes;

    private AnimatorController()
    {
    }

    public AnimatorController(string name, AnimatorLayer[] layers, params AnimatorParameter[] parameters)
    {
        Name = name;
        this.layers = layers;
        this.parameters = parameters;
    }

    public IReadOnlyList<AnimatorParameter> Parameters => parameters;

    public IReadOnlyList<AnimatorLayer> Layers => layers;

    /// <summary>The clips of all states, each once, in order of layers and states.</summary>
    public AnimationClip[] Clips => [.. layers.SelectMany(l => l.states).Select(s => s.clip).OfType<AnimationClip>().Where(c => !c.IsDestroyed).Distinct()];

    /// <summary>The layers with all names looked up, made at the first use.</summary>
    internal ControllerLayer[] Prepared => prepared ??= Array.ConvertAll(layers, l => new ControllerLayer(l, this));

    internal Rig Rig => field ??= Rig.For(Clips);

    internal int FindParameter(int hash) => Array.IndexOf(parameterHashes ??= Array.ConvertAll(parameters, p => p.Hash), hash);
}

/// <summary>A layer as animators use it: states and parameters are numbers instead of names.</summary>
internal sealed class ControllerLayer
{
    internal readonly record struct Condition(int Parameter, Comparison Comparison, float Value);

    /// <param name="From">-1: any state.</param>
    internal sealed record Way(int From, int To, Condition[] Conditions, bool HasTrigger, AnimatorTransition Source);

    private readonly AnimatorLayer source;
    private readonly int[] hashes;
    private bool[]? mask;

    public ControllerLayer(AnimatorLayer source, AnimatorController controller)
    {
        this.source = source;
        hashes = Array.ConvertAll(source.states, s => Animator.HashOf(s.name));
        Start = source.start.Length == 0 ? Math.Min(0, States.Length - 1) : IndexOf(source.start, controller);
        Ways = [.. source.transitions.Select(t => Prepare(t, controller)).OfType<Way>()];
    }

    public AnimatorState[] States => source.states;

    public Way[] Ways { get; }

    /// <summary>-1 when the layer has no states.</summary>
    public int Start { get; }

    public float Weight => source.weight;

    public int Find(int hash) => Array.IndexOf(hashes, hash);

    public int HashOf(int state) => state < 0 ? 0 : hashes[state];

    /// <summary>What of the rig the layer moves; null is all.</summary>
    public bool[]? MaskOf(Rig rig) => source.mask.Length == 0 ? null : mask ??= rig.MaskOf(source.mask);

    private int IndexOf(string state, AnimatorController controller)
    {
        var index = Find(Animator.HashOf(state));
        if (index < 0)
            EngineLog.Error($"The layer \"{source.name}\" of the controller \"{controller.Name}\" has no state \"{state}\"");
        return index;
    }

    /// <returns>null when a name leads nowhere, which has been logged</returns>
    private Way? Prepare(AnimatorTransition transition, AnimatorController controller)
    {
        var from = transition.from.Length == 0 ? -1 : IndexOf(transition.from, controller);
        var to = IndexOf(transition.to, controller);
        var conditions = new Condition[transition.conditions.Length];
        var known = to >= 0 && (from >= 0 || transition.from.Length == 0);
        for (var i = 0; i < conditions.Length; i++)
        {
            var (name, comparison, value) = (transition.conditions[i].parameter, transition.conditions[i].comparison, transition.conditions[i].value);
            conditions[i] = new Condition(controller.FindParameter(Animator.HashOf(name)), comparison, value);
            if (conditions[i].Parameter >= 0)
                continue;
            EngineLog.Error($"A transition of the controller \"{controller.Name}\" needs the parameter \"{name}\", which it doesn't have");
            known = false;
        }
        if (!known)
            return null;
        var hasTrigger = Array.Exists(conditions, c => controller.Parameters[c.Parameter].kind == ParameterKind.Trigger);
        return new Way(from, to, conditions, hasTrigger, transition);
    }
}
