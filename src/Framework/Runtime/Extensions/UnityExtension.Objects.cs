using System;
using System.Collections.Generic;
using Brimhold.Engine;

/// <summary>
/// Shorthands on the engine's objects for code and scripts. Where the first argument may be null, an absent or destroyed object is passed over.
/// Scripts use the forms that take and give single numbers.
/// </summary>
public static partial class UnityExtension
{
    // The scales of the objects that are hidden by scale, by instance id.
    private static readonly Dictionary<int, Vector3> ms_ActiveBackup = new(256);

    public static void CustomSetActive(this GameObject? gameobject, bool active)
    {
        if (gameobject && gameobject.ActiveSelf != active)
            gameobject.SetActive(active);
    }

    public static void CustomSetActive(this Transform? transform, bool active)
    {
        if (transform)
            transform.GameObject.CustomSetActive(active);
    }

    /// <summary>Hides the object by a scale of zero, so that it goes on running, and shows it with its old scale and active.</summary>
    public static void CustomSetVisible(this GameObject? gameobject, bool active)
    {
        if (!gameobject)
            return;
        var transform = gameobject.Transform;
        if (!active)
        {
            var scale = transform.LocalScale;
            ms_ActiveBackup.TryAdd(gameobject.InstanceId, scale == Vector3.Zero ? Vector3.One : scale);
            transform.LocalScale = Vector3.Zero;
            return;
        }
        gameobject.RestoreScale();
        gameobject.CustomSetActive(true);
    }

    /// <summary>Gives an object that is hidden by its scale the old one back. Whether it is active stays.</summary>
    public static void RestoreScale(this GameObject? gameobject)
    {
        if (gameobject && ms_ActiveBackup.Remove(gameobject.InstanceId, out var saved))
            gameobject.Transform.LocalScale = saved;
    }

    /// <inheritdoc cref="CustomSetVisible(GameObject?, bool)"/>
    public static void CustomSetVisible(this Transform? transform, bool active)
    {
        if (transform)
            transform.GameObject.CustomSetVisible(active);
    }

    /// <summary>Owners of hidden objects call it when they destroy them.</summary>
    public static void RemoveVisibleBackup(this GameObject? gameobject)
    {
        if (gameobject is not null)
            ms_ActiveBackup.Remove(gameobject.InstanceId);
    }

    /// <summary>Active and not hidden by scale, whatever its parents are.</summary>
    public static bool IsCustomActiveSelf(this GameObject gameObject) =>
        gameObject.ActiveSelf && gameObject.Transform.LocalScale != Vector3.Zero;

    public static void SetActiveByScale(this GameObject? gameObject, bool isActive)
    {
        if (gameObject)
            gameObject.Transform.LocalScale = isActive ? Vector3.One : Vector3.Zero;
    }

    public static void SetActiveByScale(this Component? component, bool isActive)
    {
        if (component)
            component.GameObject.SetActiveByScale(isActive);
    }

    public static bool IsNull(this EngineObject? o) => o == null;

    public static void DontDestroyOnLoad(this GameObject gameObject) => SceneManager.KeepAcrossScenes(gameObject);

    /// <param name="t">Seconds to wait, unless it is to happen at once.</param>
    public static void DestroyEx(this EngineObject? obj, float t = 0, bool immediate = false)
    {
        if (immediate)
            EngineObject.DestroyNow(obj);
        else
            EngineObject.Destroy(obj, t);
    }

    /// <summary>An active copy with the template's own name, under the parent or at the root. It is seen also when the template is hidden by scale.</summary>
    public static GameObject? InstantiateEx(this GameObject? template, GameObject? parent)
    {
        if (!template)
            return null;
        var copy = EngineObject.Copy(template, parent ? parent.Transform : null);
        // Nobody could show it, since only the template's own scale is kept.
        if (ms_ActiveBackup.TryGetValue(template.InstanceId, out var scale))
            copy.Transform.LocalScale = scale;
        template.Transform.PassOnHidden(copy.Transform);
        copy.Name = template.Name;
        copy.CustomSetActive(true);
        return copy;
    }

    /// <summary>Keeps for the copy the scales of what is hidden below its template, so that it can be shown there, too.</summary>
    internal static void PassOnHidden(this Transform template, Transform copy)
    {
        if (ms_ActiveBackup.Count == 0)
            return;
        // The copy's own components may have added or removed something by now.
        for (var i = Math.Min(template.ChildCount, copy.ChildCount) - 1; i >= 0; i--)
        {
            var (from, to) = (template.GetChild(i), copy.GetChild(i));
            if (from.Name != to.Name)
                continue;
            if (to.LocalScale == Vector3.Zero && ms_ActiveBackup.TryGetValue(from.GameObject.InstanceId, out var scale))
                ms_ActiveBackup.TryAdd(to.GameObject.InstanceId, scale);
            from.PassOnHidden(to);
        }
    }

