/*
 * Keeps behaviours in one ordered list per hook, so that a pass visits only those that have the
 * hook. Add first queues a behaviour in the starting list; RunStart marks it as started and calls
 * Add again, which then enters it for its per-frame hooks. A behaviour stores its own index for
 * each list, so Remove can blank the entry without a search or a shift. The passes walk by index,
 * log what a hook throws and go on, and close the holes only at the end. RunForAll uses no list
 * and searches the objects instead.
 */
using System;

namespace Brimhold.Engine;

/// <summary>The behaviours that get each per-frame hook, in the order in which they were switched on.</summary>
internal static class HookLists
{
    /// <summary>
    /// Each list needs a slot field of its own: two lists sharing one would overwrite each other's
    /// indexes.
    /// </summary>
    private static readonly HookList starting = new(static b => b.startSlot, static (b, slot) => b.startSlot = slot);
    private static readonly HookList fixedUpdates = new(static b => b.fixedSlot, static (b, slot) => b.fixedSlot = slot);
    private static readonly HookList updates = new(static b => b.updateSlot, static (b, slot) => b.updateSlot = slot);
    private static readonly HookList lateUpdates = new(static b => b.lateSlot, static (b, slot) => b.lateSlot = slot);
    private static readonly HookList cameraRendered = new(static b => b.cameraSlot, static (b, slot) => b.cameraSlot = slot);

    /// <summary>Those that want to know what the colliders on their objects touch.</summary>
    public static readonly HookList Contacts = new(static b => b.contactSlot, static (b, slot) => b.contactSlot = slot);

    public static void Add(Behaviour behaviour)
    {
        // These two don't wait for the start, so OnCameraRendered can reach a behaviour before its
        // Start has run.
        if (behaviour.classInfo.Has(Hook.OnCameraRendered))
            cameraRendered.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.Contact))
            Contacts.Add(behaviour);
        if (!behaviour.started)
        {
            // With neither a Start nor a per-frame hook there is nothing to wait for, so it counts
            // as started at once.
            if (behaviour.classInfo.Has(Hook.Start | Hook.PerFrame))
                starting.Add(behaviour);
            else
                behaviour.started = true;
            return;
        }
        if (behaviour.classInfo.Has(Hook.FixedUpdate))
            fixedUpdates.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.Update))
            updates.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.LateUpdate))
            lateUpdates.Add(behaviour);
    }

    /// <summary>
    /// Lists that don't hold the behaviour ignore the call. The started flag stays set, so
    /// switching on again runs no second Start.
    /// </summary>
    public static void Remove(Behaviour behaviour)
    {
        starting.Remove(behaviour);
        fixedUpdates.Remove(behaviour);
        updates.Remove(behaviour);
        lateUpdates.Remove(behaviour);
        cameraRendered.Remove(behaviour);
        Contacts.Remove(behaviour);
    }

    /// <summary>Also starts what is added by another's started hook.</summary>
    public static void RunStart()
    {
        for (var i = 0; i < starting.Count; i++)
        {
            if (starting.Items[i] is not { } behaviour)
                continue;
            // Leaving the list and setting the flag come before the hook, so a Start that throws,
            // or that switches its behaviour off and on, can't queue it a second time.
            starting.Remove(behaviour);
            behaviour.started = true;
            if (behaviour.classInfo.Has(Hook.Start))
            {
                try
                {
                    behaviour.Start();
                }
                catch (Exception e)
                {
                    LifeCycle.Failed(e, behaviour, nameof(Behaviour.Start));
                }
            }
            // Start may have switched its behaviour off, or off and on again, in which case Add
            // has already entered it.
            if (behaviour.isOn && behaviour.updateSlot < 0 && behaviour.lateSlot < 0 && behaviour.fixedSlot < 0)
                Add(behaviour);
        }
        starting.Compact();
    }

    public static void RunFixedUpdate()
    {
        // The count is fixed beforehand, so what a hook adds lands behind it and waits for the
        // next pass.
        var count = fixedUpdates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    fixedUpdates.Items[i]?.FixedUpdate();
            }
            catch (Exception e)
            {
                Failed(e, fixedUpdates, i, nameof(Behaviour.FixedUpdate));
            }
        }
        fixedUpdates.Compact();
    }

    // The inner loops run without a guard of their own; after a failure the outer loop goes on with the next one.
    public static void RunUpdate()
    {
        // Both loops share i. If entry 2 of 5 throws, i is still 2 in the catch, the outer loop
        // raises it to 3 and the inner one resumes there.
        var count = updates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    updates.Items[i]?.Update();
            }
            catch (Exception e)
            {
                Failed(e, updates, i, nameof(Behaviour.Update));
            }
        }
        updates.Compact();
    }

    public static void RunLateUpdate()
    {
        var count = lateUpdates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    lateUpdates.Items[i]?.LateUpdate();
            }
            catch (Exception e)
            {
                Failed(e, lateUpdates, i, nameof(Behaviour.LateUpdate));
            }
        }
        lateUpdates.Compact();
    }

    public static void RunCameraRendered(Camera camera)
    {
        var count = cameraRendered.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                cameraRendered.Items[i]?.OnCameraRendered(camera);
            }
            catch (Exception e)
            {
                Failed(e, cameraRendered, i, nameof(Behaviour.OnCameraRendered));
            }
        }
        cameraRendered.Compact();
    }

    /// <summary>For hooks that are rare: calls every living behaviour that overrides one.</summary>
    public static void RunForAll(Hook hook, Action<Behaviour> call)
    {
        foreach (var behaviour in GameObject.FindAll<Behaviour>())
        {
            // Checked just before each call, as an earlier call may have ended this one. Being
            // switched off doesn't exclude a behaviour here.
            if (behaviour.birth != BirthState.Created || !behaviour.classInfo.Has(hook))
                continue;
            try
            {
                call(behaviour);
            }
            catch (Exception e)
            {
                LifeCycle.Failed(e, behaviour, hook.ToString());
            }
        }
    }

    public static void Reset()
    {
        starting.Clear();
        fixedUpdates.Clear();
        updates.Clear();
        lateUpdates.Clear();
        cameraRendered.Clear();
        Contacts.Clear();
    }

    private static void Failed(Exception e, HookList list, int index, string hook)
    {
        // The entry is null if the hook removed its own behaviour before it threw. The index fits
        // only until the list is compacted.
        if (list.Items[index] is { } behaviour)
            LifeCycle.Failed(e, behaviour, hook);
        else
            EngineLog.Exception(e, $"{hook} of a component that has just ended");
    }
}

