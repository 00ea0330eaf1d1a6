using System;
using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>
/// Tells whether a tap has met a rectangle, whatever lies over it. A tap that begins inside and ends outside tells nothing.
/// </summary>
public class UIClickOutside : Behaviour
{
    /// <summary>Whether the press is told as well as the release.</summary>
    [Stored] private bool m_DownCallback;

    private Action? m_ClickOutsideCallback;
    private Action? m_ClickInternalCallback;
    private RectTransform? m_TargetTrans;
    private Camera? m_EventCamera;

    /// <summary>The present press has begun outside.</summary>
    private bool m_IsButtonDown;

    /// <summary>The press was seen. That of the tap which has opened the panel was not, and its release is none of the panel's business.</summary>
    private bool hasPress;

    /// <param name="rect">Without one every tap is outside.</param>
    public void Init(RectTransform? rect, Action? clickOutSideCB, Action? clickInternalCB) =>
        (m_TargetTrans, m_ClickOutsideCallback, m_ClickInternalCallback) = (rect, clickOutSideCB, clickInternalCB);

    protected override void OnEnable()
    {
        m_EventCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.UICamera);
        hasPress = false;
    }

    protected override void Update()
    {
        if (Input.ButtonPressed(0))
        {
            hasPress = true;
            m_IsButtonDown = !IsInside();
            if (m_DownCallback)
                Tell(!m_IsButtonDown);
        }
        if (!Input.ButtonReleased(0) || !hasPress)
            return;
        hasPress = false;
        var ended = IsInside();
        if (m_IsButtonDown || ended)
            Tell(ended);
    }

    private bool IsInside() => m_TargetTrans && RectTools.Contains(m_TargetTrans, Input.Pointer, m_EventCamera);

    private void Tell(bool inside)
    {
        if (inside)
            m_ClickInternalCallback?.Invoke();
        else
            m_ClickOutsideCallback?.Invoke();
    }
}
