using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

/// <summary>Whatever a guide can come to. Its number is unique within its guide.</summary>
public abstract class BaseNode
{
    public int Guid;
    [NotStored] public GuideGroup? guideGroup;

    public int guideGroupGUID => guideGroup?.Guid ?? 0;

    public abstract int GetEnumType();

    /// <summary>The node's variables in their order, by which handlers know them.</summary>
    public virtual List<ArgvPort>? GetArgvPorts() => null;

    public virtual List<IUserData>? GetBeginEvents() => null;

    public virtual List<IUserData>? GetEndEvents() => null;

    /// <summary>Writes into the node's ports what the game has to say.</summary>
    public virtual void FillArgv(VariablePort? argvs)
    {
        if (argvs?.GetPorts() is not { } values || GetArgvPorts() is not { } ports)
            return;
        foreach (var (index, data) in values)
        {
            if (index >= ports.Count)
                continue;
            if (data.type == EVariableType.eString)
                ports[index].fillStrValue = data.strValue;
            else
                ports[index].fillValue = data.value;
        }
    }

    public virtual void Init(GuideGroup group) => guideGroup = group;

    /// <summary>By which is remembered that the guide is done.</summary>
    public ushort GetTag() => guideGroup?.Tag ?? GuideGroup.NoTag;
}

/// <summary>A node at which a guide can stand. What follows it is chosen by operates, if it has any.</summary>
public abstract class SeqNode : BaseNode
{
    /// <summary>The operates, of which the first one that passes says what comes next.</summary>
    public int[] Ops = [];

    /// <summary>What comes next without operates; 0 ends the guide.</summary>
    public int nextGuid;

    /// <summary>An execute node at the guide's beginning is passed while it starts.</summary>
    public bool bFireCheck;

    [NotStored] public SeqNode? pNext;
    [NotStored] public List<GuideOperate>? vOps;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        (pNext, vOps) = (null, null);
        if (Ops is not { Length: > 0 })
        {
            pNext = group.GetNode<SeqNode>(nextGuid);
            return;
        }
        vOps = [];
        foreach (var id in Ops)
        {
            if (group.GetNode<GuideOperate>(id) is { } operate)
                vOps.Add(operate);
        }
    }

    /// <summary>Seconds until the node is executed.</summary>
    public virtual float GetDeltaTime() => 0;

    /// <summary>Seconds after which the guide goes on by itself; 0 for never.</summary>
    public virtual float GetAutoNextTime() => 0;

    /// <summary>What is done when that time is over.</summary>
    public virtual ExcudeNode? GetAutoExcudeNode() => null;

    public virtual bool IsAutoNext() => true;

    /// <summary>Whether it is done is asked in every frame, not only after input.</summary>
    public virtual bool IsAutoSignCheck() => false;

    /// <summary>It is left as soon as one of the game's listeners says that it has failed.</summary>
    public virtual bool IsSuccessedListenerBreak() => false;

    /// <summary>A click on something else ends the guide.</summary>
    public virtual bool IsOption() => false;

    /// <summary>Seconds after its start for which nothing completes it.</summary>
    public virtual float GetDeltaSignTime() => 0;
}

/// <summary>A node of one of many types, with ports.</summary>
public abstract class TypedNode : SeqNode
{
    public int type = -1;
    public int[] argvGuids = [];

    public readonly List<ArgvPort> _Ports = [];

    public override int GetEnumType() => type;

    public override List<ArgvPort> GetArgvPorts() => _Ports;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        _Ports.Clear();
        foreach (var id in argvGuids ?? [])
        {
            if (group.GetPort(id) is { } port)
                _Ports.Add(port);
        }
    }

    protected static List<IUserData>? BuildEvents(string[]? commands)
    {
        if (commands is not { Length: > 0 })
            return null;
        var events = new List<IUserData>(commands.Length);
        foreach (var command in commands)
        {
            if (GuideSystem.getInstance().BuildEvent(command) is { } built)
                events.Add(built);
        }
        return events;
    }
}

/// <summary>Starts its guide when the game fires its type.</summary>
public class TriggerNode : TypedNode, IQuickSort<TriggerNode>, IUserData
{
    /// <summary>Of several triggers the highest one is tried first. A running guide gives way to one as high or higher.</summary>
    public int priority;
    public string[] Events = [];

