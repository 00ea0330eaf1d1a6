using System;
using System.Collections.Generic;

namespace Brimhold.Engine;

/// <summary>What one collider has been found to touch.</summary>
internal sealed class ContactList
{
    public readonly List<AnyCollider> Touched = [];
    public int Step;
}

/// <summary>
/// Compares what colliders touch with what they touched in the last step, and tells the behaviours beside them. Only colliders
/// with such a behaviour are looked at.
/// </summary>
internal static class Contacts
{
    private readonly record struct News(AnyCollider Collider, AnyCollider Other, bool HasLeft);

    private static readonly List<News> news = [];
    private static readonly List<AnyCollider> near = [];
    private static int step, mark;
    private static bool updating;

    public static void Update()
    {
        // A hook that steps the physics itself is in the middle of a step.
        if (updating)
            return;
        updating = true;
        var listeners = HookLists.Contacts;
        listeners.Compact();
        step++;
        for (var i = 0; i < listeners.Count; i++)
        {
            var owner = listeners.Items[i]!.GameObject;
            for (var c = 0; c < owner.ComponentCount; c++)
            {
                if (owner.ComponentAt(c) is AnyCollider { isOn: true } collider)
                    Compare(collider);
            }
        }
        // Told at the end, since a hook may move, add and destroy colliders.
        foreach (var item in news)
            Tell(item);
        news.Clear();
        updating = false;
    }

    private static void Compare(AnyCollider collider)
    {
        var contacts = collider.contacts ??= new ContactList();
        if (contacts.Step == step)
            return;      // by another behaviour beside it
        contacts.Step = step;

        int before = ++mark, now = ++mark;
        foreach (var other in contacts.Touched)
            other.contactMark = before;
        near.Clear();
        var search = new Search(collider, near);
        var bounds = collider.Bounds;
        collider.Set.Tree.Overlap(bounds.Min, bounds.Max, ref search);
        foreach (var other in near)
        {
            if (other.contactMark != before)
                news.Add(new News(collider, other, false));
            other.contactMark = now;
        }
        foreach (var other in contacts.Touched)
        {
            if (other.contactMark == before)
                news.Add(new News(collider, other, true));
        }
        contacts.Touched.Clear();
        contacts.Touched.AddRange(near);
    }

    private static void Tell(News item)
    {
        var isVolume = item.Collider.IsTrigger || item.Other.IsTrigger;
        if (item.HasLeft && !isVolume)
            return;
        var owner = item.Collider.GameObject;
        // Each of the hooks in space is followed by its twin in the plane three bits on.
        var hook = !isVolume ? Hook.OnCollisionBegan : item.HasLeft ? Hook.OnVolumeLeft : Hook.OnVolumeEntered;
        if (item.Other is Collider2D)
            hook = (Hook)((int)hook << 3);
        for (var i = 0; i < owner.ComponentCount && item.Collider.isOn; i++)
        {
            if (owner.ComponentAt(i) is not Behaviour { isOn: true } behaviour || !behaviour.classInfo.Has(hook))
                continue;
            try
            {
                Call(behaviour, hook, item.Other);
            }
            catch (Exception e)
            {
                LifeCycle.Failed(e, behaviour, hook.ToString());
            }
        }
    }

    private static void Call(Behaviour behaviour, Hook hook, AnyCollider other)
    {
        switch (hook)
        {
            case Hook.OnVolumeEntered: behaviour.OnVolumeEntered((Collider)other); break;
            case Hook.OnVolumeLeft: behaviour.OnVolumeLeft((Collider)other); break;
            case Hook.OnCollisionBegan: behaviour.OnCollisionBegan((Collider)other); break;
            case Hook.OnVolumeEntered2D: behaviour.OnVolumeEntered2D((Collider2D)other); break;
            case Hook.OnVolumeLeft2D: behaviour.OnVolumeLeft2D((Collider2D)other); break;
            case Hook.OnCollisionBegan2D: behaviour.OnCollisionBegan2D((Collider2D)other); break;
        }
    }

    private readonly struct Search(AnyCollider collider, List<AnyCollider> found) : IBoxVisitor<AnyCollider>
    {
        public void Visit(AnyCollider other, ref float reach)
        {
            if (other.GameObject != collider.GameObject && collider.Touches(other))
                found.Add(other);
        }
    }
}
