using Brimhold.Engine;
using Brimhold.Toolkit.Crowds;
using Brimhold.Toolkit.Ui;
using Quarn.Runtime;

namespace Quarn.Modular.UI;

/// <summary>The stage for models that are shown inside the interface, with cameras of its own.</summary>
public class UI3DRoot : MonoSingleton<UI3DRoot>
{
    [Stored] private Transform? _UI3DCameraRoot;
    [Stored] private Camera? _UI3DCamera;
    [Stored] private Camera? _SpineCamera;
    [Stored] private Transform? _SpineTarget;
    [Stored] private GameObject? _Spine;
    [Stored] private Animator? _Animator;

    private Transform _3DScene = null!;
    private Transform? _UI3DCameraTrans;

    /// <summary>What all models hang below.</summary>
    public Transform Get3DScene() => _3DScene;
    public Transform? GetUI3DCameraRoot() => _UI3DCameraRoot;
    public Camera? GetUI3DCamera() => _UI3DCamera;
    public Camera? GetSpineCamera() => _SpineCamera;
    public Transform? GetSpineTarget() => _SpineTarget;
    public GameObject? GetSpine() => _Spine;
    public Animator? GetAnimator() => _Animator;

    public void AddTo3DScene(Transform transform) => transform.SetParentEX(_3DScene);

    /// <summary>Clears the stage.</summary>
    public void Del3DScene()
    {
        UITools.DestroyChildren(_3DScene, true);
        ClearAnimator();
    }

    /// <summary>Takes one model from the stage, and puts the camera back.</summary>
    public void Del3DScene(string sceneName)
    {
        if (UITools.FindTransform(_3DScene, sceneName) is { } model)
        {
            // The next one may come under the same name before the frame ends.
            model.GameObject.SetActive(false);
            model.SetParent(null);
            EngineObject.Destroy(model.GameObject);
        }
        ClearAnimator();
        if (_UI3DCamera)
            ResetTransform();
    }

    /// <summary>Puts the camera back to where it stood.</summary>
    public void ResetTransform()
    {
        if (_UI3DCameraRoot)
            _UI3DCameraRoot.Reset();
        if (_UI3DCameraTrans)
            _UI3DCameraTrans.Reset();
    }

    public void Active3DScene(string sceneName, bool active) => UITools.FindTransform(_3DScene, sceneName).CustomSetActive(active);

    /// <summary>Lets a model stand still in the last pose of what it is doing, as soon as it is complete.</summary>
    public void StopModelAnimator(string sceneName)
    {
        if (UITools.FindTransform(_3DScene, sceneName)?.GetComponent<UnionPrefab>() is not { } model)
            return;
        if (model.bLoad)
            StopAnimator(model.GameObject);
        else
            model.SetFinishCB(() => StopAnimator(model.GameObject));
    }

    protected override void OnInit()
    {
        base.OnInit();
        var scene = new GameObject("3DScene") { Layer = Layers.UI3D };
        scene.Transform.SetParent(Transform, false);
        _3DScene = scene.Transform;
        _UI3DCameraTrans = _UI3DCamera ? _UI3DCamera.Transform : null;
    }

    private static void StopAnimator(GameObject model)
    {
        if (!model || model.GetComponent<Animator>() is not { } animator)
            return;
        animator.enabled = true;
        animator.Play(animator.GetCurrentState().Hash, -1, 1);
        animator.Advance(0);
    }

    private void ClearAnimator()
    {
        if (_Animator)
            _Animator.Controller = null;
    }
}

/// <inheritdoc/>
public class OpenUI3DRoot : UI3DRoot;
