using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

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
    public static readonly ObjId DEF;

    public byte userType = userType;
    public int id = id;
}

/// <summary>Values of different kinds in a row.</summary>
public class VariableList
{
    public static VariableList Malloc(int capacity) => new();

    public void Clear()
    {
    }

    public int GetVarCount() => 0;

    public EVariableType GetVarType(int index) => EVariableType.eNone;

    /// <summary>Null before the first one was added.</summary>
    public List<ObjId>? GetObjIds() => null;

    public void AddBool(bool value)
    {
    }

    public void AddInt(int value)
    {
    }

    public void AddFloat(float value)
    {
    }

    public void AddString(string? value)
    {
    }

    public void AddVec2(Vector2 value)
    {
    }

    public void AddVec3(Vector3 value)
    {
    }

    public void AddVec4(Vector4 value)
    {
    }

    public void AddObjId(ObjId value)
    {
    }

    public bool GetBool(int index, bool defVal) => defVal;

    public int GetInt(int index, int defVal) => defVal;

    public float GetFloat(int index, float defVal) => defVal;

    public string? GetString(int index, string? defVal) => defVal;

    public ObjId GetObjId(int index, ObjId defVal) => defVal;

    public Vector2 GetVec2(int index) => default;

    public Vector3 GetVec3(int index) => default;

    public Vector4 GetVec4(int index) => default;

    public bool AddVariable(VariableList? source) => false;

    public bool AddVariable(VariableList? source, int index) => false;

    /// <returns>false for a kind of value that such a list can't hold.</returns>
    public bool AddVariable<T>(T value) => false;
}

/// <summary>Keeps lists for the next ones. Main thread only.</summary>
public static class VariablePool
{
    public static VariableList GetVariableList() => new();

    public static void ReleaseVariableList(VariableList? list)
    {
    }

    public static void Release(VariableList? list) => ReleaseVariableList(list);
}
