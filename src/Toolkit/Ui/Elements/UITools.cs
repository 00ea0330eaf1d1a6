using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Ui;

/// <summary>Shorthands for building screens from templates and finding their parts.</summary>
public static partial class UITools
{
    /// <summary>Puts a copy of the template under the parent, with the parent's layer and in its own size.</summary>
    public static GameObject? AddChild(Transform? parent, GameObject? template)
    {
        if (!template)
            return null;
        var child = EngineObject.Copy(template, parent ? parent : null);
        template.Transform.PassOnHidden(child.Transform);
        if (parent)
        {
            child.Layer = parent.GameObject.Layer;
            child.Transform.LocalScale = Vector3.One;
        }
        return child;
    }

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    public static GameObject? AddChild(Transform? parent, UIWrapper? template) => AddChild(parent, template ? template.GameObject : null);

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    public static GameObject? AddChild(GameObject? parent, GameObject? template) => AddChild(parent ? parent.Transform : null, template);

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    public static GameObject? AddChild(GameObject? parent, UIWrapper? template) => AddChild(parent ? parent.Transform : null, template);

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    public static GameObject? AddChild(UIWrapper? parent, GameObject? template) => AddChild(parent ? parent.Transform : null, template);

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    public static GameObject? AddChild(UIWrapper? parent, UIWrapper? template) => AddChild(parent ? parent.Transform : null, template);

    /// <summary>An empty element; null without a parent.</summary>
    public static GameObject? NewUGUIGo(Transform? parent, string name)
    {
        if (!parent)
            return null;
        var made = new GameObject(name, typeof(RectTransform));
        made.Transform.SetParent(parent, false);
        return made;
    }

    /// <inheritdoc cref="AddChild(Transform, GameObject)"/>
    /// <returns>The copy's component of that class.</returns>
    public static T? AddChild<T>(Transform? parent, GameObject? template) where T : Component => AddChild(parent, template)?.GetComponent<T>();

    /// <summary>Several copies in one go.</summary>
    /// <param name="isShow">Not used.</param>
    /// <returns>null without a parent or template.</returns>
    public static List<T?>? AddChilds<T>(Transform? parent, GameObject? template, int nums, bool isShow) where T : Component
    {
        if (!parent || !template)
            return null;
        var made = new List<T?>(Math.Max(0, nums));
        for (var i = 0; i < nums; i++)
            made.Add(AddChild<T>(parent, template));
        return made;
    }

    public static void ActiveChildren(Transform? transform, bool active)
    {
        for (var i = 0; transform && i < transform.ChildCount; i++)
            transform.GetChild(i).GameObject.SetActive(active);
    }

    /// <param name="immediate">The children have left when the call returns; otherwise they stay for a tenth of a second.</param>
    public static void DestroyChildren(Transform? transform, bool immediate)
    {
        if (!transform)
            return;
        for (var i = 0; i < transform.ChildCount; i++)
        {
            var child = transform.GetChild(i).GameObject;
            if (immediate)
                child.SetActive(false);
            EngineObject.Destroy(child, immediate ? 0 : 0.1f);
        }
        if (immediate)
            transform.DetachChildren();
    }

    /// <summary>The object itself or the first one below it with that name, depth first.</summary>
    public static Transform? FindTransform(Transform? parent, string name)
    {
        if (!parent)
            return null;
        if (parent.Name == name)
            return parent;
        for (var i = 0; i < parent.ChildCount; i++)
        {
            if (FindTransform(parent.GetChild(i), name) is { } found)
                return found;
        }
        return null;
    }

    /// <param name="path">Names below the object, with slashes.</param>
    public static Transform? FindTransform(string path, GameObject gameObject) => gameObject.Transform.Find(path);

    /// <inheritdoc cref="FindTransform(string, GameObject)"/>
    public static T? FindComponent<T>(string path, GameObject gameObject) where T : Component
    {
        if (gameObject && FindTransform(path, gameObject) is { } found)
            return found.GetComponent<T>();
        Log.Error("path:{0} is not find!,please check path", path);
        return null;
    }

    /// <param name="subnode">A name or path below the transform.</param>
    public static T? GetChildCompoentByName<T>(Transform? transform, string subnode) where T : Component =>
        transform ? transform.Find(subnode)?.GetComponent<T>() : null;
}
