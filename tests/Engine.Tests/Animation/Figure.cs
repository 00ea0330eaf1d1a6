using System;
using System.Collections.Generic;
using System.Linq;

namespace Brimhold.Engine.Tests.Animation;

/// <summary>A small tree of objects with clips that move it in easily read ways.</summary>
internal static class Figure
{
    public static GameObject Create(params string[] paths)
    {
        var root = new GameObject("Figure");
        foreach (var path in paths)
        {
            var cut = path.LastIndexOf('/');
            var child = new GameObject(path[(cut + 1)..]);
            child.Transform.SetParent(cut < 0 ? root.Transform : root.Transform.Find(path[..cut]), false);
        }
        return root;
    }

    /// <summary>Moves one object along x, evenly from one place to another.</summary>
    public static ClipTrack Slide(string path, float from, float to, float seconds = 1) =>
        new() { path = path, member = "localPosition", x = Curve.Linear(0, from, seconds, to) };

    public static AnimationClip Clip(string name, bool loop, params ClipTrack[] tracks) => new(name, 0, loop, tracks);

    public static AnimatorState State(string name, AnimationClip? clip) => new() { name = name, clip = clip };

    /// <summary>A controller with a state for each clip, named like it.</summary>
    public static AnimatorController Controller(AnimatorTransition[] ways, AnimatorParameter[] parameters, params AnimationClip[] clips) =>
        new("Moves", [new AnimatorLayer { states = [.. clips.Select(c => State(c.Name, c))], transitions = ways }], parameters);

    public static Animator Animate(GameObject figure, AnimatorController controller)
    {
        var animator = figure.AddComponent<Animator>();
        animator.Controller = controller;
        return animator;
    }
}

/// <summary>Notes what clips and timelines call.</summary>
internal sealed class Hearer : Behaviour
{
    public List<string> Heard { get; } = [];

    public Action<string>? OnCall { get; set; }

    public void Plain() => Note("Plain");

    public void Say(string text) => Note($"Say {text}");

    public void Count(int number) => Note($"Count {number}");

    public void Grow(float amount) => Note($"Grow {amount}");

    private void Note(string call)
    {
        Heard.Add(call);
        OnCall?.Invoke(call);
    }
}
