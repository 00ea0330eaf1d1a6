using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Framework.Guide;

// How a guide starts and ends.
public partial class GuideSystem
{
    /// <summary>Guides that scripts start when they hear of a start, and so on.</summary>
    private const int MostNestedStarts = 8;

    private TriggerNode? m_pDoingTriggerNode;
    private int nStarting;

    /// <summary>Counts the guides that have started.</summary>
    private int nRun;

    /// <summary>The run whose end has been told.</summary>
    private int nEndedRun = -1;

    /// <summary>Fires a trigger type: the highest of its triggers that can starts its guide.</summary>
    /// <param name="pStartNode">Where the guide is taken up; null for its beginning.</param>
    /// <param name="bForce">Also if the guide is done, or a higher one runs.</param>
    /// <param name="pArgvs">What the trigger's ports get.</param>
    /// <returns>Whether a guide has started, or runs already.</returns>
    public bool OnTrigger(int triggerType, BaseNode? pStartNode, bool bForce, VariableList? pArgvs)
    {
        if (!m_bEnableSystem || !m_vTriggers.TryGetValue(triggerType, out var list) || list.Count == 0)
            return false;
        // What scripts do meanwhile changes the list, and everybody who fires a trigger shares one list of arguments.
        var triggers = list.ToArray();
        var argvs = new VariableList();
        argvs.Copy(pArgvs);
        for (var i = triggers.Length - 1; i >= 0; i--)
        {
            var trigger = triggers[i];
            if (!m_vTriggers.TryGetValue(triggerType, out list) || !list.Contains(trigger))
                continue;
            if (bGuideLogEnable)
                Log($"检测引导组:{trigger.guideGroupGUID},触发类型:{triggerType}", ELogType.Warning);
            if (!OnTrigger(trigger, pStartNode, bForce, argvs))
                continue;
            if (bGuideLogEnable)
            {
                Log($"引导组:{trigger.guideGroupGUID},满足触发条件,不执行以下引导id:", ELogType.Warning);
                for (var left = i - 1; left >= 0; left--)
                    Log($"不检测的引导组id:{triggers[left].guideGroupGUID}", ELogType.Warning);
            }
            return true;
        }
        return false;
    }

    /// <inheritdoc cref="OnTrigger(int, BaseNode, bool, VariableList)"/>
    public bool OnTrigger(TriggerNode pTrigger, BaseNode? pStartNode, bool bForce, VariableList? pArgvs)
    {
        if (!m_bEnableSystem)
            return false;
        if (ReferenceEquals(pTrigger, m_pDoingTriggerNode))
        {
            if (bGuideLogEnable)
                Log($"当前正在执行的引导组和触发的引导组一致:{pTrigger.GetTag()}", ELogType.Warning);
            return true;
        }
        if (!bForce && !MayStart(pTrigger))
            return false;
        if (nStarting >= MostNestedStarts)
        {
            EngineLog.Error($"The guide {pTrigger.guideGroupGUID} doesn't start: guides start each other without end");
            return false;
        }
        nStarting++;
        var (visit, wasShown, wasDark) = (nVisit, m_GuidePanel is { IsShown: true }, m_GuidePanel?.BgMask is { ActiveSelf: true });
        var told = m_GuidePanel?.TellsAgain;
        try
        {
            if (Start(pTrigger, pStartNode, bForce, pArgvs))
                return true;
            // Nobody else would take away what its first nodes have shown, and a mask takes every touch.
            if (m_pDoingTriggerNode is null && m_GuidePanel is { IsShown: true } panel && (!wasShown || panel.m_bDoing))
                panel.Hide();
            else if (StillAt(visit) && m_GuidePanel is { } running)
            {
                running.SetMaskActive(wasDark);
                if (running.TellsAgain != told)
                {
                    running.ClearTipDock();
                    told?.Invoke();
                }
            }
            return false;
        }
        catch (Exception e)
        {
            Fail(e);
            return false;
        }
        finally
        {
            nStarting--;
        }
    }

    /// <summary>Starts a guide by its number.</summary>
    /// <param name="curState">The trigger's argument.</param>
    /// <inheritdoc cref="OnTrigger(int, BaseNode, bool, VariableList)"/>
    public bool DoGuide(int guide, int curState, BaseNode? pStartNode, bool bForce)
    {
        if (m_vDatas is null || !m_vDatas.TryGetValue(guide, out var group) || group.vTriggers.Count == 0)
            return false;
        var argvs = VariableList.Get(2);
        argvs.AddInt(curState);
        return OnTrigger(group.vTriggers[0], pStartNode, bForce, argvs);
    }