    [NotStored] public List<IUserData>? vEvents;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        vEvents = BuildEvents(Events);
    }

    public int CompareTo(int type, TriggerNode other) => priority.CompareTo(other.priority);

    /// <summary>Writes the arguments into the ports, in order.</summary>
    public void FillArgv(VariableList? argvs)
    {
        for (var i = 0; i < _Ports.Count && i < (argvs?.GetVarCount() ?? 0); i++)
        {
            if (argvs!.GetVarType(i) == EVariableType.eString)
                _Ports[i].fillStrValue = argvs.GetString(i, null);
            else
                _Ports[i].fillValue = argvs.GetInt(i, 0);
        }
    }
}

/// <summary>A node that has events before and after it.</summary>
public abstract class EventNode : TypedNode
{
    public string[] beginEvents = [];
    public string[] endEvents = [];

    [NotStored] public List<IUserData>? vBeginEvents;
    [NotStored] public List<IUserData>? vEndEvents;

    public override List<IUserData>? GetBeginEvents() => vBeginEvents;

    public override List<IUserData>? GetEndEvents() => vEndEvents;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        (vBeginEvents, vEndEvents) = (BuildEvents(beginEvents), BuildEvents(endEvents));
    }
}

/// <summary>Changes the guide's panel, or asks the game to do something.</summary>
public class ExcudeNode : EventNode;

/// <summary>Waits for the player.</summary>
public class StepNode : EventNode
{
    /// <inheritdoc cref="SeqNode.GetDeltaTime"/>
    public float fDeltaTime;

    /// <inheritdoc cref="SeqNode.GetDeltaSignTime"/>
    public float fDeltaSignTime;
    public bool bOption;

    /// <summary>The guide goes on by itself: after <see cref="fAutoTime"/>, or at once.</summary>
    public bool bAutoNext;
    public bool bAutoSignCheck;
    public bool bSuccessedListenerBreak;

    /// <summary>The node after which the guide goes on when the listeners say no.</summary>
    public int nSuccessedBreakSkipTo = -1;
    public float fAutoTime;
    public int autoExcudeNodeGuid;

    [NotStored] public ExcudeNode? pAutoExcudeNode;
    [NotStored] public BaseNode? pSuccessedListenerBreakNode;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        pAutoExcudeNode = group.GetNode<ExcudeNode>(autoExcudeNodeGuid);
        pSuccessedListenerBreakNode = group.GetNode<BaseNode>(nSuccessedBreakSkipTo);
    }

    public override float GetDeltaTime() => fDeltaTime;

    public override float GetAutoNextTime() => bAutoNext ? fAutoTime : 0;

    public override ExcudeNode? GetAutoExcudeNode() => pAutoExcudeNode;

    public override bool IsAutoNext() => bAutoNext;

    public override bool IsAutoSignCheck() => bAutoSignCheck;

    public override bool IsSuccessedListenerBreak() => bSuccessedListenerBreak;

    public override bool IsOption() => bOption;

    public override float GetDeltaSignTime() => fDeltaSignTime;
}

/// <summary>Leads to another node if its conditions hold.</summary>
public class GuideOperate : BaseNode
{
    public VarPort[] Vars = [];

    /// <summary>Each bit joins two neighbours. If any is set, one condition is enough; else all must hold.</summary>
    public byte Relation;
    public int NextNode;

    [NotStored] public BaseNode? pNext;

    public override int GetEnumType() => -1;

    public override void Init(GuideGroup group)
    {
        base.Init(group);
        foreach (var test in Vars ?? [])
            test?.Init(group);
        pNext = group.GetNode<BaseNode>(NextNode);
    }

    /// <param name="vTrackNode">The nodes that the guide has come to; without any, nothing passes.</param>
    public bool Operate(List<BaseNode> vTrackNode)
    {
        if (vTrackNode.Count == 0)
            return false;
        if (Vars is not { Length: > 0 })
            return true;
        var passed = 0;
        foreach (var test in Vars)
        {
            if (test?.Holds(vTrackNode) ?? true)
                passed++;
        }
        var joins = (1 << Math.Min(Vars.Length - 1, 8)) - 1;
        return (Relation & joins) != 0 ? passed > 0 : passed == Vars.Length;
    }
}
