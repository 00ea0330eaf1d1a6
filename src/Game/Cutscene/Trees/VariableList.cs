/*
 * Keeps a row of values of mixed kinds without boxing them. One list records the kind of each
 * entry and its slot, and each kind has a list of its own for the values. Adding appends to both,
 * and reading goes from the index through the slot to the value. No method here removes a single
 * entry, so slots stay valid until Clear empties everything. Malloc gets its lists from
 * VariablePool, which clears them on their return.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>
/// Items in the stored text of Variables carry this kind, so existing texts depend on these members
/// staying as they are.
/// </summary>
public enum EVariableType : byte
{
    eNone = 0,
    eInt = 1,
    eFloat = 2,
    eString = 3,
    eBool = 4,
    eVec2 = 5,
    eVec3 = 6,
    eVec4 = 7,
    eObjId = 8,
}

/// <summary>By which a cutscene knows an object. What kind of number it is, is up to who gives it.</summary>
public struct ObjId(int id, byte userType)
{
    /// <summary>
    /// Has no initializer and therefore is the default: id 0 and user type 0. It serves as the
    /// fallback when an id can't be read.
    /// </summary>
    public static readonly ObjId DEF;

    public byte userType = userType;
    public int id = id;
}

/// <summary>
/// Values of different kinds in a row. Who reads one as another kind than it is gets a line in the log, and whatever that kind has at its
/// place.
/// </summary>
public class VariableList
{
    /// <summary>
    /// Bounds for the initial room only: lists grow beyond them when needed. The upper one is the
    /// most that the byte m_nCapacity can hold.
    /// </summary>
    private const int LeastCapacity = 1, MostCapacity = 255, UsualCapacity = 2;

    /// <summary>
    /// The slot is the position within the list of that kind. After AddInt(7), AddFloat(1.5f) and
    /// AddInt(9) this holds (eInt, 0), (eFloat, 0), (eInt, 1), so GetInt(2) reads m_vInts[1], which
    /// is 9.
    /// </summary>
    private List<(EVariableType Type, int Slot)>? m_vTypes;
    private List<bool>? m_vBools;
    private List<int>? m_vInts;
    private List<float>? m_vFloats;
    private List<string?>? m_vStrings;
    private List<Vector2>? m_vVec2s;
    private List<Vector3>? m_vVec3s;
    private List<Vector4>? m_vVec4s;
    private List<ObjId>? m_vObjIds;
    private byte m_nCapacity = UsualCapacity;

    public static VariableList Malloc(int capacity)
    {
        // A list from the pool may already have some of its inner lists. The capacity affects only
        // those that are made later.
        var list = VariablePool.GetVariableList();
        // Clamped before the cast, which could otherwise wrap: 300 becomes 255, and 0 or less
        // becomes 1.
        list.m_nCapacity = (byte)Math.Clamp(capacity, LeastCapacity, MostCapacity);
        return list;
    }

    public void Clear()
    {
        // Kinds and values have to be emptied together. Old slots would otherwise point to values
        // that have gone, or to later ones.
        m_vTypes?.Clear();
        m_vBools?.Clear();
        m_vInts?.Clear();
        m_vFloats?.Clear();
        m_vStrings?.Clear();
        m_vVec2s?.Clear();
        m_vVec3s?.Clear();
        m_vVec4s?.Clear();
        m_vObjIds?.Clear();
    }

    public int GetVarCount() => m_vTypes?.Count ?? 0;

    /// <summary>
    /// An index outside the row gives eNone, which no entry has, so callers can use it to detect a
    /// missing value.
    /// </summary>
    public EVariableType GetVarType(int index) => index >= 0 && index < GetVarCount() ? m_vTypes![index].Type : EVariableType.eNone;

    /// <summary>Null before the first one was added.</summary>
    public List<ObjId>? GetObjIds() => m_vObjIds;

    public void AddBool(bool value) => Add(EVariableType.eBool, ref m_vBools, value);

    public void AddInt(int value) => Add(EVariableType.eInt, ref m_vInts, value);

    public void AddFloat(float value) => Add(EVariableType.eFloat, ref m_vFloats, value);

    public void AddString(string? value) => Add(EVariableType.eString, ref m_vStrings, value);

    public void AddVec2(Vector2 value) => Add(EVariableType.eVec2, ref m_vVec2s, value);

    public void AddVec3(Vector3 value) => Add(EVariableType.eVec3, ref m_vVec3s, value);

    public void AddVec4(Vector4 value) => Add(EVariableType.eVec4, ref m_vVec4s, value);

    public void AddObjId(ObjId value) => Add(EVariableType.eObjId, ref m_vObjIds, value);

    public bool GetBool(int index, bool defVal) => Get(index, EVariableType.eBool, m_vBools, defVal, nameof(GetBool));

    public int GetInt(int index, int defVal) => Get(index, EVariableType.eInt, m_vInts, defVal, nameof(GetInt));

    public float GetFloat(int index, float defVal) => Get(index, EVariableType.eFloat, m_vFloats, defVal, nameof(GetFloat));

    public string? GetString(int index, string? defVal) => Get(index, EVariableType.eString, m_vStrings, defVal, nameof(GetString));

    public ObjId GetObjId(int index, ObjId defVal) => Get(index, EVariableType.eObjId, m_vObjIds, defVal, nameof(GetObjId));

    public Vector2 GetVec2(int index) => Get(index, EVariableType.eVec2, m_vVec2s, default, nameof(GetVec2));

    public Vector3 GetVec3(int index) => Get(index, EVariableType.eVec3, m_vVec3s, default, nameof(GetVec3));

    public Vector4 GetVec4(int index) => Get(index, EVariableType.eVec4, m_vVec4s, default, nameof(GetVec4));

    /// <returns>false when there is nothing to add.</returns>
    public bool AddVariable(VariableList? source)
    {
        // Counted once before the loop, so a list that is added to itself is doubled and doesn't
        // grow without end.
        var count = source?.GetVarCount() ?? 0;
        for (var i = 0; i < count; i++)
            AddVariable(source, i);
        return count > 0;
    }

    /// <inheritdoc cref="AddVariable(VariableList)"/>
    public bool AddVariable(VariableList? source, int index)
    {
        if (source is null || index < 0 || index >= source.GetVarCount())
            return false;
        // Each getter matches the kind just read, so copying logs no mismatch. There is no default
        // case because entries are only added with one of these eight kinds.
        switch (source.GetVarType(index))
        {
            case EVariableType.eBool:
                AddBool(source.GetBool(index, false));
                break;
            case EVariableType.eInt:
                AddInt(source.GetInt(index, 0));
                break;
            case EVariableType.eFloat:
                AddFloat(source.GetFloat(index, 0));
                break;
            case EVariableType.eString:
                AddString(source.GetString(index, null));
                break;
            case EVariableType.eVec2:
                AddVec2(source.GetVec2(index));
                break;
            case EVariableType.eVec3:
                AddVec3(source.GetVec3(index));
                break;
            case EVariableType.eVec4:
                AddVec4(source.GetVec4(index));
                break;
            case EVariableType.eObjId:
                AddObjId(source.GetObjId(index, ObjId.DEF));
                break;
        }
        return true;
    }

    /// <returns>false for a kind of value that such a list can't hold.</returns>
    public bool AddVariable<T>(T value)
    {
        // The smaller whole numbers are stored as ints and are read back with GetInt.
        switch (value)
        {
            case string text:
                AddString(text);
                break;
            case byte number:
                AddInt(number);
                break;
            case short number:
                AddInt(number);
                break;
            case ushort number:
                AddInt(number);
                break;
            case int number:
                AddInt(number);
                break;
            case uint number:
                // Values above int.MaxValue don't fit. Unless the build checks for overflow they
                // wrap, so uint.MaxValue becomes -1.
                AddInt((int)number);
                break;
            case float number:
                AddFloat(number);
                break;
            case bool flag:
                AddBool(flag);
                break;
            case Vector2 vector:
                AddVec2(vector);
                break;
            case Vector3 vector:
                AddVec3(vector);
                break;
            case Vector4 vector:
                AddVec4(vector);
                break;
            case ObjId id:
                AddObjId(id);
                break;
            // A null doesn't match the string case above, so its declared type decides. A null of
            // another reference type is refused.
            case null when typeof(T) == typeof(string):
                AddString(null);
                break;
            default:
                // Nothing was added, so the values that follow take an earlier index than the
                // caller may expect. A long or a double ends here, for example.
                return false;
        }
        return true;
    }

    /// <summary>
    /// The list comes by reference so that the one made here stays in its field.
    /// </summary>
    private void Add<T>(EVariableType type, ref List<T>? values, T value)
    {
        values ??= new List<T>(m_nCapacity);
        m_vTypes ??= new List<(EVariableType, int)>(m_nCapacity);
        // The slot is the count before the value is added, so this line has to come before
        // values.Add.
        m_vTypes.Add((type, values.Count));
        values.Add(value);
    }

    private T Get<T>(int index, EVariableType type, List<T>? values, T defVal, string reader)
    {
        // These cases give the default without a log line, including a value of another kind when
        // the list has none of the wanted kind.
        if (index < 0 || values is not { Count: > 0 } || index >= GetVarCount())
            return defVal;
        var (actual, slot) = m_vTypes![index];
        // Only logs and then goes on with the slot of the other kind. With the entries 7, 1.5 and
        // 9, GetFloat(0) logs and returns 1.5, since slot 0 exists among the floats.
        if (actual != type)
            EngineLog.Error($"VariableList: {reader} type mismatch, expected {type}, got {actual}");
        if (slot < values.Count)
            return values[slot];
        // Reached after a mismatch whose slot is too high: in the same row GetFloat(2) has slot 1,
        // but there is only one float, so the default is returned.
        EngineLog.Error($"VariableList: {reader} index out of range, index={slot}, count={values.Count}");
        return defVal;
    }
}
