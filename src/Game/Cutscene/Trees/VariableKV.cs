/*
 * Holds the current values of a running tree's variables and describes the variables that are
 * declared. The structs pair a number with a starting value and name their kind through IVariable.
 * VariableKV keeps one dictionary for each kind, made at the first write, with all setters and
 * getters going through the same two helpers. As the kinds are apart, one number can hold a value
 * in several of them at once. VariablePool clears a store before keeping it for the next user.
 */
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>A variable that the logic of a cutscene declares, with the value that it begins with.</summary>
public interface IVariable
{
    /// <summary>
    /// Number and value are fields of the structs and not part of the interface, so a reader uses
    /// this kind to choose the struct to cast to.
    /// </summary>
    EVariableType GetVariableType();
}

/// <summary>
/// Like the structs below, it is boxed when held as an IVariable. Casting it back gives a copy, and
/// changes to that copy don't reach the boxed one.
/// </summary>
public struct VariableBool : IVariable
{
    /// <summary>
    /// A short, as are the keys of VariableKV.
    /// </summary>
    public short guid;
    public bool value;

    public readonly EVariableType GetVariableType() => EVariableType.eBool;
}

public struct VariableInt : IVariable
{
    public short guid;
    public int value;

    public readonly EVariableType GetVariableType() => EVariableType.eInt;
}

public struct VariableFloat : IVariable
{
    public short guid;
    public float value;

    public readonly EVariableType GetVariableType() => EVariableType.eFloat;
}

public struct VariableString : IVariable
{
    public short guid;
    /// <summary>
    /// May be null, and SetString and GetString accept and return null as well.
    /// </summary>
    public string? value;

    public readonly EVariableType GetVariableType() => EVariableType.eString;
}

public struct VariableVec2 : IVariable
{
    public short guid;
    public Vector2 value;

    public readonly EVariableType GetVariableType() => EVariableType.eVec2;
}

public struct VariableVec3 : IVariable
{
    public short guid;
    public Vector3 value;

    public readonly EVariableType GetVariableType() => EVariableType.eVec3;
}

public struct VariableVec4 : IVariable
{
    public short guid;
    public Vector4 value;

    public readonly EVariableType GetVariableType() => EVariableType.eVec4;
}

public struct VariableObjId : IVariable
{
    public short guid;
    public ObjId value;

    public readonly EVariableType GetVariableType() => EVariableType.eObjId;
}

/// <summary>What the variables of one running tree hold now, by their numbers.</summary>
public class VariableKV
{
    /// <summary>
    /// Null until the first value of its kind is set, so a tree pays only for the kinds it uses.
    /// Reading treats a missing dictionary like a missing key.
    /// </summary>
    private Dictionary<short, bool>? m_vBools;
    private Dictionary<short, int>? m_vInts;
    private Dictionary<short, float>? m_vFloats;
    private Dictionary<short, string?>? m_vStrings;
    private Dictionary<short, Vector2>? m_vVec2s;
    private Dictionary<short, Vector3>? m_vVec3s;
    private Dictionary<short, Vector4>? m_vVec4s;
    private Dictionary<short, ObjId>? m_vObjIds;

    /// <summary>
    /// Replaces an earlier value of the same kind only. After SetBool(3, true) and SetInt(3, 7),
    /// number 3 has both, and GetBool still gives true.
    /// </summary>
    public void SetBool(short key, bool value) => Set(ref m_vBools, key, value);

    public void SetInt(short key, int value) => Set(ref m_vInts, key, value);

    public void SetFloat(short key, float value) => Set(ref m_vFloats, key, value);

    public void SetString(short key, string? value) => Set(ref m_vStrings, key, value);

    public void SetVec2(short key, Vector2 value) => Set(ref m_vVec2s, key, value);

    public void SetVec3(short key, Vector3 value) => Set(ref m_vVec3s, key, value);

    public void SetVec4(short key, Vector4 value) => Set(ref m_vVec4s, key, value);

    public void SetObjId(short key, ObjId value) => Set(ref m_vObjIds, key, value);

    /// <summary>
    /// False means that no bool was set under this number since the last Clear, even if it holds a
    /// value of another kind. The value is then the default of its type.
    /// </summary>
    public bool GetBool(short key, out bool value) => Get(m_vBools, key, out value);

    public bool GetInt(short key, out int value) => Get(m_vInts, key, out value);

    public bool GetFloat(short key, out float value) => Get(m_vFloats, key, out value);

    public bool GetString(short key, out string? value) => Get(m_vStrings, key, out value);

    public bool GetVec2(short key, out Vector2 value) => Get(m_vVec2s, key, out value);

    public bool GetVec3(short key, out Vector3 value) => Get(m_vVec3s, key, out value);

    public bool GetVec4(short key, out Vector4 value) => Get(m_vVec4s, key, out value);

    public bool GetObjId(short key, out ObjId value) => Get(m_vObjIds, key, out value);

    public void Clear()
    {
        // Emptied but not dropped, so a reused store needs no new dictionaries. A kind added to
        // this class has to be cleared here too, or its values would reach the next user of the
        // store.
        m_vBools?.Clear();
        m_vInts?.Clear();
        m_vFloats?.Clear();
        m_vStrings?.Clear();
        m_vVec2s?.Clear();
        m_vVec3s?.Clear();
        m_vVec4s?.Clear();
        m_vObjIds?.Clear();
    }

    /// <summary>
    /// The field comes by reference so that a dictionary made here stays in it. The 2 is only the
    /// initial room.
    /// </summary>
    private static void Set<T>(ref Dictionary<short, T>? values, short key, T value) => (values ??= new Dictionary<short, T>(2))[key] = value;

    private static bool Get<T>(Dictionary<short, T>? values, short key, out T value)
    {
        // Set up front because TryGetValue doesn't run when there is no dictionary, and an out
        // parameter needs a value on each path.
        value = default!;
        return values is not null && values.TryGetValue(key, out value!);
    }
}
