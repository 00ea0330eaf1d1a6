using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Game.Startup;
using Quarn.Runtime;

namespace Brimhold.Game.Render;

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

/// <summary>Knows the cameras of the start scene.</summary>
public class CameraMgr : TSingleton<CameraMgr>
{
    private readonly Dictionary<E_Camera_Def, Camera> _cameraDic = [];

    /// <returns>null when there is no such camera</returns>
    public Camera? GetCameraByType(E_Camera_Def cameraDefType)
    {
        if (_cameraDic.TryGetValue(cameraDefType, out var known) && known)
            return known;
        var found = FindCameraByType(cameraDefType);
        if (found)
            _cameraDic[cameraDefType] = found;
        return found;
    }

    /// <summary>The scene's camera.</summary>
    public Camera? GetEnableMainCamera() => GetCameraByType(E_Camera_Def.SceneCamera);

    /// <summary>The camera that the start scene names for it.</summary>
    public Camera? FindCameraByType(E_Camera_Def cameraDefType)
    {
        if (!GameConfig.HasInstance())
            return null;
        var config = GameConfig.Instance;
        return cameraDefType switch
        {
            E_Camera_Def.SceneCamera => config.worldCamera,
            E_Camera_Def.UICamera => config.uiCamera,
            E_Camera_Def.UI3DCamera => config.ui3DCamera,
            E_Camera_Def.UnPostProcessCamera => config.unPostProcessCamera,
            _ => null,
        };
    }
}
