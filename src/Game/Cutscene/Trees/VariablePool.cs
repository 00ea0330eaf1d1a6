using System.Collections.Generic;

namespace Framework.AT.Runtime;

/// <summary>Keeps lists and stores of values for the next ones. Main thread only.</summary>
public static class VariablePool
{
    private const int MAX_POOL = 16;

    private static readonly Stack<VariableList> Lists = new(MAX_POOL);
    private static readonly Stack<VariableKV> Stores = new(MAX_POOL);

    public static VariableList GetVariableList() => Lists.TryPop(out var list) ? list : new VariableList();

    public static VariableKV GetVariableKV() => Stores.TryPop(out var store) ? store : new VariableKV();

    /// <summary>One that lies there already isn't taken twice.</summary>
    public static void ReleaseVariableList(VariableList? list)
    {
        list?.Clear();
        Put(Lists, list);
    }

    /// <inheritdoc cref="ReleaseVariableList"/>
    public static void ReleaseVariableKV(VariableKV? kv)
    {
        kv?.Clear();
        Put(Stores, kv);
    }

    public static VariableKV Malloc() => GetVariableKV();

    public static void Release(VariableList? list) => ReleaseVariableList(list);

    public static void Release(VariableKV? kv) => ReleaseVariableKV(kv);

    private static void Put<T>(Stack<T> free, T? used) where T : class
    {
        if (used is not null && free.Count < MAX_POOL && !free.Contains(used))
            free.Push(used);
    }
}
