using System;

namespace Brimhold.Game.Cutscene;

public enum EDataType : byte
{
    eNone = 0,
    eClip = 1,
    eEvent = 2,
}

/// <summary>What a clip does at its end.</summary>
public enum EClipEdgeType
{
    /// <summary>It is left.</summary>
    None = 0,
    /// <summary>It goes on, beyond its duration, until another of its kind follows on its track.</summary>
    KeepClamp = 1,
    /// <summary>It stands still as it is, until another of its kind follows on its track.</summary>
    KeepState = 2,
    Repeat = 3,
}

/// <summary>An entry of a track: a clip, which lasts, or an event, which happens once. Its data is shared and only read.</summary>
public interface IDataer
{
    /// <summary>The number of its kind among clips or among events.</summary>
    ushort GetIdType();

    /// <summary>Seconds from the beginning of the cutscene.</summary>
    float GetTime();

    /// <summary>Whoever does its work; null when the game's own factory has to know.</summary>
    ACutsceneDriver? CreateDriver();
}

public interface IBaseClip : IDataer
{
    /// <summary>Seconds.</summary>
    float GetDuration();

    EClipEdgeType GetEndEdgeType();

    ushort GetRepeatCount();

    /// <summary>Seconds of blending in, or out.</summary>
    float GetBlend(bool bIn);
}

public interface IBaseEvent : IDataer;

/// <summary>Reads its stored text itself.</summary>
public interface ICustomSerialize
{
    bool OnDeserialize(string content);
}

/// <summary>What is bound to a group while it plays.</summary>
public interface ICutsceneData;

/// <summary>What all clips have.</summary>
[Serializable]
public struct BaseClipProp
{
    public string? name;
    public float time;
    public float duration;
    public EClipEdgeType endEdgeType;
    /// <summary>How often a repeating clip plays.</summary>
    public ushort repeatCnt;
    public float blendIn;
    public float blendOut;

    public readonly float GetBlend(bool bIn) => bIn ? blendIn : blendOut;
}

/// <summary>What all events have.</summary>
[Serializable]
public struct BaseEventProp
{
    public string? name;
    public float time;
}

/// <summary>A clip that is a value.</summary>
/// <inheritdoc cref="ABaseClip"/>
public interface IValueClip : IBaseClip
{
    BaseClipProp BaseProp { get; }

    float IDataer.GetTime() => BaseProp.time;

    float IBaseClip.GetDuration() => BaseProp.duration;

    EClipEdgeType IBaseClip.GetEndEdgeType() => BaseProp.endEdgeType;

    ushort IBaseClip.GetRepeatCount() => BaseProp.repeatCnt;

    float IBaseClip.GetBlend(bool bIn) => BaseProp.GetBlend(bIn);
}

/// <summary>
/// A clip that is a class. One that is a value is an <see cref="IValueClip"/>. Both state the number of their kind as a constant
/// <c>TypeId</c>, where the pack tool finds it for cutscenes that name the class.
/// </summary>
public abstract class ABaseClip : IBaseClip
{
    public BaseClipProp baseProp;

    public abstract ushort GetIdType();

    public abstract ACutsceneDriver? CreateDriver();

    public string? GetName() => baseProp.name;

    public float GetTime() => baseProp.time;

    public float GetDuration() => baseProp.duration;

    public EClipEdgeType GetEndEdgeType() => baseProp.endEdgeType;

    public ushort GetRepeatCount() => baseProp.repeatCnt;

    public float GetBlend(bool bIn) => baseProp.GetBlend(bIn);
}

/// <inheritdoc cref="ABaseClip"/>
public abstract class ABaseEvent : IBaseEvent
{
    public BaseEventProp baseProp;

    public abstract ushort GetIdType();

    public abstract ACutsceneDriver? CreateDriver();

    public string? GetName() => baseProp.name;

    public float GetTime() => baseProp.time;
}

public static class IDataerUtl
{
    /// <summary>The game's own number of a custom clip or event, 0 for all others.</summary>
    public static uint GetCustomTypeID(IDataer? dataer) => dataer switch
    {
        CutsceneCustomClip clip => clip.customType,
        CutsceneCustomEvent custom => custom.customType,
        _ => 0,
    };

    /// <summary>The entry as its own class; a copy of one that is a value.</summary>
    /// <exception cref="InvalidCastException">It is of another kind.</exception>
    public static T? Cast<T>(this IDataer? dataer) where T : IDataer => (T?)dataer;
}
