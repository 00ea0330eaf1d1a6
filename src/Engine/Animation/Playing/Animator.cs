using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Plays the states of a controller on its object and those below it. Poses are written before the late updates; what is
/// played later in a frame still shows in it. An object that becomes active again begins at the start state, unless <see cref="KeepsState"/>.
/// </summary>
public sealed partial class Animator : Behaviour, IStepped, IShownLate
{
    private static readonly HashSet<(int Controller, string What, int Name)> reported = [];

    [Stored] private AnimatorController? controller;
    [Stored] private float speed = 1;

    private LayerPlayer[] layers = [];
    private float[] parameters = [];
    private RigBinding? binding;
    private bool prepared;
    private bool changed, isListed;
    private int steppedEarly = -1;

    int IStepped.StepSlot { get; set; } = -1;

    /// <summary>Setting one begins at its start state. Without one the figure is as it was before it was animated.</summary>
    public AnimatorController? Controller
    {
        get => controller;
        set
        {
            controller = value;
            Rebind();
        }
    }

    /// <summary>1 is as authored, 0 stands still, below 0 runs backwards.</summary>
    public float Speed
    {
        get => speed;
        set => speed = value;
    }

    /// <summary>An object that becomes active again goes on where it stood, with its parameters.</summary>
    public bool KeepsState
    {
        get;
        set
        {
            field = value;
            if (!value && !destroyed && !GameObject.ActiveInHierarchy)
                prepared = false;
        }
    }

    /// <summary>Whether there is a controller and the component has been active.</summary>
    public bool IsInitialised => !destroyed && birth == BirthState.Created && Prepare();

    public int LayerCount => Prepare() ? layers.Length : 0;

    internal RigBinding Binding => binding ??= new RigBinding(controller!.Rig, GameObject);

    /// <summary>A clip that is played instead of the controller's states.</summary>
    internal ClipGraph? Graph { get; set; }

    /// <summary>The number by which states and parameters are known besides their names.</summary>
    public static int HashOf(string name) => (int)NameHash.Of(name);

    /// <summary>Looks for the animated objects anew and begins at the start states, with parameters as they are at first.</summary>
    public void Rebind()
    {
        binding?.Restore(AnimationSystem.Scratch[0]);
        binding = null;
        prepared = false;
        if (isOn && Prepare())
            MarkChanged();
    }

    /// <summary>Lets that many seconds pass at once and shows the pose. 0 shows what has just been played.</summary>
    public void Advance(float seconds)
    {
        RequireAlive();
        if (!Prepare())
            return;
        AdvanceLayers(seconds * speed);
        Show();
    }

    /// <summary>Takes this frame's step at once: what is written to the figure after that is what is seen in this frame.</summary>
    public void StepEarly()
    {
        if (!isOn || steppedEarly == Time.FrameCount)
            return;
        ((IStepped)this).Step();
        steppedEarly = Time.FrameCount;
        changed = true; // the next step shows its own pose again, also one that stands still
    }

    /// <summary>How much of the layer covers those before it, 0 to 1.</summary>
    public float GetLayerWeight(int layer) => layer < LayerCount ? layers[layer].Weight : 0;

    public void SetLayerWeight(int layer, float weight)
    {
        if (layer >= LayerCount)
            return;
        layers[layer].Weight = Maths.Clamp01(weight);
        MarkChanged();
    }

    public StateInfo GetCurrentState(int layer = 0) => layer < LayerCount ? layers[layer].Current : default;

    /// <summary>The state that is being faded in; its hash is 0 when there is none.</summary>
    public StateInfo GetNextState(int layer = 0) => layer < LayerCount ? layers[layer].Next : default;

    /// <summary>The clips that play on the layer now: one, two during a fade, or none.</summary>
    public AnimationClip[] GetCurrentClips(int layer = 0)
    {
        if (layer >= LayerCount)
            return [];
        return (layers[layer].CurrentClip, layers[layer].NextClip) switch
        {
            ({ } now, { } next) => [now, next],
            ({ } now, null) => [now],
            (null, { } next) => [next],
            _ => [],
        };
    }

    protected internal override void OnSwitchedOn()
    {
        AnimationSystem.Animators.Add(this);
        if (Prepare())
            MarkChanged();
    }

    protected internal override void OnSwitchedOff()
    {
        AnimationSystem.Animators.Remove(this);
        // Only switched off, it goes on later where it stands.
        if (!KeepsState && !GameObject.ActiveInHierarchy)
            prepared = false;
    }

    protected override void OnRelease() => Graph = null;

    void IStepped.Step()
    {
        if (steppedEarly == Time.FrameCount)
            return;
        if (Graph is { } graph)
        {
            graph.Step(Time.DeltaTime * speed);
            return;
        }
        if (!Prepare())
            return;
        if (AdvanceLayers(Time.DeltaTime * speed) || changed)
            Show();
    }

    void IShownLate.ShowLate()
    {
        isListed = false;
        if (changed && isOn && steppedEarly != Time.FrameCount && Graph is null && Prepare())
            Show();
    }

    /// <summary>Writes the pose although nothing has changed: somebody is about to blend with it.</summary>
    internal void ShowAgain()
    {
        if (Prepare())
            Show();
    }

    internal static void Reset() => reported.Clear();

    private bool Prepare()
    {
        if (prepared)
            return layers.Length > 0;
        if (controller is null || controller.IsDestroyed)
        {
            layers = [];
            return false;
        }
        prepared = true;
        parameters = new float[controller.Parameters.Count];
        for (var i = 0; i < parameters.Length; i++)
            parameters[i] = controller.Parameters[i].value;
        layers = Array.ConvertAll(controller.Prepared, l => new LayerPlayer(l, controller.Rig));
        foreach (var layer in layers)
            layer.Start();
        return layers.Length > 0;
    }

    private bool AdvanceLayers(float seconds)
    {
        var moved = false;
        foreach (var layer in layers)
            moved |= layer.Advance(seconds, this);
        return moved;
    }

    private void Show()
    {
        changed = false;
        var pose = AnimationSystem.Scratch[0];
        var bound = Binding;
        bound.StartPose(pose);
        layers[0].Sample(pose, AnimationSystem.Scratch[1], bound);
        for (var i = 1; i < layers.Length; i++)
        {
            var layer = layers[i];
            if (layer.Weight <= 0)
                continue;
            var cover = AnimationSystem.Scratch[1];
            bound.StartPose(cover);
            layer.Sample(cover, AnimationSystem.Scratch[2], bound);
            pose.Cover(cover, layer.Weight, bound.Rig, layer.Mask);
        }
        bound.Write(pose);
    }

    private void MarkChanged()
    {
        changed = true;
        if (!isListed)
            AnimationSystem.Changed.Add(this);
        isListed = true;
    }
}
