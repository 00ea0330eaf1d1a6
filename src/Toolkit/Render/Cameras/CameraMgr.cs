using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Settings;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

/// <summary>The client's fixed cameras.</summary>
public enum E_Camera_Def : byte
{
    SceneCamera = 1,
    UICamera = 2,
    UI3DCamera = 3,
    UnPostProcessCamera = 4,
}

/// <summary>Which camera the picture begins with.</summary>
public enum E_Camera_Type : byte
{
    TYPE_NONE = 0,
    TYPE_CAMERA_MAIN = 1,
    TYPE_CAMERA_UI = 2,
}

/// <summary>
/// Knows the cameras of the start scene, and which of them draw over each other: the interface over the scene, or the interface
/// alone, with or without the models that stand in it.
/// </summary>
public partial class CameraMgr : TSingleton<CameraMgr>
{
    private Dictionary<E_Camera_Def, Camera> _cameraDic = new(4);
    private E_Camera_Type _curBaseRenderCamera;
    private bool _isNeedUI3DCamera = true;
    private bool _bLockCameraStack;
    private readonly E_Camera_Def[] _overlayCameraDefs1 = [E_Camera_Def.UICamera];
    private readonly E_Camera_Def[] _overlayCameraDefs2 = [E_Camera_Def.UI3DCamera, E_Camera_Def.UICamera];
    private GameConfig? _cameraConfig;

    /// <summary>
    /// Those that have been found. The return to the login screen replaces the start scene with all its cameras, so a new one is looked
    /// for here, and then everything begins anew.
    /// </summary>
    private Dictionary<E_Camera_Def, Camera> Cameras
    {
        get
        {
            if (!_cameraConfig && GameConfig.HasInstance())
                Begin(GameConfig.Instance);
            return _cameraDic;
        }
    }

    /// <returns>null when there is no such camera</returns>
    public Camera? GetCameraByType(E_Camera_Def cameraDefType)
    {
        if (Registered(cameraDefType) is { } known)
            return known;
        var found = FindCameraByType(cameraDefType);
        if (found)
            _cameraDic[cameraDefType] = found;
        return found;
    }

    /// <summary>The camera that the start scene names for it.</summary>
    public Camera? FindCameraByType(E_Camera_Def cameraDefType)
    {
        _ = Cameras;
        if (!_cameraConfig)
            return null;
        var found = cameraDefType switch
        {
            E_Camera_Def.SceneCamera => _cameraConfig.worldCamera,
            E_Camera_Def.UICamera => _cameraConfig.uiCamera,
            E_Camera_Def.UI3DCamera => _cameraConfig.ui3DCamera,
            E_Camera_Def.UnPostProcessCamera => _cameraConfig.unPostProcessCamera,
            _ => null,
        };
        return found ? found : null;
    }

    /// <summary>The scene's camera, which is switched on unless the cameras are locked.</summary>
    public Camera? GetEnableMainCamera() => GetEnableMainCamera(!_bLockCameraStack);

    /// <summary>The scene's camera, which is switched on.</summary>
    public Camera? GetEnableMainCameraIgnoreLimit() => GetEnableMainCamera(true);

    public bool IsSceneRender() => _curBaseRenderCamera == E_Camera_Type.TYPE_CAMERA_MAIN;

    public void SetRenderShadows(E_Camera_Def cameraDef, bool active)
    {
        if (Registered(cameraDef) is { } camera)
            camera.DrawsShadows = active;
    }

    public bool GetRenderShadows(E_Camera_Def cameraDef) => Registered(cameraDef) is { DrawsShadows: true };

    public void SetProjection(E_Camera_Def cameraDef, bool isOrthographic)
    {
        if (Registered(cameraDef) is { } camera)
            camera.Orthographic = isOrthographic;
    }

    public void SetPostProcessingEnable(E_Camera_Def cameraDef, bool active)
    {
        if (Registered(cameraDef) is { } camera)
            camera.PostProcessing = active;
    }

    /// <summary>Only for a camera that shows a plain colour behind everything.</summary>
    public void SetCameraBackgroundColor(E_Camera_Def cameraDef, Color color)
    {
        if (Registered(cameraDef) is { ClearMode: CameraClear.Color } camera)
            camera.Background = color;
    }

    /// <param name="rect">The part of the screen that all cameras draw into, 0 to 1 from the lower left.</param>
    public void BatSetRect(Rect rect)
    {
        foreach (var camera in Cameras.Values)
        {
            if (camera)
                camera.ViewportRect = rect;
        }
    }

    protected override void OnInit()
    {
        base.OnInit();
        _ = Cameras;
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        _cameraDic = new(4);
        _cameraConfig = null;
    }

    private void Begin(GameConfig config)
    {
        _cameraConfig = config;
        _cameraDic = new(4);
        for (var role = E_Camera_Def.SceneCamera; role <= E_Camera_Def.UnPostProcessCamera; role++)
            GetCameraByType(role);
        _curBaseRenderCamera = E_Camera_Type.TYPE_NONE;
        _isNeedUI3DCamera = true;
    }

    private Camera? Registered(E_Camera_Def cameraDef) => Cameras.TryGetValue(cameraDef, out var camera) && camera ? camera : null;

    private Camera? GetEnableMainCamera(bool maySwitch)
    {
        var camera = GetCameraByType(E_Camera_Def.SceneCamera);
        if (maySwitch && camera is { enabled: false })
            SwitchCameraStackIgnoreLimit(E_Camera_Type.TYPE_CAMERA_MAIN, _isNeedUI3DCamera);
        return camera;
    }
}
