using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

/// <summary>Lets a second camera see as the main one does, which it looks at every few frames.</summary>
public class CameraSync : Behaviour
{
    public Camera? mainCamera;
    public Camera? subCamera;

    /// <summary>Frames between two looks.</summary>
    public int checkFrame = 10;

    private float m_fLastFieldOfView, m_fMainNear, m_fMainFar;
    private bool m_bEnableCamera;
    private int m_nFrameCounter;

    protected override void OnEnable() => CopyAll();

    protected override void OnDisable() => CopyAll();

    protected override void Update()
    {
        if (m_nFrameCounter >= 1)
        {
            m_nFrameCounter--;
            return;
        }
        if (!mainCamera || !subCamera)
            return;
        m_nFrameCounter = checkFrame;
        // Only what has changed, for the other camera may have been given values of its own.
        if (m_fLastFieldOfView != mainCamera.FieldOfView)
            subCamera.FieldOfView = m_fLastFieldOfView = mainCamera.FieldOfView;
        if (m_fMainNear != mainCamera.Near)
            subCamera.Near = m_fMainNear = mainCamera.Near;
        if (m_fMainFar != mainCamera.Far)
            subCamera.Far = m_fMainFar = mainCamera.Far;
        if (m_bEnableCamera != mainCamera.enabled)
            subCamera.enabled = m_bEnableCamera = mainCamera.enabled;
    }

    private void CopyAll()
    {
        if (!mainCamera || !subCamera)
            return;
        subCamera.FieldOfView = m_fLastFieldOfView = mainCamera.FieldOfView;
        subCamera.Near = m_fMainNear = mainCamera.Near;
        subCamera.Far = m_fMainFar = mainCamera.Far;
        subCamera.enabled = m_bEnableCamera = mainCamera.enabled;
    }
}
