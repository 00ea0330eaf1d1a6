/*
 * Keeps ints and strings in two separate lists, made on first use, and a third list that records
 * for each position the kind of its value and the index in the list of that kind. The three must
 * stay in step: Add appends to the type list and to one value list, while Clear and Copy deal with
 * all of them. After AddInt(7), AddString("a"), AddInt(9), position 2 maps to index 1 of the ints,
 * so GetInt(2, 0) gives 9.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>
/// Numbers and texts in a row, as a trigger's arguments. Who reads one as the other kind gets a line in the log, and whatever that kind
/// has at its place.
/// </summary>
public class VariableList
{
    private const int UsualCapacity = 2;

    private static VariableList? ms_TempCache;

    private List<int>? m_vInts;
    private List<string?>? m_vStrings;
    private List<TypeIndex>? m_vTypes;
    private byte m_nCapacity = UsualCapacity;

    private readonly record struct TypeIndex(EVariableType type, byte index);

    /// <summary>Always the same list, emptied: it is the caller's only until somebody asks for the next one.</summary>
    public static VariableList Get(int capacity)
    {
        ms_TempCache ??= new VariableList();
        // The capacity only sizes lists that have yet to be made; those the shared instance
        // already has keep their size.
        ms_TempCache.m_nCapacity = (byte)Math.Clamp(capacity, 1, byte.MaxValue);
        ms_TempCache.Clear();
        return ms_TempCache;
    }

    public void Clear()
    {
        m_vInts?.Clear();
        m_vStrings?.Clear();
        m_vTypes?.Clear();
    }

    public int GetVarCount() => m_vTypes?.Count ?? 0;

    public EVariableType GetVarType(int index) => index >= 0 && index < GetVarCount() ? m_vTypes![index].type : EVariableType.eInt;

    public void AddInt(int value) => Add(EVariableType.eInt, ref m_vInts, value);

    public void AddString(string? value) => Add(EVariableType.eString, ref m_vStrings, value);

    public int GetInt(int index, int defaultValue) => Get(EVariableType.eInt, m_vInts, index, defaultValue, nameof(GetInt));

    public string? GetString(int index, string? defaultValue) => Get(EVariableType.eString, m_vStrings, index, defaultValue, nameof(GetString));

    public void Copy(VariableList? list)
    {
        // Copying a list onto itself must stop here, since Clear would empty the source before it
        // is read.
        if (list is null || ReferenceEquals(list, this))
            return;
        Clear();
        AddAll(ref m_vInts, list.m_vInts);
        AddAll(ref m_vStrings, list.m_vStrings);
        AddAll(ref m_vTypes, list.m_vTypes);
    }

    private static void AddAll<T>(ref List<T>? to, List<T>? from)
    {
        if (from is not { Count: > 0 })
            return;
        to ??= new List<T>(from.Count);
        to.AddRange(from);
    }

    private void Add<T>(EVariableType type, ref List<T>? values, T value)
    {
        values ??= new List<T>(m_nCapacity);
        m_vTypes ??= new List<TypeIndex>(m_nCapacity);
        m_vTypes.Add(new TypeIndex(type, (byte)values.Count));
        values.Add(value);
    }

    private T Get<T>(EVariableType type, List<T>? values, int index, T defaultValue, string reader)
    {
        if (index < 0 || values is not { Count: > 0 } || index >= GetVarCount())
            return defaultValue;
        var found = m_vTypes![index];
        // A mismatch is only logged, and the index is then used in the list of the kind asked for.
        // After AddInt(5), AddString("a"), GetInt(1, 0) finds index 0 and returns 5, not the
        // default.
        if (found.type != type)
            EngineLog.Error($"VariableList: {reader} type mismatch, expected {type}, got {found}");
        if (found.index < values.Count)
            return values[found.index];
        EngineLog.Error($"VariableList: {reader} index out of range, index={found.index}, count={values.Count}");
        return defaultValue;
    }
}
