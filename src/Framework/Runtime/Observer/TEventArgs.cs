using System;
using Quarn.Base;

namespace Quarn.Runtime.Collections;

/// <summary>Arguments of an event that are used again. The last one given back is handed out first.</summary>
public class TEventArgs<T> : EventArgs where T : IClear, new()
{
    private static readonly TBetterList<T> _FreeList = new();

    public static T AutoCreate() => _FreeList.Count < 1 ? new T() : _FreeList.Pop()!;

    /// <summary>Giving back the same object twice hands it out twice.</summary>
    public static void Recycle(T? pNode)
    {
        if (pNode == null)
            return;
        pNode.Clear();
        _FreeList.Push(pNode);
    }

    public static int GetFreeCount() => _FreeList.Count;
}
