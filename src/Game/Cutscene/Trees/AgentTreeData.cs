using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.AT.Runtime;

/// <summary>The logic of a cutscene as it was written: nodes that lead to each other, and their variables. All who play it share it.</summary>
public class AgentTreeData
{
    public EnterTask[]? tasks;
    public ActionNode[]? actions;
    public CutsceneEvent[]? events;
    public VaribaleSerizlizeGuidData varGuids;

    private readonly Dictionary<short, IVariable> m_vVariables = [];
    private readonly Dictionary<short, BaseNode> m_vNodes = [];

    /// <param name="content">Null when the fields are filled already.</param>
    /// <returns>false for data that can't be read; it has been logged.</returns>
    public bool Deserialize(string? content)
    {
        try
        {
            if (!string.IsNullOrEmpty(content))
                JsonMap.Fill(content, this);
            Init();
            return true;
        }
        catch (Exception e)
        {
            EngineLog.Exception(e, "reading the logic of a cutscene");
            return false;
        }
    }

    public BaseNode? GetNode(short guid) => m_vNodes.GetValueOrDefault(guid);

    public IVariable? GetVariable(short guid) => m_vVariables.GetValueOrDefault(guid);

    public int GetNodeCnt() => (tasks?.Length ?? 0) + (actions?.Length ?? 0) + (events?.Length ?? 0);

    /// <summary>Whether there is any logic.</summary>
    public bool IsValid() => GetNodeCnt() > 0;

    private void Init()
    {
        m_vVariables.Clear();
        Add(varGuids.boolVariables, variable => variable.guid);
        Add(varGuids.intVariables, variable => variable.guid);
        Add(varGuids.floatVariables, variable => variable.guid);
        Add(varGuids.stringVariables, variable => variable.guid);
        Add(varGuids.vec2Variables, variable => variable.guid);
        Add(varGuids.vec3Variables, variable => variable.guid);
        Add(varGuids.vec4Variables, variable => variable.guid);
        Add(varGuids.objIdVariables, variable => variable.guid);
        m_vNodes.Clear();
        Add(ref tasks);
        Add(ref actions);
        Add(ref events);
    }

    private void Add<T>(T[]? variables, Func<T, short> guid) where T : IVariable
    {
        foreach (var variable in variables ?? [])
            m_vVariables[guid(variable)] = variable;
    }

    // A damaged text may have nothing where a node should be.
    private void Add<T>(ref T[]? nodes) where T : BaseNode
    {
        nodes = Array.FindAll(nodes ?? [], node => node is not null);
        foreach (var node in nodes)
            m_vNodes[node.guid] = node;
    }
}

/// <summary>The declared variables. Their values are those that they begin with.</summary>
public struct VaribaleSerizlizeGuidData
{
    public VariableBool[]? boolVariables;
    public VariableInt[]? intVariables;
    public VariableFloat[]? floatVariables;
    public VariableString[]? stringVariables;
    public VariableVec2[]? vec2Variables;
    public VariableVec3[]? vec3Variables;
    public VariableVec4[]? vec4Variables;
    public VariableObjId[]? objIdVariables;
}
