using System.Runtime.InteropServices;
using Brimhold.Engine;

namespace Brimhold.Game.Cutscene;

/// <summary>What a cutscene says to an object or asks it, and what the <see cref="CutsceneParam"/> then holds.</summary>
public enum EParamType
{
    /// <summary>In the world.</summary>
    ePosition = 0,
    /// <summary>In the world, degrees.</summary>
    eEulerAngle = 1,
    eQuraternion = 2,
    eScale = 3,
    /// <summary>Nobody sends it.</summary>
    eFov = 4,
    /// <summary>A flag: while it is held, an object does nothing of its own.</summary>
    eHold = 5,
    /// <summary>The name, the layer in slot 0 and the time into the action in slot 1.</summary>
    ePlayAction = 6,
    eStopAction = 7,
    eActionSpeed = 8,
    /// <summary>Only asked: the name of a slot, answered by its matrix in the world.</summary>
    eBindSlotMatrix = 9,
    /// <summary>Put it onto the ground.</summary>
    eTerrainHeightCheck = 10,
}

/// <summary>Four slots of 32 bits, each a whole number or a float.</summary>
[StructLayout(LayoutKind.Explicit)]
public struct ParamData
{
    [FieldOffset(0)] public int intVal0;
    [FieldOffset(4)] public int intVal1;
    [FieldOffset(8)] public int intVal2;
    [FieldOffset(12)] public int intVal3;
    [FieldOffset(0)] public float floatVal0;
    [FieldOffset(4)] public float floatVal1;
    [FieldOffset(8)] public float floatVal2;
    [FieldOffset(12)] public float floatVal3;
    [FieldOffset(0)] public long longValue0;
    [FieldOffset(8)] public long longValue1;

    public void SetBool(bool value) => intVal0 = value ? 1 : 0;

    public readonly bool GetBool() => intVal0 != 0;

    /// <returns>Slot 0 for a slot that doesn't exist.</returns>
    public readonly float ToFloat(int offset) => offset switch
    {
        1 => floatVal1,
        2 => floatVal2,
        3 => floatVal3,
        _ => floatVal0,
    };

    public readonly Vector3 ToVector3() => new(floatVal0, floatVal1, floatVal2);

    public readonly Quaternion ToQuaternion() => new(floatVal0, floatVal1, floatVal2, floatVal3);
}

/// <summary>The payload of one parameter, see <see cref="EParamType"/>.</summary>
public struct CutsceneParam
{
    public static readonly CutsceneParam DEF;

    public ParamData paramData;
    public string? strData;
    public Matrix4x4 matrixData;

    public void Clear() => this = new CutsceneParam { matrixData = Matrix4x4.Identity };

    /// <param name="time">Seconds into the action.</param>
    public void SetAction(string action, int layer, float time) => (paramData.intVal0, paramData.floatVal1, strData) = (layer, time, action);

    public void SetBool(bool value) => paramData.SetBool(value);

    public readonly bool GetBool() => paramData.GetBool();

    /// <inheritdoc cref="ParamData.ToFloat"/>
    public readonly float ToFloat(int offset) => paramData.ToFloat(offset);

    public void SetVector3(Vector3 v) => (paramData.floatVal0, paramData.floatVal1, paramData.floatVal2) = (v.x, v.y, v.z);

    public readonly Vector3 ToVector3() => paramData.ToVector3();

    public void SetQuaternion(Quaternion q) =>
        (paramData.floatVal0, paramData.floatVal1, paramData.floatVal2, paramData.floatVal3) = (q.x, q.y, q.z, q.w);

    public readonly Quaternion ToQuaternion() => paramData.ToQuaternion();

    public void SetString(string? text) => strData = text;

    public override readonly string? ToString() => strData;

    public void SetMatrix(Matrix4x4 matrix) => matrixData = matrix;

    public readonly Matrix4x4 ToMatrix() => matrixData;
}
