using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>Makes an object of a scene the actor of every cutscene group that names its number.</summary>
public class CutsceneObjectBinder : Behaviour
{
    /// <summary>0 binds nothing.</summary>
    public int bindId;

    /// <summary>Found on the object or below it when it is left empty.</summary>
    public Animator? pAnimator;

    /// <summary>The one that camera clips of the object's group move.</summary>
    public Camera? pCamera;

    private Transform? m_pTransform;

    public int GetBindID() => bindId;

    public void SetBindID(int id)
    {
        if (id == bindId)
            return;
        ObjectBinderUtils.UnBindObject(this);
        bindId = id;
        ObjectBinderUtils.BindObject(this);
    }

    /// <summary>A model may have come below the object since it was created.</summary>
    public Animator? GetAnimator()
    {
        if (!pAnimator)
            pAnimator = GetComponent<Animator>() ?? GetComponentInChildren<Animator>(true);
        return pAnimator;
    }

    public Transform? GetTransform() => m_pTransform;

    public Camera? GetCamera() => pCamera;

    protected override void Awake()
    {
        m_pTransform = Transform;
        GetAnimator();
        ObjectBinderUtils.BindObject(this);
    }

    protected override void OnDestroy() => ObjectBinderUtils.UnBindObject(this);
}

/// <summary>The object of a binder. It outlives the binder, and then has nothing.</summary>
public sealed class BinderUnityObject(CutsceneObjectBinder? binder) : ICutsceneObject, IEquatable<BinderUnityObject>
{
    private readonly CutsceneObjectBinder? m_pBinder = binder;

    public bool IsValid() => m_pBinder;

    public GameObject? GetUniyObject() => IsValid() ? m_pBinder!.GameObject : null;

    public Transform? GetUniyTransform() => IsValid() ? m_pBinder!.GetTransform() : null;

    public Animator? GetAnimator() => IsValid() ? m_pBinder!.GetAnimator() : null;

    public Camera? GetCamera() => IsValid() ? m_pBinder!.GetCamera() : null;

    /// <summary>Leaves everything to the transform.</summary>
    public bool SetParameter(EParamType type, CutsceneParam paramData) => false;

    /// <inheritdoc cref="SetParameter"/>
    public bool GetParameter(EParamType type, ref CutsceneParam paramData) => false;

    /// <summary>The scene owns it.</summary>
    public void Destroy()
    {
    }

    internal bool StandsFor(CutsceneObjectBinder binder) => ReferenceEquals(m_pBinder, binder);

    public bool Equals(BinderUnityObject? other) => other is not null && ReferenceEquals(m_pBinder, other.m_pBinder);

    public override bool Equals(object? other) => Equals(other as BinderUnityObject);

    public override int GetHashCode() => m_pBinder?.InstanceId ?? 0;
}

/// <summary>The binders of all scenes, by their numbers. Of two with one number the later one counts.</summary>
public static class ObjectBinderUtils
{
    private static readonly Dictionary<int, BinderUnityObject> ms_Binders = new(8);
    private static readonly BinderUnityObject nobody = new(null);

    /// <summary>The number, the object, and whether it has come (or gone).</summary>
    public static event Action<int, BinderUnityObject, bool>? OnBinderCutsceneObject;

    public static void BindObject(CutsceneObjectBinder binder)
    {
        if (binder.bindId == 0)
            return;
        var bound = new BinderUnityObject(binder);
        ms_Binders[binder.bindId] = bound;
        OnBinderCutsceneObject?.Invoke(binder.bindId, bound, true);
    }

    public static void UnBindObject(CutsceneObjectBinder binder)
    {
        if (!ms_Binders.TryGetValue(binder.bindId, out var bound) || !bound.StandsFor(binder))
            return;
        ms_Binders.Remove(binder.bindId);
        OnBinderCutsceneObject?.Invoke(binder.bindId, bound, false);
    }

    /// <returns>An object that isn't valid for an unknown number.</returns>
    public static BinderUnityObject GetBinder(int bindId) => ms_Binders.GetValueOrDefault(bindId, nobody);
}
