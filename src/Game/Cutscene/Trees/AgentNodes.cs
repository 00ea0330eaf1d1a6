using System;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>The kinds of nodes that aren't tasks. Those that the logic doesn't know itself are the game's.</summary>
public enum EActionType
{
    eActionBegin = 101,
    eGetVariable = 102,
    eCondition = 103,
    eOpVariable = 104,
    eDotVariable = 105,
    eCrossVariable = 106,
    eDistanceVariable = 107,
    eLerp = 108,
    eNewVariable = 109,
    ePlaySubCutscene = 201,
    ePauseSubCutscene = 202,
    eResumeSubCutscene = 203,
    eStopSubCutscene = 204,
    eSeekSubCutscene = 205,
    eBindCutsceneTrackData = 206,
    eCutsceneCustomEvent = 999,
    eCustomBegin = 1000,
}

/// <summary>Where a value enters or leaves a node.</summary>
public struct NodePort
{
    /// <summary>Of the declared variable that holds the value.</summary>
    public short varGuid;
    /// <summary>Other ports that may give the value instead.</summary>
    public DummyPort[]? dummyPorts;
}

/// <summary>Leads to a port of another node.</summary>
public struct DummyPort
{
    public static readonly DummyPort DEF;

    /// <summary>Of the other node; 0 for none.</summary>
    public short guid;
    /// <summary>0 for what enters that node, else what leaves it.</summary>
    public byte type;
    public byte slotIndex;

    [NotStored] public BaseNode? pNode;

    public readonly bool IsValid() => guid != 0 && pNode is not null;
}

public abstract class BaseNode
{
    public short guid;
    /// <summary>An <see cref="EActionType"/>, or the number of a task.</summary>
    public int type;
    public short[]? nextActions;

    private BaseNode?[]? m_vNextNodes;

    public virtual bool IsTask() => false;

    public abstract NodePort[]? GetInports();

    public abstract NodePort[]? GetOutports();

    public int GetInportCount() => GetInports()?.Length ?? 0;

    public int GetOutportCount() => GetOutports()?.Length ?? 0;

    /// <summary>Those that run after it; null where there is no such node.</summary>
    public BaseNode?[] GetNexts(AgentTreeData pData) => m_vNextNodes ??= Array.ConvertAll(nextActions ?? [], pData.GetNode);
}

public class ActionNode : BaseNode
{
    public NodePort[]? inPorts;
    public NodePort[]? outPorts;

    public override NodePort[]? GetInports() => inPorts;

    public override NodePort[]? GetOutports() => outPorts;
}

/// <summary>Something for the game to do.</summary>
public class CutsceneEvent : ActionNode
{
    public int eventType;
}

/// <summary>Where the logic begins when something happens. Its arguments leave it towards the nodes behind it.</summary>
public class EnterTask : BaseNode
{
    public const int Start = 1, Tick = 2, Exit = 3;

    public NodePort[]? argvs;

    public override bool IsTask() => true;

    public override NodePort[]? GetInports() => null;

    public override NodePort[]? GetOutports() => argvs;
}
