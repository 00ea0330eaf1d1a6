using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>
/// Brings objects to life, switches them on and off and ends them, parents before children.
/// Every step looks at the state anew, because a hook may switch off or destroy what comes after it.
/// </summary>
internal static class LifeCycle
{
    private static readonly List<(EngineObject Target, double Due)> pending = [];

    /// <summary>Trees whose hooks come next: the roots of a scene, and what a hook has taken elsewhere before its turn.</summary>
    private static readonly List<GameObject> waiting = [];

    /// <summary>How many have come below an object whose own last hooks had run.</summary>
    private static int latecomers;

    /// <summary>Gives an unborn tree its place in the scene and runs the created and enabled hooks of all that is active.</summary>
    public static void Bring(GameObject root)
    {
        if (root.transform.parent is null && root.rootScene is null)
            SceneManager.Active.AddRoot(root);
        MarkBorn(root);
        ActiveChanged(root);
    }

    /// <summary>Brings the roots of a scene to life. All are active before the first hook runs, which may look for any of them.</summary>
    public static void BringAll(List<GameObject> roots)
    {
        foreach (var root in roots)
        {
            MarkBorn(root);
            SetFlags(root, true);
        }
        var first = waiting.Count;
        waiting.AddRange(roots);
        RefreshWaiting(first);
    }

    /// <summary>The object's own flag or that of one above it has changed.</summary>
    public static void ActiveChanged(GameObject root)
    {
        if (!root.born)
            return;
        var above = root.transform.parent;
        SetFlags(root, above is null || above.GameObject.activeInHierarchy);
        Switch(root);
    }

    public static void ParentChanged(GameObject root)
    {
        if (!root.born)
            return;
        var above = root.transform.parent;
        // A hook has taken it out of an object that is just ending, as pools do: it lives on.
        if (root.ending && above is not { GameObject.ending: true })
            MarkEnding(root, false);
        // Too late for one whose own last hooks have run: a pool that has taken it back sees null after this frame.
        if (root.transform.birth == BirthState.Ended)
        {
            DestroyLater(root, 0);
            return;
        }
        if (root.activeInHierarchy != (root.activeSelf && (above is null || above.GameObject.activeInHierarchy)))
            ActiveChanged(root);
        else if (IsWaiting(root.transform))
            waiting.Add(root);
        if (above is { birth: BirthState.Ended })
            latecomers++;
        TellParentChanged(root);
    }

    /// <summary>Creates, switches on or switches off, whatever the component's state now asks for.</summary>
    public static void Refresh(Component component)
    {
        var owner = component.GameObject;
        if (!owner.born || component.destroyed)
            return;
        if (component.birth == BirthState.Unborn && owner.activeInHierarchy)
        {
            component.birth = BirthState.Creating;
            component.RunCreated();
            if (component.birth == BirthState.Creating)
                component.birth = BirthState.Created;
        }
        if (component.birth != BirthState.Created)
            return;
        var wanted = component.WantsOn && owner.activeInHierarchy;
        if (wanted == component.isOn)
            return;
        if (wanted)
            component.SwitchOn();
        else
            component.SwitchOff();
    }

    public static void DestroyLater(EngineObject target, float delay)
    {
        pending.Add((target, delay > 0 ? Time.GameTime + delay : double.NegativeInfinity));
    }

    /// <summary>Ends what is due. Objects whose hooks ask for another end now go in the same pass.</summary>
    public static void RunPendingDestroys()
    {
        var kept = 0;
        for (var i = 0; i < pending.Count; i++)
        {
            var entry = pending[i];
            if (entry.Due > Time.GameTime)
                pending[kept++] = entry;
            else
                EngineObject.DestroyNow(entry.Target);
        }
        pending.RemoveRange(kept, pending.Count - kept);
    }

    public static void End(GameObject root)
    {
        if (!root.born)
        {
            MarkDestroyed(root);
            root.transform.Detach();
            return;
        }
        MarkEnding(root, true);
        SetFlags(root, false);
        Switch(root);
        int before;
        do
        {
            before = latecomers;
            RunDestroyed(root);
        }
        while (latecomers != before); // as when a screen gives its rows back to a pool that ends with it
        root.transform.Detach();
        MarkDestroyed(root);
    }

