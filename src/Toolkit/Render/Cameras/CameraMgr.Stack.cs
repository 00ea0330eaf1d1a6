using Brimhold.Engine;

namespace Brimhold.Toolkit.Render;

// Which cameras draw, and in which order.
public partial class CameraMgr
{
    /// <summary>How often a switch of the cameras has decided about the depth texture. Only compared, so it needs no beginning.</summary>
    internal static int DepthTextureSwitches { get; private set; }

    /// <summary>Does nothing while the cameras are locked.</summary>
    /// <inheritdoc cref="SwitchCameraStackIgnoreLimit"/>
    public void SwitchCameraStack(E_Camera_Type baseCameraType, bool isNeedUI3DCamera)
    {
        if (!_bLockCameraStack)
            SwitchCameraStackIgnoreLimit(baseCameraType, isNeedUI3DCamera);
    }

    /// <summary>What is chosen already stays as it is, even if a camera has been switched on or off by itself meanwhile.</summary>
    /// <param name="isNeedUI3DCamera">Whether models stand in the interface.</param>
    public void SwitchCameraStackIgnoreLimit(E_Camera_Type baseCameraType, bool isNeedUI3DCamera)
    {
        var cameras = Cameras;
        if (baseCameraType == _curBaseRenderCamera && isNeedUI3DCamera == _isNeedUI3DCamera)
            return;
        _curBaseRenderCamera = baseCameraType;
        _isNeedUI3DCamera = isNeedUI3DCamera;
        if (baseCameraType is not (E_Camera_Type.TYPE_CAMERA_MAIN or E_Camera_Type.TYPE_CAMERA_UI))
            return;
        var showsScene = baseCameraType == E_Camera_Type.TYPE_CAMERA_MAIN;
        foreach (var (role, camera) in cameras)
        {
            if (camera)
                camera.enabled = (showsScene || role != E_Camera_Def.SceneCamera) && (isNeedUI3DCamera || role != E_Camera_Def.UI3DCamera);
        }
        if (showsScene)
        {
            SwitchDepthTexture(true);
            AddOverlayCameras(E_Camera_Def.SceneCamera, isNeedUI3DCamera ? _overlayCameraDefs2 : _overlayCameraDefs1, true);
        }
        else if (isNeedUI3DCamera)
        {
            AddOverlayCameras(E_Camera_Def.UI3DCamera, _overlayCameraDefs1, true);
        }
        else
        {
            SwitchDepthTexture(false);
            AddOverlayCameras(E_Camera_Def.UICamera, null, true);
        }
    }

    private static void SwitchDepthTexture(bool active)
    {
        RenderPipelineMgr.Instance.SetCameraDepthTextureActive(active);
        DepthTextureSwitches++;
    }

    /// <param name="bForce">Also while the cameras are locked.</param>
    public void SetBaseRenderCamera(E_Camera_Type cameraType, bool bForce)
    {
        if (bForce || !_bLockCameraStack)
            SwitchCameraStackIgnoreLimit(cameraType, _isNeedUI3DCamera);
    }

    public void LockCameraStack(bool bLock) => _bLockCameraStack = bLock;

    /// <summary>Lets cameras draw over the base one, the last on top.</summary>
    /// <param name="bReset">Those that draw over it so far leave, but for what stays out of the picture's finish.</param>
    public void AddOverlayCameras(E_Camera_Def baseCameraDef, E_Camera_Def[]? overlayCameraDefs, bool bReset)
    {
        if (Base(baseCameraDef, enable: true) is not { } below)
            return;
        if (bReset)
            below.Stack.RemoveAll(c => !c || c.GameObject.Layer != LayerDefine.UnPostProcessLayer);
        foreach (var role in overlayCameraDefs ?? [])
            PutOver(below, role, below.Stack.Count);
    }

    /// <summary>Unlike the other operations it leaves a base camera that is off as it is.</summary>
    public void AddOverlayCamera(E_Camera_Def baseCameraDef, E_Camera_Def overlayCameraDef)
    {
        if (Base(baseCameraDef, enable: false) is { } below)
            PutOver(below, overlayCameraDef, below.Stack.Count);
    }

    public void AddOverlayCamera(Camera baseCam, Camera overlyCam) => baseCam.Stack.Add(overlyCam);

    /// <param name="index">0 to the number of cameras that draw over the base one.</param>
    public void InsertOverlayCamera(E_Camera_Def baseCameraDef, E_Camera_Def overlayCameraDef, int index)
    {
        if (Base(baseCameraDef, enable: true) is { } below)
            PutOver(below, overlayCameraDef, index);
    }

    /// <summary>Switches the overlay camera off.</summary>
    public void RemoveOverlayCamera(E_Camera_Def baseCameraDef, E_Camera_Def overlayCameraDef)
    {
        if (Base(baseCameraDef, enable: true) is { } below && GetCameraByType(overlayCameraDef) is { } above && below.Stack.Remove(above))
            above.enabled = false;
    }

    public void SwitchCameraRenderType(E_Camera_Def cameraDef, CameraRole renderType)
    {
        if (Registered(cameraDef) is { } camera)
            camera.Role = renderType;
    }

    public void SwitchCameraRenderType(Camera camera, CameraRole renderType) => camera.Role = renderType;

    public CameraRole GetCameraRenderType(Camera camera) => camera.Role;

    private Camera? Base(E_Camera_Def cameraDef, bool enable)
    {
        if (Registered(cameraDef) is not { } camera)
            return null;
        if (enable)
            camera.enabled = true;
        camera.Role = CameraRole.Base;
        return camera;
    }

    private void PutOver(Camera below, E_Camera_Def cameraDef, int index)
    {
        if (GetCameraByType(cameraDef) is not { } above || below.Stack.Contains(above))
            return;
        above.enabled = true;
        above.Role = CameraRole.Overlay;
        below.Stack.Insert(index, above);
    }
}
