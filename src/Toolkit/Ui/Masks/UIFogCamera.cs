using Brimhold.Engine;
using Brimhold.Toolkit.Render;

namespace Brimhold.Toolkit.Ui;

/// <summary>Lets the camera of its object draw fog into a picture, through the same lens as the scene's camera.</summary>
public class UIFogCamera : Behaviour
{
    private RenderTarget? renderTexture;
    private Camera? m_camera, sceneCamera;

    /// <summary>As large as the screen was when it was first asked for; it stays the same while the object lives.</summary>
    public RenderTarget GetRenderTexture() => renderTexture ??= TargetPool.Take(Screen.Width, Screen.Height, depth: false);

    protected override void Awake()
    {
        m_camera = GetComponent<Camera>();
        sceneCamera = CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);
    }

    protected override void Start() => m_camera?.TargetTexture = GetRenderTexture();

    protected override void Update()
    {
        if (!m_camera || !sceneCamera)
            return;
        m_camera.FieldOfView = sceneCamera.FieldOfView;
        (m_camera.Near, m_camera.Far) = (sceneCamera.Near, sceneCamera.Far);
        // The window may have another shape by now than the picture.
        m_camera.Aspect = sceneCamera.Aspect;
    }

    protected override void OnDestroy()
    {
        if (m_camera)
            m_camera.TargetTexture = null;
        TargetPool.Return(renderTexture);
        renderTexture = null;
    }
}
