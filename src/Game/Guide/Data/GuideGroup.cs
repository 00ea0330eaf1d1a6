using System.Collections.Generic;

namespace Framework.Guide;

/// <summary>One guide: the nodes that it consists of. They refer to each other by numbers until <see cref="Init"/> has linked them.</summary>
public class GuideGroup : IUserData
{
    public const ushort NoTag = ushort.MaxValue;

    public int Guid;
    public int priority;

    /// <summary>By which is remembered that the guide is done.</summary>
    public ushort Tag = NoTag;

    /// <summary>Once it has ended, it doesn't start again before the triggers are refreshed.</summary>
    public bool bRemoveOver;
    public bool bChangeStateBreak;

    /// <summary>The first one is taken when the guide is started by its number.</summary>
    public List<TriggerNode> vTriggers = [];
    public List<ExcudeNode> vExcudes = [];
    public List<StepNode> vSteps = [];
    public List<GuideOperate> vOperates = [];
    public List<ArgvPort> vPorts = [];

    private readonly Dictionary<int, ArgvPort> m_vPorts = [];
    private readonly Dictionary<int, BaseNode> m_vNodes = [];
    private bool m_bInited;

    public void Init(bool bForece)
    {
        if (m_bInited && !bForece)
            return;
        m_bInited = true;
        BuildMapping();
        vPorts.ForEach(port => port.Init());
        vExcudes.ForEach(node => node.Init(this));
        vSteps.ForEach(node => node.Init(this));
        vOperates.ForEach(node => node.Init(this));
        vTriggers.ForEach(node => node.Init(this));
    }

    /// <summary>Of several with one number, the last one counts.</summary>
    public void BuildMapping()
    {
        m_vPorts.Clear();
        m_vNodes.Clear();
        vPorts.ForEach(port => m_vPorts[port.guid] = port);
        vSteps.ForEach(node => m_vNodes[node.Guid] = node);
        vOperates.ForEach(node => m_vNodes[node.Guid] = node);
        vTriggers.ForEach(node => m_vNodes[node.Guid] = node);
        vExcudes.ForEach(node => m_vNodes[node.Guid] = node);
    }

    /// <returns>null for 0, which means no node.</returns>
    public T? GetNode<T>(int guide) where T : BaseNode => guide == 0 ? null : m_vNodes.GetValueOrDefault(guide) as T;

    public ArgvPort? GetPort(int guide) => m_vPorts.GetValueOrDefault(guide);
}
