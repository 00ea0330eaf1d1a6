using Brimhold.Engine;
using Framework.AT.Runtime;

namespace Brimhold.Game.Cutscene;

/// <summary>An event whose meaning the game gives by a number of its own. It takes arguments and may bring forth values.</summary>
public class CutsceneCustomEvent : ABaseEvent, ICustomSerialize
{
    public const ushort TypeId = 1;

    public uint customType;
    public Variables? inputVariables;
    /// <summary>With the values that they have when the game sets none.</summary>
    public Variables? outputVariables;
    /// <summary>Whether the group gets the outputs.</summary>
    public bool outputBindTrack;

    public override ushort GetIdType() => TypeId;

    /// <inheritdoc cref="CutsceneCustomClip.CreateDriver"/>
    public override ACutsceneDriver? CreateDriver() => null;

    public bool OnDeserialize(string content)
    {
        JsonMap.Fill(content, this);
        inputVariables?.Deserialize();
        outputVariables?.Deserialize();
        return true;
    }

    public int GetInArgvCount() => inputVariables?.GetVarCount() ?? 0;

    public EVariableType GetVarType(int index) => inputVariables?.GetVarType(index) ?? EVariableType.eNone;

    public bool GetInBool(int index, bool defVal) => inputVariables?.GetBool(index, defVal) ?? defVal;

    public int GetInInt(int index, int defVal) => inputVariables?.GetInt(index, defVal) ?? defVal;

    public float GetInFloat(int index, float defVal) => inputVariables?.GetFloat(index, defVal) ?? defVal;

    public string? GetInString(int index, string? defValue) => inputVariables is null ? defValue : inputVariables.GetString(index, defValue);

    public ObjId GetInObjId(int index) => inputVariables?.GetObjId(index) ?? ObjId.DEF;

    public Vector2 GetInVec2(int index) => inputVariables?.GetVec2(index) ?? default;

    public Vector3 GetInVec3(int index) => inputVariables?.GetVec3(index) ?? default;

    public Vector4 GetInVec4(int index) => inputVariables?.GetVec4(index) ?? default;

    public int GetOutArgvCount() => outputVariables?.GetVarCount() ?? 0;

    public EVariableType GetOutVarType(int index) => outputVariables?.GetVarType(index) ?? EVariableType.eNone;

    /// <returns>false for an event without outputs.</returns>
    public bool SetOutArgv<T>(CutsceneTrack? track, int index, T value) =>
        track is not null && outputVariables is not null && track.SetOutputVariable(this, index, value);
}
