using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Cutscene;

namespace Framework.AT.Runtime;

/// <summary>
/// Runs the logic of one cutscene. Each frame a chain of nodes gets on by one node. Nodes call scripts, which may do anything to the
/// cutscene meanwhile, also end it.
/// </summary>
public partial class AgentTree
{
    /// <summary>Nodes that lead to each other in a circle go on with the next frame, or end with the cutscene.</summary>
    private const int MostSteps = 500;

    private readonly NodeQueue m_vExecuting = new();
    private readonly NodeQueue m_vTickExecuting = new();
    /// <summary>When each node has run last, counted in nodes.</summary>
    private readonly Dictionary<short, long> m_vNodeExecTime = [];
    private long m_execOrder;
    private bool m_bEnable;
    private CutsceneInstance? m_pCutscene;
    private AgentTreeData? m_pData;
    private EnterTask? m_pStartTask;
    private EnterTask? m_pTickTask;
    private EnterTask? m_pExitTask;
    /// <summary>The queue that is walked now.</summary>
    private NodeQueue? m_pCurrentExcuting;

    private bool IsPlaying => m_pCutscene?.GetPlayable() is not null;

    public void SetCutscene(CutsceneInstance? instance) => m_pCutscene = instance;

    public CutsceneInstance? GetCutscene() => m_pCutscene;

    public bool Create(CutsceneGraph? data) => Create(data?.agentTree);

    public bool Create(AgentTreeData? agentTree)
    {
        Clear();
        if (agentTree is null)
            return false;
        m_pData = agentTree;
        foreach (var task in agentTree.tasks ?? [])
        {
            if (task.type == EnterTask.Start)
                m_pStartTask = task;
            else if (task.type == EnterTask.Tick)
                m_pTickTask = task;
            else if (task.type == EnterTask.Exit)
                m_pExitTask = task;
        }
        return true;
    }

    /// <summary>Begins with the start task; at the end the exit task runs at once, with all that follows it.</summary>
    public void Enable(bool bEnable)
    {
        if (m_bEnable == bEnable)
            return;
        m_bEnable = bEnable;
        if (bEnable)
        {
            Begin(m_vExecuting, m_pStartTask);
            Begin(m_vTickExecuting, m_pTickTask);
        }
        else if (m_pExitTask is not null)
        {
            Begin(m_vExecuting, m_pExitTask);
            try
            {
                RunOut(m_vExecuting);
            }
            catch (Exception e)
            {
                // The rest of the cutscene must still be cleared away.
                EngineLog.Exception(e, "running the last nodes of a cutscene");
            }
        }
    }

    /// <returns>false once the cutscene plays nothing and the logic has come to its end, its exit task included.</returns>
    public bool Update(float deltaTime)
    {
        if (m_pCutscene is null)
            return false;
        if (!m_bEnable)
            return true;
        if (!IsPlaying)
            return GoOnUnplayed();
        if (m_vTickExecuting.IsEmpty)
            Begin(m_vTickExecuting, m_pTickTask);
        Run(m_vTickExecuting);
        Run(m_vExecuting);
        return true;
    }

    /// <summary>Runs all tasks of a kind with the next update, but not those for start, tick and exit.</summary>
    /// <param name="bAutoReleaseAgvs">Whether the arguments go back to their pool, also when nothing runs.</param>
    public bool ExecuteTask(int type, VariableList? vArgvs, bool bAutoReleaseAgvs)
    {
        var found = false;
        if (m_bEnable && type > EnterTask.Exit)
        {
            foreach (var task in m_pData?.tasks ?? [])
                found |= task.type == type && ExecuteNode(task, vArgvs, false);
        }
        if (bAutoReleaseAgvs)
            VariablePool.Release(vArgvs);
        return found;
    }

    /// <summary>Runs a node with the next update.</summary>
    /// <inheritdoc cref="ExecuteTask"/>
    public bool ExecuteNode(BaseNode? pNode, VariableList? vArgvs, bool bAutoReleaseAgvs)
    {
        if (pNode is not null)
        {
            SetArguments(pNode.IsTask() ? pNode.GetOutports() : pNode.GetInports(), vArgvs);
            m_vExecuting.AddFirst(pNode);
        }
        if (bAutoReleaseAgvs)
            VariablePool.Release(vArgvs);
        return pNode is not null;
    }

    public BaseNode? GetNode(short guid) => m_pData?.GetNode(guid);

    public bool IsExecuted(short guid) => m_vNodeExecTime.ContainsKey(guid);

