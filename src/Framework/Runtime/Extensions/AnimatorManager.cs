using System;
using System.Collections.Generic;
using System.Globalization;
using Brimhold.Engine;
using Quarn.Runtime;

/// <summary>
/// Lets code hear named moments of an animator's clips. The events are put into the clips, which all animators that play them share;
/// each animator's callbacks hear only its own.
/// </summary>
public class AnimatorManager : TSingleton<AnimatorManager>
{
    private readonly Dictionary<string, AnimatorCallElement> callManager = [];

    /// <param name="pro">Where in the clip, 0 to 1.</param>
    /// <param name="stateName">The name of the only clip that gets the event; empty for every clip of the controller.</param>
    public void AddEvent(Animator animator, string name, float pro, string? stateName)
    {
        var receiver = animator.GameObject.GetComponentEx<AnimatorCall>();
        if (!receiver.HasInstanceID) // that of a copied animator knows nobody yet
            receiver.SetInstanceID(KeyOf(animator));
        foreach (var clip in animator.Controller?.Clips ?? [])
        {
            if ((string.IsNullOrEmpty(stateName) || clip.Name == stateName) && !Array.Exists(clip.Events, e => e.text == name))
                clip.AddEvent(new ClipEvent(pro * clip.Length, nameof(AnimatorCall.CustomCall), name));
        }
    }

    /// <param name="call">Gets the event's name and <paramref name="param"/>. Adding it again moves it to the end.</param>
    /// <param name="param">That of an animator's first callback is given to all of them.</param>
    public void AddListener(Animator animator, Action<string, object?> call, object? param)
    {
        if (!callManager.TryGetValue(KeyOf(animator), out var element))
            callManager[KeyOf(animator)] = element = new AnimatorCallElement { animator = animator, param = param };
        element.onCall -= call;
        element.onCall += call;
    }

    public void RemoveListener(Animator animator, Action<string, object?> call)
    {
        if (callManager.TryGetValue(KeyOf(animator), out var element))
            element.onCall -= call;
    }

    public void RemoveAllListener(Animator animator) => callManager.GetValueOrDefault(KeyOf(animator))?.RemoveAllCall();

    /// <param name="name">The key of the animator.</param>
    public void HandleEvent(string name, string callName) => callManager.GetValueOrDefault(name)?.DoCall(callName);

    public void RemoveHandleEvent(string name)
    {
        if (callManager.Remove(name, out var element))
            element.Clear();
    }

    private static string KeyOf(Animator animator) => animator.GameObject.InstanceId.ToString(CultureInfo.InvariantCulture);

    public class AnimatorCallElement
    {
        public Animator? animator;
        public object? param;
        public Action<string, object?>? onCall;

        /// <summary>An animator that stands still tells nothing.</summary>
        public void DoCall(string name)
        {
            if (animator is { IsDestroyed: false, Speed: > 0 })
                onCall?.Invoke(name, param);
        }

        public void RemoveAllCall() => onCall = null;

        public void Clear()
        {
            animator = null;
            param = null;
            onCall = null;
        }
    }
}

/// <summary>Receives the events of the animator on the same object.</summary>
public class AnimatorCall : Behaviour
{
    private string instanceID = "";

    public bool HasInstanceID => instanceID.Length > 0;

    public void SetInstanceID(string id) => instanceID = id;

    public void CustomCall(string name) => AnimatorManager.Instance.HandleEvent(instanceID, name);

    protected override void OnDestroy() => AnimatorManager.Instance.RemoveHandleEvent(instanceID);
}
