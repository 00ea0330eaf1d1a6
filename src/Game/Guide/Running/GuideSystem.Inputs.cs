using System;
using Brimhold.Engine;

namespace Framework.Guide;

// What the player and the game do while a guide waits.
public partial class GuideSystem
{
    private int m_nTouchID = -1;

    /// <summary>Whoever is asked whether a node is done can't answer by telling of something that would make him be asked again.</summary>
    private bool bAsking;

    private bool TakesInput => m_pDoingNode is not null && m_fDeltaDelta <= 0 && !IsEnding && !bAsking;

    /// <param name="listIndex">-1 for the widget itself.</param>
    public void OnUIWidgetTrigger(int widgetGuid, int listIndex, string? widgetTag, EUIWidgetTriggerType type, VariableList? pArgvs)
    {
        if (!TakesInput)
            return;
        m_CallbackParam.Clear();
        m_CallbackParam.Argvs.Copy(pArgvs);
        (m_CallbackParam.widgetGuid, m_CallbackParam.listIndex, m_CallbackParam.widgetTag) = (widgetGuid, listIndex, widgetTag);
        m_CallbackParam.triggerType = type;
        if (!GoOnIfDone() && type == EUIWidgetTriggerType.Click)
            OverOptionState();
    }

    /// <param name="position">Pixels from the lower left.</param>
    public void OnTouchBegin(int touchId, Vector2 position, Vector2 deltaPosition)
    {
        if (!TakesInput)
            return;
        m_nTouchID = touchId;
        OnTouch(ETouchType.Begin, touchId, position, deltaPosition);
    }

    /// <summary>Only the touch that began last counts.</summary>
    /// <inheritdoc cref="OnTouchBegin"/>
    public void OnTouchMove(int touchId, Vector2 position, Vector2 deltaPosition)
    {
        if (TakesInput && touchId == m_nTouchID)
            OnTouch(ETouchType.Move, touchId, position, deltaPosition);
    }

    /// <inheritdoc cref="OnTouchMove"/>
    public void OnTouchEnd(int touchId, Vector2 position, Vector2 deltaPosition)
    {
        if (!TakesInput || touchId != m_nTouchID)
            return;
        m_nTouchID = -1;
        OnTouch(ETouchType.End, touchId, position, deltaPosition);
    }

    /// <summary>Something of the game's own has happened.</summary>
    public void OnCustomCallback(int customType, int userData, VariableList? pArgvs)
    {
        if (!TakesInput)
            return;
        m_CallbackParam.Clear();
        (m_CallbackParam.customType, m_CallbackParam.userData) = (customType, userData);
        m_CallbackParam.Argvs.Copy(pArgvs);
        GoOnIfDone();
    }

    /// <returns>Whether what has happened last completes the node.</returns>
    public bool OnNodeSign(BaseNode? node)
    {
        if (node is null || m_vCallbacks.Count == 0 || m_fDeltaSign > 0)
            return false;
        var visit = nVisit;
        var isDone = false;
        bAsking = true;
        try
        {
            isDone = node is StepNode step && GuideStepHandler.OnGuideCheckSign(step, m_CallbackParam);
            for (var i = 0; i < m_vCallbacks.Count && !isDone && visit == nVisit; i++)
                isDone = m_vCallbacks[i].OnGuideCheckSign(node, m_CallbackParam);
        }
        finally
        {
            bAsking = false;
        }
        if (isDone && visit == nVisit && m_GuidePanel is { } panel)
        {
            panel.m_bDoing = false;
            panel.ClearWidget();
        }
        return isDone;
    }

    private void OnTouch(ETouchType type, int touchId, Vector2 position, Vector2 deltaPosition)
    {
        m_CallbackParam.Clear();
        (m_CallbackParam.touchType, m_CallbackParam.touchId) = (type, touchId);
        (m_CallbackParam.mousePos, m_CallbackParam.deltaMose) = (position, deltaPosition);
        GoOnIfDone();
    }

    /// <returns>Whether the guide has left the node, also because scripts have moved it meanwhile.</returns>
    private bool GoOnIfDone()
    {
        var visit = nVisit;
        try
        {
            if (OnNodeSign(m_pDoingNode) && StillAt(visit))
                GotoNode(null, false);
        }
        catch (Exception e)
        {
            Fail(e);
        }
        return !StillAt(visit);
    }
}