    /// <summary>For a node that runs: another one follows in its place. A condition stays, and ends by itself.</summary>
    public void PushDoNode(BaseNode currentNode, short nodeGuid)
    {
        if (m_pCurrentExcuting is null || GetNode(nodeGuid) is not { } node)
            return;
        if (!IsOverAction(currentNode.type))
            m_pCurrentExcuting.Remove(m_pCurrentExcuting.EntryOf(currentNode));
        m_pCurrentExcuting.AddLast(node);
    }

    /// <summary>Whether such a node runs only once, also when it fails.</summary>
    public bool IsOverAction(int actionType) => actionType == (int)EActionType.eCondition;

    public void Clear()
    {
        Enable(false);
        (m_pData, m_pStartTask, m_pTickTask, m_pExitTask, m_pCurrentExcuting) = (null, null, null, null, null);
        VariablePool.Release(m_vRuntimeVariables);
        m_vRuntimeVariables = null;
        m_vExecuting.Clear();
        m_vTickExecuting.Clear();
        m_vNodeExecTime.Clear();
    }

    public void Destroy()
    {
        Clear();
        m_pCutscene = null;
    }

    private static void Begin(NodeQueue queue, EnterTask? task)
    {
        if (task is null)
            return;
        queue.Clear();
        queue.AddFirst(task);
    }

    // What is still to run, and the tick task once more, may play another part. Otherwise this is the end.
    private bool GoOnUnplayed()
    {
        RunOut(m_vTickExecuting);
        RunOut(m_vExecuting);
        if (!IsPlaying && m_pTickTask is not null)
        {
            Begin(m_vTickExecuting, m_pTickTask);
            RunOut(m_vTickExecuting);
            RunOut(m_vExecuting);
        }
        if (IsPlaying)
            return true;
        Enable(false);
        return false;
    }

    /// <summary>Until only failing nodes are left, or another part is played.</summary>
    private void RunOut(NodeQueue queue)
    {
        var first = m_execOrder;
        long before;
        do
        {
            before = m_execOrder;
            Run(queue);
        }
        while (m_execOrder > before && m_execOrder < first + MostSteps && !(m_bEnable && IsPlaying));
    }

    /// <summary>Once through the queue. What follows a node runs in the same go unless that node was the last.</summary>
    private void Run(NodeQueue queue)
    {
        var outer = m_pCurrentExcuting;
        m_pCurrentExcuting = queue;
        var entry = queue.First;
        for (var steps = 0; steps < MostSteps && queue.Find(entry, out var next) is { } node; steps++)
        {
            var done = Execute(node);
            // The tree was cleared meanwhile, and may serve another cutscene by now.
            if (m_pCurrentExcuting != queue || m_pData is null)
                return;
            if (done || IsOverAction(node.type))
            {
                m_vNodeExecTime[node.guid] = ++m_execOrder;
                // Whoever has taken it out meanwhile has said what follows.
                if (queue.Remove(entry) && done)
                    Follow(queue, node.GetNexts(m_pData));
            }
            entry = next;
        }
        m_pCurrentExcuting = outer;
    }

    private static void Follow(NodeQueue queue, BaseNode?[] nodes)
    {
        foreach (var node in nodes)
        {
            if (node is not null && queue.EntryOf(node) == 0)
                queue.AddLast(node);
        }
    }

    /// <returns>false to try it again with the next frame.</returns>
    private bool Execute(BaseNode node)
    {
        if (node.IsTask())
            return true;
        return (EActionType)node.type switch
        {
            EActionType.eGetVariable or EActionType.eNewVariable => true,
            EActionType.eCondition => ConditionExecutor.OnExecute(this, node),
            EActionType.eOpVariable => VarOpExecutor.OnExecute(this, node),
            >= EActionType.eDotVariable and <= EActionType.eLerp => VectorOpExecutor.OnExecutor(this, node),
            EActionType.ePlaySubCutscene => CutscenePlayExecutor.OnExecute(this, node),
            EActionType.ePauseSubCutscene => CutscenePauseExecutor.OnExecute(this, node),
            EActionType.eResumeSubCutscene => CutsceneResumeExecutor.OnExecute(this, node),
            EActionType.eStopSubCutscene => CutsceneStopExecutor.OnExecute(this, node),
            EActionType.eSeekSubCutscene => CutsceneSeekExecutor.OnExecute(this, node),
            EActionType.eBindCutsceneTrackData => CutsceneBindTrackExecutor.OnExecute(this, node),
            _ => m_pCutscene?.OnAgentTreeExecute(this, node) ?? false,
        };
    }
}
