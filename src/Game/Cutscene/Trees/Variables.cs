using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>The arguments of a clip or event, stored as a text.</summary>
public class Variables
{
    public string? serializeData;

    [NotStored] public VariableList? variables;

    public bool Deserialize() => false;

    public int GetVarCount() => variables?.GetVarCount() ?? 0;

    public EVariableType GetVarType(int index) => variables?.GetVarType(index) ?? EVariableType.eNone;

    public bool GetBool(int index, bool defVal) => variables?.GetBool(index, defVal) ?? defVal;

    public int GetInt(int index, int defVal) => variables?.GetInt(index, defVal) ?? defVal;

    public float GetFloat(int index, float defVal) => variables?.GetFloat(index, defVal) ?? defVal;

    public string? GetString(int index, string? defValue) => variables is null ? defValue : variables.GetString(index, defValue);

    public ObjId GetObjId(int index) => variables?.GetObjId(index, ObjId.DEF) ?? ObjId.DEF;

    public Vector2 GetVec2(int index) => variables?.GetVec2(index) ?? default;

    public Vector3 GetVec3(int index) => variables?.GetVec3(index) ?? default;

    public Vector4 GetVec4(int index) => variables?.GetVec4(index) ?? default;
}
