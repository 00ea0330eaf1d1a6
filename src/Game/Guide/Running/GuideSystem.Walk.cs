using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

// How a guide gets from one node to the next.
public partial class GuideSystem
{
    /// <summary>So many nodes are passed at once only by a guide that goes in circles.</summary>
    private const int MostSteps = 1000;
    private const int MostAutoNodes = 100;

    /// <summary>Stands for the visit of a guide that is still being started.</summary>
    private const int NotBegun = -1;

    private readonly List<BaseNode> m_vTracking = new(16);
    private SeqNode? m_pDoingNode;
    private float m_fAutoNextDelta;
    private float m_fDeltaDelta;
    private float m_fDeltaSign;

    /// <summary>Counts the nodes that a guide has stood at, so that the same node counts anew when the guide comes back to it.</summary>
    private int nVisit;

    /// <summary>One frame.</summary>
    /// <param name="fFrame">Seconds.</param>
    public void Update(float fFrame)
    {
        if (!m_bEnableSystem)
            return;
        try
        {
            m_GuidePanel?.Update(fFrame);
            if (m_pDoingTriggerNode is not null)
                Advance(fFrame);
        }
        catch (Exception e)
        {
            Fail(e);
        }
    }

    public void DoNext() => GotoNode(null, false);

    /// <summary>Leaves the current node.</summary>
    /// <param name="pGo">The node after which the guide goes on; null for the current one.</param>
    /// <param name="bCallAutoNext">The game is told that the guide goes on by itself, also if the node wouldn't.</param>
    public void GotoNode(BaseNode? pGo, bool bCallAutoNext)
    {
        if (m_pDoingTriggerNode is null || IsEnding)
            return;
        var visit = nVisit;
        if (m_pDoingNode is { } current)
        {
            if (bCallAutoNext || current.IsAutoNext() || current.GetAutoNextTime() > 0)
                OnNodeAutoNext(current);
            if (!StillAt(visit))
                return;
            OnEvent(current.GetEndEvents());
            if (!StillAt(visit))
                return;
            if (current is StepNode step)
                GuideStepHandler.OnGuideLeaveNode(step);
        }
        var next = CheckNext(pGo ?? m_pDoingNode);
        if (!StillAt(visit))
            return;
        if (next is null || IsEndless(next))
        {
            if (bGuideLogEnable)
                Log($"当前引导节点没有满足触发条件,或者没有下一个节点,,开始结束当前引导:{m_pDoingNode?.guideGroupGUID}", ELogType.Warning);
            OverGuide(true);
            return;
        }
        SetDoingNod(next);
        // Whoever hears that it isn't a must may begin another guide.
        if (!StillAt(visit + 1))
            return;
        AddTracking(next);
        SetCountdowns(next);
        if (m_fDeltaDelta <= 0)
            Execute(next);
    }

    public void SetDoingNod(SeqNode? node)
    {
        m_pDoingNode = node;
        nVisit++;
        if (node is StepNode { bOption: true })
            OnGuideNoForce?.Invoke();
    }

    public void AddTracking(BaseNode? node) => Add(m_vTracking, node);

    /// <summary>Where a guide goes on after a node that is done; execute nodes reached through operates are done on the way.</summary>
    public SeqNode? CheckNext(BaseNode? node)
    {
        var steps = 0;
        return Walk(node, m_vTracking, nVisit, ref steps);
    }

    /// <summary>Where a guide begins after a node; execute nodes that are checked at the start are done on the way.</summary>
    public SeqNode? CheckStart(BaseNode? node) => RunThrough(node, m_vTracking);

    public void OnNodeCall(BaseNode? node)
    {
        if (node is null || m_vCallbacks.Count == 0)
            return;
        if (node is StepNode step)
        {
            m_GuidePanel?.ClearWidget();
            GuideStepHandler.OnGuideExecuteNode(step);
        }
        else if (node is ExcudeNode execute)
            GuideExecudeHandler.OnGuideExecuteNode(execute);
        for (var i = 0; i < m_vCallbacks.Count; i++)
            m_vCallbacks[i].OnGuideExecuteNode(node);
    }

    public void OnEvent(List<IUserData>? events)
    {
        for (var i = 0; i < (events?.Count ?? 0); i++)
        {
            var taken = false;
            for (var c = 0; c < m_vCallbacks.Count && !taken; c++)
                taken = m_vCallbacks[c].OnTriggerGuideEvent(events![i], null);
        }
    }

    public void OnNodeAutoNext(BaseNode node)
    {
        if (node is StepNode step)
        {
            m_GuidePanel?.ClearWidget();
            if (GuideStepHandler.OnGuideNodeAutoNext(step))
                return;
        }
        for (var i = 0; i < m_vCallbacks.Count; i++)
            m_vCallbacks[i].OnGuideNodeAutoNext(node);
    }

    /// <returns>false as soon as one of the listeners says that the step has failed.</returns>
    public bool OnGuideSuccssedListener(BaseNode node)
    {
        for (var i = 0; i < m_vCallbacks.Count; i++)
        {
            if (!m_vCallbacks[i].OnGuideSuccssedListener(node))
                return false;
        }
        return true;
    }

    private static void Add(List<BaseNode> track, BaseNode? node)
    {
        if (node is not null && !track.Contains(node))
            track.Add(node);
    }

