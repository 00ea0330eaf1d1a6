using System;

namespace Brimhold.Engine;

public enum ParameterKind
{
    Bool,
    Float,
    Int,
    /// <summary>Set until a transition has used it.</summary>
    Trigger,
}

/// <summary>A value that code sets on an animator and transitions look at.</summary>
[Serializable]
public sealed class AnimatorParameter
{
    public string name = "";
    public ParameterKind kind;

    /// <summary>What it is at first; 1 for a set flag.</summary>
    public float value;

    /// <summary>What the name's hash is as a signed number, as code hands it over.</summary>
    public int Hash => Animator.HashOf(name);
}

[Serializable]
public sealed class AnimatorState
{
    public string name = "";

    /// <summary>None leaves the figure as it is by itself.</summary>
    public AnimationClip? clip;

    public float speed = 1;
}

public enum Comparison
{
    /// <summary>The flag or trigger is set.</summary>
    Set,
    Unset,
    Greater,
    Less,
    Equal,
    NotEqual,
}

[Serializable]
public sealed class TransitionCondition
{
    public string parameter = "";
    public Comparison comparison;
    public float value;
}

/// <summary>Leads from one state to another by itself when all its conditions hold.</summary>
[Serializable]
public sealed class AnimatorTransition
{
    /// <summary>Empty: from any state.</summary>
    public string from = "";

    public string to = "";
    public TransitionCondition[] conditions = [];

    /// <summary>The part of the state that must be over, 1 for all of it; below 0 it may end at any moment.</summary>
    public float exitTime = -1;

    /// <summary>How long the fade takes.</summary>
    public float seconds = 0.1f;

    /// <summary>Where the next state begins, as a part of its length.</summary>
    public float offset;
}

/// <summary>States of which one plays. Each further layer covers those before it.</summary>
[Serializable]
public sealed class AnimatorLayer
{
    public string name = "";
    public AnimatorState[] states = [];
    public AnimatorTransition[] transitions = [];

    /// <summary>The state that plays at first; empty is the first one.</summary>
    public string start = "";

    public float weight = 1;

    /// <summary>Paths of the objects that the layer moves, with all below them; none moves all.</summary>
    public string[] mask = [];
}
