using System.Collections.Generic;
using Brimhold.Engine;
using Brimhold.Toolkit.Resources;
using Quarn.Runtime;

namespace Brimhold.Toolkit.Render;

/// <summary>
/// Lets scripts run camera moves that content has prepared: templates with virtual cameras, paths and carts. All of them hang below
/// one object, with whose name the paths begin by which scripts find them.
/// </summary>
public class CinematicCameraMgr : TSingleton<CinematicCameraMgr>
{
    public const string CINEMATIC_ROOT = "CinematicRoot";

    private Transform? _transParent;
    private ResourceLoader? _loader;
    private readonly Dictionary<string, DollyCart?> _dicDollyCart = [];
    private readonly Dictionary<string, VirtualCamera?> _dicVirturalCamera = [];
    private readonly Dictionary<string, SmoothPath?> _dicSmoothPath = [];

    /// <summary>From now on virtual cameras move the scene's camera.</summary>
    public void AddCameraBrain()
    {
        if (SceneCamera is { } camera && camera.GetComponent<CameraBrain>() == null)
            camera.GameObject.AddComponent<CameraBrain>();
    }

    public void RemoveCameraBrain()
    {
        // At once, since a new one may be added before the frame is over.
        if (SceneCamera?.GetComponent<CameraBrain>() is { } brain)
            EngineObject.DestroyNow(brain);
    }

    /// <summary>The instance of the template is called like it with "(Clone)" behind.</summary>
    public void LoadCinematicAsset(string strAssetName)
    {
        // The scene that held the last ones may have gone.
        if (!_transParent)
            MakeRoot();
        _loader?.LoadAsset(strAssetName, asset =>
        {
            if (asset is not GameObject { IsDestroyed: false } template)
                return;
            var made = EngineObject.Copy(template);
            if (_transParent)
                made.Transform.SetParent(_transParent, false);
        });
    }

    public DollyCart? GetDollyCart(string clsPath) => Find(_dicDollyCart, clsPath);

    public VirtualCamera? GetVirturalCamera(string clsPath) => Find(_dicVirturalCamera, clsPath);

    public SmoothPath? GetSmoothPath(string clsPath) => Find(_dicSmoothPath, clsPath);

    /// <returns>false while there is no such cart, too</returns>
    public bool IsDollyCartFinish(string clsPath) =>
        GetDollyCart(clsPath) is { } cart && cart.Position >= (cart.Path is { IsDestroyed: false } path ? path.Length : 0);

    public void SetDollyCartSpeed(string clsPath, float speed) => GetDollyCart(clsPath)?.Speed = speed;

    public void SetDollyCartPosition(string clsPath, float position) => GetDollyCart(clsPath)?.Position = position;

    /// <param name="targetObjPath">Where there is no such object, it follows nothing.</param>
    public void SetVirtualCameraFollowTarget(string clsPath, string targetObjPath) =>
        GetVirturalCamera(clsPath)?.Follow = GameObject.Find(targetObjPath)?.Transform;

    /// <param name="targetObjPath">Where there is no such object, it looks ahead.</param>
    public void SetVirtualCameraLookAt(string clsPath, string targetObjPath) =>
        GetVirturalCamera(clsPath)?.LookAt = GameObject.Find(targetObjPath)?.Transform;

    public void SetVirtualCameraPriority(string clsPath, int priority) => GetVirturalCamera(clsPath)?.Priority = priority;

    /// <summary>Kept for scripts that call it. Cameras have no place on a path; the carts that they follow do.</summary>
    public void SetVirtualCameraPathPositon(string clsPath, float position) => GetVirturalCamera(clsPath);

    protected override void OnInit()
    {
        base.OnInit();
        _loader = ResourceLoader.Create();
        MakeRoot();
    }

    protected override void OnDispose()
    {
        base.OnDispose();
        ResourceLoader.Destroy(_loader);
        _loader = null;
        if (_transParent)
            EngineObject.Destroy(_transParent.GameObject);
        _transParent = null;
        _dicDollyCart.Clear();
        _dicVirturalCamera.Clear();
        _dicSmoothPath.Clear();
    }

    private static Camera? SceneCamera => CameraMgr.Instance.GetCameraByType(E_Camera_Def.SceneCamera);

    private void MakeRoot() => _transParent = new GameObject(CINEMATIC_ROOT).Transform;

    /// <summary>An object without such a component is remembered as that; one that has gone is looked for anew.</summary>
    private static T? Find<T>(Dictionary<string, T?> known, string path) where T : Component
    {
        if (known.TryGetValue(path, out var component) && component is null or { IsDestroyed: false })
            return component;
        if (GameObject.Find(path) is not { } found)
            return null;
        return known[path] = found.GetComponent<T>();
    }
}