    /// <summary>The nodes pass by themselves, nothing chooses among them, and they come back to the first: nobody could ever end this.</summary>
    private static bool IsEndless(SeqNode node)
    {
        var at = node;
        for (var i = 0; i < MostSteps && PassesAtOnce(at); i++)
        {
            at = at.pNext;
            if (at is null)
                return false;
            if (!ReferenceEquals(at, node))
                continue;
            EngineLog.Error($"The guide {node.guideGroupGUID} ends: its node {node.Guid} leads to itself, and nothing there waits for the player");
            return true;
        }
        return false;
    }

    private static bool PassesAtOnce(SeqNode node) =>
        node.vOps is not { Count: > 0 } && node.IsAutoNext() && node.GetAutoNextTime() <= 0 && node.GetDeltaTime() <= 0;

    private bool IsEnding => nEndedRun == nRun;

    private bool StillAt(int visit) => visit == nVisit && m_pDoingTriggerNode is not null && !IsEnding;

    private void SetCountdowns(SeqNode node) =>
        (m_fDeltaDelta, m_fDeltaSign, m_fAutoNextDelta) = (node.GetDeltaTime(), node.GetDeltaSignTime(), node.GetAutoNextTime());

    private void Execute(SeqNode node)
    {
        var visit = nVisit;
        OnEvent(node.GetBeginEvents());
        if (StillAt(visit))
            OnNodeCall(node);
    }

    private void Advance(float fFrame)
    {
        if (m_fDeltaDelta > 0)
        {
            m_fDeltaDelta -= fFrame;
            if (m_fDeltaDelta > 0)
                return;
            m_fDeltaDelta = 0;
            var begun = nVisit;
            if (m_pDoingNode is { } begins)
                Execute(begins);
            // Where scripts have led the guide meanwhile, other delays hold.
            if (begun != nVisit)
                return;
        }
        if (m_fDeltaSign > 0)
            m_fDeltaSign = Math.Max(0, m_fDeltaSign - fFrame);
        if (m_pDoingNode is not { } node)
            return;
        var visit = nVisit;
        if (node.GetAutoNextTime() > 0)
        {
            // Who is at another window hasn't let the time pass.
            if (!Screen.HasLostFocus)
                m_fAutoNextDelta -= fFrame;
            if (m_fAutoNextDelta > 0)
                return;
            RunAutoNodes(node.GetAutoExcudeNode(), visit);
        }
        else if (!node.IsAutoNext() && IsWaiting(node))
            return;
        if (StillAt(visit))
            GotoNode(null, false);
    }

    private bool IsWaiting(SeqNode node)
    {
        var visit = nVisit;
        if (node.IsAutoSignCheck() && OnNodeSign(node))
        {
            if (StillAt(visit))
                GotoNode(null, false);
            return true;
        }
        if (!StillAt(visit) || !node.IsSuccessedListenerBreak() || OnGuideSuccssedListener(node) || !StillAt(visit))
            return true;
        if (node is not StepNode { pSuccessedListenerBreakNode: { } after })
            return false;
        GotoNode(after, true);
        return true;
    }

    private void RunAutoNodes(ExcudeNode? node, int visit)
    {
        for (var i = 0; i < MostAutoNodes && node is not null; i++)
        {
            ExecuteWhole(node, visit);
            if (!StillAt(visit))
                return;
            node = CheckNext(node) as ExcudeNode;
            if (!StillAt(visit))
                return;
        }
    }

    private void ExecuteWhole(ExcudeNode node, int visit)
    {
        OnEvent(node.GetBeginEvents());
        if (!HasLeft(visit))
            OnNodeCall(node);
        if (!HasLeft(visit))
            OnEvent(node.GetEndEvents());
    }

    private bool HasLeft(int visit) => visit != NotBegun && visit != nVisit;

    private SeqNode? RunThrough(BaseNode? node, List<BaseNode> track)
    {
        var steps = 0;
        while (true)
        {
            var next = Walk(node, track, NotBegun, ref steps);
            if (next is not ExcudeNode execute)
                return next;
            Add(track, execute);
            if (!execute.bFireCheck || (execute.vOps is not { Count: > 0 } && execute.pNext is not ExcudeNode))
                return execute;
            ExecuteWhole(execute, NotBegun);
            node = execute;
        }
    }

    /// <param name="visit">The walk ends as soon as scripts have led the guide elsewhere.</param>
    private SeqNode? Walk(BaseNode? node, List<BaseNode> track, int visit, ref int steps)
    {
        while (node is not null)
        {
            if (steps++ >= MostSteps)
            {
                EngineLog.Error($"The guide {node.guideGroupGUID} goes in circles at its node {node.Guid}");
                return null;
            }
            Add(track, node);
            var operate = node as GuideOperate;
            if (node is SeqNode passed)
            {
                if (passed is ExcudeNode execute)
                    ExecuteWhole(execute, visit);
                if (HasLeft(visit))
                    return null;
                if (passed.vOps is not { Count: > 0 } ops)
                    return passed.pNext;
                operate = ops.Find(op => op.Operate(track));
                if (operate?.pNext is not GuideOperate)
                    return operate?.pNext as SeqNode;
            }
            else if (operate?.Operate(track) != true)
                return null;
            node = operate.pNext;
        }
        return null;
    }
}