/// <summary>Keeps its order; a removed entry leaves a hole until the pass is over, so it can change while it is walked.</summary>
internal sealed class HookList(Func<Behaviour, int> getSlot, Action<Behaviour, int> setSlot)
{
    /// <summary>
    /// Entries below Count may be null. Growing replaces the array, so a walk must read this field
    /// anew for each entry, not keep a copy.
    /// </summary>
    public Behaviour?[] Items = new Behaviour?[64];
    public int Count;
    private int holes;

    public void Add(Behaviour behaviour)
    {
        // A slot of 0 or more means that it is already in the list, so adding twice changes
        // nothing.
        if (getSlot(behaviour) >= 0)
            return;
        if (Count == Items.Length)
            Array.Resize(ref Items, Count * 2);
        setSlot(behaviour, Count);
        Items[Count++] = behaviour;
    }

    public void Remove(Behaviour behaviour)
    {
        var slot = getSlot(behaviour);
        if (slot < 0)
            return;
        Items[slot] = null;
        setSlot(behaviour, -1);
        holes++;
    }

    /// <summary>
    /// Moves entries to lower indexes, so it must not run during a walk. From A, null, B, null, C,
    /// B moves to 1 and C to 2; the two places from 3 on are cleared and Count becomes 3.
    /// </summary>
    public void Compact()
    {
        if (holes == 0)
            return;
        var kept = 0;
        for (var i = 0; i < Count; i++)
        {
            if (Items[i] is not { } behaviour)
                continue;
            if (kept != i)
            {
                Items[kept] = behaviour;
                setSlot(behaviour, kept);
            }
            kept++;
        }
        Array.Clear(Items, kept, Count - kept);
        Count = kept;
        holes = 0;
    }

    public void Clear()
    {
        Array.Clear(Items);
        Count = 0;
        holes = 0;
    }
}
