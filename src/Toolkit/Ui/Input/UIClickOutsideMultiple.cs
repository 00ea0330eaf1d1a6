using System;
using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// The same for panels that have opened one out of the other. Each has a number, the topmost the highest, and learns whether a tap has
/// met it.
/// </summary>
public class UIClickOutsideMultiple : Behaviour
{
    private readonly List<RectTransform> m_TargetTransList = [];
    private readonly List<Action<int>?> m_ClickOutsideCallbackList = [];
    private readonly Dictionary<int, Action<int>> m_ClickInsideCallbackList = [];
    private Camera? m_EventCamera;
    private bool m_TriggerWhenUp = true;
    private bool m_IsLayerMode = true;

    /// <summary>How many panels there were at the press. One that the tap itself has opened doesn't learn of it.</summary>
    private int pressed;

    /// <param name="triggerWhenUp">Whether the release of a tap counts, else its press.</param>
    /// <param name="isLayerMode">Whether those below a panel that was met learn nothing, and go with it when it is removed.</param>
    public void Init(bool triggerWhenUp, bool isLayerMode) => (m_TriggerWhenUp, m_IsLayerMode) = (triggerWhenUp, isLayerMode);

    /// <returns>How many there are now. The new one's number is one less.</returns>
    public int AddNode(RectTransform? node, Action<int>? clickOutsideCb, Action<int>? clickInsideCb)
    {
        if (node && !m_TargetTransList.Contains(node))
        {
            if (clickInsideCb != null)
                m_ClickInsideCallbackList[m_TargetTransList.Count] = clickInsideCb;
            m_TargetTransList.Add(node);
            m_ClickOutsideCallbackList.Add(clickOutsideCb);
        }
        return m_TargetTransList.Count;
    }

    /// <summary>In layer mode, those above go as well.</summary>
    /// <param name="forceNormal">Whether only this one goes; those above then have one number less.</param>
    public void RemoveNode(int index, bool forceNormal)
    {
        var count = m_TargetTransList.Count;
        if (index < 0 || index >= count)
            return;
        var removed = m_IsLayerMode && !forceNormal ? count - index : 1;
        pressed -= Math.Clamp(pressed - index, 0, removed);
        m_TargetTransList.RemoveRange(index, removed);
        m_ClickOutsideCallbackList.RemoveRange(index, removed);
        for (var i = index; i < count; i++)
        {
            if (m_ClickInsideCallbackList.Remove(i, out var inside) && i >= index + removed)
                m_ClickInsideCallbackList[i - removed] = inside;
        }
    }

    protected override void OnEnable()
    {
        m_EventCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);
        pressed = 0;
    }

    protected override void Update()
    {
        if (Input.ButtonPressed(0))
            pressed = m_TargetTransList.Count;
        if (m_TriggerWhenUp ? !Input.ButtonReleased(0) : !Input.ButtonPressed(0))
            return;
        for (var i = pressed - 1; i >= 0; i--)
        {
            // A callback may have removed some.
            if (i >= m_TargetTransList.Count || m_TargetTransList[i] is not { IsDestroyed: false } node)
                continue;
            if (!RectTools.Contains(node, Input.Pointer, m_EventCamera))
            {
                m_ClickOutsideCallbackList[i]?.Invoke(i);
                continue;
            }
            m_ClickInsideCallbackList.GetValueOrDefault(i)?.Invoke(i);
            if (m_IsLayerMode)
                return;
        }
    }
}
