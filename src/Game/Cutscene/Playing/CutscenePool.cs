using System.Collections.Generic;

namespace Brimhold.Game.Cutscene;

/// <summary>Keeps what cutscenes are made of for the next ones.</summary>
public static class CutscenePool
{
    public const int MAX_POOL = 32;

    /// <summary>Names a kind of clip or event, and with it the drivers that can serve it.</summary>
    public static long GetDaterKey(EDataType type, IDataer dataer) => GetDaterKey(type, dataer.GetIdType(), IDataerUtl.GetCustomTypeID(dataer));

    /// <inheritdoc cref="GetDaterKey(EDataType, IDataer)"/>
    public static long GetDaterKey(EDataType type, ushort typeId, uint customType) => (long)type << 32 | (long)typeId << 16 | customType;
}

/// <summary>Lists that are lent empty. Main thread only.</summary>
public static class ListPool<T>
{
    private const int Most = 32;

    private static readonly Stack<List<T>> Free = [];

    public static List<T> Get() => Free.TryPop(out var list) ? list : [];

    public static void Release(List<T>? list)
    {
        if (list is null)
            return;
        list.Clear();
        if (Free.Count < Most)
            Free.Push(list);
    }
}