    /// <summary>Puts the child at its new parent's origin; an element of the UI keeps its layout instead.</summary>
    public static void SetParentEX(this Transform? child, Transform? parent)
    {
        if (!child || !parent)
            return;
        if (child is RectTransform rectTran)
        {
            rectTran.SetParentEX(parent);
            return;
        }
        child.SetParent(parent);
        child.Reset();
    }

    /// <summary>Moves an element of the UI under another parent with its layout as it was.</summary>
    public static void SetParentEX(this RectTransform? rectTran, Transform? parent)
    {
        if (!rectTran || !parent)
            return;
        var (position, scale, anchored) = (rectTran.LocalPosition, rectTran.LocalScale, rectTran.AnchoredPosition);
        var (anchorMin, anchorMax, pivot) = (rectTran.AnchorMin, rectTran.AnchorMax, rectTran.Pivot);
        var (offsetMax, offsetMin, size) = (rectTran.OffsetMax, rectTran.OffsetMin, rectTran.SizeDelta);
        rectTran.SetParent(parent, false);
        // These are views of one state, so the order decides: the last ones win.
        rectTran.LocalScale = scale;
        rectTran.AnchorMin = anchorMin;
        rectTran.AnchorMax = anchorMax;
        rectTran.Pivot = pivot;
        rectTran.OffsetMax = offsetMax;
        rectTran.OffsetMin = offsetMin;
        rectTran.SizeDelta = size;
        rectTran.LocalPosition = position;
        rectTran.AnchoredPosition = anchored;
    }

    /// <summary>Takes the object from its parent and puts it at the origin.</summary>
    public static void Reset(this GameObject gameobject)
    {
        gameobject.Transform.SetParent(null);
        gameobject.Transform.Reset();
    }

    /// <summary>Puts the object at its parent's origin.</summary>
    public static void Reset(this Transform transform)
    {
        transform.LocalScale = Vector3.One;
        transform.LocalPosition = Vector3.Zero;
        transform.LocalRotation = Quaternion.Identity;
    }

    /// <param name="name">May be a path.</param>
    public static Transform? Find(this GameObject gameObject, string name) => gameObject.Transform.Find(name);

    /// <summary>The object itself or the first active one below it, depth first.</summary>
    public static Transform? GetNodeFromChildrenByName(this Transform transform, string name)
    {
        if (!transform.GameObject.ActiveInHierarchy)
            return null;
        if (transform.Name == name)
            return transform;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            if (transform.GetChild(i).GetNodeFromChildrenByName(name) is { } found)
                return found;
        }
        return null;
    }

    /// <returns>For example "/Root/Panel/Icon".</returns>
    public static string GetPath(this Transform current) => $"{current.Parent?.GetPath()}/{current.Name}";

    public static void SetLayerRecursively(this GameObject go, int layer)
    {
        go.Layer = layer;
        for (var i = 0; i < go.Transform.ChildCount; i++)
            go.Transform.GetChild(i).GameObject.SetLayerRecursively(layer);
    }

    /// <summary>The object's component of that kind, which it gets when it has none.</summary>
    public static T GetComponentEx<T>(this GameObject gameobject) where T : Component => gameobject.GetComponent<T>() ?? gameobject.AddComponent<T>();

    /// <summary>The components below the object, without its own first one.</summary>
    public static T[] GetComponentsInRealChildren<T>(this GameObject go, bool includeInactive = false) where T : Component =>
        WithoutOwn(go, go.GetComponentsInChildren<T>(includeInactive));

    /// <summary>The components above the object, without its own first one.</summary>
    public static T[] GetComponentsInRealParent<T>(this GameObject go, bool includeInactive = false) where T : Component =>
        WithoutOwn(go, go.GetComponentsInParent<T>(includeInactive));

    public static Canvas GetCanvasOrAdd(this GameObject obj)
    {
        var canvas = obj.GetComponentEx<Canvas>();
        obj.GetComponentEx<GraphicRaycaster>();
        return canvas;
    }

    private static T[] WithoutOwn<T>(GameObject go, T[] found) where T : Component =>
        found.Length > 0 && found[0].GameObject == go ? found[1..] : found;
}
