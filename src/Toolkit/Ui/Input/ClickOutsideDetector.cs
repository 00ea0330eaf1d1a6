/*
 * On a press of button 0, casts a ray through the interface and calls the inside callback if a hit
 * belongs to the target, else the outside one.
 */
using System;
using System.Collections.Generic;
using Brimhold.Engine;

namespace Brimhold.Toolkit.Ui;

/// <summary>Tells whether a press has met an element, or something below it, or anything else.</summary>
public class ClickOutsideDetector : Behaviour
{
    private readonly List<PointerHit> results = [];
    private readonly PointerEvent pointer = new();
    private Action? m_ClickOutsideCallback;
    private Action? m_ClickInternalCallback;
    private RectTransform? m_TargetTrans;

    /// <summary>
    /// Replaces all three values together; calling it again drops the former callbacks.
    /// </summary>
    public void Init(RectTransform? rect, Action? clickOutSideCB, Action? clickInternalCB) =>
        (m_TargetTrans, m_ClickOutsideCallback, m_ClickInternalCallback) = (rect, clickOutSideCB, clickInternalCB);

    /// <summary>Asks about the place where the pointer is now.</summary>
    public bool IsClickOutsideUI()
    {
        pointer.Position = Input.Pointer;
        results.Clear();
        EventSystem.Current?.Raycast(pointer, results);
        foreach (var hit in results)
        {
            // Looks through all hits, not just the first, so a target covered by another element
            // still counts as met.
            if (m_TargetTrans && hit.GameObject && hit.GameObject.Transform.IsChildOf(m_TargetTrans))
                return false;
        }
        // Also reached without hits, target or event system: such a press is outside.
        return true;
    }

    protected override void Update()
    {
        if (!Input.ButtonPressed(0))
            return;
        if (IsClickOutsideUI())
            m_ClickOutsideCallback?.Invoke();
        else
            m_ClickInternalCallback?.Invoke();
    }
}