    /// <param name="bCheckRecord">The guide counts as done: it may be one that doesn't start again for now.</param>
    public void OverGuide(bool bCheckRecord)
    {
        if (m_pDoingTriggerNode is { } trigger)
        {
            var run = nRun;
            if (nEndedRun == run)
            {
                // Its end is just being told, and whoever hears of it ends it once more.
                if (bCheckRecord)
                    RemoveOver(trigger);
                return;
            }
            try
            {
                OnTriggerNodeEnd(trigger, bCheckRecord);
            }
            catch (Exception e)
            {
                EngineLog.Exception(e, $"telling that the guide {trigger.guideGroupGUID} ends");
            }
            if (run != nRun)
                return;
        }
        m_pDoingTriggerNode = null;
        SetDoingNod(null);
        m_fDeltaDelta = m_fDeltaSign = m_fAutoNextDelta = 0;
        m_vTracking.Clear();
        if (bGuideLogEnable)
            Log("结束当前引导", ELogType.Warning);
        m_GuidePanel?.Hide();
    }

    /// <summary>A step that isn't a must is left by a click elsewhere.</summary>
    public void OverOptionState()
    {
        if (m_pDoingNode is StepNode step && step.IsOption())
            OverGuide(false);
    }

    public void OnTriggerNodeEnd(TriggerNode? trigger, bool bCheckRecord)
    {
        if (trigger is null)
            return;
        if (ReferenceEquals(trigger, m_pDoingTriggerNode))
            nEndedRun = nRun;
        if (bCheckRecord)
            OnEvent(trigger.GetEndEvents());
        OnGuideGroupStatus(trigger, false);
        if (bCheckRecord)
            RemoveOver(trigger);
    }

    public void OnGuideGroupStatus(BaseNode trigger, bool bDoing)
    {
        if (m_GuidePanel is { } panel)
        {
            if (bDoing)
                panel.ResetData();
            panel.m_bDoing = false;
            if (bDoing)
                panel.Show();
            else
                panel.Hide();
        }
        for (var i = 0; i < m_vCallbacks.Count; i++)
            m_vCallbacks[i].OnGuideGroupStatus(trigger, bDoing);
    }

    /// <summary>Ends a guide that can't go on, so that the player can.</summary>
    /// <param name="reason">What is wrong with it, for the log.</param>
    public void GiveUp(string reason)
    {
        if (m_pDoingTriggerNode is not { } trigger)
            return;
        EngineLog.Error($"The guide {trigger.guideGroupGUID} ends at its node {m_pDoingNode?.Guid}: {reason}");
        OverGuide(true);
    }

    private void Fail(Exception e)
    {
        EngineLog.Exception(e, $"the guide {m_pDoingTriggerNode?.guideGroupGUID} at its node {m_pDoingNode?.Guid}, which ends");
        OverGuide(true);
    }

    private bool Start(TriggerNode pTrigger, BaseNode? pStartNode, bool bForce, VariableList? pArgvs)
    {
        // The running guide keeps its own track until it has ended.
        var track = new List<BaseNode> { pTrigger };
        pTrigger.FillArgv(pArgvs);
        var before = nRun;
        var start = pStartNode switch
        {
            null or TriggerNode => RunThrough(pTrigger, track),
            GuideOperate => RunThrough(pStartNode, track),
            _ => pStartNode as SeqNode,
        };
        // Scripts have been asked meanwhile.
        if (start is null || !m_bEnableSystem || (before != nRun && !bForce && !MayStart(pTrigger)))
            return false;
        if (bGuideLogEnable)
            Log($"开始引导节点:{start.guideGroupGUID}", ELogType.Warning);
        if (m_pDoingTriggerNode is { } running)
        {
            if (bGuideLogEnable && running.guideGroup is not null && pTrigger.guideGroup is not null)
                Log($"触发引导组id:{pTrigger.guideGroupGUID},优先级::{pTrigger.priority},大于当前正在执行的引导组:{running.guideGroupGUID},优先级:{running.priority},覆盖当前正在执行的引导组", ELogType.Warning);
            before = nRun;
            OverGuide(true);
            if (!m_bEnableSystem || before != nRun)
                return false;
        }

        nRun++;
        m_pDoingTriggerNode = pTrigger;
        m_vTracking.Clear();
        m_vTracking.AddRange(track);
        var visit = nVisit + 1;
        SetDoingNod(start);
        if (!StillAt(visit))
            return true;
        AddTracking(start);
        SetCountdowns(start);
        OnGuideGroupStatus(pTrigger, true);
        if (StillAt(visit))
            OnEvent(pTrigger.GetBeginEvents());
        if (StillAt(visit))
            OnNodeCall(pTrigger);
        if (StillAt(visit) && m_fDeltaDelta <= 0)
            Execute(start);
        return true;
    }

    private bool MayStart(TriggerNode pTrigger)
    {
        if (m_pDoingTriggerNode is { } running && pTrigger.priority < running.priority)
        {
            if (bGuideLogEnable && running.guideGroup is not null && pTrigger.guideGroup is not null)
                Log($"触发引导组id:{pTrigger.guideGroupGUID},优先级:{pTrigger.priority},低于当前正在执行的引导组:{running.guideGroupGUID},优先级:{running.priority},不执行", ELogType.Warning);
            return false;
        }
        if (!IsTrigged(pTrigger.GetTag()))
            return true;
        if (bGuideLogEnable)
            Log($"当前引导组已经触发过:{pTrigger.guideGroupGUID}", ELogType.Warning);
        return false;
    }
}
