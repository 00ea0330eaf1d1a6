/*
 * Reuses value lists and variable stores through two static stacks, one for each type. Getting
 * takes one from the stack or makes a new one, and releasing clears it and puts it back. After
 * releasing one, its user must let go of it, because the next caller may get the same object.
 */
using System.Collections.Generic;

namespace Framework.AT.Runtime;

/// <summary>Keeps lists and stores of values for the next ones. Main thread only.</summary>
public static class VariablePool
{
    private const int MAX_POOL = 16;

    private static readonly Stack<VariableList> lists = new(MAX_POOL);
    private static readonly Stack<VariableKV> stores = new(MAX_POOL);

    public static VariableList GetVariableList() => lists.TryPop(out var list) ? list : new VariableList();

    public static VariableKV GetVariableKV() => stores.TryPop(out var store) ? store : new VariableKV();

    /// <summary>One that lies there already isn't taken twice.</summary>
    public static void ReleaseVariableList(VariableList? list)
    {
        // Cleared before it is put back, so the next user starts with an empty one.
        list?.Clear();
        Put(lists, list);
    }

    /// <inheritdoc cref="ReleaseVariableList"/>
    public static void ReleaseVariableKV(VariableKV? kv)
    {
        kv?.Clear();
        Put(stores, kv);
    }

    public static VariableKV Malloc() => GetVariableKV();

    public static void Release(VariableList? list) => ReleaseVariableList(list);

    public static void Release(VariableKV? kv) => ReleaseVariableKV(kv);

    private static void Put<T>(Stack<T> free, T? used) where T : class
    {
        // A second entry would hand one object to two users. The search is short, as the stack
        // holds 16 at most, and what doesn't fit is left to the garbage collector.
        if (used is not null && free.Count < MAX_POOL && !free.Contains(used))
            free.Push(used);
    }
}