    public static void End(Component component)
    {
        if (component.birth == BirthState.Ended)
            return;
        var created = component.birth == BirthState.Created || component.birth == BirthState.Creating;
        component.birth = BirthState.Ended;
        if (component.isOn)
            component.SwitchOff();
        if (created)
            component.RunDestroyed();
    }

    public static void Failed(Exception e, Component component, string hook) =>
        EngineLog.Exception(e, $"{component.GetType().Name}.{hook} of \"{component.Name}\"");

    public static void Reset()
    {
        pending.Clear();
        waiting.Clear();
    }

    private static void MarkBorn(GameObject at)
    {
        at.born = true;
        for (var i = 0; i < at.transform.ChildCount; i++)
            MarkBorn(at.transform.GetChild(i).GameObject);
    }

    private static void SetFlags(GameObject at, bool parentActive)
    {
        var active = parentActive && at.activeSelf;
        if (at.activeInHierarchy == active)
            return;
        at.activeInHierarchy = active;
        for (var i = 0; i < at.transform.ChildCount; i++)
            SetFlags(at.transform.GetChild(i).GameObject, active);
    }

    /// <summary>Runs the hooks that the flags of a whole tree now ask for.</summary>
    private static void Switch(GameObject root)
    {
        var first = waiting.Count;
        RefreshTree(root);
        RefreshWaiting(first);
    }

    /// <summary>Also those that join meanwhile. What hangs below another one that waits gets its turn with that.</summary>
    private static void RefreshWaiting(int first)
    {
        for (var i = first; i < waiting.Count; i++)
        {
            if (waiting[i].transform.parent is not { } above || !IsWaiting(above))
                RefreshTree(waiting[i]);
        }
        waiting.RemoveRange(first, waiting.Count - first);
    }

    /// <summary>The object's flag has been set and its hooks are still to come: the transform is the first of all components.</summary>
    private static bool IsWaiting(Transform at) => at.isOn != at.GameObject.activeInHierarchy;

    // Hooks may remove or move what is being walked. The walk then begins again, and passes over what is done already.
    private static void RefreshTree(GameObject at)
    {
        for (var i = 0; i < at.ComponentCount; i++)
        {
            var component = at.ComponentAt(i);
            Refresh(component);
            if (!at.HasAt(i, component))
                i = -1;
        }
        ForChildren(at.transform, RefreshTree);
    }

    private static void ForChildren(Transform at, Action<GameObject> step)
    {
        Transform? before = null;
        for (var i = 0; i < at.ChildCount; i++)
        {
            var (child, count) = (at.GetChild(i), at.ChildCount);
            step(child.GameObject);
            if (at.HasAt(i, child))
            {
                before = child;
                continue;
            }
            // Mostly it has just left, as for a pool. Beginning again for each of thousands would take forever.
            var hasJustLeft = !ReferenceEquals(child.parent, at) && at.ChildCount == count - 1 && (i == 0 || at.HasAt(i - 1, before!));
            i = hasJustLeft ? i - 1 : -1;
        }
    }

    private static void TellParentChanged(GameObject at)
    {
        for (var i = 0; i < at.ComponentCount; i++)
        {
            if (at.ComponentAt(i) is not Behaviour { birth: BirthState.Created } behaviour || !behaviour.classInfo.Has(Hook.OnParentChanged))
                continue;
            try
            {
                behaviour.OnParentChanged();
            }
            catch (Exception e)
            {
                Failed(e, behaviour, nameof(Behaviour.OnParentChanged));
            }
        }
        for (var i = 0; i < at.transform.ChildCount; i++)
            TellParentChanged(at.transform.GetChild(i).GameObject);
    }

    private static void MarkEnding(GameObject at, bool ending)
    {
        at.ending = ending;
        for (var i = 0; i < at.transform.ChildCount; i++)
            MarkEnding(at.transform.GetChild(i).GameObject, ending);
    }

    private static void RunDestroyed(GameObject at)
    {
        for (var i = 0; i < at.ComponentCount; i++)
            End(at.ComponentAt(i));
        ForChildren(at.transform, RunDestroyed);
    }

    private static void MarkDestroyed(GameObject at)
    {
        for (var i = 0; i < at.transform.ChildCount; i++)
            MarkDestroyed(at.transform.GetChild(i).GameObject);
        at.MarkDestroyed();
    }
}
