using System.Collections.Generic;
using System.Linq;
using Brimhold.Engine;

namespace Quarn.Modular.UI;

/// <summary>
/// An element of the interface that can be initialised, shown and hidden together with the nodes that belong to it.
/// It counts as hidden until the first <see cref="Show"/>, whatever its object is.
/// </summary>
public class UINode : Behaviour
{
    // In the order of adding, which is the order in which they are visited.
    private readonly OrderedDictionary<string, UINode> mChilds = [];
    private bool mIsInit;

    /// <summary>The node that this one belongs to; its object may lie anywhere.</summary>
    public UINode? Parent { get; private set; }

    public virtual bool IsVisible { get; private set; }

    // A hook may add or remove nodes, and those whose objects are gone stay listed.
    private UINode[] Children => [.. mChilds.Values.Where(static child => child)];

    /// <summary>Happens by itself when the object is created. Whoever needs the node earlier may call it any number of times.</summary>
    public void Init()
    {
        if (mIsInit)
            return;
        mIsInit = true;
        OnInit();
        foreach (var child in Children)
            child.Init();
    }

    /// <summary>Hides the node and undoes <see cref="Init"/>. Happens by itself when the component is destroyed.</summary>
    public void Deinit()
    {
        Hide();
        if (!mIsInit)
            return;
        mIsInit = false;
        foreach (var child in Children)
            child.Deinit();
        OnDeinit();
    }

    public virtual void Show()
    {
        Init();
        if (IsVisible)
            return;
        IsVisible = true;
        GameObject.CustomSetActive(true);
        OnShow();
        foreach (var child in Children)
            child.Show();
    }

    public virtual void Hide()
    {
        if (!IsVisible)
            return;
        IsVisible = false;
        foreach (var child in Children)
            child.Hide();
        OnHide();
        GameObject.CustomSetActive(false);
    }

    /// <summary>Tells the node and all that belong to it something that they agree on.</summary>
    public void Intent(object? intent)
    {
        OnIntent(intent);
        foreach (var child in Children)
            child.Intent(intent);
    }

    protected override void Awake() => Init();

    protected override void OnDestroy() => Deinit();

    protected virtual void OnInit()
    {
    }

    protected virtual void OnDeinit()
    {
    }

    protected virtual void OnIntent(object? intent)
    {
    }

    protected virtual void OnShow()
    {
    }

    protected virtual void OnHide()
    {
    }

    /// <summary>Takes the place of an earlier node with that key, which keeps its <see cref="Parent"/>.</summary>
    protected void AddChild(string key, UINode uIBase)
    {
        mChilds[key] = uIBase;
        uIBase.Parent = this;
    }

    protected void RemoveChild(string key)
    {
        if (mChilds.Remove(key, out var child))
            child.Parent = null;
    }
}
