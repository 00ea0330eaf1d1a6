using System;

namespace Framework.Guide;

/// <summary>What a step waits for. Other numbers are the game's own, or decided by the scripts.</summary>
public enum GuideStepType
{
    ClickUI = 100,
    Slide = 101,
    SlideCheckDirection = 102,
    SlideCheckDirectionImmediately = 103,
    ClickZoom = 104,
    ClickAnywhere = 105,
    WaitGameobjectActive = 106,
    WaitGameobjectCanClick = 107,
    CustomBegin = 3000,
    CustomEnd = 5000,
}

/// <summary>What an execute node does. Other numbers are the game's own, or done by the scripts.</summary>
public enum GuideExcudeType
{
    MaskAble = 1,
    Tips = 2,
    TipsByGUI = 3,
    SetGuideOger = 4,
    CustomBegin = 4000,
    CustomEnd = 6000,
}

/// <summary>How a port is compared with a constant.</summary>
public enum EOpType
{
    /// <summary>Always holds.</summary>
    None = 0,
    ValueGreater = 1,
    ValueLess = 2,
    ValueGreaterEqual = 3,
    ValueLessEqual = 4,
    /// <summary>Texts if either is one, else numbers.</summary>
    ValueEqual = 5,
    UnEqual = 6,
    /// <summary>They have a bit in common.</summary>
    Xor = 7,
}

/// <summary>For the authoring tools.</summary>
[Flags]
public enum EArgvFalg : byte
{
    None = 0,
    Get = 1,
    Set = 2,
    All = 3,
    GetAndPort = 4,
    SetAndPort = 8,
    PortAll = 12,
}

/// <inheritdoc cref="EArgvFalg"/>
public enum EBitGuiType
{
    None = 0,
    Normal = 1,
    Offset = 2,
}

public enum EVariableType : byte
{
    eInt = 0,
    eString = 1,
}

/// <summary>Marks what is handed through the guide without being looked at.</summary>
public interface IUserData;
