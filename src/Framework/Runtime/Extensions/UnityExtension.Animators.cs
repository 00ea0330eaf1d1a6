using System;
using Brimhold.Engine;

public static partial class UnityExtension
{
    /// <summary>Shows one moment of a state and stands still.</summary>
    public static void Stop(this Animator? animator, string name, float normalizedTime, int layout)
    {
        if (!animator || !animator.HasState(layout, name))
            return;
        animator.Play(name, layout, normalizedTime);
        animator.Speed = 0;
    }

    /// <summary>Shows one moment of the first layer's present state and stands still.</summary>
    public static void Stop(this Animator? animator, float normalizedTime, int layout)
    {
        if (!animator)
            return;
        animator.Play(animator.GetCurrentState().Hash, layout, normalizedTime);
        animator.Speed = 0;
    }

    /// <inheritdoc cref="AnimatorManager.AddListener"/>
    public static void AddCall(this Animator animator, Action<string, object?> action, object? param) =>
        AnimatorManager.Instance.AddListener(animator, action, param);

    /// <param name="param">Not used.</param>
    public static void RemoveCall(this Animator animator, Action<string, object?> action, object? param) =>
        AnimatorManager.Instance.RemoveListener(animator, action);

    /// <inheritdoc cref="AnimatorManager.AddEvent"/>
    public static void AddEvent(this Animator animator, string name, float pro, string? stateName) =>
        AnimatorManager.Instance.AddEvent(animator, name, pro, stateName);
}
