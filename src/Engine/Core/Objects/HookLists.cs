using System;

namespace Brimhold.Engine;

/// <summary>The behaviours that get each per-frame hook, in the order in which they were switched on.</summary>
internal static class HookLists
{
    private static readonly HookList Starting = new(static b => b.startSlot, static (b, slot) => b.startSlot = slot);
    private static readonly HookList FixedUpdates = new(static b => b.fixedSlot, static (b, slot) => b.fixedSlot = slot);
    private static readonly HookList Updates = new(static b => b.updateSlot, static (b, slot) => b.updateSlot = slot);
    private static readonly HookList LateUpdates = new(static b => b.lateSlot, static (b, slot) => b.lateSlot = slot);
    private static readonly HookList CameraRendered = new(static b => b.cameraSlot, static (b, slot) => b.cameraSlot = slot);

    /// <summary>Those that want to know what the colliders on their objects touch.</summary>
    public static readonly HookList Contacts = new(static b => b.contactSlot, static (b, slot) => b.contactSlot = slot);

    public static void Add(Behaviour behaviour)
    {
        if (behaviour.classInfo.Has(Hook.OnCameraRendered))
            CameraRendered.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.Contact))
            Contacts.Add(behaviour);
        if (!behaviour.started)
        {
            if (behaviour.classInfo.Has(Hook.Start | Hook.PerFrame))
                Starting.Add(behaviour);
            else
                behaviour.started = true;
            return;
        }
        if (behaviour.classInfo.Has(Hook.FixedUpdate))
            FixedUpdates.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.Update))
            Updates.Add(behaviour);
        if (behaviour.classInfo.Has(Hook.LateUpdate))
            LateUpdates.Add(behaviour);
    }

    public static void Remove(Behaviour behaviour)
    {
        Starting.Remove(behaviour);
        FixedUpdates.Remove(behaviour);
        Updates.Remove(behaviour);
        LateUpdates.Remove(behaviour);
        CameraRendered.Remove(behaviour);
        Contacts.Remove(behaviour);
    }

    /// <summary>Also starts what is added by another's started hook.</summary>
    public static void RunStart()
    {
        for (var i = 0; i < Starting.Count; i++)
        {
            if (Starting.Items[i] is not { } behaviour)
                continue;
            Starting.Remove(behaviour);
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
            if (behaviour.isOn && behaviour.updateSlot < 0 && behaviour.lateSlot < 0 && behaviour.fixedSlot < 0)
                Add(behaviour);
        }
        Starting.Compact();
    }

    public static void RunFixedUpdate()
    {
        var count = FixedUpdates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    FixedUpdates.Items[i]?.FixedUpdate();
            }
            catch (Exception e)
            {
                Failed(e, FixedUpdates, i, nameof(Behaviour.FixedUpdate));
            }
        }
        FixedUpdates.Compact();
    }

    // The inner loops run without a guard of their own; after a failure the outer loop goes on with the next one.
    public static void RunUpdate()
    {
        var count = Updates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    Updates.Items[i]?.Update();
            }
            catch (Exception e)
            {
                Failed(e, Updates, i, nameof(Behaviour.Update));
            }
        }
        Updates.Compact();
    }

    public static void RunLateUpdate()
    {
        var count = LateUpdates.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                for (; i < count; i++)
                    LateUpdates.Items[i]?.LateUpdate();
            }
            catch (Exception e)
            {
                Failed(e, LateUpdates, i, nameof(Behaviour.LateUpdate));
            }
        }
        LateUpdates.Compact();
    }

    public static void RunCameraRendered(Camera camera)
    {
        var count = CameraRendered.Count;
        for (var i = 0; i < count; i++)
        {
            try
            {
                CameraRendered.Items[i]?.OnCameraRendered(camera);
            }
            catch (Exception e)
            {
                Failed(e, CameraRendered, i, nameof(Behaviour.OnCameraRendered));
            }
        }
        CameraRendered.Compact();
    }

    /// <summary>For hooks that are rare: calls every living behaviour that overrides one.</summary>
    public static void RunForAll(Hook hook, Action<Behaviour> call)
    {
        foreach (var behaviour in GameObject.FindAll<Behaviour>())
        {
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
        Starting.Clear();
        FixedUpdates.Clear();
        Updates.Clear();
        LateUpdates.Clear();
        CameraRendered.Clear();
        Contacts.Clear();
    }

    private static void Failed(Exception e, HookList list, int index, string hook)
    {
        if (list.Items[index] is { } behaviour)
            LifeCycle.Failed(e, behaviour, hook);
        else
            EngineLog.Exception(e, $"{hook} of a component that has just ended");
    }
}

/// <summary>Keeps its order; a removed entry leaves a hole until the pass is over, so it can change while it is walked.</summary>
internal sealed class HookList(Func<Behaviour, int> getSlot, Action<Behaviour, int> setSlot)
{
    public Behaviour?[] Items = new Behaviour?[64];
    public int Count;
    private int holes;

    public void Add(Behaviour behaviour)
    {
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
