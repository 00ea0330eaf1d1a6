using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

// What code asks of an animator: states by name or hash, and parameters.
public sealed partial class Animator
{
    /// <summary>What code can set; nothing while the object is inactive.</summary>
    public IReadOnlyList<AnimatorParameter> Parameters =>
        controller is { IsDestroyed: false } && !destroyed && GameObject.ActiveInHierarchy ? controller.Parameters : [];

    public bool HasState(int layer, string state) => HasState(layer, HashOf(state));

    public bool HasState(int layer, int state) => layer >= 0 && layer < LayerCount && layers[layer].Layer.Find(state) >= 0;

    /// <summary>Plays a state from its start, unless it is playing already.</summary>
    /// <param name="layer">-1 takes the first layer that has the state.</param>
    public void Play(string state, int layer = -1) => Play(state, HashOf(state), layer, null);

    public void Play(int state, int layer = -1) => Play(null, state, layer, null);

    /// <param name="normalizedTime">Where to begin, as a part of the state's length.</param>
    public void Play(string state, int layer, float normalizedTime) => Play(state, HashOf(state), layer, normalizedTime);

    public void Play(int state, int layer, float normalizedTime) => Play(null, state, layer, normalizedTime);

    /// <summary>Fades over to a state. Length and start are parts of that state's length.</summary>
    public void CrossFade(string state, float length, int layer = -1, float start = 0) => CrossFade(state, HashOf(state), length, layer, start, false);

    public void CrossFade(int state, float length, int layer = -1, float start = 0) => CrossFade(null, state, length, layer, start, false);

    /// <summary>Fades over to a state. Length and start are in seconds.</summary>
    public void CrossFadeSeconds(string state, float seconds, int layer = -1, float start = 0) => CrossFade(state, HashOf(state), seconds, layer, start, true);

    public void CrossFadeSeconds(int state, float seconds, int layer = -1, float start = 0) => CrossFade(null, state, seconds, layer, start, true);

    public void SetBool(string name, bool value) => SetParameter(HashOf(name), value ? 1 : 0, name);

    public void SetBool(int name, bool value) => SetParameter(name, value ? 1 : 0);

    public void SetFloat(string name, float value) => SetParameter(HashOf(name), value, name);

    public void SetFloat(int name, float value) => SetParameter(name, value);

    public void SetInteger(string name, int value) => SetParameter(HashOf(name), value, name);

    public void SetInteger(int name, int value) => SetParameter(name, value);

    /// <summary>Stays set until a transition has used it.</summary>
    public void SetTrigger(string name) => SetParameter(HashOf(name), 1, name);

    public void SetTrigger(int name) => SetParameter(name, 1);

    public void ResetTrigger(string name) => SetParameter(HashOf(name), 0, name);

    public void ResetTrigger(int name) => SetParameter(name, 0);

    public bool GetBool(string name) => GetParameter(HashOf(name)) != 0;

    public float GetFloat(string name) => GetParameter(HashOf(name));

    public int GetInteger(string name) => (int)GetParameter(HashOf(name));

    internal bool Meets(ControllerLayer.Condition[] conditions)
    {
        foreach (ref readonly var condition in conditions.AsSpan())
        {
            var value = parameters[condition.Parameter];
            var holds = condition.Comparison switch
            {
                Comparison.Set => value != 0,
                Comparison.Unset => value == 0,
                Comparison.Greater => value > condition.Value,
                Comparison.Less => value < condition.Value,
                Comparison.Equal => value == condition.Value,
                _ => value != condition.Value,
            };
            if (!holds)
                return false;
        }
        return true;
    }

    internal void UseTriggers(ControllerLayer.Condition[] conditions)
    {
        foreach (ref readonly var condition in conditions.AsSpan())
        {
            if (controller!.Parameters[condition.Parameter].kind == ParameterKind.Trigger)
                parameters[condition.Parameter] = 0;
        }
    }

    private void Play(string? name, int state, int layer, float? time)
    {
        if (!Find(name, state, ref layer, out var index) || time is null && layers[layer].Current.Hash == state && layers[layer].NextClip is null)
            return;
        layers[layer].Play(index, time ?? 0);
        MarkChanged();
    }

    private void CrossFade(string? name, int state, float length, int layer, float start, bool inSeconds)
    {
        if (!Find(name, state, ref layer, out var index))
            return;
        var whole = layers[layer].LengthOf(index);
        layers[layer].Fade(index, inSeconds ? length : length * whole, inSeconds ? start / whole : start, Binding);
        MarkChanged();
    }

    /// <summary>A state that no layer has is told once, and nothing changes.</summary>
    private bool Find(string? name, int state, ref int layer, out int index)
    {
        RequireAlive();
        index = -1;
        for (var i = Math.Max(0, layer); i < LayerCount && (layer < 0 || i == layer) && index < 0; i++)
        {
            index = layers[i].Layer.Find(state);
            if (index >= 0)
                layer = i;
        }
        if (index < 0 && controller is not null)
            Report("state", name, state);
        return index >= 0;
    }

    /// <param name="text">The name, if the caller has given it so. By number, code also sets what only some controllers have.</param>
    private void SetParameter(int name, float value, string? text = null)
    {
        RequireAlive();
        if (!Prepare())
            return;
        var index = controller!.FindParameter(name);
        if (index >= 0)
            parameters[index] = value;
        else if (text is not null)
            Report("parameter", text, name);
    }

    private void Report(string what, string? name, int number)
    {
        if (reported.Add((controller!.InstanceId, what, number)))
            EngineLog.Warn($"The controller \"{controller.Name}\" of \"{Name}\" has no {what} {(name is null ? number : $"\"{name}\"")}");
    }

    private float GetParameter(int name) => Prepare() && controller!.FindParameter(name) is var index and >= 0 ? parameters[index] : 0;
}
